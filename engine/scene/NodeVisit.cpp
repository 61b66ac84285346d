/*
 * Visits a node tree for drawing and hands opacity and colour down it. A visit brings the node's
 * model-view matrix up to date from its parent's, puts it on the director's stack and draws the
 * node between its two groups of children, while the flags gathered on the way tell the next level
 * what has changed. Opacity and colour exist twice, as the real value set on the node and as the
 * displayed value, which has the parent's displayed value multiplied in when the parent cascades.
 * A change to a real value recomputes the displayed one here and goes on to the children while
 * this node cascades.
 */
#include "engine/director/Director.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ChildVisit.h"
#include "engine/scene/Node.h"

namespace engine {

// Drawing

void Node::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    // Has to run before the matrix is loaded, since it may recompute _modelViewTransform.
    const std::uint32_t flags = processParentFlags(parentTransform, parentFlags);
    _director->pushMatrix(MODELVIEW_STACK);
    _director->loadMatrix(MODELVIEW_STACK, _modelViewTransform);
    visitContent(renderer, flags);
    _director->popMatrix(MODELVIEW_STACK);
}

void Node::visitContent(Renderer* renderer, std::uint32_t flags) {
    sortAllChildren();
    ChildVisit children(this, _children, renderer, _modelViewTransform, flags);
    children.visitBehind();
    // The camera decides only about the node's own drawing. The children are visited in either
    // case, and each tests its own mask.
    if (isVisitableByVisitingCamera())
        draw(renderer, _modelViewTransform, flags);
    children.visitInFront();
}

void Node::visit() {
    const Mat4 top = _director->getMatrix(MODELVIEW_STACK); // the stack moves while the tree is visited
    // There are no parent flags to go by here, so the dirty flag is passed to make the node
    // recompute its matrix even if nothing in it has changed.
    visit(_director->getRenderer(), top, FLAGS_TRANSFORM_DIRTY);
}

void Node::draw(Renderer*, const Mat4&, std::uint32_t) {}

void Node::draw() {
    draw(_director->getRenderer(), _modelViewTransform, FLAGS_TRANSFORM_DIRTY);
}

std::uint32_t Node::processParentFlags(const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (_usingNormalizedPosition) {
        ENGINE_ASSERT(_parent != nullptr, "setPositionNormalized() doesn't work with orphan nodes");
        // A normalized position is a fraction of the parent's content size: (0.5, 0.25) in a
        // parent of 200 by 100 becomes (100, 25). It goes stale when the fraction is set anew or
        // when the parent reports a new size.
        if (_normalizedPositionDirty || parentFlags & FLAGS_CONTENT_SIZE_DIRTY) {
            const Size& area = _parent->getContentSize();
            _position = {_normalizedPosition.x * area.width, _normalizedPosition.y * area.height};
            _normalizedPositionDirty = false;
            markTransformChanged();
        }
    }

    // The changes wait for a camera that sees the node.
    if (!isVisitableByVisitingCamera())
        return parentFlags;

    // The parent's flags are kept and the node's own are added. The matrix contains the parent's,
    // so a parent that moved forces a new product even if this node stood still.
    std::uint32_t flags = parentFlags;
    if (_transformUpdated)
        flags |= FLAGS_TRANSFORM_DIRTY;
    if (_contentSizeDirty)
        flags |= FLAGS_CONTENT_SIZE_DIRTY;
    if (flags & (FLAGS_TRANSFORM_DIRTY | FLAGS_CONTENT_SIZE_DIRTY))
        _modelViewTransform = transform(parentTransform);
    _transformUpdated = _contentSizeDirty = false;
    return flags;
}

Mat4 Node::transform(const Mat4& parentTransform) const {
    // The parent's matrix stands on the left, so a point goes through the node's own transform
    // first and through the parent's after it.
    return parentTransform * getNodeToParentTransform();
}

void Node::updateTransform() {
    for (Node* child : _children)
        child->updateTransform();
}

bool Node::isVisitableByVisitingCamera() const {
    const Camera* camera = Camera::getVisitingCamera();
    // Without a visiting camera every node counts as visible. Otherwise one common bit is enough:
    // mask 6 matches flag 2 but not flag 1.
    return !camera || camera->getCameraFlag() & _cameraMask;
}

