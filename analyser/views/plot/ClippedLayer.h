#pragma once

#include "engine/scene/Layer.h"
#include "engine/scene/ScissorClip.h"

/// A layer of a plot that cuts off whatever it and its children draw outside its rectangle. Its position is
/// taken as its place in the window.
class ClippedLayer : public engine::Layer {
public:
    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// What is queued between these two is clipped.
    void onBeforeVisitScissor();
    void onAfterVisitScissor();

protected:
    ClippedLayer() = default;

    /// In the layer's own coordinates.
    virtual engine::Rect getClipRect() const { return {engine::Vec2::ZERO, getContentSize()}; }

private:
    engine::ScissorClip _clip;
};
