#include "analyser/acquisition/AccessoryCommunicationDelegate.h"

#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"
#include "analyser/accessory/TornquilAccessoryDevice.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/DemoAccessory.h"
#include "analyser/acquisition/LiveAccessory.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/acquisition/Request.h"
#include "analyser/analytics/Analytics.h"
#include "analyser/recording/ChannelUtilization.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <iterator>
#include <mutex>
#include <thread>
#include <utility>

using Misc = MiscellaneousSettingsAndInfo;

class AccessoryCommunicationDelegatePimpl {
public:
    explicit AccessoryCommunicationDelegatePimpl(std::function<void()> reloadDisplay)
        : connection(std::move(reloadDisplay)) {}

    void run(const std::stop_token& stop) {
        constexpr std::chrono::milliseconds LIVE_PERIOD(100);
        constexpr std::chrono::milliseconds DEMO_PERIOD(50);
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any wake; // by the request to stop alone
        while (!stop.stop_requested()) {
            const auto begin = std::chrono::steady_clock::now();
            if (isSceneRunning())
                pass();
            wake.wait_until(lock, stop, begin + (connection.link ? LIVE_PERIOD : DEMO_PERIOD),
                            [] { return false; });
        }
    }

    /// Begins with another accessory, or with none. Caller holds the mutex.
    void changeLink(AccessoryCommunication* link) {
        Misc& misc = AppState::sharedInstance()->misc;
        forgetAccessory();
        if (connection.link.exchange(link))
            returnDue = Connection::getTime() + RETURN_TIME;
        misc.connecting = link != nullptr;
        AccessoryCommunicationDelegate::setAppStateIsAccessoryConnected(link != nullptr);
        misc.connectionChanged = true;
    }

    Connection connection;
    std::mutex intakeMutex; // guards the next three
    PacketIntake intake{connection};
    DemoAccessory demo{connection, intake};
    std::int64_t returnDue = 0;     // of an accessory that was lost; 0 when none is awaited
    LiveAccessory live{connection}; // acquisition thread only
    int utilizationCalls = 0;       // data-processing thread only
    std::jthread thread;            // ends before what it uses

private:
    static bool isSceneRunning() {
        const engine::Director* director = engine::Director::getInstance();
        return director && director->getRunningScene();
    }

    /// For a lost accessory to be found again, in ms; until then the demo does not take its place.
    static constexpr std::int64_t RETURN_TIME = 3000;

    static bool isInterrupted() {
        const Misc& misc = AppState::sharedInstance()->misc;
        return misc.isPlaybackMode || misc.inBackground;
    }

    void pass() {
        const std::int64_t now = Connection::getTime();
        if (connection.link && !isInterrupted())
            return live.pass(now);
        std::scoped_lock lock(intakeMutex);
        if (AppState::sharedInstance()->misc.isPlaybackMode) {
            forgetAccessory();
            intake.endDataLogging();
        }
        if (isInterrupted()) {
            returnDue = returnDue ? now + RETURN_TIME : 0;
        } else if (!connection.link && now >= returnDue) {
            returnDue = 0;
            demo.pass(now);
        }
    }

    void forgetAccessory() {
        Misc& misc = AppState::sharedInstance()->misc;
        intake.reset();
        connection.setStage(Connection::Stage::SendDiscover);
        misc.ssidScanInProgress = misc.alertShown = misc.connecting = false;
        misc.batteryLevel = NAN;
    }
};

AccessoryCommunicationDelegate::AccessoryCommunicationDelegate(std::function<void()> reloadDisplay)
    : _pimpl(std::make_unique<AccessoryCommunicationDelegatePimpl>(std::move(reloadDisplay))) {
    startThread();
}

AccessoryCommunicationDelegate::~AccessoryCommunicationDelegate() = default;

void AccessoryCommunicationDelegate::serve(AccessoryCommunication& link) {
    using Self = AccessoryCommunicationDelegate;
    link.setCallbacks({
        .shouldConnectToDevice = std::bind_front(&Self::shouldConnectToDevice, this),
        .connectionSuccess = std::bind_front(&Self::connectionSuccess, this),
        .connectionFailed = std::bind_front(&Self::connectionFailed, this),
        .connectionEnded = std::bind_front(&Self::connectionEnded, this),
        .processDataFromConnection = std::bind_front(&Self::processDataFromConnection, this),
        .dataSent = std::bind_front(&Self::dataSent, this),
    });
}

void AccessoryCommunicationDelegate::startThread() {
    if (!_pimpl->thread.joinable())
        _pimpl->thread = std::jthread([this](const std::stop_token& stop) { _pimpl->run(stop); });
}

void AccessoryCommunicationDelegate::stopThread() {
    _pimpl->thread = {};
}

bool AccessoryCommunicationDelegate::isConnected() {
    return _pimpl->connection.link;
}

AccessoryCommunicationDelegate::Stage AccessoryCommunicationDelegate::getCommunicationStage() {
    return _pimpl->connection.getStage();
}

std::string AccessoryCommunicationDelegate::getConnectedDeviceInfoString() {
    const auto protocol = _pimpl->connection.getProtocol();
    return protocol ? protocol->getDeviceInfoString() : "";
}

void AccessoryCommunicationDelegate::setAppStateIsAccessoryConnected(bool connected) {
    AppState::sharedInstance()->misc.isAccessoryConnected = connected;
}

// Requests

