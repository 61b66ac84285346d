#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Rect.h"
#include "engine/sprites/PolygonInfo.h"

#include <limits>
#include <string>

namespace engine {

class Texture2D;

/// One picture of those in a texture: where it lies, how it was turned and trimmed to fit in, and how a
/// sprite is to show it.
class SpriteFrame : public Ref, public Clonable {
public:
    /// The rectangle is in points.
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect);
    /// Everything is in pixels. The offset leads from the middle of the original picture to that of the
    /// trimmed one.
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated,
                                          const Vec2& offset, const Size& originalSize);
    /// The same for a file, which is loaded when the texture is first asked for. Of a missing one, the short
    /// form makes an empty frame, the long one none.
    static SpriteFrame* create(const std::string& filename, const Rect& rect);
    static SpriteFrame* create(const std::string& filename, const Rect& rect, bool rotated,
                               const Vec2& offset, const Size& originalSize);
    bool initWithTexture(Texture2D* texture, const Rect& rect);
    bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                         const Size& originalSize);
    bool initWithTextureFilename(const std::string& filename, const Rect& rect);
    bool initWithTextureFilename(const std::string& filename, const Rect& rect, bool rotated,
                                 const Vec2& offset, const Size& originalSize);
    ~SpriteFrame() override;

    /// Without anchor point and centre rectangle.
    SpriteFrame* clone() const override;

    Texture2D* getTexture() const;
    void setTexture(Texture2D* texture);

    const Rect& getRect() const { return _rect; }
    void setRect(const Rect& rect);
    const Rect& getRectInPixels() const { return _rectInPixels; }
    void setRectInPixels(const Rect& rect);
    bool isRotated() const { return _rotated; }
    void setRotated(bool rotated) { _rotated = rotated; }
    const Vec2& getOffset() const { return _offset; }
    void setOffset(const Vec2& offset);
    const Vec2& getOffsetInPixels() const { return _offsetInPixels; }
    void setOffsetInPixels(const Vec2& offset);
    const Size& getOriginalSize() const { return _originalSize; }
    const Size& getOriginalSizeInPixels() const { return _originalSizeInPixels; }

    /// The part that stretches, in points, when the sprite is to be cut into nine slices.
    const Rect& getCenterRect() const { return _centerRect; }
    void setCenterRectInPixels(const Rect& centerRect);
    bool hasCenterRect() const;
    const Vec2& getAnchorPoint() const { return _anchorPoint; }
    void setAnchorPoint(const Vec2& anchorPoint) { _anchorPoint = anchorPoint; }
    bool hasAnchorPoint() const;
    const PolygonInfo& getPolygonInfo() const { return _polygonInfo; }
    void setPolygonInfo(const PolygonInfo& polygonInfo) { _polygonInfo = polygonInfo; }
    bool hasPolygonInfo() const { return _polygonInfo.getVertCount() != 0; }

private:
    static constexpr float NOT_SET = std::numeric_limits<float>::quiet_NaN();

    void setGeometry(const Rect& rect, bool rotated, const Vec2& offset, const Size& originalSize);

    Vec2 _offset;
    Vec2 _anchorPoint{NOT_SET, NOT_SET};
    Size _originalSize;
    Rect _rectInPixels;
    bool _rotated = false;
    Rect _rect;
    Rect _centerRect{NOT_SET, NOT_SET, NOT_SET, NOT_SET};
    Vec2 _offsetInPixels;
    Size _originalSizeInPixels;
    Texture2D* _texture = nullptr;
    std::string _textureFilename;
    PolygonInfo _polygonInfo;
};

} // namespace engine
