/*
 * Keeps a resizable array of quads for one texture, with six indices for each quad of the
 * capacity. The create functions allocate an atlas and run an init method, which sizes both arrays
 * through resizeCapacity before it takes the texture. The editing methods then shift quads within
 * the array, whose first _totalQuads slots are in use and whose remaining slots up to _capacity
 * are spare. Inserting does not grow the array, so a caller that needs more room calls
 * resizeCapacity first.
 */
#include "engine/renderer/TextureAtlas.h"

#include "engine/base/Assert.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/QuadIndices.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <utility>

namespace engine {

namespace {

/// The old array stays when there is no memory for the new one.
template <class T>
bool resizeArray(T*& array, std::int64_t oldCount, std::int64_t count) {
    // The count must be above zero, because malloc(0) may return null and would pass for a
    // failure. resizeCapacity deals with zero before it gets here.
    void* resized = std::malloc(static_cast<std::size_t>(count) * sizeof(T));
    if (!resized)
        return false;
    if (array) {
        std::memcpy(resized, array, static_cast<std::size_t>(std::min(count, oldCount)) * sizeof(T));
        // The shared_ptr takes over the old block with free() as its deleter, so the block lives
        // until its last holder lets go.
        keepForFrame(std::shared_ptr<void>(array, std::free)); // it may be drawn already
    }
    array = static_cast<T*>(resized);
    return true;
}

} // namespace

TextureAtlas::~TextureAtlas() {
    freeArrays();
    setTexture(nullptr);
}

TextureAtlas* TextureAtlas::create(const std::string& file, std::int64_t capacity) {
    auto* atlas = new TextureAtlas;
    return finishCreate(atlas, atlas->initWithFile(file, capacity));
}

TextureAtlas* TextureAtlas::createWithTexture(Texture2D* texture, std::int64_t capacity) {
    auto* atlas = new TextureAtlas;
    return finishCreate(atlas, atlas->initWithTexture(texture, capacity));
}

bool TextureAtlas::initWithFile(const std::string& file, std::int64_t capacity) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(file);
    if (!texture) {
        log("engine: Could not open file: %s", file.c_str());
        return false;
    }
    return initWithTexture(texture, capacity);
}

bool TextureAtlas::initWithTexture(Texture2D* texture, std::int64_t capacity) {
    ENGINE_ASSERT(capacity >= 0, "Capacity must be >= 0");
    ENGINE_ASSERT(!_quads && !_indices, "_quads and _indices should be nullptr.");
    if (!resizeCapacity(capacity))
        return false;
    setTexture(texture);
    _dirty = true;
    return true;
}

std::string TextureAtlas::getDescription() const {
    return StringUtils::format("<TextureAtlas | totalQuads = %d>", static_cast<int>(_totalQuads));
}

void TextureAtlas::setTexture(Texture2D* texture) {
    replaceHeld(_texture, texture);
}

// The flag is raised in advance, because later writes through the pointer cannot be noticed. A
// change of capacity replaces the array, so the pointer must be fetched again after it.
V3F_C4B_T2F_Quad* TextureAtlas::getQuads() {
    _dirty = true;
    return _quads;
}

void TextureAtlas::updateQuad(const V3F_C4B_T2F_Quad* quad, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index < _capacity, "updateQuadWithTexture: Invalid index");
    // Writing past the used quads extends them: with 2 in use, an update at index 5 makes the
    // total 6, and slots 2 to 4 count with whatever they hold.
    _totalQuads = std::max(index + 1, _totalQuads);
    _quads[index] = *quad;
    _dirty = true;
}

void TextureAtlas::insertQuad(const V3F_C4B_T2F_Quad* quad, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index <= _totalQuads, "insertQuadWithTexture: Invalid index");
    insertQuads(quad, index, 1);
}

void TextureAtlas::insertQuads(const V3F_C4B_T2F_Quad* quads, std::int64_t index, std::int64_t amount) {
    ENGINE_ASSERT(index >= 0 && index <= _totalQuads && amount >= 0,
                  "insertQuadWithTexture: Invalid index + amount");
    ENGINE_ASSERT(amount <= _capacity - _totalQuads, "invalid totalQuads");
    // The tail moves up first, starting from its end because source and target can overlap. With 4
    // quads, inserting 2 at index 1 moves quads 1 to 3 to slots 3 to 5, then fills slots 1 and 2.
    std::copy_backward(_quads + index, _quads + _totalQuads, _quads + _totalQuads + amount);
    std::copy_n(quads, amount, _quads + index);
    _totalQuads += amount;
    _dirty = true;
}

void TextureAtlas::insertQuadFromIndex(std::int64_t fromIndex, std::int64_t newIndex) {
    ENGINE_ASSERT(fromIndex >= 0 && fromIndex < _totalQuads && newIndex >= 0 && newIndex < _totalQuads,
                  "insertQuadFromIndex:atIndex: Invalid index");
    moveQuadsFromIndex(fromIndex, 1, newIndex);
}

