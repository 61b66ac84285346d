/*
 * Keeps an image in one backend texture, filled from raw pixels, mipmap levels, an Image or
 * rendered text, and can draw it as a single quad. These sources all end in initWithMipmaps, which
 * checks format and data first, sets the storage up again if format or size differ, and then hands
 * each level to upload for conversion. It also clears the premultiplied alpha flag, so callers
 * that know better set it afterwards. initWithBackendTexture is the other way in: it swaps the
 * backend object itself. Sizes are stored in pixels and turned into points on request, and the
 * drawing state is created with the first draw.
 */
#include "engine/renderer/Texture2D.h"

#include "engine/base/Assert.h"
#include "engine/base/Data.h"
#include "engine/base/Log.h"
#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/images/PixelFormatUtils.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/RenderMath.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/Texture2DBackend.h"
#include "engine/window/Device.h"
#include "engine/window/FontDefinition.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <limits>

namespace engine {

namespace {

using PixelFormat = backend::PixelFormat;

backend::SamplerFilter samplerFilter(bool antialias, bool mipmaps) {
    using backend::SamplerFilter;
    if (mipmaps)
        return antialias ? SamplerFilter::LINEAR_MIPMAP : SamplerFilter::NEAREST_MIPMAP;
    return antialias ? SamplerFilter::LINEAR : SamplerFilter::NEAREST;
}

/// The format to store pixels in when that one was asked for: the GPU has none of the narrow ones.
PixelFormat renderableFormat(PixelFormat format) {
    switch (format) {
    case PixelFormat::RGB565:
    case PixelFormat::I8:
    case PixelFormat::AI88:
    case PixelFormat::RGBA4444:
    case PixelFormat::RGB5A1:
        return PixelFormat::RGBA8888;
    default:
        return format;
    }
}

PixelFormat formatForImage(PixelFormat imageFormat, PixelFormat wanted) {
    // A8 and the PVRTC formats ignore the wanted format. The range test relies on the PVRTC values
    // following one another in the enum. Other images take the wanted format, or their own for
    // NONE and AUTO, and the result is widened if need be: an RGB565 image with AUTO ends up as
    // RGBA8888.
    const bool keepsFormat = imageFormat == PixelFormat::A8 ||
                             (imageFormat >= PixelFormat::PVRTC4 && imageFormat <= PixelFormat::PVRTC2A);
    if (keepsFormat || wanted == PixelFormat::NONE || wanted == PixelFormat::AUTO)
        wanted = imageFormat;
    return renderableFormat(wanted);
}

bool supportsCompressedTextures() {
    const Configuration* configuration = Configuration::getInstance();
    return configuration->supportsPVRTC() || configuration->supportsETC() || configuration->supportsS3TC() ||
           configuration->supportsATITC();
}

int levelSide(int side, int level) {
    // Halves once per level and stops at 1: a side of 8 gives 8, 4, 2, 1 and then 1 again, while a
    // longer side goes on shrinking.
    return std::max(side >> level, 1);
}

} // namespace

/// What a texture needs to draw itself without a sprite.
struct Texture2D::DrawState {
    struct Vertex {
        Vec2 position;
        Tex2F texCoord;
    };

    explicit DrawState(backend::TextureBackend* texture)
        : programState(new backend::ProgramState(positionTexture_vert, positionTexture_frag)),
          mvpMatrixLocation(programState->getUniformLocation("u_MVPMatrix")) {
        setTexture(texture);

        PipelineDescriptor& pipeline = command.getPipelineDescriptor();
        pipeline.programState = programState;
        pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT2, offsetof(Vertex, position));
        pipeline.setVertexAttribute("a_texCoord", backend::VertexFormat::FLOAT2, offsetof(Vertex, texCoord));
        pipeline.vertexLayout.setLayout(sizeof(Vertex), backend::VertexStepMode::VERTEX);

        command.setDrawType(CustomCommand::DrawType::ARRAY);
        command.setPrimitiveType(backend::PrimitiveType::TRIANGLE_STRIP);
        command.createVertexBuffer(sizeof(Vertex), 4, backend::BufferUsage::DYNAMIC);
    }
    ~DrawState() { programState->release(); }

