#pragma once

#include "engine/base/Ref.h"
#include "engine/images/PixelFormat.h"
#include "engine/math/Rect.h"
#include "engine/math/Size.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

namespace engine {

class Image;
class SpriteFrame;
class Vec2;
struct FontDefinition;
struct _MipmapInfo;
enum class TextHAlignment;
enum class TextVAlignment;

namespace backend {
class Texture2DBackend;
class TextureBackend;
struct SamplerDescriptor;
} // namespace backend

/// An image on the GPU. It is empty until one of the init functions fills it, and can be filled again.
class Texture2D : public Ref {
public:
    using PixelFormat = backend::PixelFormat;
    using PixelFormatInfo = backend::PixelFormatInfo;

    Texture2D();
    ~Texture2D() override;

    /// The format of textures made from images and texts that ask for none. AUTO keeps the format of the
    /// source.
    static PixelFormat getDefaultAlphaPixelFormat() { return s_defaultAlphaPixelFormat; }
    static void setDefaultAlphaPixelFormat(PixelFormat format) { s_defaultAlphaPixelFormat = format; }

    /// The formats that data can be given in.
    static const std::unordered_map<PixelFormat, PixelFormatInfo>& getPixelFormatInfoMap();
    static unsigned int getBitsPerPixelForFormat(PixelFormat format);

    /// A render format other than the pixel format has the data converted. All return false, and leave the
    /// texture as it was, when the data is too short for the size or the format isn't supported.
    bool initWithData(const void* data, std::int64_t dataLen, PixelFormat pixelFormat, int pixelsWide,
                      int pixelsHigh, const Size& contentSize);
    bool initWithData(const void* data, std::int64_t dataLen, PixelFormat pixelFormat,
                      PixelFormat renderFormat, int pixelsWide, int pixelsHigh, const Size& contentSize);
    bool initWithMipmaps(const _MipmapInfo* mipmaps, int mipmapsNum, PixelFormat pixelFormat,
                         PixelFormat renderFormat, int pixelsWide, int pixelsHigh);
    bool initWithImage(Image* image);
    bool initWithImage(Image* image, PixelFormat format);

    /// Draws the text with a font of the system.
    bool initWithString(const char* text, const std::string& fontName, float fontSize, const Size& dimensions,
                        TextHAlignment hAlignment, TextVAlignment vAlignment, bool enableWrap, int overflow);
    bool initWithString(const char* text, const FontDefinition& textDefinition);

    bool initWithBackendTexture(backend::TextureBackend* texture);

    /// Replaces a rectangle by tightly packed rows in the format of the texture.
    bool updateWithData(const void* data, int offsetX, int offsetY, int width, int height);

    void setRenderTarget(bool renderTarget) { _isRenderTarget = renderTarget; }
    bool isRenderTarget() const { return _isRenderTarget; }

    PixelFormat getPixelFormat() const { return _pixelFormat; }
    const char* getStringForFormat() const;
    unsigned int getBitsPerPixelForFormat() const { return getBitsPerPixelForFormat(_pixelFormat); }
    int getPixelsWide() const { return _pixelsWide; }
    int getPixelsHigh() const { return _pixelsHigh; }
    backend::TextureBackend* getBackendTexture() const;
    bool hasPremultipliedAlpha() const { return _hasPremultipliedAlpha; }
    bool hasMipmaps() const;

    /// In points.
    Size getContentSize() const;
    const Size& getContentSizeInPixels() const { return _contentSize; }

    /// The part of the width and the height that drawing the texture directly shows.
    float getMaxS() const { return _maxS; }
    void setMaxS(float maxS) { _maxS = maxS; }
    float getMaxT() const { return _maxT; }
    void setMaxT(float maxT) { _maxT = maxT; }

    void setAntiAliasTexParameters();
    void setAliasTexParameters();
    void setTexParameters(const backend::SamplerDescriptor& descriptor);
    /// Both sides are powers of two.
    void generateMipmap();

    /// Insets of nine-patch images, for each sprite frame; those of a null frame hold for frames without any.
    void addSpriteFrameCapInset(SpriteFrame* spriteFrame, const Rect& capInsets);
    void removeSpriteFrameCapInset(SpriteFrame* spriteFrame);
    bool isContain9PatchInfo() const { return _ninePatchInfo != nullptr; }
    Rect getSpriteFrameCapInset(SpriteFrame* spriteFrame) const;

    /// Holds the alpha channel of an image whose format has none.
    void setAlphaTexture(Texture2D* alphaTexture);
    Texture2D* getAlphaTexture() const { return _alphaTexture; }
    bool getAlphaTextureName() const;

    void drawAtPoint(const Vec2& point, float globalZOrder);
    void drawInRect(const Rect& rect, float globalZOrder);

private:
    /// Cap insets by sprite frame; those of the texture itself stand under null.
    using NinePatchInfo = std::unordered_map<SpriteFrame*, Rect>;
    struct DrawState;

    void upload(const unsigned char* data, PixelFormat dataFormat, int width, int height, int level);
    void setSize(int pixelsWide, int pixelsHigh);
    void setAntiAlias(bool enabled);

    static PixelFormat s_defaultAlphaPixelFormat;

    PixelFormat _pixelFormat = PixelFormat::AUTO;
    int _pixelsWide = 0;
    int _pixelsHigh = 0;
    backend::Texture2DBackend* _texture;
    float _maxS = 0;
    float _maxT = 0;
    Size _contentSize;
    bool _hasPremultipliedAlpha = false;
    bool _antialiasEnabled = true;
    bool _isRenderTarget = false;
    std::unique_ptr<NinePatchInfo> _ninePatchInfo;
    Texture2D* _alphaTexture = nullptr;
    std::unique_ptr<DrawState> _drawState;
};

} // namespace engine
