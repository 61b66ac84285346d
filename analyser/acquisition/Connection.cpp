#include "analyser/acquisition/Connection.h"

#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <utility>

std::int64_t Connection::getTime() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

Connection::Connection(std::function<void()> reloadDisplay) : _reloadDisplay(std::move(reloadDisplay)) {}

// Stages

Connection::Stage Connection::getStage() const {
    std::scoped_lock lock(_mutex);
    return _stage;
}

void Connection::setStage(Stage stage, const StreamStart& start) {
    std::scoped_lock lock(_mutex);
    _stage = stage;
    if (stage == Stage::SendDiscover)
        _start = start;
}

bool Connection::advance(Stage from, Stage to) {
    std::scoped_lock lock(_mutex);
    if (_stage != from)
        return false;
    _stage = to;
    return true;
}

bool Connection::accept(Stage from) {
    std::scoped_lock lock(_mutex);
    if (_stage != from)
        return false;
    _stage = Stage::SendSettings;
    _start.fromSettings = true;
    _isFresh = true;
    return true;
}

// Requests

/// Caller holds the mutex.
void Connection::remember(const StreamStart& start) {
    _start.fromSettings |= start.fromSettings;
    _start.scanFirst |= start.scanFirst;
    if (start.fromSettings && start.clearData) {
        _start.clearData = true;
        _start.keepAccessPoints = start.keepAccessPoints;
    }
    if (start.scanFirst)
        ssidMode = true;
}

void Connection::pause() {
    std::scoped_lock lock(_mutex);
    if (_stage < Stage::SendSettings)
        return;
    _stage = Stage::SendDataStop;
}

void Connection::resume(const StreamStart& start) {
    std::scoped_lock lock(_mutex);
    if (_stage < Stage::SendSettings)
        return;
    remember(start);
    _stage = _start.fromSettings ? Stage::SendSettings : Stage::SendDataRequests;
}

void Connection::restart(const StreamStart& start) {
    std::scoped_lock lock(_mutex);
    if (_stage < Stage::SendSettings)
        return;
    remember(start);
    _stage = Stage::SendDataStop;
}

void Connection::switchMode(bool toScan, const char* reason) {
    engine::log("%s", reason);
    ssidMode = toScan;
    restart({});
}

void Connection::startDueScan(std::int64_t now) {
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    const float interval = settings.ssidRefreshRate;
    // A display without access points has the interval begin anew.
    if (settings.enableSSID && settings.displayMode == SpectrumSettings::MODE_WATERFALL)
        scanStartTime = now;
    if (!wantsScans())
        return;
    if (interval <= 0) {
        switchMode(true, "Switch to SSID request mode (always)");
    } else if (now >= scanStartTime + 1000 * static_cast<std::int64_t>(interval)) {
        engine::log("last ssid Request: %lld , currentTimeStamp: %lld", static_cast<long long>(scanStartTime),
                    static_cast<long long>(now));
        scanStartTime = now;
        switchMode(true, "Switch to SSID request mode");
    }
}

void Connection::restartStopped() {
    const Stage requests = getRequestStage();
    const bool isHeld = AppState::sharedInstance()->misc.isDataHeld();
    std::scoped_lock lock(_mutex);
    if (_stage != Stage::Stopped)
        return;
    if (_start.fromSettings)
        _stage = Stage::SendSettings;
    else if (!isHeld)
        _stage = requests;
}

// Settings

void Connection::acknowledgeSettings() {
    std::scoped_lock lock(_mutex);
    const bool isUnasked = _stage > Stage::WaitSettingsAck && !_start.fromSettings;
    if (_stage == Stage::WaitSettingsAck || isUnasked)
        _stage = Stage::SettingsAcknowledged;
}

void Connection::applySettings(std::int64_t now) {
    StreamStart start;
    {
        std::scoped_lock lock(_mutex);
        if (_stage != Stage::SettingsAcknowledged)
            return;
        start = std::exchange(_start, {});
    }
    AppState& state = *AppState::sharedInstance();
    state.liveDatabase->updateAppState(true);
    if (start.clearData) {
        _reloadDisplay();
        clearData(start.keepAccessPoints);
    }

    const bool isScanDue =
        std::exchange(_isFresh, false) || start.scanFirst || state.spectrumSettings.ssidRefreshRate == 0.0f;
    const bool scansFirst = isScanDue && wantsScans();
    {
        std::scoped_lock lock(_mutex);
        if (_stage != Stage::SettingsAcknowledged) { // a newer request has come meanwhile
            _start.scanFirst |= scansFirst;
            return;
        }
        ssidMode = scansFirst;
        scanStartTime = now;
    }
    advance(Stage::SettingsAcknowledged, getRequestStage());
}

void Connection::clearData(bool keepAccessPoints) {
    AppState& state = *AppState::sharedInstance();
    state.liveDatabase->addClearWaveFormsEvent();
    AppState::DataLock lock;
    if (state.misc.isPlaybackMode)
        return;
    state.clearAllData(keepAccessPoints);
    state.resetRssiLimits();
    for (const AccessPoint* accessPoint : state.accessPoints) {
        if (state.isInDisplayedBand(*accessPoint))
            state.raiseRssiLimit(accessPoint->rssi);
    }
}

bool Connection::wantsScans() const {
    const AppState& state = *AppState::sharedInstance();
    return state.commonSettings.spectrumMode && state.spectrumSettings.enableSSID &&
           state.spectrumSettings.displayMode != SpectrumSettings::MODE_WATERFALL &&
           getProtocol()->supportSSID();
}

Connection::Stage Connection::getRequestStage() const {
    return ssidMode && AppState::sharedInstance()->getAccessoryInfo().supportsStatus
               ? Stage::SendStatusRequest
               : Stage::SendDataRequests;
}

// Link

std::shared_ptr<const AccessoryProtocol> Connection::getProtocol() const {
    std::scoped_lock lock(_mutex);
    return _protocol;
}

void Connection::setProtocol(std::shared_ptr<const AccessoryProtocol> protocol) {
    std::scoped_lock lock(_mutex);
    _protocol = std::move(protocol);
}

void Connection::send(const Packet& packet, int tag) {
    AccessoryCommunication* receiver = link;
    void* data = receiver ? std::malloc(packet.size()) : nullptr;
    if (!data)
        return;
    std::memcpy(data, packet.data(), packet.size());
    if (!receiver->addDataToSendQueue(data, static_cast<unsigned>(packet.size()), tag, true))
        std::free(data);
}
