/*
 * Keeps sprite frames by name, fills them from sprite sheets and drops them again. The adding
 * calls narrow down step by step: a file or its content becomes a dictionary, a texture is found
 * for it, and readSheet turns both into frames that insertFrame stores. Reloading takes the same
 * way with replacement switched on. Beside the frames stand three records, for aliases, for the
 * sheet a frame came from and for sheets read to their end, and a change to one has to be matched
 * in the others.
 */
#include "engine/sprites/SpriteFrameCache.h"

#include "engine/base/Log.h"
#include "engine/base/ValueLookup.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/renderer/NinePatchImageParser.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteSheet.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace engine {

namespace {

std::string metadata(const ValueMap& dictionary, const char* key) {
    return stringAt(mapAt(dictionary, "metadata"), key, "");
}

/// The file that the sheet names, beside the sheet, or the sheet's own name as that of a picture.
std::string texturePath(const ValueMap& dictionary, const std::string& plist) {
    const std::string name = metadata(dictionary, "textureFileName");
    if (!name.empty())
        return FileUtils::getInstance()->fullPathFromRelativeFile(name, plist);
    // Only the part after the last dot is replaced: "ui/hero.plist" gives "ui/hero.png". A name
    // without a dot is kept whole, as rfind then returns npos, so "hero" gives "hero.png".
    return plist.substr(0, plist.rfind('.')) + ".png";
}

ValueMap readFile(const std::string& plist) {
    FileUtils* files = FileUtils::getInstance();
    return files->getValueMapFromFile(files->fullPathForFilename(plist));
}

ValueMap readContent(const std::string& plistContent) {
    return FileUtils::getInstance()->getValueMapFromData(plistContent.data(),
                                                         static_cast<int>(plistContent.size()));
}

// The call to the texture cache takes no format, so the sheet's wish goes through the global
// default, which is switched for that one call.
Texture2D* loadTexture(const std::string& path, const std::string& pixelFormat) {
    using Format = backend::PixelFormat;
    static const std::unordered_map<std::string, Format> formats = {
        {"RGBA8888", Format::RGBA8888}, {"RGBA4444", Format::RGBA4444},
        {"RGB5A1", Format::RGB5A1},     {"RGBA5551", Format::RGB5A1},
        {"RGB565", Format::RGB565},     {"A8", Format::A8},
        {"ALPHA", Format::A8},          {"I8", Format::I8},
        {"AI88", Format::AI88},         {"ALPHA_INTENSITY", Format::AI88},
        {"RGB888", Format::RGB888},
    };
    const Format defaultFormat = Texture2D::getDefaultAlphaPixelFormat();
    const auto format = formats.find(pixelFormat);
    // The match is exact and case-sensitive. An empty or unknown name, such as "rgba8888", leaves
    // the default in force.
    if (format != formats.end())
        Texture2D::setDefaultAlphaPixelFormat(format->second);
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(path);
    // Runs whether or not the image was loaded; otherwise the sheet's format would apply to later
    // textures too.
    Texture2D::setDefaultAlphaPixelFormat(defaultFormat);
    return texture;
}

} // namespace

SpriteFrameCache* SpriteFrameCache::s_instance = nullptr;

SpriteFrameCache* SpriteFrameCache::getInstance() {
    if (!s_instance)
        s_instance = new SpriteFrameCache;
    return s_instance;
}

void SpriteFrameCache::destroyInstance() {
    delete std::exchange(s_instance, nullptr);
}

// A frame's own name wins over an alias that is spelled the same. An alias is followed one step
// only: its target must be the name of a frame, not another alias.
SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name) const {
    if (SpriteFrame* frame = _spriteFrames.at(name))
        return frame;
    const auto alias = _frameAliases.find(name);
    if (alias == _frameAliases.end()) {
        log("engine: SpriteFrameCache: Frame '%s' isn't found", name.c_str());
        return nullptr;
    }
    // The target may be gone, since eraseFrame leaves the aliases of a frame in place.
    SpriteFrame* frame = _spriteFrames.at(alias->second);
    if (!frame)
        log("engine: SpriteFrameCache: Frame aliases '%s' isn't found", alias->second.c_str());
    return frame;
}

// The mark alone isn't enough: a sheet whose names were all taken already is read to its end and
// marked, yet no frame is recorded under it.
bool SpriteFrameCache::isSpriteFramesWithFileLoaded(const std::string& plist) const {
    return isSheetUsed(plist) && _fullSheets.contains(plist);
}

