#include "analyser/accessory/UsbDeviceManager.h"

#include "engine/base/Log.h"

#include <libusb.h>

namespace {

constexpr int CONFIGURATION = 1;
constexpr int INTERFACE = 1;
constexpr int ALTERNATE_SETTING = 1;
constexpr unsigned READ_TIMEOUT = 50; // milliseconds, as the next
constexpr unsigned WRITE_TIMEOUT = 1000;

class UsbDevice : public TornquilAccessoryDevice {
public:
    explicit UsbDevice(libusb_device* device) : _device(libusb_ref_device(device)) {
        libusb_get_device_descriptor(device, &_descriptor);
    }
    ~UsbDevice() override {
        close();
        libusb_unref_device(_device);
    }

    int getVendorID() const override { return _descriptor.idVendor; }
    int getProductID() const override { return _descriptor.idProduct; }
    int getAttachmentID() const override {
        return libusb_get_bus_number(_device) << 8 | libusb_get_device_address(_device);
    }

    int open() override {
        const int error = prepare();
        if (error == 0)
            return 0;
        engine::log("The accessory cannot be opened until it is plugged in again: %s",
                    libusb_strerror(error));
        close();
        return FAILED;
    }

    void close() override {
        if (!_handle)
            return;
        libusb_release_interface(_handle, INTERFACE); // gives it back to the kernel's driver
        libusb_close(_handle);
        _handle = nullptr;
    }

    int write(const unsigned char* bytes, unsigned length) override {
        unsigned written = 0;
        return transfer(_out, const_cast<unsigned char*>(bytes), length, WRITE_TIMEOUT, &written);
    }

    int read(unsigned char* bytes, unsigned capacity, unsigned* length) override {
        // A packet that reaches beyond the buffer would be lost whole.
        return transfer(_in, bytes, capacity - capacity % _inPacketSize, READ_TIMEOUT, length);
    }

private:
    /// Returns an error of the library.
    int prepare() {
        int error = libusb_open(_device, &_handle);
        if (error != 0)
            return error;
        logDescriptors();
        libusb_set_auto_detach_kernel_driver(_handle, 1);
        int configuration = 0;
        error = libusb_get_configuration(_handle, &configuration);
        // Setting it once more would reset the accessory.
        if (error == 0 && configuration != CONFIGURATION)
            error = libusb_set_configuration(_handle, CONFIGURATION);
        if (error == 0)
            error = libusb_claim_interface(_handle, INTERFACE);
        if (error == 0)
            error = libusb_set_interface_alt_setting(_handle, INTERFACE, ALTERNATE_SETTING);
        return error == 0 ? findEndpoints() : error;
    }

    void logDescriptors() {
        for (const std::uint8_t index :
             {_descriptor.iManufacturer, _descriptor.iProduct, _descriptor.iSerialNumber}) {
            unsigned char text[256];
            if (index != 0 && libusb_get_string_descriptor_ascii(_handle, index, text, sizeof text) > 0)
                engine::log("Accessory: %s", reinterpret_cast<const char*>(text));
        }
    }

    int findEndpoints() {
        libusb_config_descriptor* configuration = nullptr;
        if (const int error = libusb_get_active_config_descriptor(_device, &configuration))
            return error;
        _in = _out = 0;
        for (int i = 0; i < configuration->bNumInterfaces; ++i) {
            const libusb_interface& interface = configuration->interface[i];
            for (int setting = 0; setting < interface.num_altsetting; ++setting)
                findEndpoints(interface.altsetting[setting]);
        }
        libusb_free_config_descriptor(configuration);
        return _in && _out ? 0 : LIBUSB_ERROR_NOT_FOUND;
    }

    void findEndpoints(const libusb_interface_descriptor& setting) {
        if (setting.bInterfaceNumber != INTERFACE || setting.bAlternateSetting != ALTERNATE_SETTING)
            return;
        for (int i = 0; i < setting.bNumEndpoints; ++i) {
            const libusb_endpoint_descriptor& endpoint = setting.endpoint[i];
            if ((endpoint.bmAttributes & LIBUSB_TRANSFER_TYPE_MASK) != LIBUSB_TRANSFER_TYPE_BULK ||
                endpoint.wMaxPacketSize == 0)
                continue;
            if (endpoint.bEndpointAddress & LIBUSB_ENDPOINT_IN) {
                _in = endpoint.bEndpointAddress;
                _inPacketSize = endpoint.wMaxPacketSize;
            } else {
                _out = endpoint.bEndpointAddress;
            }
        }
    }

    int transfer(unsigned char endpoint, unsigned char* bytes, unsigned length, unsigned timeout,
                 unsigned* transferred) {
        int count = 0;
        int error = libusb_bulk_transfer(_handle, endpoint, bytes, static_cast<int>(length), &count, timeout);
        if (error == LIBUSB_ERROR_PIPE && libusb_clear_halt(_handle, endpoint) == 0)
            error = libusb_bulk_transfer(_handle, endpoint, bytes, static_cast<int>(length), &count, timeout);
        *transferred = static_cast<unsigned>(count);
        switch (error) {
        case 0:
            return 0;
        case LIBUSB_ERROR_TIMEOUT:
            return TIMEOUT;
        case LIBUSB_ERROR_NO_DEVICE:
            return DISCONNECTED;
        default:
            engine::log("The accessory does not answer any more: %s", libusb_strerror(error));
            return FAILED;
        }
    }

    libusb_device* const _device;
    libusb_device_descriptor _descriptor{};
    libusb_device_handle* _handle = nullptr;
    unsigned char _in = 0;
    unsigned char _out = 0;
    unsigned _inPacketSize = 1;
};

} // namespace

UsbDeviceManager::UsbDeviceManager() {
    if (const int error = libusb_init(&_context))
        engine::log("No accessory can be found: %s", libusb_strerror(error));
}

UsbDeviceManager::~UsbDeviceManager() {
    if (_context)
        libusb_exit(_context);
}

std::vector<std::unique_ptr<TornquilAccessoryDevice>> UsbDeviceManager::findDevices() {
    std::vector<std::unique_ptr<TornquilAccessoryDevice>> found;
    libusb_device** list = nullptr;
    const ssize_t count = _context ? libusb_get_device_list(_context, &list) : 0;
    for (ssize_t i = 0; i < count; ++i)
        found.push_back(std::make_unique<UsbDevice>(list[i]));
    if (list)
        libusb_free_device_list(list, 1);
    return found;
}
