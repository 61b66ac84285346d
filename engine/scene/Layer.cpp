/*
 * Sets up a node as large as the window, with its anchor in the middle but ignored.
 */
#include "engine/scene/Layer.h"

#include "engine/director/Director.h"

namespace engine {

Layer::Layer() {
    _ignoreAnchorPoint = true;
    setAnchorPoint({0.5f, 0.5f});
}

Layer* Layer::create() {
    auto* layer = new Layer;
    return finishCreate(layer, layer->init());
}

bool Layer::init() {
    setContentSize(_director->getWinSize());
    return true;
}

std::string Layer::getDescription() const {
    return "<Layer | Tag = " + std::to_string(_tag) + ">";
}

bool Layer::onTouchBegan(Touch*, Event*) {
    // The negated literal is false, so with assertions on, this fails unless a subclass overrides
    // the method.
    ENGINE_ASSERT(!"overridden", "Layer#onTouchBegan override me");
    return true;
}

} // namespace engine
