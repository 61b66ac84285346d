/*
 * Gathers sprites into one texture atlas and draws their quads with a single command. Adding a
 * child appends its whole subtree to _descendants and to the atlas, whatever the z order, and sets
 * _reorderDirty; the next visit sorts, swaps the quads into drawing order and draws. For appended
 * sprites, position in _descendants, atlas index and quad number are the same, and swapping and
 * removal rely on that. Quads can also be laid in by index, and then the caller answers for their
 * order. An init method has to succeed first, since it creates the atlas that the other methods
 * use.
 */
#include "engine/sprites/SpriteBatchNode.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/TextureCache.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/sprites/Sprite.h"

#include <algorithm>
#include <utility>

namespace engine {

SpriteBatchNode* SpriteBatchNode::create(const std::string& fileImage, std::int64_t capacity) {
    auto* node = new SpriteBatchNode;
    return finishCreate(node, node->initWithFile(fileImage, capacity));
}

SpriteBatchNode* SpriteBatchNode::createWithTexture(Texture2D* texture, std::int64_t capacity) {
    auto* node = new SpriteBatchNode;
    return finishCreate(node, node->initWithTexture(texture, capacity));
}

// Starts with an empty texture, so that the batch has an atlas from the beginning and setTexture
// can supply the real picture later.
bool SpriteBatchNode::init() {
    auto* texture = new Texture2D;
    texture->autorelease();
    return initWithTexture(texture);
}

// When the cache returns null for the picture, initWithTexture turns that into false.
bool SpriteBatchNode::initWithFile(const std::string& fileImage, std::int64_t capacity) {
    return initWithTexture(_director->getTextureCache()->addImage(fileImage), capacity);
}

bool SpriteBatchNode::initWithTexture(Texture2D* texture, std::int64_t capacity) {
    if (!texture)
        return false;
    ENGINE_ASSERT(capacity >= 0, "Capacity must be >= 0");
    // Zero means the default of 29, and a larger request than MAX_SPRITES is cut down to it.
    capacity = capacity == 0 ? DEFAULT_CAPACITY : std::min(capacity, MAX_SPRITES);
    TextureAtlas* atlas = TextureAtlas::createWithTexture(texture, capacity);
    if (!atlas)
        return false;
    replaceHeld(_textureAtlas, atlas);
    // The atlas has to be in place by now, because the blend function is chosen from the texture
    // that the atlas holds.
    updateBlendFunc();
    _children.reserve(capacity);
    _descendants.reserve(static_cast<std::size_t>(capacity));
    updateShaders(positionTextureColor_vert, positionTextureColor_frag);
    return true;
}

SpriteBatchNode::~SpriteBatchNode() {
    // Sprites held elsewhere can outlive the batch, so each is told to draw itself again before
    // its batch pointer would dangle.
    for (Sprite* sprite : _descendants)
        sprite->setBatchNode(nullptr);
    replaceHeld<TextureAtlas>(_textureAtlas, nullptr);
}

std::string SpriteBatchNode::getDescription() const {
    return StringUtils::format("<SpriteBatchNode | tag = %d>", _tag);
}

Texture2D* SpriteBatchNode::getTexture() const {
    return _textureAtlas->getTexture();
}

// A blend function set by hand is lost here, as it is chosen anew from the alpha of the new
// texture; call setBlendFunc afterwards.
void SpriteBatchNode::setTexture(Texture2D* texture) {
    _textureAtlas->setTexture(texture);
    updateBlendFunc();
}

void SpriteBatchNode::updateBlendFunc() {
    _blendFunc = BlendFunc::forAlpha(getTexture()->hasPremultipliedAlpha());
}

void SpriteBatchNode::updateShaders(const char* vertexSource, const char* fragmentSource) {
    // The command creates the program state and Node is given the same one. Calling Node's method
    // directly avoids handing the state back to the command through the override below.
    Node::setProgramState(_command.setShaders(vertexSource, fragmentSource));
}

void SpriteBatchNode::setProgramState(backend::ProgramState* programState) {
    Node::setProgramState(programState);
    _command.setProgramState(programState);
}

// Drawing

void SpriteBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    // The order of the quads must be settled before draw submits them. The children are not
    // visited one by one, as their quads go out with the atlas.
    sortAllChildren();
    const std::uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (!isVisitableByVisitingCamera())
        return;
    _director->pushMatrix(MODELVIEW_STACK);
    _director->loadMatrix(MODELVIEW_STACK, _modelViewTransform);
    draw(renderer, _modelViewTransform, flags);
    _director->popMatrix(MODELVIEW_STACK);
}