// Adding

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist) {
    ENGINE_ASSERT(!plist.empty(), "plist filename should not be nullptr");
    if (FileUtils::getInstance()->fullPathForFilename(plist).empty()) {
        log("engine: SpriteFrameCache: can not find %s", plist.c_str());
        return;
    }
    const ValueMap dictionary = readFile(plist);
    const std::string path = texturePath(dictionary, plist);
    if (metadata(dictionary, "textureFileName").empty())
        log("engine: SpriteFrameCache: Trying to use file %s as texture", path.c_str());
    // The frames are recorded under plist as the caller spelled it, not under the resolved path.
    // Later calls for this sheet must use the same spelling to find it.
    addSpriteFramesWithDictionary(dictionary, path, plist);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, const std::string& textureFileName) {
    ENGINE_ASSERT(!textureFileName.empty(), "texture name should not be null");
    addSpriteFramesWithDictionary(readFile(plist), textureFileName, plist);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, Texture2D* texture) {
    addSpriteFramesWithDictionary(readFile(plist), texture, plist);
}

// Content has no file name, so a fixed label takes its place. Sheets added this way share it and
// can't be told apart later.
void SpriteFrameCache::addSpriteFramesWithFileContent(const std::string& plistContent, Texture2D* texture) {
    addSpriteFramesWithDictionary(readContent(plistContent), texture, "by#addSpriteFramesWithFileContent()");
}

void SpriteFrameCache::addSpriteFramesWithDictionary(const ValueMap& dictionary, const std::string& path,
                                                     const std::string& plist) {
    if (Texture2D* texture = loadTexture(path, metadata(dictionary, "pixelFormat")))
        addSpriteFramesWithDictionary(dictionary, texture, plist);
    else
        log("engine: SpriteFrameCache: Couldn't load texture");
}

void SpriteFrameCache::addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture,
                                                     const std::string& plist) {
    readSheet(dictionary, texture, plist, false);
}

// Frames go into the cache one at a time. When one turns out bad, reading stops, those before it
// stay, and the sheet isn't marked as full.
void SpriteFrameCache::readSheet(const ValueMap& dictionary, Texture2D* texture, const std::string& plist,
                                 bool replace) {
    const char* operation = replace ? "reloadSpriteFramesWithDictionary" : "addSpriteFramesWithDictionary";
    SpriteSheet sheet(dictionary, operation);
    std::optional<Image> image; // of the texture, once a frame needs it
    for (const auto& [name, value] : sheet.getFrames()) {
        // A skipped frame brings no aliases either, because they are read further down.
        if (!replace && _spriteFrames.at(name))
            continue;
        SpriteFrame* frame = sheet.readFrame(value, texture);
        const std::vector<std::string> aliases = sheet.readAliases(value);
        if (!sheet.isGood())
            return;

        // The newer alias wins even when the warning is logged. A reload logs it for unchanged
        // aliases too, since their old entries are still there.
        for (const std::string& alias : aliases)
            if (!_frameAliases.insert_or_assign(alias, name).second)
                log("%s : engine: WARNING: an alias with name %s already exists", operation, alias.c_str());
        if (NinePatchImageParser::isNinePatchImage(name)) {
            // Nine-patch frames need the pixels of the picture file. It is read for the first such
            // frame and shared by the rest of the sheet.
            if (!image)
                image.emplace().initWithImageFile(
                    Director::getInstance()->getTextureCache()->getTextureFilePath(texture));
            const NinePatchImageParser parser(&*image, frame->getRectInPixels(), frame->isRotated());
            texture->addSpriteFrameCapInset(frame, parser.parseCapInset());
        }
        insertFrame(plist, name, frame);
    }
    // Asked again for a sheet without frames, where the check in the loop never ran.
    if (sheet.isGood())
        _fullSheets.insert(plist);
}

void SpriteFrameCache::addSpriteFrame(SpriteFrame* frame, const std::string& frameName) {
    ENGINE_ASSERT(frame != nullptr, "frame should not be nil");
    insertFrame("by#addSpriteFrame()", frameName, frame);
}

bool SpriteFrameCache::reloadTexture(const std::string& plist) {
    ENGINE_ASSERT(!plist.empty(), "plist filename should not be nullptr");
    const ValueMap dictionary = isSheetUsed(plist) ? readFile(plist) : ValueMap();
    if (dictionary.empty())
        return false;
    const std::string path = texturePath(dictionary, plist);
    TextureCache* cache = Director::getInstance()->getTextureCache();
    Texture2D* texture = cache->reloadTexture(path) ? cache->getTextureForKey(path) : nullptr;
    if (!texture) {
        log("engine: SpriteFrameCache: Couldn't load texture");
        return false;
    }
    // The dictionary and the texture are both at hand by now, so the failures above leave the
    // records untouched. Forgetting must come before the new reading, or it would wipe what that
    // has just recorded. Frames that the sheet no longer lists stay cached, but belong to no
    // sheet.
    forgetSheet(plist);
    reloadSpriteFramesWithDictionary(dictionary, texture, plist);
    return true;
}

