#pragma once

#include "engine/events/EventMouse.h"
#include "engine/window/GLView.h"

#include <memory>
#include <string>

struct GLFWwindow;

namespace metal {
class CAMetalLayer;
}

namespace platform {
class Window;
}

namespace engine {

/// The view in a window of the desktop. What the user does to the window becomes engine events while its
/// events are polled; minimising it sends the application to the background.
class GLViewImpl : public GLView {
public:
    /// The pointer whose touches the left button makes.
    static constexpr std::intptr_t MOUSE_POINTER = 0;

    /// Null when there is no display to open the window on. Only the size of the rectangle counts.
    static GLViewImpl* createWithRect(const std::string& viewName, const Rect& rect, bool resizable = false);
    ~GLViewImpl() override;

    void end() override;
    bool isOpenGLReady() const override { return _window != nullptr; }
    /// Empty: the frame is shown when its commands are committed.
    void swapBuffers() override {}
    void pollEvents() override;
    bool windowShouldClose() const override;

    /// In frame units. A window manager that tiles need not heed it.
    void setSmallestSize(const Size& size);

    /// Both are null once the view has ended.
    GLFWwindow* getWindow() const;
    platform::Window* getCocoaWindow() const { return _window.get(); }

private:
    GLViewImpl();

    bool initWithRect(const std::string& viewName, const Rect& rect, bool resizable);
    void installCallbacks();
    void close();
    void readSize();
    void followMinimising();

    void onGLFWWindowSizeFunCallback();
    void onGLFWWindowIconifyCallback(bool iconified);
    void onGLFWWindowFocusCallback(bool focused);
    void onGLFWMouseCallBack(int button, int action, int modifiers);
    void onGLFWMouseMoveCallBack(double x, double y);
    void onGLFWMouseScrollCallback(double x, double y);
    void onGLFWKeyCallback(int key, int action, int modifiers);
    void onGLFWCharCallback(char32_t character);

    void dispatchMouseEvent(EventMouse& event);

    std::unique_ptr<platform::Window> _window;
    std::shared_ptr<metal::CAMetalLayer> _layer;
    float _frameUnitsPerCursorUnit = 1;
    Vec2 _cursor; // in frame units, from the top left
    bool _mouseIsTouch = false;
    bool _isIconified = false; // minimised, or on another desktop
    bool _isMinimised = false;
    unsigned int _polls = 0;
};

} // namespace engine
