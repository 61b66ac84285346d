#pragma once

#include <functional>
#include <memory>

class AccessoryCommunicationPimpl;
class TornquilAccessoryDevice;
class TornquilAccessoryDeviceManager;

/// The USB link: a thread that finds an accessory, writes the packets queued for it and reads what it sends.
class AccessoryCommunication {
public:
    /// Called on the link's thread, except that none is called after the destructor.
    struct Callbacks {
        std::function<bool(AccessoryCommunication*, TornquilAccessoryDevice*)> shouldConnectToDevice;
        std::function<void(AccessoryCommunication*, TornquilAccessoryDevice*)> connectionSuccess;
        std::function<void(AccessoryCommunication*, TornquilAccessoryDevice*, int error)> connectionFailed;
        std::function<void(AccessoryCommunication*, TornquilAccessoryDevice*, int error)> connectionEnded;
        std::function<void(AccessoryCommunication*, TornquilAccessoryDevice*, unsigned char* bytes,
                           unsigned length)>
            processDataFromConnection;
        std::function<void(AccessoryCommunication*, TornquilAccessoryDevice*, int tag, int error)> dataSent;
    };

    /// Looks for accessories on the USB.
    AccessoryCommunication();
    explicit AccessoryCommunication(std::unique_ptr<TornquilAccessoryDeviceManager> devices);
    /// Ends the thread.
    virtual ~AccessoryCommunication();
    AccessoryCommunication(const AccessoryCommunication&) = delete;
    AccessoryCommunication& operator=(const AccessoryCommunication&) = delete;

    /// Before the search starts.
    void setCallbacks(Callbacks callbacks);
    void startDeviceSearch();
    /// While set, the link drops an accessory that it holds and looks for none.
    void setDisableDeviceConnect(bool disable);

    /// Queues the buffer itself, to be freed with free(); false for null or length 0.
    virtual bool addDataToSendQueue(void* data, unsigned length, int tag, bool freeWhenDone);

private:
    std::unique_ptr<AccessoryCommunicationPimpl> _pimpl;
};
