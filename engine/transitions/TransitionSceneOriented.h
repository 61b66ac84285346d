/*
 * Stores an orientation for subclasses to read when they build their animation.
 */
#pragma once

#include "engine/transitions/TransitionScene.h"

namespace engine {

/// A transition that can run in two senses.
class TransitionSceneOriented : public TransitionScene {
public:
    static TransitionSceneOriented* create(float duration, Scene* scene, Orientation orientation) {
        return createWithDuration<TransitionSceneOriented>(duration, scene, orientation);
    }
    bool initWithDuration(float duration, Scene* scene, Orientation orientation) {
        // Set before the base version runs, because that calls the virtual sceneOrder, where an
        // override may need the orientation.
        _orientation = orientation;
        return TransitionScene::initWithDuration(duration, scene);
    }

protected:
    Orientation _orientation = FIRST_SIDE_OVER;
};

} // namespace engine
