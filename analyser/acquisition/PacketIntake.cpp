/*
 * Cuts the incoming bytes into packets and passes each to the handler for its command. Bytes are
 * collected until a packet is complete, so it doesn't matter how they are split on arrival. A
 * discover reply chooses the protocol by which all later packets are read, and answers move the
 * stage of the Connection on if it was waiting for them. Access points, sweeps and power data
 * count once the settings are in use, and the last two are also dropped while data is held or a
 * recording is replayed.
 */
#include "analyser/acquisition/PacketIntake.h"

#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"
#include "analyser/accessory/TornquilAccessoryDevice.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"

#include <algorithm>

using engine::log;
using Command = AccessoryProtocolCommand;
using Settings = SpectrumSettings;
using Stage = Connection::Stage;

void PacketIntake::reset() {
    _received.clear();
    clearSequences();
}

// Sequences that span several packets must not be continued with data from after a change.
void PacketIntake::clearSequences() {
    _sweep.clear();
    _powerBlock.clear();
    _samplesToSkip = 0;
}

// Packets

void PacketIntake::process(TornquilAccessoryDevice* device, const unsigned char* bytes, unsigned length) {
    // The position below points into this buffer, so nothing that takePacket calls may change the
    // buffer.
    _received.insert(_received.end(), bytes, bytes + length);
    auto position = std::find(_received.begin(), _received.end(), START_BYTE);
    while (position != _received.end()) {
        const unsigned taken =
            takePacket(device, &*position, static_cast<unsigned>(_received.end() - position));
        // Zero means that the packet isn't complete yet. If 3 stray bytes come before half a
        // packet, those 3 are erased below and the half waits for the rest.
        if (taken == 0)
            break;
        position = std::find(position + taken, _received.end(), START_BYTE);
    }
    _received.erase(_received.begin(), position);
}

namespace {

/// What to do with bytes that hold no complete packet.
unsigned skipIncomplete(int error, unsigned length) {
    log("Incomplete Packet: %d", length);
    // Any other error means that this was no true start byte. Just that one byte is skipped, as a
    // real packet can begin right after it.
    return error == AccessoryProtocol::INCOMPLETE ? 0 : 1;
}

} // namespace

unsigned PacketIntake::takePacket(TornquilAccessoryDevice* device, const unsigned char* bytes,
                                  unsigned length) {
    Command command;
    if (AccessoryProtocol::getCommandFromPacket(bytes, length, &command) != 0) {
        log("!!Size INSUFFICIENT");
        return 0;
    }
    const Stage stage = _connection.getStage();
    // Until discovery no protocol is known by which to measure other packets, so they are skipped
    // a byte at a time.
    if (stage <= Stage::WaitDiscover) {
        if (command == Command::DiscoverReply)
            return takeDiscoverReply(device, bytes, length);
        log("!!Non discover packet received of command %d. Skipping", static_cast<int>(command));
        return 1;
    }

    const int packetLength = _protocol->getCompletePacket(bytes, length);
    if (packetLength < 1)
        return skipIncomplete(packetLength, length);
    // More packets may follow in the buffer; from here on the length is that of the first.
    length = static_cast<unsigned>(packetLength);
    // What an accessory sends before its settings are in use is not wanted.
    const bool isAccepted = stage > Stage::SettingsAcknowledged;
    const MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    // In a replay the state describes another accessory, by which the levels would be recorded.
    const bool isMeasuring = isAccepted && !misc.isDataHeld() && !misc.isPlaybackMode;
    switch (command) {
    case Command::ChallengeVerdict:
        takeChallengeVerdict(bytes, length);
        break;
    case Command::SettingsEcho:
        takeSettingsEcho();
        break;
    case Command::Status:
        takeStatus(bytes, length);
        break;
    case Command::DataStopEcho:
        log("Received DataStop");
        _connection.advance(Stage::WaitDataStopAck, Stage::Stopped);
        break;
    // Unlike sweeps and power data, these are taken while data is held and in a replay as well.
    case Command::AccessPointReport:
        if (isAccepted)
            takeAccessPoints(bytes, length);
        break;
    case Command::Spectrum:
        if (isMeasuring)
            takeSweep(bytes, length);
        break;
    case Command::Power:
        if (isMeasuring)
            takePower(bytes, length);
        break;
    case Command::DiscoverReply: // once more
        break;
    }
    // A dropped packet is used up all the same, otherwise it would be met again at the next call.
    return length;
}

// Answers

namespace {

bool isPartnerHardware(const TornquilAccessoryDevice* device) {
    // The demo has no device and counts as other hardware.
    if (!device)
        return false;
    if (device->isEAAccessoryObject()) {
        const std::vector<std::string> protocols = device->getEAAccessoryProtocols();
        return std::find(protocols.begin(), protocols.end(), "com.halvorn.Zqv") != protocols.end();
    }
    return device->getVendorID() == TornquilAccessoryDevice::PARTNER_VENDOR_ID &&
           device->getProductID() == TornquilAccessoryDevice::PARTNER_PRODUCT_ID;
}

/// Gives recording and display the accessory that was recognised. False in a replay, which has its own.
bool begin(const AccessoryInfo& info) {
    AppState& state = *AppState::sharedInstance();
    {
        // Held from the test to the change, so that a replay cannot begin in between and find its
        // accessory replaced.
        const AppState::DataLock lock;
        if (state.misc.isPlaybackMode)
            return false;
        state.setAccessoryInfo(info);
    }
    PowerSettings& power = state.powerSettings;
    // A negative index means that no scale was chosen yet; a choice made earlier survives a new
    // discovery.
    if (!info.powerTimeScales.empty() && power.timeScaleIndex < 0)
        power.timeScaleIndex = 14;
    if (!info.powerAmplitudeScales.empty() && power.amplitudeScaleIndex < 0)
        power.amplitudeScaleIndex = 0;
    state.showPresentAccessory(state.liveDatabase->recordPresentAccessory());
    return true;
}

} // namespace

