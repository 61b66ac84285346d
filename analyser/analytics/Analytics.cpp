/*
 * Collects usage counters into packets of fixed size and sends them over TCP from one background
 * thread. The first start loads the packets stored earlier and launches the thread, which sleeps
 * until the next packet or sending is due. Stopping only marks the acquisition inactive and stores
 * the queue; endThread also ends the thread. The mutex guards queue and schedule, and is released
 * while the state is read and while the network is in use.
 */
#include "analyser/analytics/Analytics.h"

#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "engine/files/UserDefault.h"

#include <boost/uuid/string_generator.hpp>

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr int SERVER_PORT = 13335;
constexpr std::uint8_t PACKET_FORMAT = 7;
constexpr std::size_t MOST_PACKETS = 1440; // a day of them
constexpr auto PACKET_INTERVAL = 1min;
constexpr auto SENDING_INTERVAL = 1h;
constexpr const char* QUEUE_KEY = "analytics_queue";

} // namespace

Analytics* Analytics::getInstance() {
    // Never deleted, so it stays usable while other static objects are destroyed at exit. Its
    // destructor therefore does not run, and only a call of endThread joins the thread.
    static Analytics& instance = *new Analytics(ANALYTICS_HOST, SERVER_PORT);
    return &instance;
}

Analytics::Analytics(std::string host, int port) : _host(std::move(host)), _port(port) {}

Analytics::~Analytics() {
    endThread();
}

void Analytics::startAcquisition(bool sendNow) {
    if (_host.empty())
        return;
    std::scoped_lock lock(_mutex);
    // The thread outlives a stop, so a later start finds it joinable and does not load the stored
    // packets a second time on top of those still queued.
    if (!_thread.joinable()) {
        loadQueue();
        _thread = std::thread(&Analytics::run, this);
    }
    const Clock::time_point now = Clock::now();
    _active = true;
    // Holds for the next timed packet only; run() then goes back to REASON_MINUTE.
    _nextReason = sendNow ? REASON_CONNECTED : REASON_MINUTE;
    _nextPacket = sendNow ? now : now + PACKET_INTERVAL;
    _nextSending = sendNow ? now : now + SENDING_INTERVAL;
    _wake.notify_one();
}

void Analytics::forceAcquire() {
    queuePacket(REASON_FORCED);
}

void Analytics::stopAcquisition() {
    std::scoped_lock lock(_mutex);
    if (!_active)
        return;
    _active = false;
    storeQueue();
}

void Analytics::endThread() {
    stopAcquisition();
    {
        // Set under the lock, so the thread cannot miss the wake-up between its check of the flag
        // and its wait.
        std::scoped_lock lock(_mutex);
        _ending = true;
        _wake.notify_one();
    }
    // Must come before the join, which would otherwise last until a running connection attempt or
    // write had used up its time.
    _client.cancel();
    if (_thread.joinable())
        _thread.join();
}

void Analytics::run() {
    std::unique_lock lock(_mutex);
    while (!_ending) {
        const Clock::time_point now = Clock::now();
        if (!_active) {
            _wake.wait(lock);
        } else if (now >= _nextPacket) {
            // Packets are tested before sendings, so when both are due at once the new packet goes
            // out with that sending.
            const Reason reason = std::exchange(_nextReason, REASON_MINUTE);
            // Counted from now and not from the missed time, so a long sending is not followed by
            // a burst of packets.
            _nextPacket = now + PACKET_INTERVAL;
            // queuePacket takes the mutex itself, and a std::mutex must not be locked twice by one
            // thread.
            lock.unlock();
            queuePacket(reason);
            lock.lock();
        } else if (now >= _nextSending) {
            _nextSending = now + SENDING_INTERVAL;
            sendQueue(lock);
        } else {
            _wake.wait_until(lock, std::min(_nextPacket, _nextSending));
        }
    }
}

void Analytics::queuePacket(Reason reason) {
    // Made before the lock is taken: the state has locks of its own.
    const Packet packet = makePacket(reason);
    std::scoped_lock lock(_mutex);
    // The acquisition may have stopped while the packet was being made.
    if (!_active)
        return;
    _queue.push_back(packet);
    if (_queue.size() > MOST_PACKETS)
        _queue.pop_front();
}

