/*
 * Plays an accessory and the USB bus it hangs on. What the program writes to a Device goes to
 * receive, which queues replies; each read takes one packet from send, which makes up measurements
 * while a stream is on and the queue is empty. The Manager finds a Device only while something is
 * plugged in. Reads, writes and plugging hold the mutex of the bus, because they may come from
 * different threads. Manager and Device refer to the bus, so it must outlive them.
 */
#include "tests/support/SimulatedAccessory.h"

#include "analyser/accessory/Challenge.h"
#include "analyser/accessory/DiscoverReply.h"
#include "analyser/state/AccessPoint.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>

using Command = AccessoryProtocolCommand;
using Source = AccessoryProtocolRssiDataSource;

namespace {

constexpr Challenge CHALLENGE = {3, 1, 4, 1, 5, 9, 2, 6};

AccessPoint makeAccessPoint() {
    AccessPoint accessPoint;
    accessPoint.bssid = {2, 0, 0, 0, 0, 1};
    accessPoint.phyFlags = AccessPoint::PHY_N;
    accessPoint.channel = 6;
    accessPoint.rssi = -50;
    return accessPoint;
}

} // namespace

SimulatedAccessory::SimulatedAccessory(std::uint8_t product) : _protocol(AccessoryProtocol::create(product)) {
    info.setProduct(product);
    info.supports900MHz = info.supportsSub1GHz;
    // A level is the code times the first number plus the second. The third is the lowest code of
    // a sweep: 20 * 0.5 - 110 = -100 dBm, and code 255 gives 17.5 dBm.
    for (const auto band : {AccessoryInfo::INDEX_SUB1GHZ, AccessoryInfo::INDEX_2P4GHZ,
                            AccessoryInfo::INDEX_5GHZ, AccessoryInfo::INDEX_6GHZ})
        info.setBandCalibration(band, {0.5f, -110.0f, 20});
    info.setPowerCalibration({0.25f, -60.0f});
}

void SimulatedAccessory::receive(const Packet& request) {
    requests.push_back(request);
    const Command command = Command(request.at(2));
    switch (command) {
    case Command::DiscoverReply: {
        DiscoverReply reply;
        reply.info = info;
        reply.challenge = CHALLENGE;
        _packets.push_back(reply.encode());
        break;
    }
    case Command::ChallengeVerdict: {
        // The answer starts at byte 3, after the command byte. Comparing with both ends makes an
        // answer of the wrong length fail too.
        const ChallengeAnswer answer = answerChallenge(CHALLENGE);
        _packets.push_back(makeChallengeVerdict(
            std::equal(request.begin() + 3, request.end(), answer.begin(), answer.end())));
        break;
    }
    case Command::SettingsEcho:
        // Later sweeps are made for this source, so the settings have to arrive before the sweep
        // they are meant for.
        _source = Source(request.at(4));
        _packets.push_back(makeSettingsEcho());
        break;
    case Command::Status:
        _packets.push_back(makeStatus(batteryVolts));
        break;
    case Command::Spectrum:
    case Command::Power:
        // A polled accessory queues one measurement for each request. Any other only notes what to
        // stream, and send makes the packets; a new request replaces the former stream, so sweeps
        // and power samples never run together.
        if (info.polledData) {
            queueMeasurement(command);
            break;
        }
        if (command == Command::Spectrum)
            _packets.push_back(makeStartAcknowledgement());
        _stream = command;
        break;
    case Command::DataStopEcho:
        _stream.reset();
        // The whole queue is replaced: measurements not yet sent are dropped and the echo is the
        // next packet out.
        _packets = {makeDataStopEcho()};
        break;
    case Command::AccessPointReport: {
        AccessPoint accessPoint = makeAccessPoint();
        _packets.push_back(makeAccessPointReport(true, false, {}));
        _packets.push_back(makeAccessPointReport(false, true, {&accessPoint}));
        break;
    }
    }
}

Packet SimulatedAccessory::send() {
    // A new measurement is made only when the queue has run dry, so replies wait at most for the
    // rest of the current one.
    if (_packets.empty() && _stream)
        queueMeasurement(*_stream);
    if (_packets.empty())
        return {};
    Packet packet = std::move(_packets.front());
    _packets.pop_front();
    return packet;
}

