#include "analyser/acquisition/AccessoryCommunicationDelegate.h"

#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"
#include "analyser/recording/MainSceneDataHelper.h"
#include "engine/scene/Scene.h"
#include "tests/support/CleanState.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/SimulatedAccessory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;

/// The whole road from the bus to the display, on all its threads.
class AccessoryCommunicationDelegateTest : public testing::Test {
protected:
    AccessoryCommunicationDelegateTest() {
        director->runWithScene(engine::Scene::create());
        director.frame();
        acquisition.serve(link);
        link.startDeviceSearch();
    }

    /// Looks on like a view, until it sees what it waits for.
    template <class Condition>
    void waitUntil(const char* what, Condition condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!condition()) {
            ASSERT_LT(std::chrono::steady_clock::now(), end) << "no " << what;
            if (!state.misc.isPlaybackMode)
                state.misc.displayEndTime = AppState::getTimestamp();
            acquisition.getConnectedDeviceInfoString();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            AppState::DataLock lock;
            state.getMaxRssiInData();
        }
    }
    void waitForAccessory(std::uint8_t product) {
        waitUntil("accessory", [=, this] {
            return state.getAccessoryInfo().productId == product &&
                   (state.spectrum2p4GHz.history.sweepCount > 0 || state.spectrum5GHz.history.sweepCount > 0);
        });
    }

    const engine::HeadlessDirector director;
    const CleanState clean;
    AppState& state = clean.state;
    MainSceneDataHelper loader;
    SimulatedBus bus;
    AccessoryCommunicationDelegate acquisition{[this] { loader.shouldReloadData(); }};
    AccessoryCommunication link{bus.makeManager()};
    std::jthread dataProcessing{[this](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            loader.processData();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }};
};

TEST_F(AccessoryCommunicationDelegateTest, ServesWhoeverComesWhileSettingsChange) {
    waitForAccessory(12); // the simulated one
    EXPECT_FALSE(acquisition.isConnected());
    EXPECT_THAT(acquisition.getConnectedDeviceInfoString(), HasSubstr("6E"));
    state.misc.dataLoggingStage = Misc::LOG_START_REQUESTED;

    bus.plugIn(7);
    waitForAccessory(7);
    EXPECT_TRUE(acquisition.isConnected() && state.misc.isAccessoryConnected);
    waitUntil("access point", [this] { return state.misc.receivedScanCount > 0; });
    waitUntil("battery level", [this] { return state.misc.batteryLevel > 4; });
    state.spectrumSettings.frequencyBand = Settings::BAND_5GHZ;
    acquisition.pauseAndRestartData({.fromSettings = true, .clearData = true});
    waitUntil("5 GHz sweep", [this] { return state.spectrum5GHz.history.sweepCount > 0; });

    const std::string path = clean.folder.path("saved.db");
    ASSERT_TRUE(state.liveDatabase->saveToDatabase(path, -1, -1));
    DatabaseController& saved = *state.playbackDatabase;
    ASSERT_TRUE(saved.openDatabase(path));
    link.setDisableDeviceConnect(true);
    state.beginReplay(saved.getMinTimestamp(), saved.getMaxTimestamp());
    state.misc.displayEndTime = state.misc.dataEndTime;
    waitUntil("end of the log", [this] { return state.misc.dataLoggingStage == Misc::LOG_OFF; });
    state.setAccessoryInfo({});
    loader.shouldReloadData();
    waitForAccessory(7); // as it was recorded

    link.setDisableDeviceConnect(false);
    state.beginLiveDisplay();
    bus.plugIn(10);
    waitForAccessory(10);
    bus.unplug();
    waitForAccessory(12);
    EXPECT_FALSE(state.misc.isAccessoryConnected);
}

TEST_F(AccessoryCommunicationDelegateTest, GoesOnWhenItsThreadIsStartedAgain) {
    acquisition.stopThread();
    bus.plugIn(7);
    acquisition.startThread();
    waitForAccessory(7);
}

TEST_F(AccessoryCommunicationDelegateTest, SendsTheSecondDualBandGenerationItsOwnRequests) {
    using Delegate = AccessoryCommunicationDelegate;
    using Protocol = AccessoryProtocolSkarvo25_v2;
    bus.plugIn(10);
    waitForAccessory(10);
    for (const auto& [send, create] :
         {std::pair(&Delegate::sendSsidCapturePacket, &Protocol::createSSIDCapturePacket),
          {&Delegate::sendSsidStreamingPacket, &Protocol::createSSIDStreamingPacket},
          {&Delegate::sendSsidStopPacket, &Protocol::createSSIDStopPacket},
          {&Delegate::sendDataStopSSIDPacket, &Protocol::createDataStopSSIDPacket},
          {&Delegate::sendDataStopRssiPacket, &Protocol::createDataStopRSSIPacket}}) {
        const Protocol protocol;
        Packet request(protocol.getMaxSSIDPacketSize());
        request.resize((protocol.*create)(request.data(), request.size()));
        (acquisition.*send)();
        waitUntil("request", [&] {
            return bus.withAccessory([&](SimulatedAccessory& accessory) {
                return std::ranges::count(accessory.requests, request);
            });
        });
    }
}

TEST_F(AccessoryCommunicationDelegateTest, AcceptsItsOwnFamily) {
    struct Device : TornquilAccessoryDevice {
        int getVendorID() const override { return vendor; }
        int getProductID() const override { return product; }
        int getAttachmentID() const override { return 0; }
        int open() override { return 0; }
        void close() override {}
        int write(const unsigned char*, unsigned) override { return 0; }
        int read(unsigned char*, unsigned, unsigned*) override { return 0; }

        int vendor = VENDOR_ID;
        int product = 0;
    } device;
    const auto getAccepted = [&] {
        std::vector<int> accepted;
        for (device.product = 0; device.product < 256; ++device.product) {
            if (acquisition.shouldConnectToDevice(&link, &device))
                accepted.push_back(device.product);
        }
        return accepted;
    };
    EXPECT_THAT(getAccepted(), testing::ElementsAre(7, 10, 11, 12));
    state.misc.inBackground = true;
    EXPECT_THAT(getAccepted(), IsEmpty());
    state.misc.inBackground = false;
    ++device.vendor;
    EXPECT_THAT(getAccepted(), IsEmpty());
}

} // namespace
