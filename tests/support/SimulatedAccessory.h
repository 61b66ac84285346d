#pragma once

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/TornquilAccessoryDevice.h"

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

/// An accessory of any generation: answers every request as a real one would, and streams what it is asked
/// for.
class SimulatedAccessory {
public:
    explicit SimulatedAccessory(std::uint8_t product);

    void receive(const Packet& request);
    /// The next packet for the host; empty while there is none.
    Packet send();

    AccessoryInfo info;
    float batteryVolts = 4.9f;
    std::vector<Packet> requests; // received so far

private:
    void queueMeasurement(AccessoryProtocolCommand kind);

    const std::unique_ptr<AccessoryProtocol> _protocol;
    std::deque<Packet> _packets;
    AccessoryProtocolRssiDataSource _source = AccessoryProtocolRssiDataSource::Band2p4GHz;
    std::optional<AccessoryProtocolCommand> _stream; // what it measures on and on
};

/// A bus with one socket, for an AccessoryCommunication that it outlives. Any thread may plug and unplug.
class SimulatedBus {
public:
    std::unique_ptr<TornquilAccessoryDeviceManager> makeManager();

    void plugIn(std::uint8_t product, bool opens = true);
    /// The link still gets half a packet.
    void unplug();
    /// Returns what the function makes of the accessory that is plugged in, which does nothing meanwhile.
    template <class Function>
    auto withAccessory(Function function) {
        const std::scoped_lock lock(_mutex);
        return function(_accessory.value());
    }

private:
    class Manager;
    class Device;

    std::mutex _mutex;
    std::optional<SimulatedAccessory> _accessory;
    int _attachments = 0;
    bool _opens = true;
};