void SpriteBatchNode::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    // Sprites that have changed write their quads into the atlas first; otherwise the command
    // would show their former state. The count passed on covers the quads without children too.
    updateTransform();
    _command.draw(renderer, _textureAtlas, _textureAtlas->getTotalQuads(), _blendFunc, _globalZOrder,
                  transform, flags);
}

// Children

void SpriteBatchNode::addChild(Node* child, int localZOrder, int tag) {
    // The check comes before Node takes the child, so that an unsuitable node is reported while
    // the child list is still unchanged.
    Sprite* sprite = checkChild(child);
    Node::addChild(child, localZOrder, tag);
    appendChild(sprite);
}

void SpriteBatchNode::addChild(Node* child, int localZOrder, const std::string& name) {
    Sprite* sprite = checkChild(child);
    Node::addChild(child, localZOrder, name);
    appendChild(sprite);
}

Sprite* SpriteBatchNode::checkChild(Node* child) const {
    ENGINE_ASSERT(child != nullptr, "child should not be null");
    auto* sprite = dynamic_cast<Sprite*>(child);
    ENGINE_ASSERT(sprite != nullptr, "SpriteBatchNode only supports Sprites as children");
    // Compares the backend textures, so two Texture2D objects that share one are accepted. The
    // sprite must have a texture already.
    ENGINE_ASSERT(sprite->getTexture()->getBackendTexture() == getTexture()->getBackendTexture(),
                  "Sprite is not using the same texture id");
    return sprite;
}

// Puts the sprite at the end of the atlas and then its children, depth first. In a batch of five,
// a sprite with two childless children gets index 5 and they get 6 and 7. This is seldom the
// drawing order, hence the dirty flag, which makes the next visit sort.
void SpriteBatchNode::appendChild(Sprite* sprite) {
    _reorderDirty = true;
    if (_textureAtlas->getTotalQuads() == _textureAtlas->getCapacity())
        increaseAtlasCapacity();
    sprite->setBatchNode(this);
    // The quad inserted below may still hold corners from before the sprite joined, so it is
    // marked for computing again.
    sprite->setDirty(true);

    const std::size_t index = _descendants.size();
    _descendants.push_back(sprite);
    sprite->setAtlasIndex(static_cast<unsigned int>(index));
    _textureAtlas->insertQuad(&sprite->getQuad(), static_cast<std::int64_t>(index));

    for (Node* child : sprite->getChildren()) {
        auto* childSprite = dynamic_cast<Sprite*>(child);
        ENGINE_ASSERT(childSprite != nullptr,
                      "You can only add Sprites (or subclass of Sprite) to SpriteBatchNode");
        appendChild(childSprite);
    }
}

void SpriteBatchNode::reorderChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "the child should not be null");
    ENGINE_ASSERT(_children.contains(child), "Child doesn't belong to Sprite");
    if (child->getLocalZOrder() != localZOrder)
        Node::reorderChild(child, localZOrder);
}

void SpriteBatchNode::removeChild(Node* child, bool cleanup) {
    if (!child)
        return;
    ENGINE_ASSERT(_children.contains(child), "sprite batch node should contain the child");
    // The quad goes first, while the sprite is still held by the child list; Node may let go of
    // the last reference.
    removeSpriteFromAtlas(static_cast<Sprite*>(child));
    Node::removeChild(child, cleanup);
}

// The index counts children in their present order, which sorting can change; it is not an atlas
// index.
void SpriteBatchNode::removeChildAtIndex(std::int64_t index, bool cleanup) {
    ENGINE_ASSERT(index >= 0 && index < _children.size(), "Invalid index");
    removeChild(_children.at(index), cleanup);
}

void SpriteBatchNode::removeAllChildrenWithCleanup(bool cleanup) {
    // _descendants holds plain pointers that keep no sprite alive, so it is walked and emptied
    // before Node gives up the children.
    for (Sprite* sprite : _descendants)
        sprite->setBatchNode(nullptr);
    _descendants.clear();
    _textureAtlas->removeAllQuads();
    Node::removeAllChildrenWithCleanup(cleanup);
}

