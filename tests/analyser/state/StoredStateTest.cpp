/*
 * Saves whole states into numbered slots of the user defaults and loads them again, then damages
 * single keys to see what a load refuses, repairs or drops. A slot's keys start with "config" and
 * its number, and its version key decides whether there is anything to load. The AppState tests
 * work on the shared instance and the same store, so what they change outlives them unless they
 * reset it.
 */
#include "analyser/state/AppState.h"
#include "engine/files/UserDefault.h"

#include <gtest/gtest.h>

#include <random>

namespace {

engine::UserDefault& store() {
    return *engine::UserDefault::getInstance();
}

void setData(const char* key, const std::vector<std::uint8_t>& bytes) {
    engine::Data data;
    // The size is given explicitly, so zero bytes within a record are copied like others.
    data.copy(bytes.data(), static_cast<std::int64_t>(bytes.size()));
    store().setDataForKey(key, data);
}

TEST(StoredState, ComesBackFromItsSlotAlone) {
    StoredState written;
    written.commonSettings.units = CommonSettings::UNITS_WATT;
    written.spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    written.powerSettings.triggerDelay = 0.25f;
    written.powerChannel.position = 12.0f;
    written.referenceChannel.active = true;
    written.cursorsDisplay.cursorsActive = true;
    written.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_433MHZ;
    written.demoState.signalType = DemoState::SIGNAL_433MHZ;
    written.demoState.internalSSID = true;
    // Letters beyond ASCII show that the name returns byte for byte.
    written.accountState = {"Æsir 営業部", "1 Main Street"};
    // With the highest bit set, the value would not return unchanged if its sign or width were
    // lost in the store.
    written.graticule = 0x80000001;
    written.alerts = 0;
    // The empty list in the middle must return as a list of its own, or the third would move up.
    written.referencePowerHistory.history = {{-1.0f, -2.0f}, {}, {-3.0f}};
    written.referencePowerHistory.alpha = {0.5f};
    written.referencePowerHistory.timeScaleIndex = 7;
    written.referencePowerHistory.isValid = true;
    ASSERT_TRUE(written.save(2));
    // Slot 1 is written after slot 2 and with factory values. If the slots shared a key, the
    // factory value would show up in the checks on slot 2.
    ASSERT_TRUE(StoredState().save(1));

    const auto read = StoredState::load(2);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->commonSettings.units, CommonSettings::UNITS_WATT);
    EXPECT_EQ(read->spectrumSettings.frequencyBand, SpectrumSettings::BAND_5GHZ);
    EXPECT_EQ(read->powerSettings.triggerDelay, 0.25f);
    EXPECT_EQ(read->powerChannel.position, 12.0f);
    EXPECT_TRUE(read->referenceChannel.active);
    EXPECT_TRUE(read->cursorsDisplay.cursorsActive);
    EXPECT_EQ(read->demoState.signalType, DemoState::SIGNAL_433MHZ);
    EXPECT_FALSE(read->demoState.internalSSID); // the host's scanner never starts by itself
    EXPECT_EQ(read->accountState.accountName, "Æsir 営業部");
    EXPECT_EQ(read->accountState.accountAddress, "1 Main Street");
    EXPECT_EQ(read->graticule, 0x80000001);
    EXPECT_EQ(read->alerts, 0u);
    EXPECT_EQ(read->referencePowerHistory.history, written.referencePowerHistory.history);
    EXPECT_EQ(read->referencePowerHistory.alpha, written.referencePowerHistory.alpha);
    EXPECT_EQ(read->referencePowerHistory.timeScaleIndex, 7);
    EXPECT_TRUE(read->referencePowerHistory.isValid);

    EXPECT_EQ(StoredState::load(1)->commonSettings.units, CommonSettings::UNITS_DBM);
    // Slots run from 0 to 3, so saving on either side of them must fail.
    EXPECT_FALSE(written.save(4));
    EXPECT_FALSE(written.save(-1));
}

TEST(StoredState, LoadsOnlyFormatsThatItKnows) {
    ASSERT_TRUE(StoredState().save(3));
    EXPECT_TRUE(StoredState::load(3));
    // A version that is not known refuses the slot although all its records are still there.
    // Deleting the key has the same effect.
    store().setIntegerForKey("config3.version", 8);
    EXPECT_FALSE(StoredState::load(3));
    store().deleteValueForKey("config3.version");
    EXPECT_FALSE(StoredState::load(3));
    EXPECT_FALSE(StoredState::load(4));
}

