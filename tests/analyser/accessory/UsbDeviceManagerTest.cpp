#include "analyser/accessory/UsbDeviceManager.h"

#include "tests/analyser/accessory/Host.h"

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <linux/usbdevice_fs.h>
#include <sys/ioctl.h>
#include <umockdev.h>

namespace {

/// An accessory on an emulated bus: all but the kernel is real.
class EmulatedUsb {
public:
    EmulatedUsb() { g_signal_connect(_kernel, "handle-ioctl", G_CALLBACK(handleIoctl), this); }
    ~EmulatedUsb() {
        g_object_unref(_testbed);
        g_object_unref(_kernel);
    }

    void plugIn() {
        // Interface 1 has its endpoints, 0x81 and 0x02, in its second setting only.
        constexpr const char* DESCRIPTION = "P: /devices/usb1/1-4\n"
                                            "N: bus/usb/001/004\n"
                                            "E: DEVNAME=/dev/bus/usb/001/004\n"
                                            "E: DEVTYPE=usb_device\n"
                                            "E: SUBSYSTEM=usb\n"
                                            "A: busnum=1\\n\n"
                                            "A: devnum=4\\n\n"
                                            "A: speed=480\\n\n"
                                            "A: bConfigurationValue=1\\n\n"
                                            "H: descriptors=120100020000004034120700000100000001"
                                            "09023200020100803209040000"
                                            "00FF0000000904010000FF0000000904010102FF000000"
                                            "0705810200020007050202000200\n";
        const std::scoped_lock lock(_mutex);
        _accessory.emplace(7);
        _isHalted = true;
        // Adding the device announces it, so its node must answer by then.
        umockdev_testbed_attach_ioctl(_testbed, NODE, _kernel, nullptr);
        umockdev_testbed_add_from_string(_testbed, DESCRIPTION, nullptr);
    }

    void unplug() {
        const std::scoped_lock lock(_mutex);
        _accessory.reset();
        umockdev_testbed_uevent(_testbed, SYSTEM_PATH, "remove");
        umockdev_testbed_detach_ioctl(_testbed, NODE, nullptr);
        umockdev_testbed_remove_device(_testbed, SYSTEM_PATH);
    }

private:
    static constexpr const char* NODE = "/dev/bus/usb/001/004";
    static constexpr const char* SYSTEM_PATH = "/sys/devices/usb1/1-4";

    /// Memory of the calling process.
    using Memory = std::unique_ptr<UMockdevIoctlData, decltype(&umockdev_ioctl_data_unref)>;
    struct Transfer {
        Memory request;
        Memory buffer;
        usbdevfs_urb& get() const { return *reinterpret_cast<usbdevfs_urb*>(request->data); }
    };

    static Memory follow(UMockdevIoctlData* memory, std::size_t offset, std::size_t size) {
        return {umockdev_ioctl_data_resolve(memory, offset, size, nullptr), umockdev_ioctl_data_unref};
    }

    static gboolean handleIoctl(UMockdevIoctlBase*, UMockdevIoctlClient* client, gpointer self) {
        const int error = static_cast<EmulatedUsb*>(self)->handle(umockdev_ioctl_client_get_request(client),
                                                                  umockdev_ioctl_client_get_arg(client));
        umockdev_ioctl_client_complete(client, error == 0 ? 0 : -1, error);
        return true;
    }

    int handle(gulong request, UMockdevIoctlData* argument) {
        const std::scoped_lock lock(_mutex);
        switch (request) {
        case USBDEVFS_SUBMITURB:
            return submit(argument);
        case USBDEVFS_REAPURBNDELAY:
            return reap(argument);
        case USBDEVFS_DISCARDURB:
            return finish(-ENOENT, {});
        case USBDEVFS_CLEAR_HALT:
            _isHalted = false;
            return 0;
        default:
            return 0;
        }
    }

    int submit(UMockdevIoctlData* argument) {
        if (!_accessory)
            return ENODEV;
        Memory request = follow(argument, 0, sizeof(usbdevfs_urb));
        const auto& urb = *reinterpret_cast<usbdevfs_urb*>(request->data);
        Memory buffer = follow(request.get(), offsetof(usbdevfs_urb, buffer), urb.buffer_length);
        Transfer transfer{std::move(request), std::move(buffer)};
        if (transfer.get().endpoint & USB_DIR_IN) {
            _reading.push_back(std::move(transfer));
            return 0;
        }
        _accessory->receive({transfer.buffer->data, transfer.buffer->data + transfer.get().buffer_length});
        transfer.get().actual_length = transfer.get().buffer_length;
        _finished.push_back(std::move(transfer));
        return 0;
    }

    /// Ends the oldest read.
    int finish(int status, const Packet& packet) {
        if (_reading.empty())
            return EINVAL;
        Transfer transfer = std::move(_reading.front());
        _reading.pop_front();
        std::copy(packet.begin(), packet.end(), transfer.buffer->data);
        transfer.get().actual_length = static_cast<int>(packet.size());
        transfer.get().status = status;
        _finished.push_back(std::move(transfer));
        return 0;
    }

    int reap(UMockdevIoctlData* argument) {
        if (!_accessory)
            finish(-ESHUTDOWN, {});
        else if (_isHalted)
            finish(-EPIPE, {});
        else if (const Packet packet = _reading.empty() ? Packet() : _accessory->send(); !packet.empty())
            finish(0, packet);
        if (_finished.empty())
            return _accessory ? EAGAIN : ENODEV;
        umockdev_ioctl_data_set_ptr(follow(argument, 0, sizeof(void*)).get(), 0,
                                    _finished.front().request.get());
        _finished.pop_front();
        return 0;
    }

    static constexpr unsigned char USB_DIR_IN = 0x80;

    UMockdevTestbed* const _testbed = umockdev_testbed_new();
    UMockdevIoctlBase* const _kernel = umockdev_ioctl_base_new();
    std::mutex _mutex;
    std::optional<SimulatedAccessory> _accessory;
    bool _isHalted = false; // each attachment begins with a halted endpoint
    std::deque<Transfer> _reading;
    std::deque<Transfer> _finished;
};

TEST(UsbDeviceManager, ServesAnAccessoryFromPlugToPlug) {
    EmulatedUsb usb;
    if (!umockdev_in_mock_environment())
        GTEST_SKIP() << "runs under umockdev-wrapper";
    Host host(std::make_unique<UsbDeviceManager>());
    for (int attachment = 0; attachment < 2; ++attachment) {
        usb.plugIn();
        EXPECT_EQ(host.waitForNote(), "streams");
        usb.unplug();
        EXPECT_EQ(host.waitForNote(), "ended");
    }
}

} // namespace
