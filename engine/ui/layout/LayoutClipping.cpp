#include "engine/base/AutoreleasePool.h"
#include "engine/math/AffineTransform.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/DrawNode.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/StencilClip.h"

namespace engine::ui {

void Layout::setClippingEnabled(bool enabled) {
    if (_clippingEnabled == enabled)
        return;
    _clippingEnabled = enabled;
    _worldRect.reset(); // only a layout that clips watches its moves
    updateStencil();
}

void Layout::setClippingType(ClippingType type) {
    if (_clippingType == type)
        return;
    _clippingType = type;
    updateStencil();
}

void Layout::updateStencil() {
    keepForFrame(std::move(_stencilClip));
    if (!_clippingEnabled || _clippingType != ClippingType::STENCIL)
        return;
    _stencilClip = std::make_unique<StencilClip>();
    DrawNode* stencil = _stencilClip->getStencil();
    stencil->setGlobalZOrder(_globalZOrder);
    stencil->setCameraMask(_cameraMask, false);
    if (_running)
        stencil->onEnter();
    setStencilClippingSize(_contentSize);
}

void Layout::setStencilClippingSize(const Size& size) {
    if (_stencilClip)
        _stencilClip->setSize(size);
}

const Rect& Layout::getWorldRect() {
    if (!_worldRect) {
        const AffineTransform toWorld = getNodeToWorldAffineTransform();
        _worldRect.emplace(toWorld.tx, toWorld.ty, _contentSize.width * toWorld.a,
                           _contentSize.height * toWorld.d);
    }
    return *_worldRect;
}

Rect Layout::getClippingRect() {
    for (auto* layout = dynamic_cast<Layout*>(_parent); layout;
         layout = dynamic_cast<Layout*>(layout->_parent))
        if (layout->isClippingEnabled())
            return ScissorClip::intersection(getWorldRect(), layout->getClippingRect());
    return getWorldRect();
}

void Layout::visitClipped(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    const std::uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (flags & (FLAGS_TRANSFORM_DIRTY | FLAGS_CONTENT_SIZE_DIRTY))
        _worldRect.reset();

    StencilClip* stencil = _stencilClip.get(); // a child may take it away
    if (stencil)
        stencil->begin(renderer, _modelViewTransform, flags);
    else
        _scissorClip.begin(renderer, getClippingRect(), _globalZOrder);

    // In a group, children of every global order are drawn before the clip ends.
    if (!_clipGroup)
        _clipGroup.emplace();
    _clipGroup->init(_globalZOrder);
    renderer->addCommand(&*_clipGroup);
    renderer->pushGroup(_clipGroup->getRenderQueueID());
    ProtectedNode::visit(renderer, parentTransform, flags);
    renderer->popGroup();

    if (stencil)
        stencil->end(renderer);
    else
        _scissorClip.end(renderer);
}

} // namespace engine::ui
