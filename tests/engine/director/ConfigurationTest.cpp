/*
 * Checks a key-value store of settings that is reached through one shared instance. Values get
 * into it in three ways: set directly, merged from a property list that the fixture writes to a
 * temporary folder, or gathered from a graphics device. The tests read them back both by key and
 * through typed getters, since the two need not agree. The file tests also pin down what a file
 * may not change.
 */
#include "engine/director/Configuration.h"

#include "engine/base/Log.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/files/FileUtils.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using engine::Configuration;
using engine::Value;
using engine::ValueMap;

namespace {

struct ConfigurationTest : testing::Test {
    Configuration& configuration() { return *Configuration::getInstance(); }
    std::string text(const char* key) { return configuration().getValue(key).asString(); }

    // Each call overwrites the same file before loading it, so several loads in one test replace
    // the file but add up in the configuration.
    void load(const ValueMap& file) {
        engine::FileUtils::getInstance()->writeToFile(file, folder.path("config.plist"));
        configuration().loadConfigFile(folder.path("config.plist"));
    }

    TemporaryFolder folder;
    engine::HeadlessDirector director;
    const Value validFormat{ValueMap{{"format", Value(1)}}};
};

} // namespace

TEST_F(ConfigurationTest, answersWithTheValueOrTheDefault) {
    EXPECT_EQ(configuration().getValue("engine.fps", Value(60)), Value(60));
    configuration().setValue("engine.fps", Value(30));
    EXPECT_EQ(configuration().getValue("engine.fps", Value(60)), Value(30));
    EXPECT_TRUE(configuration().getValue("absent").isNull());
    EXPECT_NE(configuration().getInfo().find("engine.fps: 30"), std::string::npos);
}

TEST_F(ConfigurationTest, addsWhatAFileBrings) {
    int loaded = 0;
    director->getEventDispatcher()->addCustomEventListener(Configuration::CONFIG_FILE_LOADED,
                                                           [&](engine::EventCustom*) { ++loaded; });
    // The file tries to replace the engine's version, adds a new key, sets a number and gives an
    // empty map where a number belongs. The version must survive, and the map must leave the light
    // count at 1.
    load({{"metadata", validFormat},
          {"data", Value(ValueMap{{"engine.version", Value("mine")},
                                  {"new", Value("value")},
                                  {"engine.3d.animate_quality", Value(3)},
                                  {"engine.3d.max_dir_light_in_shader", Value(ValueMap())}})}});
    EXPECT_EQ(loaded, 1);
    EXPECT_EQ(text("engine.version"), engine::engineVersion());
    EXPECT_EQ(text("new"), "value");
    EXPECT_EQ(configuration().getAnimate3DQuality(), 3);
    EXPECT_EQ(configuration().getMaxSupportDirLightInShader(), 1);
    // The file never mentions this key and no default is passed here, so the 1 has to be stored in
    // the configuration itself.
    EXPECT_EQ(configuration().getValue("engine.3d.max_spot_light_in_shader"), Value(1));
}

TEST_F(ConfigurationTest, refusesOtherFiles) {
    const Value data(ValueMap{{"new", Value("value")}});
    // The four attempts lack metadata, have format 2, have data that is no map, and name a file
    // that does not exist. One check at the end is enough, because none of them may bring in the
    // key.
    load({{"data", data}});
    load({{"metadata", Value(ValueMap{{"format", Value(2)}})}, {"data", data}});
    load({{"metadata", validFormat}, {"data", Value("text")}});
    configuration().loadConfigFile(folder.path("missing.plist"));
    EXPECT_TRUE(configuration().getValue("new").isNull());
}

TEST_F(ConfigurationTest, knowsTheGPU) {
    struct Info : engine::backend::DeviceInfo {
        Info() { _maxTextureSize = 4096; }
        bool init() override { return true; }
        const char* getVendor() const override { return "vendor"; }
        const char* getRenderer() const override { return "renderer"; }
        const char* getVersion() const override { return "version"; }
        const char* getExtension() const override { return "one two"; }
        bool checkForFeatureSupported(engine::backend::FeatureType feature) override {
            return feature == engine::backend::FeatureType::S3TC;
        }
    };
    struct Device : engine::RecordingDevice {
        Device() { _deviceInfo = new Info; }
    };
    // gatherGPUInfo takes no argument, so constructing this object is what puts the fake
    // information in its reach. It has to exist before the call.
    const Device device;
    configuration().gatherGPUInfo();
    EXPECT_EQ(text("renderer"), "renderer");
    EXPECT_EQ(configuration().getValue("max_texture_size"), Value(4096));
    EXPECT_EQ(configuration().getMaxTextureSize(), 4096);
    EXPECT_TRUE(configuration().supportsS3TC());
    EXPECT_TRUE(configuration().getValue("supports_S3TC").asBool());
    EXPECT_FALSE(configuration().supportsETC());
    // The fake device denies each feature except S3TC, so these two getters do not depend on a yes
    // from it. That is why the map buffer getter is true while the stored OES value is false.
    EXPECT_TRUE(configuration().supportsNPOT());
    EXPECT_TRUE(configuration().supportsMapBuffer());
    EXPECT_FALSE(configuration().getValue("supports_OES_map_buffer").asBool());
    EXPECT_TRUE(configuration().checkForGLExtension("two"));
}
