#pragma once

#include "analyser/accessory/TornquilAccessoryDevice.h"

struct libusb_context;

/// Everything on the USB.
class UsbDeviceManager : public TornquilAccessoryDeviceManager {
public:
    UsbDeviceManager();
    /// The devices it found must be gone.
    ~UsbDeviceManager() override;

    std::vector<std::unique_ptr<TornquilAccessoryDevice>> findDevices() override;

private:
    libusb_context* _context = nullptr;
};