void SpriteFrameCache::reloadSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture,
                                                        const std::string& plist) {
    readSheet(dictionary, texture, plist, true);
}

// Removing

void SpriteFrameCache::removeSpriteFrames() {
    _frameAliases.clear();
    _spriteFrames.clear();
    _sheetOfFrame.clear();
    _fullSheets.clear();
}

void SpriteFrameCache::removeUnusedSpriteFrames() {
    std::vector<std::string> unused;
    for (const auto& [name, frame] : _spriteFrames) {
        // One reference is the cache's own, so a count of 1 means that nobody else holds the
        // frame. Names are only gathered here, because erasing would invalidate the loop's
        // iterator.
        if (frame->getReferenceCount() == 1) {
            unused.push_back(name);
            log("engine: SpriteFrameCache: removing unused frame: %s", name.c_str());
        }
    }
    eraseFrames(unused);
}

void SpriteFrameCache::removeSpriteFrameByName(const std::string& name) {
    const auto alias = _frameAliases.find(name);
    if (alias == _frameAliases.end()) {
        eraseFrame(name);
        return;
    }
    // The alias must outlive this call, which gets its target by reference.
    eraseFrame(alias->second);
    _frameAliases.erase(alias);
}

void SpriteFrameCache::removeSpriteFramesFromFile(const std::string& plist) {
    const ValueMap dictionary = readFile(plist);
    if (dictionary.empty()) {
        log("engine:SpriteFrameCache:removeSpriteFramesFromFile: create dict by %s fail.", plist.c_str());
        return;
    }
    // The names come from the file as it is now, so a frame goes even if another sheet or
    // addSpriteFrame put it there under the same name.
    removeSpriteFramesFromDictionary(dictionary);
    forgetSheet(plist);
}

void SpriteFrameCache::removeSpriteFramesFromFileContent(const std::string& plistContent) {
    const ValueMap dictionary = readContent(plistContent);
    if (dictionary.empty())
        log("engine:SpriteFrameCache:removeSpriteFramesFromFileContent: create dict by fail.");
    else
        removeSpriteFramesFromDictionary(dictionary);
}

void SpriteFrameCache::removeSpriteFramesFromDictionary(const ValueMap& dictionary) {
    std::vector<std::string> names;
    for (const auto& [name, frame] : mapAt(dictionary, "frames"))
        names.push_back(name);
    eraseFrames(names);
}

void SpriteFrameCache::removeSpriteFramesFromTexture(Texture2D* texture) {
    std::vector<std::string> names;
    for (const auto& [name, frame] : _spriteFrames)
        if (frame->getTexture() == texture)
            names.push_back(name);
    eraseFrames(names);
}

// Which frame came from which sheet

bool SpriteFrameCache::isSheetUsed(const std::string& plist) const {
    // The records are keyed by frame, so this walks through them until one names the sheet.
    return std::any_of(_sheetOfFrame.begin(), _sheetOfFrame.end(),
                       [&plist](const auto& entry) { return entry.second == plist; });
}

void SpriteFrameCache::insertFrame(const std::string& plist, const std::string& frameName,
                                   SpriteFrame* frame) {
    _spriteFrames.insert(frameName, frame);
    _sheetOfFrame[frameName] = plist;
}

void SpriteFrameCache::eraseFrame(const std::string& frameName) {
    _spriteFrames.erase(frameName);
    const auto sheet = _sheetOfFrame.find(frameName);
    if (sheet == _sheetOfFrame.end())
        return;
    // Without this frame the sheet is no longer complete, though its other frames stay. This must
    // come before the erase below, which ends the life of sheet->second.
    _fullSheets.erase(sheet->second);
    _sheetOfFrame.erase(sheet);
}

void SpriteFrameCache::eraseFrames(const std::vector<std::string>& frameNames) {
    for (const std::string& name : frameNames)
        eraseFrame(name);
    if (!frameNames.empty())
        _sheetOfFrame.clear();
}

void SpriteFrameCache::forgetSheet(const std::string& plist) {
    std::erase_if(_sheetOfFrame, [&plist](const auto& entry) { return entry.second == plist; });
    _fullSheets.erase(plist);
}

} // namespace engine