    void setTexture(backend::TextureBackend* texture) {
        programState->setTexture(programState->getUniformLocation("u_texture"), 0, texture);
    }

    // Stands before mvpMatrixLocation because members are initialised in the order of declaration,
    // and the location is looked up in the program state.
    backend::ProgramState* programState;
    backend::UniformLocation mvpMatrixLocation;
    CustomCommand command;
};

Texture2D::PixelFormat Texture2D::s_defaultAlphaPixelFormat = PixelFormat::AUTO;

Texture2D::Texture2D() {
    backend::TextureDescriptor descriptor;
    // NONE differs from the formats that initWithMipmaps accepts, so the first fill sets up the
    // storage.
    descriptor.textureFormat = PixelFormat::NONE;
    _texture =
        static_cast<backend::Texture2DBackend*>(backend::Device::getInstance()->newTexture(descriptor));
}

Texture2D::~Texture2D() {
    if (_alphaTexture)
        _alphaTexture->release();
    if (_texture)
        _texture->release();
}

const std::unordered_map<PixelFormat, Texture2D::PixelFormatInfo>& Texture2D::getPixelFormatInfoMap() {
    return backend::getPixelFormatInfoMap();
}

unsigned int Texture2D::getBitsPerPixelForFormat(PixelFormat format) {
    if (format == PixelFormat::NONE || format == PixelFormat::AUTO)
        return 0;
    return getPixelFormatInfoMap().at(format).bpp;
}

const char* Texture2D::getStringForFormat() const {
    static constexpr const char* names[] = {
        "RGBA8888",
        "RGB888",
        "RGB565",
        "A8",
        "I8",
        "AI88",
        "RGBA4444",
        "RGB5A1",
        "PVRTC4",
        "PVRTC4A",
        "PVRTC2",
        "PVRTC2A",
        "ETC",
        "S3TC_DXT1",
        "S3TC_DXT3",
        "S3TC_DXT5",
        "ATC_RGB",
        "ATC_EXPLICIT_ALPHA",
        "ATC_INTERPOLATED_ALPHA",
        "MTL_RGB565",
        "MTL_BGR5A1",
        "MTL_ABGR4",
    };
    // The names stand in the order of the enum from RGBA8888 on, so the distance from that value
    // is the index. A format added to the enum in between needs its name at the same place here.
    const int index = static_cast<int>(_pixelFormat) - static_cast<int>(PixelFormat::RGBA8888);
    ENGINE_ASSERT(index >= 0 && index < static_cast<int>(std::size(names)), "unrecognized pixel format");
    return names[index];
}

bool Texture2D::initWithData(const void* data, std::int64_t dataLen, PixelFormat pixelFormat, int pixelsWide,
                             int pixelsHigh, const Size& contentSize) {
    return initWithData(data, dataLen, pixelFormat, pixelFormat, pixelsWide, pixelsHigh, contentSize);
}

bool Texture2D::initWithData(const void* data, std::int64_t dataLen, PixelFormat pixelFormat,
                             PixelFormat renderFormat, int pixelsWide, int pixelsHigh, const Size&) {
    ENGINE_ASSERT(dataLen > 0, "Invalid size");
    _MipmapInfo level;
    level.address = static_cast<unsigned char*>(const_cast<void*>(data));
    // _MipmapInfo has an int for the length. Without the cap, 3,000,000,000 bytes would turn into
    // -1,294,967,296 and be refused. initWithMipmaps only compares the length with the bytes that
    // the size calls for.
    level.length = static_cast<int>(std::min<std::int64_t>(dataLen, std::numeric_limits<int>::max()));
    return initWithMipmaps(&level, 1, pixelFormat, renderFormat, pixelsWide, pixelsHigh);
}

