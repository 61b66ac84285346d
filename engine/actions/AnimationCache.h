#pragma once

#include "engine/base/Map.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <string>

namespace engine {

class Animation;

/// Animations by name. Property lists describe whole sets of them, in terms of the sprite frame cache.
class AnimationCache : public Ref {
public:
    static AnimationCache* getInstance();
    static void destroyInstance();
    bool init() { return true; }
    ~AnimationCache() override;

    /// Replaces an animation of that name.
    void addAnimation(Animation* animation, const std::string& name);
    void removeAnimation(const std::string& name);
    /// Null when there is none of that name.
    Animation* getAnimation(const std::string& name) const;

    void addAnimationsWithFile(const std::string& plist);
    /// The sprite sheets that the dictionary names are looked for beside the file.
    void addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist);

private:
    void parseVersion1(const ValueMap& animations);
    void parseVersion2(const ValueMap& animations);

    static AnimationCache* s_sharedAnimationCache;

    Map<std::string, Animation*> _animations;
};

} // namespace engine
