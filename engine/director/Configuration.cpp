#include "engine/director/Configuration.h"

#include "engine/base/Log.h"
#include "engine/base/ValueLookup.h"
#include "engine/director/Director.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/DeviceInfo.h"

namespace engine {

namespace {

backend::DeviceInfo& deviceInfo() {
    return *backend::Device::getInstance()->getDeviceInfo();
}

} // namespace

Configuration* Configuration::s_sharedConfiguration = nullptr;

Configuration* Configuration::getInstance() {
    if (!s_sharedConfiguration) {
        s_sharedConfiguration = new Configuration;
        s_sharedConfiguration->init();
    }
    return s_sharedConfiguration;
}

void Configuration::destroyInstance() {
    if (s_sharedConfiguration)
        s_sharedConfiguration->release();
    s_sharedConfiguration = nullptr;
}

bool Configuration::init() {
    setValue("engine.version", Value(engineVersion()));
    setValue("engine.compiled_with_profiler", Value(false));
    setValue("engine.compiled_with_gl_state_cache", Value(true));
    setValue("engine.build_type", Value("DEBUG"));
    return true;
}

void Configuration::gatherGPUInfo() {
    backend::DeviceInfo& device = deviceInfo();
    setValue("vendor", Value(device.getVendor()));
    setValue("renderer", Value(device.getRenderer()));
    setValue("version", Value(device.getVersion()));
    setValue("max_texture_size", Value(device.getMaxTextureSize()));
    setValue("max_vertex_attributes", Value(device.getMaxAttributes()));
    setValue("max_texture_units", Value(device.getMaxTextureUnits()));
    setValue("max_samples_allowed", Value(device.getMaxSamplesAllowed()));
    _supportsNPOT = true;
    setValue("supports_NPOT", Value(true));

    using backend::FeatureType;
    static constexpr struct {
        FeatureType feature;
        bool Configuration::*flag;
        const char* key;
    } features[] = {
        {FeatureType::ETC1, &Configuration::_supportsETC1, "supports_ETC1"},
        {FeatureType::S3TC, &Configuration::_supportsS3TC, "supports_S3TC"},
        {FeatureType::AMD_COMPRESSED_ATC, &Configuration::_supportsATITC, "supports_ATITC"},
        {FeatureType::PVRTC, &Configuration::_supportsPVRTC, "supports_PVRTC"},
        {FeatureType::IMG_FORMAT_BGRA8888, &Configuration::_supportsBGRA8888, "supports_BGRA8888"},
        {FeatureType::DISCARD_FRAMEBUFFER, &Configuration::_supportsDiscardFramebuffer,
         "supports_discard_framebuffer"},
        {FeatureType::PACKED_DEPTH_STENCIL, &Configuration::_supportsOESPackedDepthStencil,
         "supports_OES_packed_depth_stencil"},
        {FeatureType::VAO, &Configuration::_supportsShareableVAO, "supports_vertex_array_object"},
        {FeatureType::MAPBUFFER, &Configuration::_supportsMapBuffer, "supports_OES_map_buffer"},
        {FeatureType::DEPTH24, &Configuration::_supportsOESDepth24, "supports_OES_depth24"},
    };
    for (const auto& [feature, flag, key] : features) {
        this->*flag = device.checkForFeatureSupported(feature);
        setValue(key, Value(this->*flag));
    }
    _glExtensions = device.getExtension();
}

std::string Configuration::getInfo() const {
    return Value(_valueDict).getDescription();
}

const Value& Configuration::getValue(const std::string& key, const Value& defaultValue) const {
    const auto entry = _valueDict.find(key);
    return entry == _valueDict.end() ? defaultValue : entry->second;
}

void Configuration::setValue(const std::string& key, const Value& value) {
    _valueDict[key] = value;
}

void Configuration::loadConfigFile(const std::string& filename) {
    const ValueMap file = FileUtils::getInstance()->getValueMapFromFile(filename);
    if (file.empty()) {
        log("Config file is missing or not a property list: %s", filename.c_str());
        return;
    }
    if (integerAt(mapAt(file, "metadata"), "format", 0) != 1) {
        log("Invalid config format for file: %s", filename.c_str());
        return;
    }
    if (!file.contains("data") || file.at("data").getType() != Value::Type::MAP) {
        log("Expected 'data' dict, but not found. Config file: %s", filename.c_str());
        return;
    }
    for (const auto& [key, value] : mapAt(file, "data")) {
        if (!_valueDict.try_emplace(key, value).second)
            log("Key already present. Ignoring '%s'", key.c_str());
    }

    static constexpr struct {
        const char* key;
        int Configuration::*setting;
    } settings[] = {
        {"engine.3d.max_dir_light_in_shader", &Configuration::_maxDirLightInShader},
        {"engine.3d.max_point_light_in_shader", &Configuration::_maxPointLightInShader},
        {"engine.3d.max_spot_light_in_shader", &Configuration::_maxSpotLightInShader},
        {"engine.3d.animate_quality", &Configuration::_animate3DQuality},
    };
    for (const auto& [key, setting] : settings) {
        this->*setting = integerAt(_valueDict, key, this->*setting);
        _valueDict.try_emplace(key, this->*setting);
    }

    EventCustom loaded(CONFIG_FILE_LOADED);
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&loaded);
}

bool Configuration::checkForGLExtension(const std::string& searchName) const {
    return _glExtensions.find(searchName) != std::string::npos;
}

int Configuration::getMaxTextureSize() const {
    return deviceInfo().getMaxTextureSize();
}

int Configuration::getMaxTextureUnits() const {
    return deviceInfo().getMaxTextureUnits();
}

int Configuration::getMaxAttributes() const {
    return deviceInfo().getMaxAttributes();
}

} // namespace engine
