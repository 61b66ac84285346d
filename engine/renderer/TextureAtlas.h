#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <string>

namespace engine {

class Texture2D;
struct V3F_C4B_T2F_Quad;

/// A texture with an array of quads that show parts of it. Whoever owns the atlas draws it.
class TextureAtlas : public Ref {
public:
    /// 16-bit indices reach no further.
    static constexpr std::int64_t MAX_QUADS = 16384;

    TextureAtlas() = default;
    ~TextureAtlas() override;

    static TextureAtlas* create(const std::string& file, std::int64_t capacity);
    static TextureAtlas* createWithTexture(Texture2D* texture, std::int64_t capacity);
    bool initWithFile(const std::string& file, std::int64_t capacity);
    bool initWithTexture(Texture2D* texture, std::int64_t capacity);

    virtual std::string getDescription() const;

    std::int64_t getTotalQuads() const { return _totalQuads; }
    std::int64_t getCapacity() const { return _capacity; }
    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture);
    bool isDirty() const { return _dirty; }
    void setDirty(bool dirty) { _dirty = dirty; }

    /// Six for each quad of the capacity.
    unsigned short* getIndices() const { return _indices; }
    /// For writing; marks the atlas as changed.
    V3F_C4B_T2F_Quad* getQuads();
    /// The atlas frees the array with free() in the end. What it had before is the caller's.
    void setQuads(V3F_C4B_T2F_Quad* quads) { _quads = quads; }

    void updateQuad(const V3F_C4B_T2F_Quad* quad, std::int64_t index);
    void insertQuad(const V3F_C4B_T2F_Quad* quad, std::int64_t index);
    void insertQuads(const V3F_C4B_T2F_Quad* quads, std::int64_t index, std::int64_t amount);
    /// Moves one quad; those between the two places close the gap.
    void insertQuadFromIndex(std::int64_t fromIndex, std::int64_t newIndex);
    void removeQuadAtIndex(std::int64_t index);
    void removeQuadsAtIndex(std::int64_t index, std::int64_t amount);
    void removeAllQuads() { _totalQuads = 0; }

    /// Moves a block of quads; those between the two places close the gap.
    void moveQuadsFromIndex(std::int64_t oldIndex, std::int64_t amount, std::int64_t newIndex);
    /// Moves all quads from index on, over what is there.
    void moveQuadsFromIndex(std::int64_t index, std::int64_t newIndex);
    void fillWithEmptyQuadsFromIndex(std::int64_t index, std::int64_t amount);
    void increaseTotalQuadsWith(std::int64_t amount);

    /// False when it cannot be had: beyond the reach of the indices the atlas stays as it is, without memory
    /// it is empty.
    bool resizeCapacity(std::int64_t capacity);

private:
    void freeArrays();

    unsigned short* _indices = nullptr;
    bool _dirty = false;
    std::int64_t _totalQuads = 0;
    std::int64_t _capacity = 0;
    Texture2D* _texture = nullptr;
    V3F_C4B_T2F_Quad* _quads = nullptr;
};

} // namespace engine
