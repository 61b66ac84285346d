#pragma once

#include "engine/base/Ref.h"
#include "engine/events/EventTouch.h"
#include "engine/math/Rect.h"
#include "engine/math/Size.h"
#include "engine/math/Vec2.h"

#include <array>
#include <cstdint>
#include <vector>

namespace engine {

class Renderer;
class Scene;
class Touch;

/// How the design area is laid into a window of another shape.
enum class ResolutionPolicy {
    EXACT_FIT,    // stretched to the window
    NO_BORDER,    // fills the window, its edges may be cut
    SHOW_ALL,     // wholly visible, bars may remain
    FIXED_HEIGHT, // keeps its height, its width follows the window
    FIXED_WIDTH,  // keeps its width, its height follows the window
    UNKNOWN,      // none was set yet
};

/// Bits per pixel that the window is asked for.
struct GLContextAttrs {
    int redBits = 8;
    int greenBits = 8;
    int blueBits = 8;
    int alphaBits = 8;
    int depthBits = 24;
    int stencilBits = 8;
    int multisamplingCount = 0;
};

/// The window as the engine sees it: maps design points to its pixels and turns its pointers into touches.
/// Frame units are the window's own points; the retina factor gives the pixels in one.
class GLView : public Ref {
public:
    static constexpr int MAX_TOUCHES = 15;

    /// Must be called before the window is made.
    static void setGLContextAttrs(const GLContextAttrs& attributes);
    static const GLContextAttrs& getGLContextAttrs();

    /// Asks the window to close, forgets it and releases this view.
    virtual void end() = 0;
    /// False once the view has ended.
    virtual bool isOpenGLReady() const = 0;
    virtual void swapBuffers() = 0;
    virtual void pollEvents() {}
    virtual bool windowShouldClose() const { return false; }

    const Size& getFrameSize() const { return _frameSize; }
    /// The design area grows and shrinks with the window: its scale stays. A size of 0 changes nothing.
    void setFrameSize(float width, float height);
    float getRetinaFactor() const { return _retinaFactor; }

    const Size& getDesignResolutionSize() const { return _designResolutionSize; }
    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);
    ResolutionPolicy getResolutionPolicy() const { return _resolutionPolicy; }

    /// The part of the design area that the window shows, in design points.
    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    Rect getVisibleRect() const;
    Rect getSafeAreaRect() const;

    /// Where the design area lies in the window, in frame units.
    const Rect& getViewPortRect() const { return _viewPortRect; }
    float getScaleX() const { return _scaleX; }
    float getScaleY() const { return _scaleY; }

    void setViewPortInPoints(float x, float y, float width, float height);
    void setScissorInPoints(float x, float y, float width, float height);
    bool isScissorEnabled() const;
    Rect getScissorRect() const;

    void renderScene(Scene* scene, Renderer* renderer);

    /// Each takes `count` pointer ids with their positions in the window, in frame units from its top left.
    void handleTouchesBegin(int count, const std::intptr_t ids[], const float xs[], const float ys[]);
    void handleTouchesMove(int count, const std::intptr_t ids[], const float xs[], const float ys[]);
    void handleTouchesEnd(int count, const std::intptr_t ids[], const float xs[], const float ys[]);
    void handleTouchesCancel(int count, const std::intptr_t ids[], const float xs[], const float ys[]);

protected:
    GLView() = default;
    ~GLView() override;

    Size _frameSize;
    Size _designResolutionSize;
    Rect _viewPortRect;
    float _scaleX = 1.0f;
    float _scaleY = 1.0f;
    float _retinaFactor = 1.0f;
    ResolutionPolicy _resolutionPolicy = ResolutionPolicy::UNKNOWN;

private:
    /// A pointer that is down; free when it has no touch.
    struct TouchSlot {
        std::intptr_t pointer = 0;
        Touch* touch = nullptr;
    };

    Rect toPixels(float x, float y, float width, float height) const;
    void updateDesignResolutionSize();

    TouchSlot* findSlot(std::intptr_t pointer);
    void moveTouch(const TouchSlot& slot, float x, float y);
    void changeTouches(EventTouch::EventCode code, int count, const std::intptr_t ids[], const float xs[],
                       const float ys[]);
    void forgetTouches(int count, const std::intptr_t ids[]);
    void dispatchTouches(EventTouch::EventCode code, const std::vector<Touch*>& touches);

    std::array<TouchSlot, MAX_TOUCHES> _touches;
};

} // namespace engine
