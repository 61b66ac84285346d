/*
 * Runs the USB link on one thread that searches for an accessory, serves it until it fails or is
 * no longer wanted, and then searches again. Other threads reach it through a queue under a mutex
 * and an atomic flag; results go back through the callbacks, on the link's own thread. The
 * callbacks are read without a lock, so they have to be set before the search starts.
 */
#include "analyser/accessory/AccessoryCommunication.h"

#include "analyser/accessory/TornquilAccessoryDevice.h"
#include "analyser/accessory/UsbDeviceManager.h"

#include <array>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <set>
#include <thread>
#include <utility>

class AccessoryCommunicationPimpl {
public:
    AccessoryCommunicationPimpl(AccessoryCommunication* link,
                                std::unique_ptr<TornquilAccessoryDeviceManager> devices)
        : _link(link), _devices(std::move(devices)) {}

    AccessoryCommunication::Callbacks callbacks;
    std::atomic<bool> isDisabled = false;

    // A second call does nothing, since the thread is still joinable.
    void start() {
        if (!_thread.joinable())
            _thread = std::jthread([this](const std::stop_token& stop) { run(stop); });
    }

    // The queue owns the buffer through its deleter, so a buffer to be freed is freed even if it
    // is thrown away unsent. Otherwise the deleter does nothing, and the caller must keep the
    // buffer alive until the link is done with it.
    void enqueue(void* data, unsigned length, int tag, bool freeWhenDone) {
        const std::scoped_lock lock(_queueMutex);
        _queue.push_back({{data, freeWhenDone ? std::free : [](void*) {}}, length, tag});
    }

private:
    struct Item {
        std::unique_ptr<void, void (*)(void*)> data;
        unsigned length;
        int tag;
    };

    void run(const std::stop_token& stop) {
        constexpr std::chrono::milliseconds SEARCH_PERIOD(200);
        while (!stop.stop_requested()) {
            if (const auto device = isDisabled ? nullptr : findDevice())
                serve(*device, stop);
            std::this_thread::sleep_for(SEARCH_PERIOD);
        }
    }

    // Offers each attached device that has not failed to the callback until one is accepted. The
    // set of failures is rebuilt from what is still attached: with 4 and 7 failed and 7 and 9
    // listed, 4 is forgotten, 7 is skipped and 9 may be taken.
    std::unique_ptr<TornquilAccessoryDevice> findDevice() {
        std::unique_ptr<TornquilAccessoryDevice> found;
        std::set<int> stillAttached;
        for (auto& device : _devices->findDevices()) {
            const int attachment = device->getAttachmentID();
            if (_failedAttachments.contains(attachment))
                stillAttached.insert(attachment);
            else if (!found && callbacks.shouldConnectToDevice(_link, device.get()))
                found = std::move(device);
        }
        _failedAttachments = std::move(stillAttached);
        return found;
    }

    void serve(TornquilAccessoryDevice& device, const std::stop_token& stop) {
        if (const int error = device.open()) {
            // Asked again and again, it would keep the demo from playing.
            _failedAttachments.insert(device.getAttachmentID());
            callbacks.connectionFailed(_link, &device, error);
            return;
        }
        // Emptied before connectionSuccess, so that packets queued from within that callback are
        // kept.
        takeQueue(); // what was meant for the accessory before
        callbacks.connectionSuccess(_link, &device);
        // Stays 0 when the connection ends because of the disable flag or a stop request.
        int error = 0;
        while (error == 0 && !isDisabled && !stop.stop_requested()) {
            error = send(device, stop);
            if (error == 0)
                error = receive(device);
        }
        device.close();
        callbacks.connectionEnded(_link, &device, error);
    }

    // Takes the whole queue in one step, so that no write happens under the mutex and others can
    // go on queueing meanwhile.
    std::deque<Item> takeQueue() {
        const std::scoped_lock lock(_queueMutex);
        return std::exchange(_queue, {});
    }

    // A timeout is reported through dataSent, but the item is not sent again and the connection
    // goes on. Items left over after another error or a stop are freed without a call to dataSent.
    int send(TornquilAccessoryDevice& device, const std::stop_token& stop) {
        for (const Item& item : takeQueue()) {
            if (isDisabled || stop.stop_requested()) // each can take a second when nobody listens
                return 0;
            const int error = device.write(static_cast<unsigned char*>(item.data.get()), item.length);
            callbacks.dataSent(_link, &device, item.tag, error);
            if (error != 0 && error != TornquilAccessoryDevice::TIMEOUT)
                return error;
        }
        return 0;
    }

    int receive(TornquilAccessoryDevice& device) {
        unsigned length = 0;
        const int error = device.read(_received.data(), _received.size(), &length);
        // Bytes can arrive together with an error, so they are passed on before the error is
        // looked at. They are valid during the callback only; the next read overwrites them.
        if (length > 0)
            callbacks.processDataFromConnection(_link, &device, _received.data(), length);
        return error == TornquilAccessoryDevice::TIMEOUT ? 0 : error;
    }

    AccessoryCommunication* const _link;
    const std::unique_ptr<TornquilAccessoryDeviceManager> _devices;
    // Used by the link's thread alone, hence without the mutex.
    std::set<int> _failedAttachments;
    std::array<unsigned char, 20000> _received;
    std::mutex _queueMutex;
    std::deque<Item> _queue;
    std::jthread _thread; // ends before what it uses
};

AccessoryCommunication::AccessoryCommunication()
    : AccessoryCommunication(std::make_unique<UsbDeviceManager>()) {}

AccessoryCommunication::AccessoryCommunication(std::unique_ptr<TornquilAccessoryDeviceManager> devices)
    : _pimpl(std::make_unique<AccessoryCommunicationPimpl>(this, std::move(devices))) {}

// Stands here because the implementation class is complete only in this file. Destroying its
// std::jthread requests a stop and joins, and connectionEnded may still be called during that
// wait.
AccessoryCommunication::~AccessoryCommunication() = default;

void AccessoryCommunication::setCallbacks(Callbacks callbacks) {
    _pimpl->callbacks = std::move(callbacks);
}

void AccessoryCommunication::startDeviceSearch() {
    _pimpl->start();
}

void AccessoryCommunication::setDisableDeviceConnect(bool disable) {
    _pimpl->isDisabled = disable;
}

// After false the buffer still belongs to the caller.
bool AccessoryCommunication::addDataToSendQueue(void* data, unsigned length, int tag, bool freeWhenDone) {
    if (!data || length == 0)
        return false;
    _pimpl->enqueue(data, length, tag, freeWhenDone);
    return true;
}