// Takes out the sprite and everything below it. Removing index 2 from quads 0 to 4 moves the last
// two down, so the sprites with 3 and 4 become 2 and 3. The children are handled afterwards, with
// indices that are already corrected.
void SpriteBatchNode::removeSpriteFromAtlas(Sprite* sprite) {
    if (sprite->getBatchNode() != this) // all sprites are leaving, and this one is removed by another
        return;
    const unsigned int index = sprite->getAtlasIndex();
    sprite->setBatchNode(nullptr);

    auto next = std::find(_descendants.begin(), _descendants.end(), sprite);
    if (next != _descendants.end())
        next = _descendants.erase(next);
    // One that was added without a quad may stand before the sprite whose quad that is, or have none yet.
    if (next != _descendants.end() && (*next)->getAtlasIndex() == index) {
        (*next)->setDirty(true); // it has been painted over
    } else {
        // An index past the used quads belongs to a sprite whose quad was never laid in, so there
        // is nothing to remove.
        if (index < _textureAtlas->getTotalQuads())
            _textureAtlas->removeQuadAtIndex(index);
        for (; next != _descendants.end(); ++next)
            (*next)->setAtlasIndex((*next)->getAtlasIndex() - 1);
    }
    for (Node* child : sprite->getChildren())
        removeSpriteFromAtlas(static_cast<Sprite*>(child));
}

// The order of the quads

void SpriteBatchNode::sortAllChildren() {
    if (!_reorderDirty)
        return;
    Node::sortAllChildren();
    std::int64_t index = 0;
    for (Node* child : _children) {
        // Each child sorts its own subtree first, because updateAtlasIndex expects siblings with
        // negative z order to stand before the others.
        child->sortAllChildren();
        updateAtlasIndex(static_cast<Sprite*>(child), index);
    }
}

// Walks a sorted subtree in drawing order and gives each sprite the next index: children with
// negative z order, the sprite itself, then the rest. With children at -1, 0 and 2 and
// currentIndex 4, they get 4, 6 and 7 and the sprite gets 5.
void SpriteBatchNode::updateAtlasIndex(Sprite* sprite, std::int64_t& currentIndex) {
    const auto place = [&] {
        const std::int64_t oldIndex = sprite->getAtlasIndex();
        sprite->setAtlasIndex(static_cast<unsigned int>(currentIndex));
        // Slots below currentIndex are final, so the sprite that is displaced has not been placed
        // yet and gets its turn later.
        if (oldIndex != currentIndex)
            swap(oldIndex, currentIndex);
        ++currentIndex;
    };

    bool placed = false;
    for (Node* child : sprite->getChildren()) {
        if (!placed && child->getLocalZOrder() >= 0) {
            place();
            placed = true;
        }
        updateAtlasIndex(static_cast<Sprite*>(child), currentIndex);
    }
    // No child stood in front of the sprite, or there are no children at all, so it comes last.
    if (!placed)
        place();
}

// Exchanges two quads together with their entries in _descendants. Only the displaced sprite is
// renumbered here; the caller has already set the index of the other.
void SpriteBatchNode::swap(std::int64_t oldIndex, std::int64_t newIndex) {
    const auto count = static_cast<std::int64_t>(_descendants.size());
    ENGINE_ASSERT(oldIndex >= 0 && oldIndex < count && newIndex >= 0 && newIndex < count, "Invalid index");
    V3F_C4B_T2F_Quad* quads = _textureAtlas->getQuads();
    std::swap(quads[oldIndex], quads[newIndex]);
    _descendants[newIndex]->setAtlasIndex(static_cast<unsigned int>(oldIndex));
    std::swap(_descendants[oldIndex], _descendants[newIndex]);
}

std::int64_t SpriteBatchNode::rebuildIndexInOrder(Node* parent, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index <= static_cast<std::int64_t>(_descendants.size()), "Invalid index");
    const auto number = [&](bool behind) {
        for (Node* child : parent->getChildren())
            if ((child->getLocalZOrder() < 0) == behind)
                index = rebuildIndexInOrder(child, index);
    };
    // Two passes separate the children behind the parent from those in front, so the two groups
    // needn't be sorted apart. From index 5, children at -1 and 1 get 5 and 7, the parent gets 6,
    // and 8 is returned.
    number(true);
    if (parent != this)
        static_cast<Sprite*>(parent)->setAtlasIndex(static_cast<unsigned int>(index++));
    number(false);
    return index;
}

// Follows the last child from level to level and returns the index of the sprite where the
// children end.
std::int64_t SpriteBatchNode::highestAtlasIndexInChild(const Sprite* sprite) const {
    const Vector<Node*>& children = sprite->getChildren();
    return children.empty() ? sprite->getAtlasIndex()
                            : highestAtlasIndexInChild(static_cast<const Sprite*>(children.back()));
}

std::int64_t SpriteBatchNode::lowestAtlasIndexInChild(const Sprite* sprite) const {
    const Vector<Node*>& children = sprite->getChildren();
    return children.empty() ? sprite->getAtlasIndex()
                            : lowestAtlasIndexInChild(static_cast<const Sprite*>(children.front()));
}