void Analytics::sendQueue(std::unique_lock<std::mutex>& lock) {
    // The lock is held on entry and on return. The first failure ends the loop and leaves the rest
    // queued for the next sending.
    for (bool sent = true; sent && !_queue.empty();) {
        // A copy, because the queue can change while the lock is released.
        const Packet packet = _queue.front();
        lock.unlock();
        sent = (_client.isConnected() || _client.connect(_host, _port)) &&
               _client.send(packet.data(), packet.size());
        lock.lock();
        // A full queue may have dropped it meanwhile.
        if (sent && _queue.front() == packet)
            _queue.pop_front();
    }
    _client.disconnect();
    // A stop during the sending stored packets that have gone out since; storing again keeps them
    // from being sent twice after a restart.
    if (!_active)
        storeQueue();
}

Analytics::Packet Analytics::makePacket(Reason reason) {
    AppState* state = AppState::sharedInstance();
    const AccessoryInfo accessory = state->getAccessoryInfo();
    const AnalyticsState_v7& counters = state->analyticsState;
    const SpectrumSettings& spectrum = state->spectrumSettings;
    const auto byte = [](auto value) { return static_cast<std::uint8_t>(value); };

    ByteWriter bytes;
    // The order and widths of these writes are the packet's layout, starting with its length,
    // which loadQueue checks.
    bytes.put(static_cast<std::uint16_t>(sizeof(Packet)));
    bytes.put(PACKET_FORMAT);
    bytes.put(reason);
    for (const std::uint8_t part : boost::uuids::string_generator()(state->getInstallationUUID()))
        bytes.put(part);
    bytes.put(AppState::getTimestamp());
    bytes.put(state->getFirstDemoRun());
    bytes.put(state->getFirstHardwareConnect());
    for (const std::uint8_t part :
         {accessory.productId, accessory.version, accessory.candidate, accessory.fpgaVersion})
        bytes.put(part);
    for (const auto* counter :
         {&counters.uiActionCount, &counters.singleShotCount, &counters.screenshotCount,
          &counters.configLoadCount, &counters.configSaveCount, &counters.dataLogStartCount,
          &counters.dataLogEmailCount, &counters.clearCount, &counters.referenceGrabCount})
        bytes.put(counter->get());
    bytes.put(byte(state->commonSettings.spectrumMode.get()));
    bytes.put(byte(spectrum.displayMode.get()));
    bytes.put(byte(spectrum.frequencyBand.get()));
    bytes.put(byte(spectrum.sub1GHzBand.get()));
    for (const auto* guide :
         {&spectrum.channelGuide2p4GHz, &spectrum.channelGuide5GHz, &spectrum.channelGuide6E})
        bytes.put(byte(guide->get()));
    for (const auto& count : spectrum.peakCounts)
        bytes.put(count.get());
    bytes.put(spectrum.horizontalCursorPeakCount.get());
    bytes.put(spectrum.verticalCursorPeakCount.get());

    Packet packet{}; // what is left stays 0
    // The copy checks no bounds: all that was written must fit the 80 bytes.
    std::ranges::copy(bytes.take(), packet.begin());
    return packet;
}

void Analytics::loadQueue() {
    const engine::Data stored = engine::UserDefault::getInstance()->getDataForKey(QUEUE_KEY);
    // An incomplete packet at the end is ignored: 170 bytes give two packets, and 10 bytes are
    // left out.
    const std::size_t size = std::min<std::size_t>(stored.getSize(), MOST_PACKETS * sizeof(Packet));
    for (std::size_t position = 0; position + sizeof(Packet) <= size; position += sizeof(Packet)) {
        Packet packet;
        std::copy_n(stored.getBytes() + position, sizeof(Packet), packet.begin());
        // The length 80 as makePacket wrote it, low byte first; entries that start otherwise are
        // dropped.
        if (packet[0] == sizeof(Packet) && packet[1] == 0)
            _queue.push_back(packet);
    }
}

void Analytics::storeQueue() {
    std::vector<std::uint8_t> bytes;
    for (const Packet& packet : _queue)
        bytes.insert(bytes.end(), packet.begin(), packet.end());
    engine::Data data;
    // An empty queue is stored as empty data, which replaces the packets of an earlier store.
    if (!bytes.empty())
        data.copy(bytes.data(), static_cast<std::int64_t>(bytes.size()));
    engine::UserDefault* store = engine::UserDefault::getInstance();
    store->setDataForKey(QUEUE_KEY, data);
    store->flush();
}
