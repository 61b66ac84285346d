/*
 * Drives a real accessory through the stages that Connection holds: discovery, a challenge if the
 * model requires one, settings, status and data. A pass reads the stage once, supervises scans,
 * polls the status when it is due and then does what the stage asks. Requests go out here, but the
 * answers arrive through the packet intake, which moves the stage on; an overdue answer sends it
 * back to the stage that asks. Models that cannot sweep and scan at once alternate between two
 * modes, and superviseScans decides when to change over.
 */
#include "analyser/acquisition/LiveAccessory.h"

#include "analyser/accessory/AccessoryProtocol.h"
#include "analyser/acquisition/Request.h"
#include "analyser/analytics/Analytics.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"

#include <utility>

using engine::log;
using Settings = SpectrumSettings;

namespace {

constexpr int ANSWER_PASSES = 50; // 5 s
// Data is overdue after 1.5 s, or 2.5 s when the scan request is repeated.
constexpr int DATA_PASSES = 15;
constexpr int SCAN_REPETITION_DELAY = 1000; // ms

/// Labels of packets in the log.
enum Tag { TAG_CONTROL = 1, TAG_SETTINGS, TAG_DATA, TAG_REPETITION = 5 };

Packet buildStatusRequest(const AccessoryProtocol& protocol) {
    return buildRequest(protocol, "Status packet", protocol.getMaxStatusPacketSize(),
                        &AccessoryProtocol::createStatusPacket);
}

} // namespace

void LiveAccessory::pass(std::int64_t now) {
    // First the stage: the others are there before it says so.
    const Stage stage = _connection.getStage();
    // Fetched anew at each pass, as a new discovery can replace them; the shared pointer keeps the
    // protocol alive until the pass is over.
    _protocol = _connection.getProtocol();
    _info = AppState::sharedInstance()->getAccessoryInfo();
    if (stage == Stage::WaitFirstData || stage == Stage::Streaming)
        superviseScans(now);
    // This relies on the order of the stages: from SendSettings on the status may be asked for,
    // even while another answer is awaited.
    if (stage >= Stage::SendSettings)
        pollStatus(now);
    step(stage, now);
}

// Stages

void LiveAccessory::step(Stage stage, std::int64_t now) {
    switch (stage) {
    case Stage::SendDiscover: {
        Packet request(3);
        AccessoryProtocol::createDiscoverPacket(request.data(), static_cast<unsigned>(request.size()));
        // Leftovers of an earlier run would do harm: an outstanding scan holds back the status
        // polls, and a due repetition would send a scan request that nobody asked for.
        _isScanOutstanding = false;
        _scanRepetitionTime = 0;
        _connection.lastStatusRequestTime = 0;
        return ask(request, TAG_CONTROL, stage, Stage::WaitDiscover);
    }
    case Stage::WaitDiscover:
        return awaitAnswer(stage, Stage::SendDiscover);
    case Stage::DiscoverReceived:
        // Set at each discovery and used up by the first data request in power mode.
        _needsSweepBeforePower = _info.productId == AccessoryInfo::FIRST_GENERATION;
        if (!_info.challengeRequired)
            return accept(stage);
        _connection.advance(stage, Stage::SendChallengeResponse);
        return;

    case Stage::SendChallengeResponse:
        return ask(buildRequest(*_protocol, "Challenge Response",
                                _protocol->getMaxChallengeResponsePacketSize(),
                                &AccessoryProtocol::createChallengeResponsePacket),
                   TAG_SETTINGS, stage, Stage::WaitChallengeResult);
    case Stage::WaitChallengeResult:
        return awaitAnswer(stage, Stage::SendChallengeResponse);
    case Stage::ChallengeAccepted:
        return accept(stage);
    case Stage::ChallengeRejected:
        _connection.advance(stage, Stage::SendDiscover);
        return;

    case Stage::SendSettings:
        // Built from the state on every try, so a repetition carries what the user has set by
        // then.
        return ask(buildRequest(*_protocol, "settings packet", _protocol->getMaxSettingPacketSize(),
                                &AccessoryProtocol::createSettingsPacket, AppState::sharedInstance()),
                   TAG_SETTINGS, stage, Stage::WaitSettingsAck);
    case Stage::WaitSettingsAck:
        return awaitAnswer(stage, Stage::SendSettings);
    case Stage::SettingsAcknowledged:
        return _connection.applySettings(now);

    case Stage::SendStatusRequest:
        log("Sending Status packet after settings.");
        // Noted here too, so that pollStatus doesn't ask again within its period.
        _connection.lastStatusRequestTime = now;
        return ask(buildStatusRequest(*_protocol), TAG_SETTINGS, stage, Stage::WaitStatus);
    case Stage::WaitStatus:
        return awaitAnswer(stage, Stage::SendStatusRequest);
    case Stage::StatusReceived:
        _connection.advance(stage, Stage::SendDataRequests);
        return;

    case Stage::SendDataRequests:
        return requestData(now);
    case Stage::WaitFirstData:
        return awaitAnswer(stage, _connection.getRequestStage());
    case Stage::Streaming:
        return;

    case Stage::SendDataStop:
        return stop();
    case Stage::WaitDataStopAck:
        return awaitAnswer(stage, Stage::SendDataStop);
    case Stage::Stopped:
        return _connection.restartStopped();
    }
}