bool Texture2D::initWithMipmaps(const _MipmapInfo* mipmaps, int mipmapsNum, PixelFormat pixelFormat,
                                PixelFormat renderFormat, int pixelsWide, int pixelsHigh) {
    ENGINE_ASSERT(pixelFormat != PixelFormat::NONE && pixelFormat != PixelFormat::AUTO,
                  "the \"pixelFormat\" param must be a certain value!");
    ENGINE_ASSERT(pixelsWide > 0 && pixelsHigh > 0, "Invalid size");
    if (mipmapsNum < 1) {
        log("engine: WARNING: mipmap number is less than 1");
        return false;
    }

    const auto info = getPixelFormatInfoMap().find(pixelFormat);
    if (info == getPixelFormatInfoMap().end()) {
        log("engine: WARNING: unsupported pixelformat: %lx", static_cast<unsigned long>(pixelFormat));
        ENGINE_ASSERT(false, "pixeformat not found in _pixelFormatInfoTables, register required!");
    }
    const bool compressed = info->second.compressed;
    if (compressed && !supportsCompressedTextures()) {
        log("engine: WARNING: PVRTC/ETC images are not supported");
        return false;
    }
    // All levels are checked before the texture is touched, so a short one leaves the old image
    // whole. A negative length is refused on its own: cast to std::size_t it would become huge and
    // pass. Surplus bytes are allowed.
    for (int i = 0; i < mipmapsNum; ++i) {
        const int width = levelSide(pixelsWide, i);
        const int height = levelSide(pixelsHigh, i);
        if (!mipmaps[i].address || mipmaps[i].length < 0 ||
            static_cast<std::size_t>(mipmaps[i].length) < backend::dataLength(pixelFormat, width, height)) {
            log("engine: WARNING: %d bytes are too few for %d x %d pixels", mipmaps[i].length, width, height);
            return false;
        }
    }

    const PixelFormat textureFormat = compressed ? pixelFormat : renderFormat;
    ENGINE_ASSERT(textureFormat != PixelFormat::NONE, "PixelFormat should not be NONE");
    // With an equal format and size the storage is reused and the levels just overwrite it. A
    // change of format, which includes the first fill, picks the filters from _antialiasEnabled,
    // with mipmap filtering for minification if there is more than one level. If only the size
    // changes, no particular filter is asked for.
    if (_texture->getTextureFormat() != textureFormat ||
        static_cast<int>(_texture->getWidth()) != pixelsWide ||
        static_cast<int>(_texture->getHeight()) != pixelsHigh) {
        backend::TextureDescriptor descriptor;
        descriptor.textureFormat = textureFormat;
        descriptor.width = pixelsWide;
        descriptor.height = pixelsHigh;
        descriptor.samplerDescriptor.magFilter = samplerFilter(_antialiasEnabled, false);
        descriptor.samplerDescriptor.minFilter = samplerFilter(_antialiasEnabled, mipmapsNum > 1);
        if (_texture->getTextureFormat() == textureFormat) // only the size is another one
            descriptor.samplerDescriptor = {
                backend::SamplerFilter::DONT_CARE, backend::SamplerFilter::DONT_CARE,
                backend::SamplerAddressMode::DONT_CARE, backend::SamplerAddressMode::DONT_CARE};
        _texture->updateTextureDescriptor(descriptor);
    }

    // Has to come after the storage is set up, because upload converts to the format that the
    // backend texture has by then.
    for (int i = 0; i < mipmapsNum; ++i) {
        const int width = levelSide(pixelsWide, i);
        const int height = levelSide(pixelsHigh, i);
        if (i > 0 && (width != height || static_cast<int>(nextPOT(width)) != width))
            log("engine: Texture2D. WARNING. Mipmap level %u is not squared. Texture won't render correctly. "
                "width=%d != height=%d",
                i, width, height);
        upload(mipmaps[i].address, pixelFormat, width, height, i);
    }

    // This records the stored format, not that of the data: I8 pixels kept as RGBA8888 are
    // reported as RGBA8888. Setting _maxS and _maxT to 1 makes direct drawing show the whole image
    // again, whatever was set before.
    _pixelFormat = textureFormat;
    setSize(pixelsWide, pixelsHigh);
    _maxS = _maxT = 1;
    _hasPremultipliedAlpha = false;
    return true;
}