TEST(StoredState, DropsAReferenceThatDoesNotAddUp) {
    StoredState state;
    // The second list is sound in itself, so its absence after loading shows that the reference is
    // dropped as a whole.
    state.referencePowerHistory.alpha = {1.0f};
    state.referencePowerHistory.isValid = true;
    // An image starts with the number of lists in four bytes, and each list with its number of
    // floats. The last case announces 0x3FFFFFFF floats, whose size of 4294967292 bytes nearly
    // fills 32 bits, while only two bytes follow.
    const std::vector<std::uint8_t> damaged[] = {
        {2, 0, 0, 0, 0, 0, 0, 0},                   // one list too few
        {0, 0, 0, 0, 0},                            // a byte too many
        {0xFF, 0xFF, 0xFF, 0xFF},                   // lists without end
        {1, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x3F, 0, 0}, // a list that is longer than the file
    };
    for (const auto& bytes : damaged) {
        ASSERT_TRUE(state.save(0));
        setData("config0.referenceHistory.history", bytes);
        const auto read = StoredState::load(0);
        // A damaged reference must not cost the user the rest of the slot, so the load itself
        // succeeds.
        ASSERT_TRUE(read);
        EXPECT_FALSE(read->referencePowerHistory.isValid);
        EXPECT_TRUE(read->referencePowerHistory.alpha.empty());
    }
}

TEST(StoredState, SurvivesAStoreFullOfRandomBytes) {
    static constexpr const char* RECORDS[] = {"common_settings",
                                              "spectrum_settings",
                                              "power_setting",
                                              "power_channel0",
                                              "cursors",
                                              "demo",
                                              "referenceHistory.history",
                                              "referenceHistory.alpha"};
    // The fixed seed gives the same bytes in each run, so a failure can be repeated.
    std::mt19937 random(1);
    ASSERT_TRUE(StoredState().save(0));
    for (int round = 0; round < 300; ++round) {
        for (const char* record : RECORDS) {
            // Lengths from 1 to 100 give images that are too short as well as some that are too
            // long, even for the 96 bytes of the spectrum record.
            std::vector<std::uint8_t> bytes(1 + random() % 100);
            for (auto& byte : bytes)
                byte = static_cast<std::uint8_t>(random());
            setData((std::string("config0.") + record).c_str(), bytes);
        }
        const auto read = StoredState::load(0);
        ASSERT_TRUE(read);
        // The comparison also fails if either threshold is a NAN, so it checks more than their
        // order.
        EXPECT_LE(read->spectrumSettings.waterfallThresholdLow,
                  read->spectrumSettings.waterfallThresholdHigh);
        EXPECT_LE(read->spectrumSettings.frequencyBand.get(), SpectrumSettings::BAND_6GHZ);
        EXPECT_LE(read->demoState.hardware.get(), DemoState::DEMO_HDWR_SKARVO_6E);
    }
}

TEST(StoredState, KnowsWhetherTheSlotsAreTooOld) {
    ASSERT_TRUE(StoredState().save(0));
    EXPECT_FALSE(StoredState::isOutdated());
    // Slot 0 was just saved by the running version and passes. Version 10 counts as too old, and
    // so does a slot without the key.
    store().setIntegerForKey("config0.app_version", 10);
    EXPECT_TRUE(StoredState::isOutdated());
    store().deleteValueForKey("config0.app_version");
    EXPECT_TRUE(StoredState::isOutdated());
}

TEST(AppState, KeepsEverythingWhenASlotHoldsNoConfiguration) {
    AppState* state = AppState::sharedInstance();
    state->commonSettings.showDots = true;
    // Without its version the slot counts as empty. The load then has to fail before it touches
    // the state, so the dots stay on.
    store().deleteValueForKey("config1.version");
    EXPECT_FALSE(state->loadConfig(1));
    EXPECT_TRUE(state->commonSettings.showDots);
    ASSERT_TRUE(state->saveConfig(1));
    // The reset clears the flag first, so that only the load can bring it back.
    state->reset();
    EXPECT_FALSE(state->commonSettings.showDots);
    EXPECT_TRUE(state->loadConfig(1));
    EXPECT_TRUE(state->commonSettings.showDots);
    // The instance is shared, so later tests would otherwise start with the dots on.
    state->reset();
}

TEST(AppState, RemembersItsInstallation) {
    AppState* state = AppState::sharedInstance();
    store().setStringForKey("installation_uuid", "no uuid at all");
    const std::string uuid = state->getInstallationUUID();
    // A UUID has 32 digits and 4 hyphens. The stored text is no UUID and must be replaced, and the
    // second call must find the replacement instead of making another.
    EXPECT_EQ(uuid.size(), 36u);
    EXPECT_EQ(state->getInstallationUUID(), uuid);

    // Needs a store without this key, so nothing that runs earlier may record a connection.
    EXPECT_FALSE(state->hasFirstHardwareConnectRecord());
    state->recordFirstHardwareConnect();
    EXPECT_TRUE(state->hasFirstHardwareConnectRecord());
    // As an unsigned 32-bit number -2 is 4294967294. It counts as a record, so the next call must
    // not overwrite it.
    store().setIntegerForKey("first_hardware_connect", -2);
    state->recordFirstHardwareConnect();
    EXPECT_EQ(state->getFirstHardwareConnect(), 4294967294u); // the first time stays, also after 2038
}

} // namespace
