#pragma once

#include "engine/images/Image.h"
#include "engine/images/PixelFormat.h"
#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/GroupCommand.h"
#include "engine/renderer/RenderTarget.h"
#include "engine/renderer/Types.h"
#include "engine/scene/Node.h"

#include <deque>

namespace engine {

class EventCustom;
class Sprite;
class Texture2D;

/// A picture that nodes are drawn into, and a sprite that shows it. What is visited between begin and end
/// lands in the picture when the renderer runs.
class RenderTexture : public Node {
public:
    using SaveCallback = std::function<void(RenderTexture*, const std::string& path)>;

    /// The size is in points.
    static RenderTexture* create(int w, int h);
    static RenderTexture* create(int w, int h, backend::PixelFormat format);
    static RenderTexture* create(int w, int h, backend::PixelFormat format,
                                 backend::PixelFormat depthStencilFormat);
    bool initWithWidthAndHeight(int w, int h, backend::PixelFormat format);
    bool initWithWidthAndHeight(int w, int h, backend::PixelFormat format,
                                backend::PixelFormat depthStencilFormat);
    ~RenderTexture() override;

    virtual void begin();
    /// Clear what the arguments name: the colour, the depth, the stencil.
    virtual void beginWithClear(float r, float g, float b, float a);
    virtual void beginWithClear(float r, float g, float b, float a, float depthValue);
    virtual void beginWithClear(float r, float g, float b, float a, float depthValue, int stencilValue);
    virtual void end();
    void clear(float r, float g, float b, float a);

    /// Values for the next clear; nothing is cleared by them.
    virtual void clearDepth(float depthValue) { setClearDepth(depthValue); }
    virtual void clearStencil(int stencilValue) { setClearStencil(stencilValue); }
    virtual void beginWithClear(float r, float g, float b, float a, float depthValue, int stencilValue,
                                ClearFlag flags);
    ClearFlag getClearFlags() const { return _clearFlags; }
    void setClearFlags(ClearFlag clearFlags);
    const Color4F& getClearColor() const { return _clearColor; }
    void setClearColor(const Color4F& clearColor) { _clearColor = clearColor; }
    float getClearDepth() const { return _clearDepth; }
    void setClearDepth(float clearDepth) { _clearDepth = clearDepth; }
    int getClearStencil() const { return _clearStencil; }
    void setClearStencil(int clearStencil) { _clearStencil = clearStencil; }

    /// Reads the picture back. The callback receives an image that is its own, or null when that failed; it
    /// runs when the GPU has finished, not on the main thread.
    void newImage(const std::function<void(Image*)>& callback, bool flip);
    /// Writes a PNG or JPEG file into the writable folder once the renderer has run. The callback comes on
    /// the main thread, whether the file could be written or not.
    bool saveToFile(const std::string& fileName, bool isRGBA, const SaveCallback& callback);
    bool saveToFile(const std::string& fileName, Image::Format format, bool isRGBA,
                    const SaveCallback& callback);

    /// Shows only the part of a larger space that begins at rtBegin.
    void setVirtualViewport(const Vec2& rtBegin, const Rect& fullRect, const Rect& fullViewport);

    Sprite* getSprite() const { return _sprite; }
    void setSprite(Sprite* sprite);

    void listenToBackground(EventCustom*) {}
    void listenToForeground(EventCustom*) {}

    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

protected:
    RenderTexture() = default;

private:
    void clearColorAttachment();
    /// Makes the texture cover what the window shows.
    void fitProjection();
    void onBegin();
    void onEnd();
    void onSaveToFile(const std::string& filename, bool isRGBA, const SaveCallback& callback);

    Rect _textureRect;
    Rect _fullRect;
    Rect _fullViewport;
    Texture2D* _texture2D = nullptr;
    Texture2D* _depthStencilTexture = nullptr;
    RenderTargetFlag _renderTargetFlags = attachment::COLOR;
    Sprite* _sprite = nullptr;

    Color4F _clearColor;
    float _clearDepth = 1;
    int _clearStencil = 0;
    ClearFlag _clearFlags = attachment::NONE;

    std::deque<GroupCommand> _groupCommands; // one for each begin, used again in the next frame
    std::size_t _queuedGroupCommands = 0;
    CallbackCommand _beginCommand;
    CallbackCommand _endCommand;
    CallbackCommand _beforeClearAttachmentCommand;
    CallbackCommand _afterClearAttachmentCommand;
    std::deque<CallbackCommand> _saveToFileCommands; // until their pictures are saved

    // As begin() found them, for the time when the commands run.
    Mat4 _projectionMatrix;
    Mat4 _transformMatrix;
    // What was in force before the commands run, and is again after them.
    Mat4 _savedProjectionMatrix;
    Mat4 _savedTransformMatrix;
    Viewport _savedViewport;
    RenderTarget _savedTarget;
};

} // namespace engine