void Texture2D::upload(const unsigned char* data, PixelFormat dataFormat, int width, int height, int level) {
    const std::size_t length = backend::dataLength(dataFormat, width, height);
    if (getPixelFormatInfoMap().at(dataFormat).compressed) {
        _texture->updateCompressedData(data, width, height, length, level);
        return;
    }

    unsigned char* converted = nullptr;
    std::int64_t convertedLength = 0;
    const PixelFormat convertedFormat = backend::PixelFormatUtils::convertDataToFormat(
        data, length, dataFormat, _texture->getTextureFormat(), &converted, &convertedLength);
    ENGINE_ASSERT(convertedFormat == _texture->getTextureFormat(), "PixelFormat convert failed!");
    _texture->updateData(converted, width, height, level);
    // Without a conversion the result can be the input itself, which belongs to the caller, so
    // only a different pointer is freed.
    if (converted != data)
        std::free(converted);
}

bool Texture2D::initWithImage(Image* image) {
    return initWithImage(image, s_defaultAlphaPixelFormat);
}

bool Texture2D::initWithImage(Image* image, PixelFormat format) {
    if (!image) {
        log("engine: Texture2D. Can't create Texture. UIImage is nil");
        return false;
    }
    const int width = image->getWidth();
    const int height = image->getHeight();
    const int maxSize = Configuration::getInstance()->getMaxTextureSize();
    if (width > maxSize || height > maxSize) {
        log("engine: WARNING: Image (%u x %u) is bigger than the supported %u x %u", width, height, maxSize,
            maxSize);
        return false;
    }

    const PixelFormat imageFormat = image->getPixelFormat();
    const PixelFormat renderFormat = formatForImage(imageFormat, format);
    bool initialised = false;
    if (image->getNumberOfMipmaps() > 1) {
        if (renderFormat != imageFormat)
            log("engine: WARNING: This image has more than 1 mipmaps and we will not convert the data "
                "format");
        initialised = initWithMipmaps(image->getMipmaps(), image->getNumberOfMipmaps(), imageFormat,
                                      renderFormat, width, height);
    } else {
        if (image->isCompressed() && renderFormat != imageFormat)
            log("engine: WARNING: This image is compressed and we can't convert it for now");
        initialised = initWithData(image->getData(), image->getDataLen(), imageFormat, renderFormat, width,
                                   height, Size(width, height));
    }
    // Has to follow the init call, which would clear the flag again. After a failure the flag
    // still describes the old image.
    if (initialised)
        _hasPremultipliedAlpha = image->hasPremultipliedAlpha();
    return initialised;
}

bool Texture2D::initWithString(const char* text, const std::string& fontName, float fontSize,
                               const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment,
                               bool enableWrap, int overflow) {
    FontDefinition definition;
    definition._name = fontName;
    // Drops the fraction before the scale factor is applied: 13.7 becomes 13, and then 26 at a
    // factor of 2.
    definition._size = static_cast<int>(fontSize);
    definition._dimensions = dimensions;
    definition._horizontalAlignment = hAlignment;
    definition._verticalAlignment = vAlignment;
    definition._wrap = enableWrap;
    definition._overflow = overflow;
    return initWithString(text, definition);
}

