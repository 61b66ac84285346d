#pragma once

#include "analyser/analytics/TcpClient.h"

#include <array>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <thread>

/// Gathers usage counters while an accessory is connected and sends them to the maker's server. Nothing in a
/// packet names a person or a network.
class Analytics {
public:
    static Analytics* getInstance();

    /// Nothing is ever sent without a host.
    Analytics(std::string host, int port);
    ~Analytics();
    Analytics(const Analytics&) = delete;
    Analytics& operator=(const Analytics&) = delete;

    /// A packet every minute and a sending every hour from now on; with sendNow also at once.
    void startAcquisition(bool sendNow);
    /// Queues a packet now, while the acquisition runs.
    void forceAcquire();
    /// Stores what was not sent. Does not wait for a sending.
    void stopAcquisition();
    /// Stops, and returns when the thread has ended.
    void endThread();

private:
    using Clock = std::chrono::steady_clock;
    using Packet = std::array<std::uint8_t, 80>;
    enum Reason : std::uint8_t { REASON_CONNECTED, REASON_MINUTE, REASON_FORCED };

    static Packet makePacket(Reason reason);

    void run();
    void queuePacket(Reason reason);
    void sendQueue(std::unique_lock<std::mutex>& lock);
    void loadQueue();
    void storeQueue();

    const std::string _host;
    const int _port;
    TcpClient _client;
    std::thread _thread;

    std::mutex _mutex; // guards the rest
    std::condition_variable _wake;
    std::deque<Packet> _queue; // not yet sent, oldest first
    bool _active = false;
    bool _ending = false;
    Reason _nextReason = REASON_MINUTE;
    Clock::time_point _nextPacket;
    Clock::time_point _nextSending;
};
