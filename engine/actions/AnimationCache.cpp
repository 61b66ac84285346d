/*
 * Keeps animations by name in one shared instance and fills it from dictionaries, which may come
 * from property list files. A dictionary first has its outline checked, then its sprite sheets
 * loaded, and then its entries go to the parser for their format. The parsers look frames up by
 * name in the SpriteFrameCache, so the sheets must be in there before parsing begins. A malformed
 * entry is logged and skipped, and its neighbours are still read.
 */
#include "engine/actions/AnimationCache.h"

#include "engine/actions/Animation.h"
#include "engine/base/Log.h"
#include "engine/base/ValueLookup.h"
#include "engine/files/FileUtils.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteFrameCache.h"

namespace engine {

namespace {

// Null both when the key is missing and when its value is not a list. The pointer leads into the
// map, so it must not outlive it.
const ValueVector* listAt(const ValueMap& map, const char* key) {
    const auto entry = map.find(key);
    return entry != map.end() && entry->second.getType() == Value::Type::VECTOR
               ? &entry->second.asValueVector()
               : nullptr;
}

float numberAt(const ValueMap& map, const char* key) {
    const Value* value = scalarAt(map, key);
    return value ? value->asFloat() : 0;
}

// Depends on the order of the Value::Type enumerators: only types before VECTOR are turned into
// text, and the rest give an empty string.
std::string textOf(const Value& value) {
    return value.getType() < Value::Type::VECTOR ? value.asString() : "";
}

// Lets an entry that is no map run into the callers' usual checks for missing keys, so they need
// no separate test for it. A reference is returned, so the value must outlive its use.
const ValueMap& mapOf(const Value& value) {
    return value.getType() == Value::Type::MAP ? value.asValueMap() : ValueMapNull;
}

void reportMalformed(const std::string& what) {
    log("engine: AnimationCache: '%s' is malformed and left out", what.c_str());
}

/// Null, with a line in the log, unless there is something in the list.
const ValueVector* framesOf(const std::string& animation, const ValueMap& entry) {
    const ValueVector* frames = listAt(entry, "frames");
    if (!frames) {
        reportMalformed(animation);
    } else if (frames->empty()) {
        log("engine: AnimationCache: Animation '%s' found in dictionary without any frames - cannot add to "
            "animation cache.",
            animation.c_str());
        return nullptr;
    }
    // Still null here when the list was missing or of another type.
    return frames;
}

// A name that the SpriteFrameCache does not know costs only that frame. The animation gets shorter
// by its delay, because the total is summed from the frames that were found.
void addFrame(Vector<AnimationFrame*>& frames, const std::string& animation, const std::string& frameName,
              float delayUnits, const ValueMap& userInfo) {
    if (SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(frameName))
        frames.pushBack(AnimationFrame::create(frame, delayUnits, userInfo));
    else
        log("engine: AnimationCache: Animation '%s' refers to frame '%s' which is not currently in the "
            "SpriteFrameCache. This frame will not be added to the animation.",
            animation.c_str(), frameName.c_str());
}

} // namespace

AnimationCache* AnimationCache::s_sharedAnimationCache = nullptr;

AnimationCache* AnimationCache::getInstance() {
    // The cache comes into being at the first call, and later calls find the pointer set.
    if (!s_sharedAnimationCache) {
        s_sharedAnimationCache = new AnimationCache;
        s_sharedAnimationCache->init();
    }
    return s_sharedAnimationCache;
}

void AnimationCache::destroyInstance() {
    replaceHeld<AnimationCache>(s_sharedAnimationCache, nullptr);
}

AnimationCache::~AnimationCache() = default;

void AnimationCache::addAnimation(Animation* animation, const std::string& name) {
    _animations.insert(name, animation);
}

void AnimationCache::removeAnimation(const std::string& name) {
    if (!name.empty())
        _animations.erase(name);
}

Animation* AnimationCache::getAnimation(const std::string& name) const {
    return _animations.at(name);
}

void AnimationCache::addAnimationsWithFile(const std::string& plist) {
    ENGINE_ASSERT(!plist.empty(), "Invalid texture file name");
    const ValueMap dictionary = FileUtils::getInstance()->getValueMapFromFile(plist);
    // An empty dictionary is still passed on. It has no "animations" entry, so the next method
    // logs that too and returns without adding anything.
    if (dictionary.empty())
        log("AnimationCache::addAnimationsWithFile error:%s not exist!", plist.c_str());
    addAnimationsWithDictionary(dictionary, plist);
}

void AnimationCache::addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist) {
    const auto animations = dictionary.find("animations");
    if (animations == dictionary.end()) {
        log("engine: AnimationCache: No animations were found in provided dictionary.");
        return;
    }
    if (animations->second.getType() != Value::Type::MAP)
        return reportMalformed(plist);

    // A dictionary without "properties" counts as version 1 and loads no sheets, so its frames
    // must already be in the SpriteFrameCache.
    int version = 1;
    if (dictionary.contains("properties")) {
        const ValueMap& properties = mapAt(dictionary, "properties");
        const ValueVector* sheets = listAt(properties, "spritesheets");
        // Once "properties" is there, both keys are required. Without either of them the whole
        // dictionary is dropped, before a sheet is loaded or an animation added.
        if (!sheets || !scalarAt(properties, "format"))
            return reportMalformed(plist);
        version = integerAt(properties, "format", 0);
        for (const Value& sheet : *sheets)
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(
                FileUtils::getInstance()->fullPathFromRelativeFile(textOf(sheet), plist));
    }

    // By now the sheets are loaded, and they stay loaded even if the format is neither 1 nor 2 and
    // no animation is added.
    if (version == 1)
        parseVersion1(animations->second.asValueMap());
    else if (version == 2)
        parseVersion2(animations->second.asValueMap());
    else
        log("Invalid animation format");
}

