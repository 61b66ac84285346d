/*
 * Stands in for a connected accessory: each pass handles the present stage of the Connection by
 * feeding recorded packets to the PacketIntake, so that they are decoded as live ones would be.
 * Discovery and settings are answered from one file each, while the stages of a data stop or of
 * status and data requests are passed over without a packet. Once the stage is Streaming, sweeps,
 * power blocks and access point reports come from recordings that each keep a position and a due
 * time of their own. New settings empty these recordings, as the file to play depends on the band
 * and signal chosen.
 */
#include "analyser/acquisition/DemoAccessory.h"

#include "analyser/accessory/AccessoryProtocol.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/state/AppState.h"
#include "engine/files/FileUtils.h"

#include <cmath>

using Settings = SpectrumSettings;
using Stage = Connection::Stage;

namespace {

engine::Data load(const std::string& name) {
    const std::string path = AppState::sharedInstance()->demoState.getPackets() + name + ".bin";
    return engine::FileUtils::getInstance()->getDataFromFile(path);
}

// Signals without a file of their own, such as those below 1 GHz, give None, so power mode then
// plays powerNone.
std::string getSignalName() {
    switch (AppState::sharedInstance()->demoState.signalType) {
    case DemoState::SIGNAL_WIFI:
        return "Wifi";
    case DemoState::SIGNAL_DECT:
        return "Dect";
    case DemoState::SIGNAL_DSSS:
        return "Dsss";
    default:
        return "None";
    }
}

/// Where the signal is; a region that the model can hear when the signal is none of its own.
Settings::DisplaySub1GHzBand getRegion(DemoState::SignalType signal, bool supports900MHz) {
    // The signals from SIGNAL_900MHZ_USA on must be in the order of the regions, since the
    // difference is used as the region: 0 is the USA, 2 is Europe.
    const auto region = Settings::DisplaySub1GHzBand(signal - DemoState::SIGNAL_900MHZ_USA);
    // The 315 MHz signal has the difference 6, beyond Singapore at 5, so a 900 MHz model gets the
    // USA instead; the other models keep it and get 433 MHz for the rest.
    if (supports900MHz)
        return region <= Settings::REGION_SINGAPORE ? region : Settings::REGION_USA;
    return region == Settings::REGION_315MHZ ? region : Settings::REGION_433MHZ;
}

std::string getSweepsName() {
    static constexpr const char* REGIONS[] = {"USA",   "China",     "Europe", "Japan",
                                              "Korea", "Singapore", "315MHz", "433MHz"};
    // In the order of DisplayFrequencyBand
    static constexpr const char* BANDS[] = {"spectrum", "spectrum5GHz", "spectrum", "spectrum6E"};
    const Settings& settings = AppState::sharedInstance()->spectrumSettings;
    const bool isSub1GHz = settings.frequencyBand == Settings::BAND_SUB1GHZ;
    // The region names the file below 1 GHz and the signal does elsewhere: spectrumJapan, but
    // spectrum5GHzDect.
    return BANDS[settings.frequencyBand] + (isSub1GHz ? REGIONS[settings.sub1GHzBand] : getSignalName());
}

} // namespace

void DemoAccessory::pass(std::int64_t now) {
    AppState::sharedInstance()->misc.ssidScanInProgress = false;
    const Stage stage = _connection.getStage();
    switch (stage) {
    case Stage::SendDiscover:
    case Stage::WaitDiscover:
        // The wait has to begin before the answer is played, because the intake ignores a discover
        // reply in any stage but WaitDiscover.
        _connection.advance(Stage::SendDiscover, Stage::WaitDiscover);
        return playAnswer("discover");
    case Stage::DiscoverReceived:
        return accept();
    case Stage::SendSettings:
    case Stage::WaitSettingsAck:
        _connection.advance(Stage::SendSettings, Stage::WaitSettingsAck);
        return playAnswer("settings");
    case Stage::SettingsAcknowledged:
        _connection.applySettings(now);
        // The settings can ask for other packets.
        _sweeps = _powerBlocks = _accessPoints = {};
        // Reports of access points count their delay from here: an ssidReportDelay of 2.5 holds
        // them back for 2500 ms.
        _streamTime = now;
        return;
    case Stage::SendDataStop:
    case Stage::WaitDataStopAck:
        _connection.advance(stage, Stage::Stopped);
        return;
    case Stage::Stopped:
        return _connection.restartStopped();
    default:
        _connection.advance(stage, Stage::Streaming);
        return stream(now);
    }
}