void LiveAccessory::ask(const Packet& request, int tag, Stage from, Stage to) {
    // When no request could be built the stage stays, and the next pass tries again. The stage
    // moves before the request is sent, because the intake would ignore a discover reply that came
    // while it was still SendDiscover.
    if (request.empty() || !_connection.advance(from, to))
        return;
    _passesLeft = ANSWER_PASSES;
    _connection.send(request, tag);
}

void LiveAccessory::awaitAnswer(Stage from, Stage to) {
    // The first call comes one pass after the request and leaves 49 of 50; the fiftieth reaches 0
    // and goes back to ask again. There is no limit to the tries.
    if (--_passesLeft <= 0)
        _connection.advance(from, to);
}

void LiveAccessory::accept(Stage from) {
    if (!_connection.accept(from))
        return;
    AppState::sharedInstance()->misc.connecting = false;
    Analytics::getInstance()->startAcquisition(true);
}

void LiveAccessory::stop() {
    // With the scan no longer outstanding, the status can be polled again.
    AppState::sharedInstance()->misc.ssidScanInProgress = false;
    _isScanOutstanding = false;
    _scanRepetitionTime = 0;
    // One that is asked for each sweep just isn't asked any more.
    if (_protocol->useDataPoll())
        _connection.advance(Stage::SendDataStop, Stage::Stopped);
    else
        ask(buildRequest(*_protocol, "Data Stop packet", _protocol->getMaxDataPacketStopSize(),
                         &AccessoryProtocol::createDataStopPacket),
            TAG_CONTROL, Stage::SendDataStop, Stage::WaitDataStopAck);
}

void LiveAccessory::pollStatus(std::int64_t now) {
    constexpr std::int64_t PERIOD = 10000;
    // A request at 5000 ms makes the next one due at 15000. A scan holds it back until stop or a
    // new discovery clears the flag, even if reports have come in.
    if (!_info.supportsStatus || _isScanOutstanding || now < _connection.lastStatusRequestTime + PERIOD)
        return;
    log("Sending Status packet");
    // No stage waits for this answer. The intake takes it whenever it comes, and a lost one is
    // made up for by the next poll.
    _connection.lastStatusRequestTime = now;
    _connection.send(buildStatusRequest(*_protocol), TAG_SETTINGS);
}

// Data

void LiveAccessory::requestData(std::int64_t now) {
    AppState& state = *AppState::sharedInstance();
    // Held data isn't requested at all; the accessory is told to stop instead.
    if (state.misc.isDataHeld()) {
        _connection.advance(Stage::SendDataRequests, Stage::SendDataStop);
        return;
    }
    const bool isSpectrum = state.commonSettings.spectrumMode;
    // A model that does both at once gets both requests in spectrum mode. Any other gets the scan
    // alone while ssidMode is set and the sweep alone otherwise. In power mode a sweep is
    // requested just once after the discovery of a first generation model.
    const bool isScan = _connection.wantsScans() && (_info.concurrentSSIDAndSpectrum || _connection.ssidMode);
    const bool isSweep = isSpectrum ? !isScan || _info.concurrentSSIDAndSpectrum
                                    : std::exchange(_needsSweepBeforePower, false);

    // The answer can come before the last request is out.
    if (!_protocol->useDataPoll() && !_connection.advance(Stage::SendDataRequests, Stage::WaitFirstData))
        return;
    // With a data poll the stage has stayed at SendDataRequests, so the requests go out again at
    // the next pass.
    _passesLeft = DATA_PASSES;
    state.misc.ssidScanInProgress = isScan;
    if (isScan) {
        _connection.scanStartTime = now;
        // Zero tells superviseScans that this scan has no report yet.
        _connection.lastSSIDPacketTime = 0;
        requestScan(TAG_DATA);
        // The first dual-band generation is to be asked twice.
        if (_info.productId == AccessoryInfo::FIRST_DUAL_BAND) {
            _scanRepetitionTime = now + SCAN_REPETITION_DELAY;
            // The second request goes out 10 passes later, so the wait grows from 15 to 25 passes
            // and still leaves 1.5 s after it.
            _passesLeft += SCAN_REPETITION_DELAY / 100;
        }
    }
    if (isSweep)
        _connection.send(buildRequest(*_protocol, "rssi packet", _protocol->getMaxSpectrumRssiPacketSize(),
                                      &AccessoryProtocol::createSpectrumRssiDataPacket),
                         TAG_DATA);
    if (!isSpectrum && _protocol->supportPowerData())
        _connection.send(buildRequest(*_protocol, "Power Packet packet", _protocol->getMaxPowerPacketSize(),
                                      &AccessoryProtocol::createPowerDataPacket),
                         TAG_DATA);
}

