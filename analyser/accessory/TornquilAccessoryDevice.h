#pragma once

#include <memory>
#include <string>
#include <vector>

/// An accessory at the end of a cable. Transfers return 0 or an error; any error but TIMEOUT ends the
/// connection.
class TornquilAccessoryDevice {
public:
    enum Error { TIMEOUT = -1, DISCONNECTED = -2, FAILED = -3 };

    static const int VENDOR_ID; // of the accessory family
    static const int PARTNER_VENDOR_ID;
    static const int PARTNER_PRODUCT_ID;

    virtual ~TornquilAccessoryDevice() = default;

    virtual int getVendorID() const = 0;
    virtual int getProductID() const = 0;
    /// Whether it speaks through the host's accessory framework, and the protocols it names there.
    virtual bool isEAAccessoryObject() const { return false; }
    virtual std::vector<std::string> getEAAccessoryProtocols() const { return {}; }

    /// Differs from plugging in to plugging in.
    virtual int getAttachmentID() const = 0;

    virtual int open() = 0;
    virtual void close() = 0;
    virtual int write(const unsigned char* bytes, unsigned length) = 0;
    /// Waits a moment at most. What was read counts even when the result is an error.
    virtual int read(unsigned char* bytes, unsigned capacity, unsigned* length) = 0;
};

/// Finds what is plugged in.
class TornquilAccessoryDeviceManager {
public:
    virtual ~TornquilAccessoryDeviceManager() = default;

    virtual std::vector<std::unique_ptr<TornquilAccessoryDevice>> findDevices() = 0;
};