void AnimationCache::parseVersion1(const ValueMap& animations) {
    for (const auto& [name, value] : animations) {
        const ValueMap& entry = mapOf(value);
        // The delay is required, as numberAt would otherwise turn a missing one into 0 and the
        // animation would take no time.
        if (!scalarAt(entry, "delay")) {
            reportMalformed(name);
            continue;
        }
        const ValueVector* frameNames = framesOf(name, entry);
        if (!frameNames)
            continue;
        Vector<AnimationFrame*> frames;
        for (const Value& frameName : *frameNames)
            addFrame(frames, name, textOf(frameName), 1, ValueMapNull);
        // Leaving here keeps an animation that is already cached under this name, which
        // addAnimation would replace.
        if (frames.empty()) {
            log("engine: AnimationCache: None of the frames for animation '%s' were found in the "
                "SpriteFrameCache. Animation is not being added to the Animation Cache.",
                name.c_str());
            continue;
        }
        if (frames.size() < static_cast<std::int64_t>(frameNames->size()))
            log("engine: AnimationCache: An animation in your dictionary refers to a frame which is not in "
                "the SpriteFrameCache. Some or all of the frames for the animation '%s' may be missing.",
                name.c_str());
        addAnimation(Animation::create(frames, numberAt(entry, "delay"), 1), name);
    }
}

// In this format each frame is a map with its own length in units and a notification that becomes
// its user info. Frames of 1 and 3 units at a delayPerUnit of 0.1 make a loop of 0.4 seconds, and
// 2 loops play for 0.8.
void AnimationCache::parseVersion2(const ValueMap& animations) {
    for (const auto& [name, value] : animations) {
        const ValueMap& entry = mapOf(value);
        const ValueVector* frameEntries = framesOf(name, entry);
        if (!frameEntries)
            continue;
        Vector<AnimationFrame*> frames;
        for (const Value& frameEntry : *frameEntries) {
            // Only the malformed frame is left out; the others still make up the animation.
            if (frameEntry.getType() != Value::Type::MAP) {
                reportMalformed(name + ", a frame");
                continue;
            }
            const ValueMap& frame = frameEntry.asValueMap();
            addFrame(frames, name, stringAt(frame, "spriteframe", ""), numberAt(frame, "delayUnits"),
                     mapAt(frame, "notification"));
        }
        Animation* animation = Animation::create(frames, numberAt(entry, "delayPerUnit"),
                                                 static_cast<unsigned int>(integerAt(entry, "loops", 1)));
        const Value* restore = scalarAt(entry, "restoreOriginalFrame");
        // A missing entry counts as false, so the sprite then keeps the last picture.
        animation->setRestoreOriginalFrame(restore && restore->asBool());
        addAnimation(animation, name);
    }
}

} // namespace engine
