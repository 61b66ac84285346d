#pragma once

#include "engine/base/Map.h"
#include "engine/base/Value.h"

#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace engine {

class SpriteFrame;
class Texture2D;

/// Sprite frames by name. They come one by one or from sprite sheets: property lists that cut a texture into
/// named pictures.
class SpriteFrameCache {
public:
    static SpriteFrameCache* getInstance();
    static void destroyInstance();

    /// Null when there is neither a frame nor an alias of that name.
    SpriteFrame* getSpriteFrameByName(const std::string& name) const;

    /// Reads a sheet. The texture is the file that the sheet names, or else has the sheet's own name with
    /// ".png". Frames whose names are taken already are left out.
    void addSpriteFramesWithFile(const std::string& plist);
    void addSpriteFramesWithFile(const std::string& plist, const std::string& textureFileName);
    void addSpriteFramesWithFile(const std::string& plist, Texture2D* texture);
    void addSpriteFramesWithFileContent(const std::string& plistContent, Texture2D* texture);
    void addSpriteFramesWithDictionary(const ValueMap& dictionary, const std::string& texturePath,
                                       const std::string& plist);
    void addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture,
                                       const std::string& plist);
    /// Replaces a frame of that name.
    void addSpriteFrame(SpriteFrame* frame, const std::string& frameName);

    /// Whether the sheet was read to its end and none of its frames removed since.
    bool isSpriteFramesWithFileLoaded(const std::string& plist) const;

    /// Reads the texture and the frames of a sheet again. False, with all as it was, when the sheet isn't in
    /// use or its files cannot be read.
    bool reloadTexture(const std::string& plist);
    /// Replaces the frames whose names are taken.
    void reloadSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture,
                                          const std::string& plist);

    void removeSpriteFrames();
    /// Keeps those that someone else holds.
    void removeUnusedSpriteFrames();
    /// Removes an alias together with its frame.
    void removeSpriteFrameByName(const std::string& name);
    void removeSpriteFramesFromFile(const std::string& plist);
    void removeSpriteFramesFromFileContent(const std::string& plistContent);
    void removeSpriteFramesFromDictionary(const ValueMap& dictionary);
    void removeSpriteFramesFromTexture(Texture2D* texture);

private:
    SpriteFrameCache() = default;

    void readSheet(const ValueMap& dictionary, Texture2D* texture, const std::string& plist, bool replace);
    bool isSheetUsed(const std::string& plist) const;
    void insertFrame(const std::string& plist, const std::string& frameName, SpriteFrame* frame);
    void eraseFrame(const std::string& frameName);
    void eraseFrames(const std::vector<std::string>& frameNames);
    void forgetSheet(const std::string& plist);

    static SpriteFrameCache* s_instance;

    Map<std::string, SpriteFrame*> _spriteFrames;
    std::unordered_map<std::string, std::string> _frameAliases; // alias to frame name
    std::unordered_map<std::string, std::string> _sheetOfFrame;
    std::unordered_set<std::string> _fullSheets;
};

} // namespace engine