std::int64_t SpriteBatchNode::atlasIndexForChild(const Sprite* sprite, int localZOrder) const {
    const Node* parent = sprite->getParent();
    const Vector<Node*>& siblings = parent->getChildren();
    const std::int64_t position = siblings.getIndex(const_cast<Sprite*>(sprite));
    const auto* previous = position > 0 ? static_cast<const Sprite*>(siblings.at(position - 1)) : nullptr;
    if (parent == this)
        return previous ? highestAtlasIndexInChild(previous) + 1 : 0;

    const std::int64_t parentIndex = static_cast<const Sprite*>(parent)->getAtlasIndex();
    // The first child either takes the index of its parent, which then moves up, or comes right
    // after it.
    if (!previous)
        return localZOrder < 0 ? parentIndex : parentIndex + 1;
    // When the previous sibling is behind the parent and this sprite in front, the parent lies
    // between them. With the parent at 4, a previous sibling at -1 and a z order of 2, the result
    // is 5.
    const bool sameSide = (previous->getLocalZOrder() < 0) == (localZOrder < 0);
    return (sameSide ? highestAtlasIndexInChild(previous) : parentIndex) + 1;
}

// Quads without children

bool SpriteBatchNode::insertQuadFromSprite(Sprite* sprite, std::int64_t index) {
    ENGINE_ASSERT(sprite != nullptr, "Argument must be non-nullptr");
    if (_textureAtlas->getTotalQuads() == MAX_SPRITES)
        return false;
    if (_textureAtlas->getTotalQuads() == _textureAtlas->getCapacity())
        increaseAtlasCapacity();
    sprite->setBatchNode(this);
    sprite->setAtlasIndex(static_cast<unsigned int>(index));
    _textureAtlas->insertQuad(&sprite->getQuad(), index);
    // Index and batch are set by now, so the update can compute the quad afresh and write it to
    // its slot at once.
    sprite->setDirty(true);
    sprite->updateTransform();
    return true;
}

void SpriteBatchNode::updateQuadFromSprite(Sprite* sprite, std::int64_t index) {
    ENGINE_ASSERT(sprite != nullptr, "Argument must be non-nil");
    // One step may not be enough: from a capacity of 29, index 60 needs growth to 40, 54 and then
    // 73.
    while (index >= _textureAtlas->getCapacity())
        increaseAtlasCapacity();
    sprite->setBatchNode(this);
    sprite->setAtlasIndex(static_cast<unsigned int>(index));
    sprite->setDirty(true);
    sprite->updateTransform();
}

SpriteBatchNode* SpriteBatchNode::addSpriteWithoutQuad(Sprite* child, int z, int tag) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nullptr");
    const auto index = static_cast<unsigned int>(z);
    child->setBatchNode(this);
    child->setAtlasIndex(index);
    // Keeps _descendants ordered by atlas index; the new sprite goes before the first one whose
    // index is equal or higher.
    const auto position = std::find_if(_descendants.begin(), _descendants.end(),
                                       [index](const Sprite* s) { return s->getAtlasIndex() >= index; });
    _descendants.insert(position, child);
    // Node's method is called directly, since the override would append the sprite and insert a
    // second quad. Clearing the flag then keeps sortAllChildren from rearranging what the caller
    // laid out.
    Node::addChild(child, z, tag);
    reorderBatch(false);
    return this;
}

// Capacity

void SpriteBatchNode::increaseAtlasCapacity() {
    const std::int64_t capacity = _textureAtlas->getCapacity();
    // Grows by about a third. Adding one first makes even the smallest capacities grow: 0 becomes
    // 1, 1 becomes 2 and 29 becomes 40. At MAX_SPRITES no growth is left and the assertion fails.
    const std::int64_t newCapacity = std::min((capacity + 1) * 4 / 3, MAX_SPRITES);
    log("engine: SpriteBatchNode: resizing TextureAtlas capacity from [%d] to [%d].",
        static_cast<int>(capacity), static_cast<int>(newCapacity));
    ENGINE_ASSERT(newCapacity > capacity && _textureAtlas->resizeCapacity(newCapacity),
                  "Not enough memory to resize the atlas");
}

// Only ever enlarges; a request at or below the present capacity changes nothing.
void SpriteBatchNode::reserveCapacity(std::int64_t newCapacity) {
    newCapacity = std::min(newCapacity, MAX_SPRITES);
    if (newCapacity > _textureAtlas->getCapacity())
        ENGINE_ASSERT(_textureAtlas->resizeCapacity(newCapacity), "Not enough memory to resize the atlas");
}

} // namespace engine
