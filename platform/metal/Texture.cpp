/*
 * Keeps pictures in OpenGL textures, with a table that turns a pixel format into what OpenGL needs
 * to store and pass it. Level 0 gets storage at once, the others when they are first written or
 * generated, and _levels counts them from 0 without gaps. Each method that changes pixels calls
 * beginChange before it binds the texture, so no binding made while the frame is carried out can
 * come between. Reads and copies go through a short-lived framebuffer that Reading binds and
 * removes.
 */
#include "platform/metal/Texture.h"

#include "platform/metal/Device.h"
#include "platform/metal/Frame.h"

#include <algorithm>
#include <bit>

namespace metal {

namespace {

struct Storage {
    PixelFormat pixelFormat;
    GLenum internalFormat;
    GLenum format; ///< of the bytes that are passed; none for blocks
    GLenum type;
    // 0 for blocks, for which replaceRegion returns before it divides by this.
    unsigned int bytesPerPixel;
};

// A8Unorm and R8Unorm are stored alike; the swizzle set in the constructor tells them apart.
constexpr Storage storages[] = {
    {PixelFormat::A8Unorm, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
    {PixelFormat::R8Unorm, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
    {PixelFormat::RGBA8Unorm, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4},
    // With no size named, the driver may keep this order, which is the window's, and show by a plain copy.
    {PixelFormat::BGRA8Unorm, GL_RGBA, GL_BGRA, GL_UNSIGNED_BYTE, 4},
    {PixelFormat::BC1_RGBA, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, GL_NONE, GL_NONE, 0},
    {PixelFormat::BC2_RGBA, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, GL_NONE, GL_NONE, 0},
    {PixelFormat::BC3_RGBA, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, GL_NONE, GL_NONE, 0},
    {PixelFormat::Depth32Float, GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT, 4},
    {PixelFormat::Depth24Unorm_Stencil8, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, 4},
    {PixelFormat::Depth32Float_Stencil8, GL_DEPTH32F_STENCIL8, GL_DEPTH_STENCIL,
     GL_FLOAT_32_UNSIGNED_INT_24_8_REV, 8},
};

// The format must have a row in the table, which Invalid has not.
const Storage& storageOf(PixelFormat pixelFormat) {
    return *std::find_if(std::begin(storages), std::end(storages),
                         [&](const Storage& storage) { return storage.pixelFormat == pixelFormat; });
}

} // namespace

Texture::Texture(const TextureDescriptor& descriptor) : _descriptor(descriptor) {
    glGenTextures(1, &_name);
    glBindTexture(target(), _name);
    // Samplers decide how a texture is read. Without this the driver sets mipmaps aside for every texture.
    glTexParameteri(target(), GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    if (pixelFormat() == PixelFormat::A8Unorm) {
        // Red, the one channel stored, is read as alpha and the colours as 0: a byte of 255 gives
        // (0, 0, 0, 1).
        const GLint onlyAlpha[] = {GL_ZERO, GL_ZERO, GL_ZERO, GL_RED};
        glTexParameteriv(target(), GL_TEXTURE_SWIZZLE_RGBA, onlyAlpha);
    }
    defineLevel(0);
}

Texture::~Texture() {
    // The name is captured by value, since this object may be gone when the deletion runs.
    Device::discard([name = _name] { glDeleteTextures(1, &name); });
}

GLenum Texture::faceTarget(unsigned int slice) const {
    // OpenGL numbers the faces in a row from positive X, so slice 2 is positive Y.
    return _descriptor.isCube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + slice : GL_TEXTURE_2D;
}

GLenum Texture::attachment() const {
    switch (storageOf(pixelFormat()).format) {
    case GL_DEPTH_STENCIL:
        return GL_DEPTH_STENCIL_ATTACHMENT;
    case GL_DEPTH_COMPONENT:
        return GL_DEPTH_ATTACHMENT;
    default:
        return GL_COLOR_ATTACHMENT0;
    }
}

// Expects the texture to be bound. Adds empty storage for the missing levels up to this one and
// leaves existing levels, with their pixels, alone. Halving stops at 1: level 5 of a 300 by 20
// texture is 9 by 1.
void Texture::defineLevel(unsigned int level) {
    const Storage& storage = storageOf(pixelFormat());
    // glTexImage2D wants a valid format and type even without pixels, so blocks borrow those of
    // RGBA bytes.
    const bool isCompressed = storage.format == GL_NONE;
    for (; _levels <= level; ++_levels) {
        for (unsigned int slice = 0; slice < (_descriptor.isCube ? 6u : 1u); ++slice)
            glTexImage2D(faceTarget(slice), static_cast<GLint>(_levels),
                         static_cast<GLint>(storage.internalFormat),
                         static_cast<GLsizei>(std::max(width() >> _levels, 1u)),
                         static_cast<GLsizei>(std::max(height() >> _levels, 1u)), 0,
                         isCompressed ? GL_RGBA : storage.format,
                         isCompressed ? GL_UNSIGNED_BYTE : storage.type, nullptr);
    }
}

void Texture::beginChange() {
    // Comes before any change, so what the frame carries out still finds the old pixels.
    Device::systemDefault()->_frame->carryOut();
    ++_version;
}

void Texture::replaceRegion(const Region& region, unsigned int level, unsigned int slice, const void* bytes,
                            std::size_t bytesPerRow) {
    const Storage& storage = storageOf(pixelFormat());
    const auto x = static_cast<GLint>(region.x);
    const auto y = static_cast<GLint>(region.y);
    const auto width = static_cast<GLsizei>(region.width);
    const auto height = static_cast<GLsizei>(region.height);

    beginChange();
    glBindTexture(target(), _name);
    defineLevel(level);
    if (storage.format == GL_NONE) {
        // A block is four rows high and a started one counts in full: 10 rows of pixels make (10 +
        // 3) / 4 = 3 rows of blocks.
        const auto length = static_cast<GLsizei>(bytesPerRow * ((region.height + 3) / 4));
        glCompressedTexSubImage2D(faceTarget(slice), static_cast<GLint>(level), x, y, width, height,
                                  storage.internalFormat, length, bytes);
        return;
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Counted in pixels: 1024 bytes per row at 4 bytes each are 256. Rows may thus be longer than
    // the region.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, static_cast<GLint>(bytesPerRow / storage.bytesPerPixel));
    glTexSubImage2D(faceTarget(slice), static_cast<GLint>(level), x, y, width, height, storage.format,
                    storage.type, bytes);
}

void Texture::getBytes(void* bytes, const Region& region) const {
    const Storage& storage = storageOf(pixelFormat());
    const Reading reading(*this);
    // The default of 4 would pad rows: three one-byte pixels would take four bytes.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(static_cast<GLint>(region.x), static_cast<GLint>(region.y),
                 static_cast<GLsizei>(region.width), static_cast<GLsizei>(region.height), storage.format,
                 storage.type, bytes);
}

void Texture::generateMipmaps() {
    beginChange();
    glBindTexture(target(), _name);
    glGenerateMipmap(target());
    // Counts the generated levels, or defineLevel would later empty them: 300 by 20 has
    // bit_width(300) = 9, levels 0 to 8.
    _levels = static_cast<unsigned int>(std::bit_width(std::max(width(), height())));
}

void Texture::copyFrom(const Texture& source) {
    beginChange();
    const Reading reading(source);
    glBindTexture(target(), _name);
    glCopyTexSubImage2D(faceTarget(0), 0, 0, 0, 0, 0, static_cast<GLsizei>(width()),
                        static_cast<GLsizei>(height()));
}

void Texture::resize(unsigned int width, unsigned int height) {
    beginChange();
    _descriptor.width = width;
    _descriptor.height = height;
    // Makes defineLevel specify level 0 again although it exists.
    _levels = 0;
    glBindTexture(target(), _name);
    defineLevel(0);
}

Texture::Reading::Reading(const Texture& texture) {
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, texture.attachment(), texture.faceTarget(0), texture._name,
                           0);
    // A new framebuffer reads from colour attachment 0, which a depth texture leaves empty;
    // without this it could count as incomplete.
    if (texture.attachment() != GL_COLOR_ATTACHMENT0)
        glReadBuffer(GL_NONE);
}

Texture::Reading::~Reading() {
    // Reading returns to the default framebuffer, not to the one bound before.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &_framebuffer);
}

} // namespace metal