bool Texture2D::initWithString(const char* text, const FontDefinition& textDefinition) {
    if (!text || !*text)
        return false;

    // The digits of Device::TextAlign for the start, the centre and the end.
    static constexpr int alignDigits[] = {1, 3, 2};
    const std::size_t horizontal = static_cast<std::size_t>(textDefinition._horizontalAlignment);
    const std::size_t vertical = static_cast<std::size_t>(textDefinition._verticalAlignment);
    ENGINE_ASSERT(horizontal < std::size(alignDigits) && vertical < std::size(alignDigits),
                  "Not supported alignment format!");
    ENGINE_ASSERT(!textDefinition._stroke._enabled, "Currently stroke only supported on iOS and Android!");
    // The enum values index alignDigits, hence the range check above. The vertical digit goes into
    // the upper four bits and the horizontal one into the lower: the centre vertically and the
    // start horizontally give 3 << 4 | 1 = 0x31.
    const auto align = static_cast<Device::TextAlign>(alignDigits[vertical] << 4 | alignDigits[horizontal]);

    const float scale = Director::getInstance()->getContentScaleFactor();
    FontDefinition definition = textDefinition;
    // Font size and box come in points, while the text is rendered in pixels. A size of 13 at a
    // factor of 1.5 is cut from 19.5 to 19. The changes, including the shadow being switched off,
    // are made in a copy and don't reach the caller's definition.
    definition._size = static_cast<int>(definition._size * scale);
    definition._dimensions = definition._dimensions * scale;
    definition._shadow._enabled = false;

    int width = 0;
    int height = 0;
    bool premultiplied = false;
    const Data pixels = Device::getTextureDataForText(text, definition, align, width, height, premultiplied);
    // The null test comes first: without pixels the width and height may still be 0, which
    // initWithMipmaps asserts against.
    if (pixels.isNull() || !initWithData(pixels.getBytes(), pixels.getSize(), PixelFormat::RGBA8888,
                                         formatForImage(PixelFormat::RGBA8888, s_defaultAlphaPixelFormat),
                                         width, height, Size(width, height)))
        return false;
    _hasPremultipliedAlpha = premultiplied;
    return true;
}

bool Texture2D::initWithBackendTexture(backend::TextureBackend* texture) {
    auto* texture2D = dynamic_cast<backend::Texture2DBackend*>(texture);
    ENGINE_ASSERT(texture2D, "_texture");
    replaceHeld(_texture, texture2D);
    // The other init functions refill the same backend object. Here the object itself is another
    // one, so a program state bound to the old one has to be told.
    if (_drawState)
        _drawState->setTexture(_texture);
    setSize(_texture->getWidth(), _texture->getHeight());
    return true;
}

void Texture2D::setSize(int pixelsWide, int pixelsHigh) {
    _pixelsWide = pixelsWide;
    _pixelsHigh = pixelsHigh;
    _contentSize = Size(pixelsWide, pixelsHigh);
}

bool Texture2D::updateWithData(const void* data, int offsetX, int offsetY, int width, int height) {
    if (!_texture || width < 1 || height < 1)
        return false;
    // Writes level 0 only and without the conversion that upload does. The smaller levels of a
    // mipmapped texture aren't brought up to date here.
    _texture->updateSubData(offsetX, offsetY, width, height, 0, static_cast<const std::uint8_t*>(data));
    return true;
}

backend::TextureBackend* Texture2D::getBackendTexture() const {
    return _texture;
}

bool Texture2D::hasMipmaps() const {
    return _texture->hasMipmaps();
}

Size Texture2D::getContentSize() const {
    return _contentSize / Director::getInstance()->getContentScaleFactor();
}

void Texture2D::setAntiAliasTexParameters() {
    setAntiAlias(true);
}

void Texture2D::setAliasTexParameters() {
    setAntiAlias(false);
}

void Texture2D::setAntiAlias(bool enabled) {
    // The flag starts as true, so setAntiAliasTexParameters on a new texture ends here. It is kept
    // because initWithMipmaps picks filters by it too.
    if (_antialiasEnabled == enabled)
        return;
    _antialiasEnabled = enabled;
    setTexParameters({samplerFilter(enabled, false), samplerFilter(enabled, hasMipmaps()),
                      backend::SamplerAddressMode::DONT_CARE, backend::SamplerAddressMode::DONT_CARE});
}

void Texture2D::setTexParameters(const backend::SamplerDescriptor& descriptor) {
    // Leaves _antialiasEnabled alone, so setAntiAlias or a fill that changes the format can
    // replace these filters by those that go with the flag.
    _texture->updateSamplerDescriptor(descriptor);
}

void Texture2D::generateMipmap() {
    ENGINE_ASSERT(static_cast<int>(nextPOT(_pixelsWide)) == _pixelsWide &&
                      static_cast<int>(nextPOT(_pixelsHigh)) == _pixelsHigh,
                  "Mipmap texture only works in POT textures");
    _texture->generateMipmaps();
}

