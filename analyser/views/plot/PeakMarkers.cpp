/*
 * Draws the markers from a pool of sprites that grows to the longest list shown so far and doesn't
 * shrink. Each call of show places the first sprites at the tips and hides the rest.
 */
#include "analyser/views/plot/PeakMarkers.h"

#include "engine/sprites/Sprite.h"

using namespace engine;

namespace {

/// Null when the image is missing.
Sprite* createPeakSprite() {
    Sprite* sprite = Sprite::create("PeakIcon.png");
    if (sprite)
        sprite->setScale(0.5f);
    return sprite;
}

} // namespace

PeakMarkers* PeakMarkers::create() {
    auto* node = new PeakMarkers;
    return finishCreate(node, node->init());
}

void PeakMarkers::show(const std::vector<Marker>& markers, float ceiling) {
    // One failure to load the image ends the growing for good, so later calls don't try the file
    // again.
    while (_sprites.size() < markers.size() && !_isImageMissing) {
        Sprite* sprite = createPeakSprite();
        _isImageMissing = !sprite;
        if (sprite)
            addChild(_sprites.emplace_back(sprite));
    }
    for (std::size_t i = 0; i < _sprites.size(); ++i) {
        Sprite& sprite = *_sprites[i];
        sprite.setVisible(i < markers.size());
        if (i >= markers.size())
            continue;
        const Vec2& tip = markers[i].tip;
        // With an icon 10 high after scaling and a ceiling of 100, a tip at 95 would reach 105, so
        // the icon hangs from 100. A tip at 80 has it standing on top.
        const bool hangs = tip.y + sprite.getContentSize().height * sprite.getScaleY() >= ceiling;
        sprite.setAnchorPoint(hangs ? Vec2::ANCHOR_MIDDLE_TOP : Vec2::ANCHOR_MIDDLE_BOTTOM);
        sprite.setPosition(tip.x, hangs ? ceiling : tip.y);
        sprite.setColor(markers[i].color);
    }
}
