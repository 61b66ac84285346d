#pragma once

#include "engine/window/GLView.h"

namespace engine {

/// Gives the director a window size without a window.
inline void setWindowSize(float width, float height) {
    struct View : GLView {
        void end() override {}
        bool isOpenGLReady() const override { return true; }
        void swapBuffers() override {}
    };
    View().setDesignResolutionSize(width, height, ResolutionPolicy::EXACT_FIT);
}

} // namespace engine
