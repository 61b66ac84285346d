#pragma once

#include "engine/director/Director.h"
#include "engine/window/Device.h"
#include "engine/window/GLView.h"

/// By how many points a touch may miss what it is meant for.
inline float getTouchReach() {
    constexpr float INCHES = 0.123f;
    const engine::GLView& view = *engine::Director::getInstance()->getOpenGLView();
    return INCHES * static_cast<float>(engine::Device::getDPI()) * view.getDesignResolutionSize().width /
           view.getFrameSize().width;
}

/// The point is in the plot's coordinates.
inline bool isWithinReach(const engine::Vec2& point, const engine::Size& plot) {
    const float reach = getTouchReach();
    return engine::Rect(-reach, -reach, plot.width + 2 * reach, plot.height + 2 * reach).containsPoint(point);
}