void DemoAccessory::accept() {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    const bool isFirstGeneration = info.productId == AccessoryInfo::FIRST_GENERATION;

    // The recorded signals trigger with these.
    PowerSettings& power = state.powerSettings;
    power.analogTriggerMode = true;
    power.analogTriggerLevel = info.productId == AccessoryInfo::SECOND_GENERATION ? -36.31f : -31.7f;
    power.triggerDelay = isFirstGeneration ? 0.000016f : 0.0000352f;
    power.triggerHoldoff = 0.001f;
    power.timeScaleIndex = isFirstGeneration ? 16 : 15;

    if (info.supportsSub1GHz) {
        // The lock spans the test and the change, so a replay cannot begin between them and lose
        // its band.
        const AppState::DataLock lock;
        if (!state.misc.isPlaybackMode) { // a replay has the band that was recorded
            state.spectrumSettings.frequencyBand = Settings::BAND_SUB1GHZ;
            state.spectrumSettings.sub1GHzBand = getRegion(state.demoState.signalType, info.supports900MHz);
        }
    }
    _connection.accept(Stage::DiscoverReceived);
}

void DemoAccessory::stream(std::int64_t now) {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    if (!info.concurrentSSIDAndSpectrum && !_connection.ssidMode)
        _connection.startDueScan(now);
    // Nothing moves on while data is held, so each recording resumes at the packet where it
    // stopped.
    if (state.misc.isDataHeld())
        return;
    if (!state.commonSettings.spectrumMode) {
        if (info.supportPower)
            play(_powerBlocks, "power" + getSignalName(), info.powerPacketInterval, now);
        return;
    }

    const DemoState& demo = state.demoState;
    if (demo.internalSSID) // only the host's scanner is on show
        return;
    const std::size_t band = state.spectrumSettings.getBandIndex();
    if (!std::isnan(info.bandCalibration[band].multiplier))
        play(_sweeps, getSweepsName(), info.sweepPeriod[band], now);
    if (state.spectrumSettings.enableSSID && demo.signalType == DemoState::SIGNAL_WIFI && demo.wifiSSID &&
        now >= _streamTime + static_cast<std::int64_t>(info.ssidReportDelay * 1000))
        play(_accessPoints, "ssid", info.ssidReportInterval, now);
}

void DemoAccessory::playAnswer(const std::string& name) {
    const engine::Data packets = load(name);
    // Without the file the stage keeps waiting, and the next pass tries again.
    if (!packets.isNull())
        _intake.process(nullptr, packets.getBytes(), static_cast<unsigned>(packets.getSize()));
}

void DemoAccessory::play(Recording& recording, const std::string& name, float interval, std::int64_t now) {
    if (now < recording.lastTime + static_cast<std::int64_t>(interval * 1000))
        return;
    // Counting from now means that lateness isn't made up: with an interval of 0.12 s and passes
    // every 50 ms, packets go out at 0, 150 and 300 ms.
    recording.lastTime = now;
    if (recording.packets.isNull())
        recording.packets = load(name);
    const auto getNextLength = [&] {
        return _connection.getProtocol()->getCompletePacket(
            recording.packets.getBytes() + recording.position,
            static_cast<unsigned>(recording.packets.getSize() - recording.position));
    };
    // At the end, or at a cut-off last packet, the recording starts over; if there is no complete
    // packet at its start either, nothing is played.
    if (getNextLength() < 1)
        recording.position = 0;
    const int length = getNextLength();
    if (length < 1)
        return;
    _intake.process(nullptr, recording.packets.getBytes() + recording.position,
                    static_cast<unsigned>(length));
    recording.position += length;
}