unsigned PacketIntake::takeDiscoverReply(TornquilAccessoryDevice* device, const unsigned char* bytes,
                                         unsigned length) {
    log("!!Discover packet received: %d", static_cast<int>(Command::DiscoverReply));
    std::uint8_t product = 0;
    AccessoryProtocol::getProductIDFromDiscover(bytes, length, &product);
    const std::shared_ptr<AccessoryProtocol> protocol = AccessoryProtocol::create(product);
    // An unknown product has no protocol to tell where its packet ends, so all the buffered bytes
    // are dropped.
    if (!protocol)
        return length;
    const int packetLength = protocol->getCompletePacket(bytes, length);
    if (packetLength < 1)
        return skipIncomplete(packetLength, length);
    length = static_cast<unsigned>(packetLength);

    AccessoryInfo info;
    // A reply that nobody is waiting for, such as one to an earlier request, must not replace the
    // protocol.
    if (_connection.getStage() != Stage::WaitDiscover ||
        protocol->processDiscoverPacket(bytes, length, &info) != 0)
        return length;
    if (auto* secondDualBand = dynamic_cast<AccessoryProtocolSkarvo25_v2*>(protocol.get()))
        secondDualBand->setIsHalvornHardware(isPartnerHardware(device));
    _info = info;
    _protocol = protocol;
    _connection.setProtocol(protocol);
    // The stage moves last, as the accessory's next pass reads it first and then relies on
    // protocol and info. In a replay it stays at WaitDiscover, and discovery is tried again.
    if (begin(info)) {
        log("Received Discover Settings");
        _connection.advance(Stage::WaitDiscover, Stage::DiscoverReceived);
    }
    return length;
}

void PacketIntake::takeChallengeVerdict(const unsigned char* packet, unsigned length) {
    bool isAccepted = false;
    // An undecodable verdict changes nothing, so the wait runs out and the response is sent again.
    if (_protocol->processChallengeResponsePacket(packet, length, &isAccepted) == 0 &&
        _connection.advance(Stage::WaitChallengeResult,
                            isAccepted ? Stage::ChallengeAccepted : Stage::ChallengeRejected))
        log(isAccepted ? "Challenge response success" : "Challenge response failed");
}

void PacketIntake::takeSettingsEcho() {
    log("Received Settings Settings");
    // A sweep or power block begun under the old settings cannot be completed with packets
    // measured under the new ones.
    clearSequences();
    _log.settingsChanged();
    // The time without a trigger counts anew from here, not from a trigger under the old settings.
    _lastTriggerTime = Connection::getTime();
    AppState::sharedInstance()->misc.acquisitionStatus = NO_TRIGGER_FOR_2S;
    _connection.acknowledgeSettings();
}

void PacketIntake::takeStatus(const unsigned char* packet, unsigned length) {
    AccessoryStatus status;
    if (_protocol->processStatusPacket(packet, length, &status) != 0)
        return;
    log("Status received with battery level %f", status.batteryLevel);
    AppState::sharedInstance()->misc.batteryLevel = status.batteryLevel;
    // Has an effect just after the settings, when the status is waited for; answers to the regular
    // polls come in other stages and update the battery level alone.
    _connection.advance(Stage::WaitStatus, Stage::StatusReceived);
}

void PacketIntake::takeAccessPoints(const unsigned char* packet, unsigned length) {
    log("Processing ssid Packet of size: %d", length);
    bool isFirst = false;
    bool isLast = false;
    std::vector<AccessPoint*>* list = nullptr;
    if (_protocol->processSSIDDataPacket(packet, length, &isFirst, &isLast, &list) != 0)
        return;
    AppState& state = *AppState::sharedInstance();
    if (isFirst) {
        // The first packet shows that the scan has begun but doesn't count as a report, so the
        // time goes back to 0 and the longest wait still applies.
        if (_connection.advance(Stage::WaitFirstData, Stage::Streaming))
            _connection.lastSSIDPacketTime = 0;
    } else {
        _connection.lastSSIDPacketTime = Connection::getTime();
        // A model that does both at once has nothing to switch. Others return to sweeps after the
        // last packet, unless they are to scan on and on, which a waterfall display overrides.
        if (_info.concurrentSSIDAndSpectrum)
            state.misc.ssidScanInProgress = false;
        else if (isLast && _connection.ssidMode &&
                 (state.spectrumSettings.ssidRefreshRate > 0 ||
                  state.spectrumSettings.displayMode == Settings::MODE_WATERFALL))
            _connection.switchMode(false, "Switch to RSSI request mode");
    }
    if (!list)
        return;
    state.liveDatabase->addAccessPointsReceivedEvent(*list);
    // The list and its access points belong to this method once decoded, so they are deleted after
    // the database has had them.
    for (const AccessPoint* accessPoint : *list)
        delete accessPoint;
    delete list;
}
