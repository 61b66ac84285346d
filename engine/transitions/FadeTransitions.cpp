/*
 * Covers the change of scene with a colour layer or with a blend of two pictures. After the base
 * onEnter, a layer is added under a fixed tag and a sequence starts on it or on the upper
 * picture's sprite. The last step of that sequence calls finish, which stops the animation and
 * schedules the hand-over. On the way out the layer is found again by its tag.
 */
#include "engine/transitions/FadeTransitions.h"

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/Sequence.h"
#include "engine/director/Director.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/RenderTexture.h"
#include "engine/sprites/Sprite.h"

namespace engine {

namespace {

constexpr int LAYER_Z_ORDER = 2;
constexpr int LAYER_TAG = static_cast<int>(0xFADEFADE);

/// It stands so that it fills the window. Null when the texture cannot be made.
RenderTexture* takePicture(Scene* scene, const BlendFunc& blendFunc) {
    const Size window = Director::getInstance()->getWinSize();
    auto* picture =
        RenderTexture::create(static_cast<int>(window.width), static_cast<int>(window.height),
                              backend::PixelFormat::RGBA8888, backend::PixelFormat::DEPTH_STENCIL);
    if (!picture)
        return nullptr;
    picture->setPosition(window / 2);
    picture->getSprite()->setBlendFunc(blendFunc);

    picture->begin();
    scene->visit();
    picture->end();
    return picture;
}

} // namespace

bool TransitionFade::initWithDuration(float duration, Scene* scene, const Color3B& color) {
    // Alpha starts at 0, so the layer shows nothing until FadeIn raises its opacity.
    _fadeColor = Color4B(color.r, color.g, color.b, 0);
    return TransitionScene::initWithDuration(duration, scene);
}

void TransitionFade::onEnter() {
    TransitionScene::onEnter();
    // Hidden until the colour is at its densest. With a duration of 2, the layer fades in until 1,
    // the scenes swap there, and it fades out until 2.
    _inScene->setVisible(false);
    LayerColor* layer = LayerColor::create(_fadeColor);
    addChild(layer, LAYER_Z_ORDER, LAYER_TAG);
    animate(layer, Sequence::create(FadeIn::create(_duration / 2), hideOutShowInStep(),
                                    FadeOut::create(_duration / 2), finishStep(), nullptr));
}

void TransitionFade::onExit() {
    TransitionScene::onExit();
    removeChildByTag(LAYER_TAG, false);
}

void TransitionCrossFade::onEnter() {
    TransitionScene::onEnter();
    RenderTexture* incoming = takePicture(_inScene, BlendFunc::DISABLE);
    // Not tried when the first picture failed, so one null check covers both.
    RenderTexture* outgoing = incoming ? takePicture(_outScene, BlendFunc::ALPHA_PREMULTIPLIED) : nullptr;
    if (!outgoing)
        return finish();

    LayerColor* layer = LayerColor::create(Color4B(0, 0, 0, 0));
    layer->addChild(incoming);
    // Added second to lie over the incoming picture, which shows through as this one's sprite
    // fades.
    layer->addChild(outgoing);
    addChild(layer, LAYER_Z_ORDER, LAYER_TAG);
    animate(outgoing->getSprite(),
            Sequence::create(FadeTo::create(_duration, 0), hideOutShowInStep(), finishStep(), nullptr));
}

void TransitionCrossFade::onExit() {
    // There is no layer when the pictures could not be made.
    if (Node* layer = getChildByTag(LAYER_TAG))
        removeChild(layer, false);
    TransitionScene::onExit();
}

} // namespace engine
