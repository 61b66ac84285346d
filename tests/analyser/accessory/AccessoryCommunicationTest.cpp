#include "tests/analyser/accessory/Host.h"

namespace {

class AccessoryCommunicationTest : public testing::Test {
protected:
    SimulatedBus bus;
    Host host{bus.makeManager()};
};

TEST_F(AccessoryCommunicationTest, ServesEveryGenerationFromPlugToPlug) {
    AppState& state = *AppState::sharedInstance();
    for (const int product : {2, 6, 7, 10, 11, 12}) {
        SCOPED_TRACE(product);
        state.reset();
        if (product == 11)
            state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_SUB1GHZ;
        for (int attachment = 0; attachment < 2; ++attachment) {
            bus.plugIn(static_cast<std::uint8_t>(product));
            EXPECT_EQ(host.waitForNote(), "streams");
            bus.unplug();
            EXPECT_EQ(host.waitForNote(), "ended");
        }
    }
    state.reset();
}

TEST_F(AccessoryCommunicationTest, DropsTheAccessoryWhileDisabled) {
    bus.plugIn(7);
    EXPECT_EQ(host.waitForNote(), "streams");
    host.link.setDisableDeviceConnect(true);
    EXPECT_EQ(host.waitForNote(), "ended");
    host.link.setDisableDeviceConnect(false);
    EXPECT_EQ(host.waitForNote(), "streams");
}

TEST_F(AccessoryCommunicationTest, TriesABrokenAccessoryOnceForEachAttachment) {
    bus.plugIn(7, false);
    EXPECT_EQ(host.waitForNote(), "failed");
    bus.plugIn(7, false);
    EXPECT_EQ(host.waitForNote(), "failed");
    bus.plugIn(7);
    EXPECT_EQ(host.waitForNote(), "streams");
}

TEST(AccessoryCommunication, QueuesOnlyWhatHoldsBytes) {
    AccessoryCommunication link;
    unsigned char byte = 0;
    EXPECT_FALSE(link.addDataToSendQueue(nullptr, 1, 1, true));
    EXPECT_FALSE(link.addDataToSendQueue(&byte, 0, 1, false));
    EXPECT_TRUE(link.addDataToSendQueue(&byte, 1, 1, false));
}

} // namespace
