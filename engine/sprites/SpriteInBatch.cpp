/*
 * Lets a sprite be drawn as a quad in the atlas of a SpriteBatchNode instead of by itself. A
 * change of transform or visibility sets dirty flags here and on the sprites below;
 * updateTransform later places the quad in the space of the batch, and sendQuad writes it to the
 * atlas and clears the flags. A child builds on its parent's matrix and hidden state, so the
 * parent must be updated first. Children share the atlas, so adding, reordering and removing them
 * involves the batch as well.
 */
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteBatchNode.h"

#include <cmath>

namespace engine {

void Sprite::setBatchNode(SpriteBatchNode* batchNode) {
    _batchNode = batchNode;
    if (batchNode) {
        _textureAtlas = batchNode->getTextureAtlas();
        _renderMode = RenderMode::QUAD_BATCHNODE;
        updatePoly();
        return;
    }
    _textureAtlas = nullptr;
    _atlasIndex = NO_ATLAS_INDEX;
    // The mode must be set before updatePoly, which chooses the vertices by it.
    _renderMode = ownMode();
    updatePoly();
    updateColor();
    _recursiveDirty = false;
    setDirty(false);
}

// What has changed

void Sprite::markTransformChanged() {
    Node::markTransformChanged();
    // Once the sprites below are marked, further changes skip the walk until sendQuad clears the
    // flag.
    if (!_recursiveDirty)
        setDirtyRecursively(true);
}

void Sprite::setDirtyRecursively(bool dirty) {
    _recursiveDirty = dirty;
    setDirty(dirty);
    for (Node* child : _children)
        if (auto* sprite = dynamic_cast<Sprite*>(child))
            sprite->setDirtyRecursively(true);
}

void Sprite::setVisible(bool visible) {
    Node::setVisible(visible);
    // A hidden sprite keeps its place in the atlas, so its quad must be rewritten, and so must
    // those of its children.
    markTransformChanged();
}

void Sprite::setScaleY(float scaleY) {
    Node::setScaleY(_texture && _texture->isRenderTarget() ? std::abs(scaleY) : scaleY);
}

void Sprite::setIgnoreAnchorPointForPosition(bool ignore) {
    ENGINE_ASSERT(_renderMode != RenderMode::QUAD_BATCHNODE,
                  "setIgnoreAnchorPointForPosition is invalid in Sprite");
    Node::setIgnoreAnchorPointForPosition(ignore);
}

void Sprite::updateTransform() {
    ENGINE_ASSERT(_renderMode == RenderMode::QUAD_BATCHNODE,
                  "updateTransform is only valid when Sprite is being rendered using an SpriteBatchNode");
    if (isDirty()) {
        const Sprite* parent = nullptr;
        if (_parent && _parent != _batchNode) {
            parent = dynamic_cast<Sprite*>(_parent);
            ENGINE_ASSERT(parent != nullptr, "Logic error in Sprite. Parent must be a Sprite");
        }
        _shouldBeHidden = !isVisible() || (parent && parent->_shouldBeHidden);
        if (_shouldBeHidden) {
            // A zero matrix puts the four corners on one point, so nothing of the quad is seen.
            placeQuad(Mat4::ZERO, 0);
        } else {
            const Mat4& transform = getNodeToParentTransform();
            // The matrices multiply up to the batch but leave out the batch's own: its direct
            // child uses just the child's transform.
            _transformToBatch = parent ? parent->_transformToBatch * transform : transform;
            placeQuad(_transformToBatch, _positionZ);
        }
        sendQuad();
    }
    Node::updateTransform();
}

void Sprite::sendQuad() {
    if (_textureAtlas)
        _textureAtlas->updateQuad(&_quad, _atlasIndex);
    _recursiveDirty = false;
    setDirty(false);
}

// Children: they stand in the batch as well

void Sprite::addChild(Node* child, int localZOrder, int tag) {
    appendToBatch(child);
    Node::addChild(child, localZOrder, tag);
}

void Sprite::addChild(Node* child, int localZOrder, const std::string& name) {
    appendToBatch(child);
    Node::addChild(child, localZOrder, name);
}

void Sprite::appendToBatch(Node* child) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nullptr");
    if (_renderMode != RenderMode::QUAD_BATCHNODE)
        return;
    auto* sprite = dynamic_cast<Sprite*>(child);
    ENGINE_ASSERT(sprite != nullptr, "Sprite only supports Sprites as children when using SpriteBatchNode");
    // One atlas draws with one texture, so a child with another can't stand in it.
    ENGINE_ASSERT(sprite->getTexture()->getBackendTexture() ==
                      _textureAtlas->getTexture()->getBackendTexture(),
                  "childSprite's texture name should be equal to _textureAtlas's texture name!");
    _batchNode->appendChild(sprite);
}

void Sprite::reorderChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "child must be non null");
    ENGINE_ASSERT(_children.contains(child), "child does not belong to this");
    if (_renderMode == RenderMode::QUAD_BATCHNODE)
        _batchNode->reorderBatch(true);
    Node::reorderChild(child, localZOrder);
}

void Sprite::removeChild(Node* child, bool cleanup) {
    // The child leaves the atlas first, while the node still holds it. A node that isn't a child
    // of this sprite doesn't touch the atlas.
    if (_renderMode == RenderMode::QUAD_BATCHNODE && _children.contains(child))
        _batchNode->removeSpriteFromAtlas(static_cast<Sprite*>(child));
    Node::removeChild(child, cleanup);
}

void Sprite::removeAllChildrenWithCleanup(bool cleanup) {
    // Has to run before the base call, after which the list no longer holds the children.
    if (_renderMode == RenderMode::QUAD_BATCHNODE)
        for (Node* child : _children)
            _batchNode->removeSpriteFromAtlas(static_cast<Sprite*>(child));
    Node::removeAllChildrenWithCleanup(cleanup);
}

void Sprite::sortAllChildren() {
    Node::sortAllChildren();
    // Each child sorts its own children in turn, so the order is settled on the levels below too.
    if (_renderMode == RenderMode::QUAD_BATCHNODE)
        for (Node* child : _children)
            child->sortAllChildren();
}

} // namespace engine