void Node::setCameraMask(unsigned short mask, bool applyChildren) {
    _cameraMask = mask;
    if (applyChildren)
        for (Node* child : _children)
            child->setCameraMask(mask, true);
}

void Node::setProgramState(backend::ProgramState* programState) {
    replaceHeld(_programState, programState);
}

// Opacity and colour

namespace {

std::uint8_t scale(std::uint8_t real, std::uint8_t parent) {
    // The product is formed as int and cannot overflow; the division rounds down. 200 under a
    // parent of 128 gives 25600 / 255 = 100, and a parent of 255 leaves the value as it is.
    return static_cast<std::uint8_t>(real * parent / 255);
}

Color3B scale(const Color3B& real, const Color3B& parent) {
    return {scale(real.r, parent.r), scale(real.g, parent.g), scale(real.b, parent.b)};
}

std::uint8_t opacityFrom(const Node* parent) {
    // 255 is the neutral factor for scale(), so a root, or a child of a node that does not
    // cascade, shows its real opacity.
    return parent && parent->isCascadeOpacityEnabled() ? parent->getDisplayedOpacity() : 255;
}

Color3B colorFrom(const Node* parent) {
    return parent && parent->isCascadeColorEnabled() ? parent->getDisplayedColor() : Color3B::WHITE;
}

} // namespace

// The other children are in step already, unless this node still looks as a former parent left it.
void Node::cascadeToNewChild(Node* child) {
    if (_cascadeColorEnabled) {
        // Works out what this node should show under its present parent. If it shows that already,
        // only the new child needs the value; otherwise the whole branch is refreshed from this
        // node down.
        if (_displayedColor == scale(_realColor, colorFrom(_parent)))
            child->updateDisplayedColor(_displayedColor);
        else
            updateCascadeColor();
    }
    if (_cascadeOpacityEnabled) {
        if (_displayedOpacity == scale(_realOpacity, opacityFrom(_parent)))
            child->updateDisplayedOpacity(_displayedOpacity);
        else
            updateCascadeOpacity();
    }
}

void Node::setOpacity(std::uint8_t opacity) {
    _displayedOpacity = _realOpacity = opacity;
    updateCascadeOpacity();
}

void Node::updateCascadeOpacity() {
    // The parent's displayed value already contains its own ancestors, so one step up is enough: a
    // real 128 under a parent showing 128 gives 64.
    updateDisplayedOpacity(opacityFrom(_parent));
}

void Node::updateDisplayedOpacity(std::uint8_t parentOpacity) {
    _displayedOpacity = scale(_realOpacity, parentOpacity);
    updateColor();
    if (_cascadeOpacityEnabled)
        for (Node* child : _children)
            child->updateDisplayedOpacity(_displayedOpacity);
}

void Node::setCascadeOpacityEnabled(bool cascadeOpacityEnabled) {
    if (_cascadeOpacityEnabled == cascadeOpacityEnabled)
        return;
    _cascadeOpacityEnabled = cascadeOpacityEnabled;
    if (cascadeOpacityEnabled)
        updateCascadeOpacity();
    else
        disableCascadeOpacity();
}

void Node::disableCascadeOpacity() {
    _displayedOpacity = _realOpacity;
    // With the neutral 255 each child goes back to its real opacity, and those that cascade pass
    // the result on.
    for (Node* child : _children)
        child->updateDisplayedOpacity(255);
}

void Node::setColor(const Color3B& color) {
    _displayedColor = _realColor = color;
    updateCascadeColor();
}

void Node::updateCascadeColor() {
    updateDisplayedColor(colorFrom(_parent));
}

void Node::updateDisplayedColor(const Color3B& parentColor) {
    _displayedColor = scale(_realColor, parentColor);
    updateColor();
    if (_cascadeColorEnabled)
        for (Node* child : _children)
            child->updateDisplayedColor(_displayedColor);
}

void Node::setCascadeColorEnabled(bool cascadeColorEnabled) {
    if (_cascadeColorEnabled == cascadeColorEnabled)
        return;
    _cascadeColorEnabled = cascadeColorEnabled;
    if (cascadeColorEnabled)
        updateCascadeColor();
    else
        disableCascadeColor();
}

void Node::disableCascadeColor() {
    for (Node* child : _children)
        child->updateDisplayedColor(Color3B::WHITE);
}

} // namespace engine
