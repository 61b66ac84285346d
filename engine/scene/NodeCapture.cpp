/*
 * Makes an image of one node, apart from the rest of its scene. captureNode only registers a
 * listener for the next EVENT_BEFORE_DRAW; when that fires, the node is drawn into a texture, once
 * more through a sprite if it is to be scaled, and the image read from it reaches the callback on
 * the main thread. s_captureNodeListener keeps a node listed from its request until its listener
 * is gone.
 */
#include "engine/scene/Capture.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/RenderTexture.h"
#include "engine/sprites/Sprite.h"

#include <cmath>
#include <memory>
#include <unordered_map>

namespace engine::utils {

namespace {

// The captures that wait for the next frame.
std::unordered_map<Node*, EventListenerCustom*> s_captureNodeListener;

/// Keeps the node, and its place among the waiting, until its listener is gone.
std::shared_ptr<Node> holdForCapture(Node* node) {
    node->retain();
    // The deleter runs when the last copy of the listener's lambda is destroyed, so the retain()
    // above is balanced however the listener ends.
    return {node, [](Node* held) {
                s_captureNodeListener.erase(held);
                held->release();
            }};
}

/// Null when the texture cannot be made.
RenderTexture* drawAlone(Node* node, float width, float height) {
    auto* texture =
        RenderTexture::create(static_cast<int>(width), static_cast<int>(height),
                              backend::PixelFormat::RGBA8888, backend::PixelFormat::DEPTH_STENCIL);
    if (texture) {
        texture->begin();
        node->visit();
        texture->end();
    }
    return texture;
}

RenderTexture* drawNode(Node* node, float scale) {
    const Size size = node->getContentSize();
    const Vec2 position = node->getPosition();
    const Vec2 anchor = node->isIgnoreAnchorPointForPosition() ? Vec2::ZERO : node->getAnchorPoint();
    // Puts the node's lower left corner on the texture's origin: a 200 x 100 node with anchor
    // (0.5, 0.5) moves to (100, 50), one that ignores its anchor to (0, 0).
    node->setPosition({size.width * anchor.x, size.height * anchor.y});
    RenderTexture* texture = drawAlone(node, size.width, size.height);
    node->setPosition(position);
    if (!texture || std::abs(scale - 1) < 1e-6f)
        return texture;

    // A second pass does the scaling: at scale 0.5 a 200 x 100 texture is drawn as a sprite into
    // one of 100 x 50.
    Sprite* sprite = Sprite::createWithTexture(texture->getSprite()->getTexture(), Rect(Vec2::ZERO, size));
    sprite->setAnchorPoint(Vec2::ZERO);
    sprite->setFlippedY(true);
    sprite->setScale(scale);
    return drawAlone(sprite, size.width * scale, size.height * scale);
}

/// The GPU answers on a thread of its own.
void receiveImage(const std::function<void(Image*)>& callback, Image* image) {
    // Without a Director the callback is not run. The lambda copies the callback, since the
    // reference may be gone by the time the main thread gets to it.
    if (Director* director = Director::getInstance())
        director->getScheduler()->performFunctionInMainThread([=] { callback(image); });
}

} // namespace

void captureNode(Node* node, const std::function<void(Image*)>& callback, float scale) {
    // A second request for a waiting node is dropped along with its callback.
    if (s_captureNodeListener.contains(node)) {
        log("Warning: current node has been captured already");
        return;
    }

    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    s_captureNodeListener[node] = dispatcher->addCustomEventListener(
        Director::EVENT_BEFORE_DRAW, [held = holdForCapture(node), callback, scale](EventCustom*) {
            Director* director = Director::getInstance();
            // The listener goes first, so that one request gives one capture and not one per
            // frame.
            director->getEventDispatcher()->removeEventListener(s_captureNodeListener[held.get()]);
            director->setNextDeltaTimeZero(true);
            RenderTexture* texture = drawNode(held.get(), scale);
            // The drawing has to be carried out before newImage reads the texture.
            director->getRenderer()->render();
            if (texture)
                texture->newImage([callback](Image* image) { receiveImage(callback, image); }, true);
            else
                callback(nullptr);
        });
}

} // namespace engine::utils
