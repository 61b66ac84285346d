#pragma once

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/state/Shared.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

/// The connection to an accessory, or to the one that the demo simulates: how far it has come, and what its
/// threads must know of it. Whoever moves it on names the stage that is left, so that nothing another thread
/// has asked for meanwhile gets lost.
class Connection {
public:
    using Stage = AccessoryCommunicationDelegate::Stage;

    /// Milliseconds of a clock that nobody sets.
    static std::int64_t getTime();

    /// The function has everything on show read again.
    explicit Connection(std::function<void()> reloadDisplay);

    Stage getStage() const;
    /// SendDiscover begins the connection anew, and the first stream with what is given.
    void setStage(Stage stage, const StreamStart& start = {});
    /// False, and nothing changed, when the connection is in another stage by now.
    bool advance(Stage from, Stage to);
    /// The accessory may stream: its settings are due.
    bool accept(Stage from);

    // Requests for the stream; without effect before the accessory was accepted
    void pause();
    void resume(const StreamStart& start);
    void restart(const StreamStart& start);
    /// Turns from measuring to a scan for access points or back.
    void switchMode(bool toScan, const char* reason);
    /// Scans again when the user's interval has passed.
    void startDueScan(std::int64_t now);
    /// Leaves the stage Stopped when settings are due, or data are wanted.
    void restartStopped();

    /// Counts unless newer settings are due.
    void acknowledgeSettings();
    /// Prepares recording and display for what is measured under the acknowledged settings.
    void applySettings(std::int64_t now);

    /// Whether the accessory hears access points and the user wants to see them.
    bool wantsScans() const;
    /// Where the requests for data begin: before a scan the accessory is asked for its status.
    Stage getRequestStage() const;

    /// Of the last accessory that was recognised; null before the first.
    std::shared_ptr<const AccessoryProtocol> getProtocol() const;
    void setProtocol(std::shared_ptr<const AccessoryProtocol> protocol);

    /// Does nothing without a link. Tags only label packets in the log.
    void send(const Packet& packet, int tag);

    std::atomic<AccessoryCommunication*> link = nullptr; // null while no accessory is connected

    Shared<bool> ssidMode;                      // scans for access points; else it measures
    Shared<std::int64_t> lastSSIDPacketTime;    // 0: no report in this scan; times are those of getTime
    Shared<std::int64_t> lastStatusRequestTime; // 0: ask at the next chance
    std::int64_t scanStartTime = 0;             // acquisition thread only

private:
    void remember(const StreamStart& start);
    void clearData(bool keepAccessPoints);

    const std::function<void()> _reloadDisplay;
    bool _isFresh = false; // no settings were acknowledged yet; acquisition thread only

    mutable std::mutex _mutex; // guards the rest; innermost
    Stage _stage = Stage::WaitDiscover;
    StreamStart _start; // what was asked for and has not happened yet
    std::shared_ptr<const AccessoryProtocol> _protocol;
};
