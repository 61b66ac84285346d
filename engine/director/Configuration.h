#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <string>

namespace engine {

/// Facts about the engine and the GPU, and settings, under text keys.
class Configuration : public Ref {
public:
    /// Name of the event that follows the loading of a configuration file.
    static constexpr const char* CONFIG_FILE_LOADED = "config_file_loaded";

    static Configuration* getInstance();
    static void destroyInstance();

    bool init();
    /// Asks the GPU for its limits and abilities. Called when a view is installed.
    void gatherGPUInfo();

    /// The whole table as text.
    std::string getInfo() const;
    /// The stored value, or the caller's own default, which must live as long as the result is used.
    const Value& getValue(const std::string& key, const Value& defaultValue = Value::Null) const;
    void setValue(const std::string& key, const Value& value);
    /// Adds what a property list brings; keys that have a value already keep it.
    void loadConfigFile(const std::string& filename);

    bool checkForGLExtension(const std::string& searchName) const;

    int getMaxTextureSize() const;
    int getMaxTextureUnits() const;
    int getMaxAttributes() const;
    int getMaxModelviewStackDepth() const { return _maxModelViewStackDepth; }

    bool supportsNPOT() const { return _supportsNPOT; }
    bool supportsPVRTC() const { return _supportsPVRTC; }
    bool supportsETC() const { return _supportsETC1; }
    bool supportsS3TC() const { return _supportsS3TC; }
    bool supportsATITC() const { return _supportsATITC; }
    bool supportsBGRA8888() const { return _supportsBGRA8888; }
    bool supportsDiscardFramebuffer() const { return _supportsDiscardFramebuffer; }
    bool supportsShareableVAO() const { return _supportsShareableVAO; }
    bool supportsMapBuffer() const { return true; }
    bool supportsOESDepth24() const { return _supportsOESDepth24; }
    bool supportsOESPackedDepthStencil() const { return _supportsOESPackedDepthStencil; }

    int getMaxSupportDirLightInShader() const { return _maxDirLightInShader; }
    int getMaxSupportPointLightInShader() const { return _maxPointLightInShader; }
    int getMaxSupportSpotLightInShader() const { return _maxSpotLightInShader; }
    int getAnimate3DQuality() const { return _animate3DQuality; }

private:
    static Configuration* s_sharedConfiguration;

    int _maxModelViewStackDepth = 0;
    bool _supportsPVRTC = false;
    bool _supportsETC1 = false;
    bool _supportsS3TC = false;
    bool _supportsATITC = false;
    bool _supportsNPOT = false;
    bool _supportsBGRA8888 = false;
    bool _supportsDiscardFramebuffer = false;
    bool _supportsShareableVAO = false;
    bool _supportsMapBuffer = false;
    bool _supportsOESDepth24 = false;
    bool _supportsOESPackedDepthStencil = false;
    std::string _glExtensions;
    int _maxDirLightInShader = 1;
    int _maxPointLightInShader = 1;
    int _maxSpotLightInShader = 1;
    int _animate3DQuality = 1;
    ValueMap _valueDict;
};

} // namespace engine
