#include "analyser/views/plot/ClippedLayer.h"

#include "analyser/views/plot/LevelAxis.h"
#include "engine/director/Director.h"

#include <cmath>

using namespace engine;

void ClippedLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!isUsableSize(getClipRect().size))
        return;
    onBeforeVisitScissor();
    Layer::visit(renderer, parentTransform, parentFlags);
    onAfterVisitScissor();
}

void ClippedLayer::onBeforeVisitScissor() {
    const Rect rect = getClipRect();
    // Origin and size are each cut to whole pixels, which must not cost a plot on half a point its far edges.
    const Vec2 origin = getPosition() + rect.origin;
    const Vec2 whole(std::floor(origin.x), std::floor(origin.y));
    _clip.begin(_director->getRenderer(), {whole, rect.size + Size(origin - whole)}, getGlobalZOrder());
}

void ClippedLayer::onAfterVisitScissor() {
    _clip.end(_director->getRenderer());
}
