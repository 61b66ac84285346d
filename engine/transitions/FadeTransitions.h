#pragma once

#include "engine/transitions/TransitionScene.h"

namespace engine {

/// Covers the outgoing scene with a colour, which then clears from the incoming one.
class TransitionFade : public TransitionScene {
public:
    static TransitionFade* create(float duration, Scene* scene, const Color3B& color = Color3B::BLACK) {
        return createWithDuration<TransitionFade>(duration, scene, color);
    }
    bool initWithDuration(float duration, Scene* scene, const Color3B& color = Color3B::BLACK);

    void onEnter() override;
    void onExit() override;

private:
    Color4B _fadeColor;
};

/// Takes a picture of each scene as it enters, and fades the one away over the other. Where the pictures
/// cannot be made, it finishes at once.
class TransitionCrossFade : public TransitionScene {
public:
    static TransitionCrossFade* create(float duration, Scene* scene) {
        return createWithDuration<TransitionCrossFade>(duration, scene);
    }

    void onEnter() override;
    void onExit() override;
    using TransitionScene::draw;
    void draw(Renderer*, const Mat4&, std::uint32_t) override {}
};

} // namespace engine