void Texture2D::addSpriteFrameCapInset(SpriteFrame* spriteFrame, const Rect& capInsets) {
    // Created on first use, since isContain9PatchInfo reports whether the map exists; that stays
    // true even after the last entry is removed. The keys are bare pointers that don't keep a
    // frame alive, so an entry remains until removeSpriteFrameCapInset is called for it.
    if (!_ninePatchInfo)
        _ninePatchInfo = std::make_unique<NinePatchInfo>();
    (*_ninePatchInfo)[spriteFrame] = capInsets;
}

void Texture2D::removeSpriteFrameCapInset(SpriteFrame* spriteFrame) {
    // A null frame is ignored, which keeps the entry under null that stands for the texture
    // itself.
    if (_ninePatchInfo && spriteFrame)
        _ninePatchInfo->erase(spriteFrame);
}

Rect Texture2D::getSpriteFrameCapInset(SpriteFrame* spriteFrame) const {
    ENGINE_ASSERT(_ninePatchInfo,
                  "Can't get the sprite frame capInset when the texture contains no 9-patch info.");
    // The frame's own insets win, then those under null, and without either the result is
    // Rect::ZERO. For a null frame both rounds look up the same key.
    for (SpriteFrame* key : {spriteFrame, static_cast<SpriteFrame*>(nullptr)}) {
        const auto capInset = _ninePatchInfo->find(key);
        if (capInset != _ninePatchInfo->end())
            return capInset->second;
    }
    return Rect::ZERO;
}

void Texture2D::setAlphaTexture(Texture2D* alphaTexture) {
    if (!alphaTexture)
        return;
    replaceHeld(_alphaTexture, alphaTexture);
    // A later init sets this flag anew while the alpha texture stays held, so the alpha texture is
    // to be set after the image.
    _hasPremultipliedAlpha = true;
}

bool Texture2D::getAlphaTextureName() const {
    return _alphaTexture && _alphaTexture->getBackendTexture();
}

void Texture2D::drawAtPoint(const Vec2& point, float globalZOrder) {
    // The point is the lower left corner, and the size is in pixels, not points: 128 pixels with
    // _maxS at 0.75 make a width of 96.
    drawInRect(Rect(point.x, point.y, _pixelsWide * _maxS, _pixelsHigh * _maxT), globalZOrder);
}

void Texture2D::drawInRect(const Rect& rect, float globalZOrder) {
    if (!_drawState)
        _drawState = std::make_unique<DrawState>(_texture);

    const float left = rect.getMinX();
    const float right = rect.getMaxX();
    const float bottom = rect.getMinY();
    const float top = rect.getMaxY();
    // The order suits a triangle strip: the first three vertices make one triangle and the last
    // three the other. The second texture coordinate grows downwards from the first row of the
    // image, so the bottom edge gets _maxT and the top edge 0.
    const DrawState::Vertex vertices[] = {{{left, bottom}, {0, _maxT}},
                                          {{right, bottom}, {_maxS, _maxT}},
                                          {{left, top}, {0, 0}},
                                          {{right, top}, {_maxS, 0}}};
    _drawState->command.updateVertexBuffer(vertices, sizeof(vertices));

    const Director* director = Director::getInstance();
    // The matrices are read now, while the caller's transform is on the stack; by the time the
    // command is drawn the stack may hold another.
    const Mat4 mvpMatrix = director->getMatrix(PROJECTION_STACK) * director->getMatrix(MODELVIEW_STACK);
    _drawState->programState->setUniform(_drawState->mvpMatrixLocation, mvpMatrix.m, sizeof(mvpMatrix.m));

    // The blend function follows the premultiplied alpha flag as it is now. The queue gets the
    // address of a member, so the texture has to live until the command has been drawn.
    _drawState->command.init(globalZOrder, BlendFunc::forAlpha(_hasPremultipliedAlpha));
    director->getRenderer()->addCommand(&_drawState->command);
}

} // namespace engine
