#pragma once

#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/backend/Types.h"

namespace engine {

namespace backend {
class ProgramState;
}

/// Clips the children of a node to the shape of another node. The clipping node queues, within a group:
/// onBeforeVisit, the stencil node, a callback to onAfterDrawStencil, what is to be clipped, a callback to
/// onAfterVisit. Clips can be nested; eight of them can be in force at one place.
class StencilStateManager {
public:
    StencilStateManager();
    ~StencilStateManager();
    StencilStateManager(const StencilStateManager&) = delete;
    StencilStateManager& operator=(const StencilStateManager&) = delete;

    void onBeforeVisit(float globalZOrder);
    void onAfterDrawStencil();
    void onAfterVisit();

    /// Kept for the clipping node; stencils are drawn without it.
    void setAlphaThreshold(float alphaThreshold) { _alphaThreshold = alphaThreshold; }
    float getAlphaThreshold() const { return _alphaThreshold; }

    /// Clips to the outside of the stencil.
    void setInverted(bool inverted) { _inverted = inverted; }
    bool isInverted() const { return _inverted; }

private:
    struct StencilState {
        bool stencilTest = false;
        unsigned int writeMask = 0;
        backend::CompareFunction compareFunction = backend::CompareFunction::ALWAYS;
        unsigned int reference = 0;
        unsigned int readMask = 0;
        backend::StencilOperation stencilFailure = backend::StencilOperation::KEEP;
        backend::StencilOperation depthFailure = backend::StencilOperation::KEEP;
        backend::StencilOperation pass = backend::StencilOperation::KEEP;
        bool depthWrite = true;
    };

    void onBeforeDrawQuadCmd(int layer);
    void onAfterDrawQuadCmd();
    /// Draws nothing, and gives the layer's bit of the stencil buffer one value wherever something is drawn.
    void writeLayer(bool value);

    /// The layer of the clip that was visited last and is not restored yet. Each layer has a bit of its own.
    static int s_layer;

    float _alphaThreshold = 1;
    bool _inverted = false;

    StencilState _enclosingState;
    unsigned int _layerMask = 0;
    unsigned int _enclosingMask = 0;

    CustomCommand _quadCommand; // fills the screen
    backend::ProgramState* _programState;
};

} // namespace engine