void AccessoryCommunicationDelegate::setCommunictationStage(Stage stage) {
    if (stage == Stage::SendDiscover || getCommunicationStage() >= Stage::SendSettings)
        _pimpl->connection.setStage(stage, {.clearData = true}); // another signal, perhaps of another band
}

void AccessoryCommunicationDelegate::pauseData() {
    _pimpl->connection.pause();
}

void AccessoryCommunicationDelegate::resumeData(const StreamStart& start) {
    _pimpl->connection.resume(start);
}

void AccessoryCommunicationDelegate::pauseAndRestartData(const StreamStart& start) {
    _pimpl->connection.restart(start);
}

void AccessoryCommunicationDelegate::pauseAndRestartDataWithInitialSSID(StreamStart start) {
    start.scanFirst = true;
    pauseAndRestartData(start);
}

void AccessoryCommunicationDelegate::sendStatusRequest() {
    _pimpl->connection.lastStatusRequestTime = 0;
}

// Callbacks of the link

bool AccessoryCommunicationDelegate::shouldConnectToDevice(AccessoryCommunication*,
                                                           TornquilAccessoryDevice* device) {
    if (AppState::sharedInstance()->misc.inBackground)
        return false;
    if (device->isEAAccessoryObject())
        return true;
    using enum AccessoryInfo::Product;
    constexpr int PRODUCTS[] = {FIRST_DUAL_BAND, SECOND_DUAL_BAND, SUB_GHZ, TRI_BAND};
    return device->getVendorID() == TornquilAccessoryDevice::VENDOR_ID &&
           std::ranges::find(PRODUCTS, device->getProductID()) != std::end(PRODUCTS);
}

void AccessoryCommunicationDelegate::connectionSuccess(AccessoryCommunication* link,
                                                       TornquilAccessoryDevice*) {
    {
        std::scoped_lock lock(_pimpl->intakeMutex);
        _pimpl->changeLink(link);
    }
    AppState::sharedInstance()->recordFirstHardwareConnect();
}

void AccessoryCommunicationDelegate::connectionFailed(AccessoryCommunication*, TornquilAccessoryDevice*,
                                                      int) {
    std::scoped_lock lock(_pimpl->intakeMutex);
    _pimpl->changeLink(nullptr);
    _pimpl->intake.endDataLogging();
}

void AccessoryCommunicationDelegate::connectionEnded(AccessoryCommunication* link,
                                                     TornquilAccessoryDevice* device, int error) {
    if (_pimpl->connection.getStage() >= Stage::SendSettings)
        Analytics::getInstance()->forceAcquire();
    Analytics::getInstance()->stopAcquisition();
    connectionFailed(link, device, error);
}

void AccessoryCommunicationDelegate::processDataFromConnection(AccessoryCommunication*,
                                                               TornquilAccessoryDevice* device,
                                                               unsigned char* bytes, unsigned length) {
    if (!bytes)
        return;
    std::scoped_lock lock(_pimpl->intakeMutex);
    _pimpl->intake.process(device, bytes, length);
}

void AccessoryCommunicationDelegate::dataSent(AccessoryCommunication*, TornquilAccessoryDevice*, int tag,
                                              int error) {
    if (error != 0)
        engine::log("Data send unsuccessful with tag %d & error: %d", tag, error);
}

// Requests for the second dual-band generation

namespace {

using SecondDualBand = AccessoryProtocolSkarvo25_v2;

void sendToSecondDualBand(Connection& connection, const char* announcement,
                          int (SecondDualBand::*create)(unsigned char*, unsigned) const) {
    const auto protocol = std::dynamic_pointer_cast<const SecondDualBand>(connection.getProtocol());
    if (!protocol)
        return;
    const Packet request = buildRequest(*protocol, "SSID packet", protocol->getMaxSSIDPacketSize(), create);
    if (request.empty())
        return;
    engine::log("%s", announcement);
    connection.send(request, 3);
}

} // namespace

void AccessoryCommunicationDelegate::sendSsidCapturePacket() {
    sendToSecondDualBand(_pimpl->connection, "Sending SSID request",
                         &SecondDualBand::createSSIDCapturePacket);
}

void AccessoryCommunicationDelegate::sendSsidStreamingPacket() {
    sendToSecondDualBand(_pimpl->connection, "Sending SSID request",
                         &SecondDualBand::createSSIDStreamingPacket);
}

void AccessoryCommunicationDelegate::sendSsidStopPacket() {
    sendToSecondDualBand(_pimpl->connection, "Sending SSID request", &SecondDualBand::createSSIDStopPacket);
}

void AccessoryCommunicationDelegate::sendDataStopSSIDPacket() {
    sendToSecondDualBand(_pimpl->connection, "Sending Data stop SSID request",
                         &SecondDualBand::createDataStopSSIDPacket);
}

void AccessoryCommunicationDelegate::sendDataStopRssiPacket() {
    sendToSecondDualBand(_pimpl->connection, "Sending Data stop SSID request",
                         &SecondDualBand::createDataStopRSSIPacket);
}

// Access points

void AccessoryCommunicationDelegate::addAccessPointsToAppStateList(std::vector<AccessPoint*>* list) {
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    AppState::sharedInstance()->addAccessPointsToAppStateList(list, false);
}

void AccessoryCommunicationDelegate::calculateSSIDUtilization(bool force) {
    constexpr int CALLS = 100;
    if (++_pimpl->utilizationCalls % CALLS == 0 || force)
        calculateChannelUtilization(*AppState::sharedInstance());
}