void SimulatedAccessory::queueMeasurement(Command kind) {
    const Generation& generation = _protocol->getGeneration();
    const bool isPower = kind == Command::Power;
    const unsigned packets = isPower ? _protocol->maxPowerPacketsSequenceLength()
                                     : _protocol->maxRssiPacketsSequenceLength(_source);
    for (unsigned index = 0; index < packets; ++index) {
        Packet codes(1000);
        // Neighbouring values are spread over the packets: with 4 packets, code 2 of packet 1 is
        // value 1 + 2 * 4 = 9 and becomes 49. Codes stay between 40 and 189, a ramp that repeats
        // every 150 values.
        for (unsigned i = 0; i < codes.size(); ++i)
            codes[i] = static_cast<std::uint8_t>(40 + (index + i * packets) % 150);
        _packets.push_back(isPower ? makePowerPacket(generation, true, index, codes)
                                   : makeSpectrumPacket(generation, _source, index, codes));
    }
}

class SimulatedBus::Device : public TornquilAccessoryDevice {
public:
    Device(SimulatedBus& bus, int attachment, int product)
        : _bus(bus), _attachment(attachment), _product(product) {}

    int getVendorID() const override { return VENDOR_ID; }
    /// The two oldest generations have no USB id that is accepted; it is their reply that tells who they are.
    int getProductID() const override { return std::max(_product, 7); }
    int getAttachmentID() const override { return _attachment; }

    int open() override {
        const std::scoped_lock lock(_bus._mutex);
        return isAttached() && _bus._opens ? 0 : FAILED;
    }
    void close() override {}

    int write(const unsigned char* bytes, unsigned length) override {
        const std::scoped_lock lock(_bus._mutex);
        if (!isAttached())
            return DISCONNECTED;
        _bus._accessory->receive({bytes, bytes + length});
        return 0;
    }

    int read(unsigned char* bytes, unsigned, unsigned* length) override {
        // Sleeps before taking the lock, so that a loop of reads leaves the bus free for other
        // threads.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const std::scoped_lock lock(_bus._mutex);
        // A read after unplugging still delivers the first half of the last packet along with the
        // error, as if the cable was pulled in the middle of it; nothing when no packet was read
        // before.
        if (!isAttached()) {
            *length = static_cast<unsigned>(_last.size() / 2);
            std::copy_n(_last.begin(), *length, bytes);
            return DISCONNECTED;
        }
        const Packet packet = _bus._accessory->send();
        std::copy(packet.begin(), packet.end(), bytes);
        *length = static_cast<unsigned>(packet.size());
        if (packet.empty())
            return TIMEOUT;
        _last = packet;
        return 0;
    }

private:
    // The number tells an old Device from a new one: after unplugging and plugging in again the
    // count goes from 1 to 2, and a Device made for 1 stays disconnected although an accessory is
    // there.
    bool isAttached() const { return _bus._accessory && _bus._attachments == _attachment; }

    SimulatedBus& _bus;
    const int _attachment;
    const int _product;
    Packet _last;
};

class SimulatedBus::Manager : public TornquilAccessoryDeviceManager {
public:
    explicit Manager(SimulatedBus& bus) : _bus(bus) {}

    std::vector<std::unique_ptr<TornquilAccessoryDevice>> findDevices() override {
        const std::scoped_lock lock(_bus._mutex);
        std::vector<std::unique_ptr<TornquilAccessoryDevice>> found;
        if (_bus._accessory)
            found.push_back(
                std::make_unique<Device>(_bus, _bus._attachments, _bus._accessory->info.productId));
        return found;
    }

private:
    SimulatedBus& _bus;
};

std::unique_ptr<TornquilAccessoryDeviceManager> SimulatedBus::makeManager() {
    return std::make_unique<Manager>(*this);
}

void SimulatedBus::plugIn(std::uint8_t product, bool opens) {
    const std::scoped_lock lock(_mutex);
    // Always a new accessory, with no requests, replies or stream left from the one before.
    _accessory.emplace(product);
    ++_attachments;
    _opens = opens;
}

void SimulatedBus::unplug() {
    const std::scoped_lock lock(_mutex);
    _accessory.reset();
}