void TextureAtlas::removeQuadAtIndex(std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index < _totalQuads, "removeQuadAtIndex: Invalid index");
    removeQuadsAtIndex(index, 1);
}

void TextureAtlas::removeQuadsAtIndex(std::int64_t index, std::int64_t amount) {
    ENGINE_ASSERT(index >= 0 && amount >= 0 && index <= _totalQuads - amount,
                  "removeQuadAtIndex: index + amount out of bounds");
    // With 5 quads, removing 2 at index 1 copies quads 3 and 4 down to slots 1 and 2 and leaves a
    // total of 3.
    std::copy(_quads + index + amount, _quads + _totalQuads, _quads + index);
    _totalQuads -= amount;
    _dirty = true;
}

void TextureAtlas::moveQuadsFromIndex(std::int64_t oldIndex, std::int64_t amount, std::int64_t newIndex) {
    ENGINE_ASSERT(oldIndex >= 0 && amount >= 0 && newIndex >= 0, "values must be >= 0");
    ENGINE_ASSERT(oldIndex <= _totalQuads - amount && newIndex <= _totalQuads - amount,
                  "insertQuadFromIndex:atIndex: Invalid index");
    if (oldIndex == newIndex)
        return;
    V3F_C4B_T2F_Quad* block = _quads + oldIndex;
    // Moving a block is a rotation of the range that spans both places. For A B C D E, moving 2
    // quads from index 1 to index 3 rotates slots 1 to 4 and gives A D E B C.
    if (newIndex < oldIndex)
        std::rotate(_quads + newIndex, block, block + amount);
    else
        std::rotate(block, block + amount, _quads + newIndex + amount);
    _dirty = true;
}

// The total stays the same, so this can open a gap for new quads. The moved tail must fit the
// capacity: with capacity 10, 6 quads and index 4, two quads move and newIndex may be at most 8.
void TextureAtlas::moveQuadsFromIndex(std::int64_t index, std::int64_t newIndex) {
    ENGINE_ASSERT(index >= 0 && newIndex >= 0, "values must be >= 0");
    ENGINE_ASSERT(index <= _totalQuads && newIndex <= _capacity - (_totalQuads - index),
                  "moveQuadsFromIndex move is out of bounds");
    if (index != newIndex)
        std::memmove(_quads + newIndex, _quads + index, (_totalQuads - index) * sizeof(V3F_C4B_T2F_Quad));
}

void TextureAtlas::fillWithEmptyQuadsFromIndex(std::int64_t index, std::int64_t amount) {
    ENGINE_ASSERT(index >= 0 && amount >= 0, "values must be >= 0");
    ENGINE_ASSERT(index <= _capacity - amount, "fillWithEmptyQuadsFromIndex: index + amount out of bounds");
    std::fill_n(_quads + index, amount, V3F_C4B_T2F_Quad());
}

void TextureAtlas::increaseTotalQuadsWith(std::int64_t amount) {
    ENGINE_ASSERT(amount >= 0, "amount >= 0");
    ENGINE_ASSERT(amount <= _capacity - _totalQuads, "invalid totalQuads");
    _totalQuads += amount;
}

bool TextureAtlas::resizeCapacity(std::int64_t capacity) {
    ENGINE_ASSERT(capacity >= 0, "capacity >= 0");
    if (capacity == _capacity)
        return true;
    // A quad has four vertices, so 16384 quads use the vertex numbers 0 to 65535, the full range
    // of a 16-bit index.
    if (capacity > MAX_QUADS) {
        log("engine: TextureAtlas: %lld quads are too many for its indices",
            static_cast<long long>(capacity));
        return false;
    }
    _dirty = true;
    if (capacity == 0) {
        freeArrays();
        return true;
    }
    // If only the second allocation fails, the quads already have the new size and the indices
    // still the old one. Both are freed so that the arrays never disagree with _capacity.
    if (!resizeArray(_quads, _capacity, capacity) || !resizeArray(_indices, _capacity * 6, capacity * 6)) {
        log("engine: TextureAtlas: not enough memory");
        freeArrays();
        return false;
    }
    if (capacity > _capacity)
        std::fill(_quads + _capacity, _quads + capacity, V3F_C4B_T2F_Quad());
    // The whole index array is written again, so the slots added by growing get their indices too.
    fillQuadIndices({_indices, static_cast<std::size_t>(capacity) * 6});
    _capacity = capacity;
    _totalQuads = std::min(_totalQuads, capacity);
    return true;
}

void TextureAtlas::freeArrays() {
    std::free(std::exchange(_quads, nullptr));
    // Each pointer is null after its array is freed, so a second call, as from the destructor,
    // frees nothing twice.
    std::free(std::exchange(_indices, nullptr));
    _capacity = _totalQuads = 0;
}

} // namespace engine