void LiveAccessory::requestScan(int tag) {
    AppState& state = *AppState::sharedInstance();
    // The access points then come from the host's own scanner, and the accessory isn't asked.
    if (state.spectrumSettings.enableInternalSSID)
        return;
    const ChannelZoom zoom = state.getChannelZoom();
    std::vector<unsigned char> channels;
    // This stays for the table, whatever the zoom or band, and for bands that have no case below.
    auto source = AccessoryProtocolSSIDDataSource::BothBands;
    if (state.misc.ssidTableShown) {
        // It lists them all.
    } else if (zoom.channelZoomActive && !zoom.zoomChannels.empty()) {
        // Zoomed channels come before the band; an active zoom with an empty list falls through to
        // the band.
        source = AccessoryProtocolSSIDDataSource::GivenChannels;
        channels.assign(zoom.zoomChannels.begin(), zoom.zoomChannels.end());
    } else if (state.spectrumSettings.frequencyBand == Settings::BAND_2P4GHZ) {
        source = AccessoryProtocolSSIDDataSource::Band2p4GHz;
    } else if (state.spectrumSettings.frequencyBand == Settings::BAND_5GHZ) {
        source = AccessoryProtocolSSIDDataSource::Band5GHz;
    }
    const Packet request = buildRequest(*_protocol, "SSID packet", _protocol->getMaxSSIDPacketSize(),
                                        &AccessoryProtocol::createSSIDDataPacket, source, channels);
    if (request.empty())
        return;
    log(tag == TAG_DATA ? "Sending SSID request" : "Sending SSID request Again");
    // Set just when a request goes out, since it stops the status polls.
    _isScanOutstanding = true;
    _connection.send(request, tag);
}

void LiveAccessory::superviseScans(std::int64_t now) {
    if (_info.concurrentSSIDAndSpectrum)
        return;
    if (_scanRepetitionTime != 0 && now >= _scanRepetitionTime) {
        // Cleared first, as the request is repeated once and not at every later pass.
        _scanRepetitionTime = 0;
        requestScan(TAG_REPETITION);
    }
    // While it sweeps, the one question is whether the next scan is due; all that follows concerns
    // a scan under way.
    if (!_connection.ssidMode)
        return _connection.startDueScan(now);
    if (!_connection.wantsScans()) // any more
        return _connection.switchMode(false, "Switch to RSSI request mode");

    const AppState& state = *AppState::sharedInstance();
    const std::int64_t sinceStart = now - _connection.scanStartTime;
    const std::int64_t reportTime = _connection.lastSSIDPacketTime;
    const std::int64_t sinceReport = now - reportTime;
    // The time is 0 until a report has come, and sinceReport would then be the whole clock time
    // and look like a long silence.
    const bool hasReports = reportTime != 0;
    const bool isInternal = state.spectrumSettings.enableInternalSSID;
    if (state.spectrumSettings.ssidRefreshRate <= 0) {
        // It scans on and on, and can tell its status only in between.
        if (!_info.supportsStatus)
            return;
        // Switching to the mode it is already in restarts the scan: after two minutes in any case,
        // or after 30 s without a further report.
        if (sinceStart >= 120000)
            _connection.switchMode(true, "Switch again to SSID request mode (always) for status update");
        else if (hasReports && sinceReport >= 30000)
            _connection.switchMode(true,
                                   "Switch again to SSID request mode (always). Timeout since last packet");
    } else if (hasReports && sinceReport >= 400) {
        // Once reports have begun, a gap of 400 ms is taken as the end of the scan, in case its
        // last packet was lost.
        log("SSID Received time out");
        _connection.switchMode(false, "Switch to RSSI request mode");
    } else if (isInternal && sinceReport >= 10000) {
        log("SSID Scanner time out");
        _connection.switchMode(false, "Switch to RSSI request mode");
    } else if (!isInternal && !hasReports && sinceStart >= getLongestWait()) {
        // An accessory that doesn't report at all gets the longest wait, counted from the request,
        // before the sweeps return.
        _connection.switchMode(false, "SSID Timeout. Switching to RSSI mode.");
    }
}

/// For the first report of a scan, in ms.
std::int64_t LiveAccessory::getLongestWait() const {
    const AppState& state = *AppState::sharedInstance();
    // The table is asked about first, as its scan covers both bands: with the table shown on 5 GHz
    // the wait is 20 s, not 15.
    if (_info.productId == AccessoryInfo::SECOND_DUAL_BAND && state.misc.ssidTableShown)
        return 20000;
    if (_info.productId == AccessoryInfo::SECOND_DUAL_BAND &&
        state.spectrumSettings.frequencyBand == Settings::BAND_5GHZ)
        return 15000;
    return 10000;
}
