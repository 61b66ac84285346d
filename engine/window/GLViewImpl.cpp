/*
 * Opens a GLFW window for Metal drawing and turns its callbacks into engine events. initWithRect
 * finds the device, opens the window, makes the layer, reads the sizes and then installs the
 * callbacks, which run when pollEvents is called. Buttons, moves, keys and characters are first
 * offered to the platform window or its first responder; what they leave becomes touches, mouse
 * and keyboard events or text input. The handlers share the last cursor position, kept in frame
 * units. Closing may be asked for more than once.
 */
#include "engine/window/GLViewImpl.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/IMEDispatcher.h"
#include "engine/renderer/backend/metal/DeviceMTL.h"
#include "engine/window/Application.h"
#include "platform/appkit/Window.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/Device.h"
#include "platform/metal/Display.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include <GLFW/glfw3.h>

namespace engine {

namespace {

using KeyCode = EventKeyboard::KeyCode;
using MouseButton = EventMouse::MouseButton;

/// Keys with neighbouring numbers whose codes are neighbours too.
struct KeyRange {
    // A range covers firstKey up to firstKey + count - 1: F1 with a count of 12 ends at F12.
    int firstKey;
    KeyCode firstCode;
    int count = 1;
};

// A count above 1 is right only where both numberings run on without a gap. Several keys may share
// a code: keypad digits give the same codes as the digit row, and both super keys give SUPER.
constexpr KeyRange KEYS[] = {
    {GLFW_KEY_A, KeyCode::A, 26},
    {GLFW_KEY_0, KeyCode::DIGIT_0, 10},
    {GLFW_KEY_KP_0, KeyCode::DIGIT_0, 10},
    {GLFW_KEY_F1, KeyCode::F1, 12},
    {GLFW_KEY_PAUSE, KeyCode::PAUSE},
    {GLFW_KEY_SCROLL_LOCK, KeyCode::SCROLL_LOCK},
    {GLFW_KEY_PRINT_SCREEN, KeyCode::PRINT_SCREEN},
    {GLFW_KEY_ESCAPE, KeyCode::ESCAPE},
    {GLFW_KEY_BACKSPACE, KeyCode::BACKSPACE},
    {GLFW_KEY_TAB, KeyCode::TAB},
    {GLFW_KEY_CAPS_LOCK, KeyCode::CAPS_LOCK},
    {GLFW_KEY_LEFT_SHIFT, KeyCode::LEFT_SHIFT},
    {GLFW_KEY_RIGHT_SHIFT, KeyCode::RIGHT_SHIFT},
    {GLFW_KEY_LEFT_CONTROL, KeyCode::LEFT_CONTROL},
    {GLFW_KEY_RIGHT_CONTROL, KeyCode::RIGHT_CONTROL},
    {GLFW_KEY_LEFT_ALT, KeyCode::LEFT_ALT},
    {GLFW_KEY_RIGHT_ALT, KeyCode::RIGHT_ALT},
    {GLFW_KEY_LEFT_SUPER, KeyCode::SUPER},
    {GLFW_KEY_RIGHT_SUPER, KeyCode::SUPER},
    {GLFW_KEY_INSERT, KeyCode::INSERT},
    {GLFW_KEY_HOME, KeyCode::HOME},
    {GLFW_KEY_PAGE_UP, KeyCode::PAGE_UP},
    {GLFW_KEY_DELETE, KeyCode::DELETE},
    {GLFW_KEY_END, KeyCode::END},
    {GLFW_KEY_PAGE_DOWN, KeyCode::PAGE_DOWN},
    {GLFW_KEY_LEFT, KeyCode::LEFT_ARROW},
    {GLFW_KEY_RIGHT, KeyCode::RIGHT_ARROW},
    {GLFW_KEY_UP, KeyCode::UP_ARROW},
    {GLFW_KEY_DOWN, KeyCode::DOWN_ARROW},
    {GLFW_KEY_NUM_LOCK, KeyCode::NUM_LOCK},
    {GLFW_KEY_KP_ADD, KeyCode::KP_ADD},
    {GLFW_KEY_KP_SUBTRACT, KeyCode::KP_SUBTRACT},
    {GLFW_KEY_KP_MULTIPLY, KeyCode::KP_MULTIPLY},
    {GLFW_KEY_KP_DIVIDE, KeyCode::KP_DIVIDE},
    {GLFW_KEY_KP_ENTER, KeyCode::KP_ENTER},
    {GLFW_KEY_KP_DECIMAL, KeyCode::PERIOD},
    {GLFW_KEY_KP_EQUAL, KeyCode::EQUAL},
    {GLFW_KEY_SPACE, KeyCode::SPACE},
    {GLFW_KEY_APOSTROPHE, KeyCode::APOSTROPHE},
    {GLFW_KEY_COMMA, KeyCode::COMMA},
    {GLFW_KEY_MINUS, KeyCode::MINUS},
    {GLFW_KEY_PERIOD, KeyCode::PERIOD},
    {GLFW_KEY_SLASH, KeyCode::SLASH},
    {GLFW_KEY_SEMICOLON, KeyCode::SEMICOLON},
    {GLFW_KEY_EQUAL, KeyCode::EQUAL},
    {GLFW_KEY_LEFT_BRACKET, KeyCode::LEFT_BRACKET},
    {GLFW_KEY_BACKSLASH, KeyCode::BACKSLASH},
    {GLFW_KEY_RIGHT_BRACKET, KeyCode::RIGHT_BRACKET},
    {GLFW_KEY_GRAVE_ACCENT, KeyCode::GRAVE_ACCENT},
    {GLFW_KEY_WORLD_1, KeyCode::GRAVE_ACCENT},
    {GLFW_KEY_ENTER, KeyCode::ENTER},
};

/// What a text field does with these keys is more than typing.
constexpr KeyCode TEXT_CONTROL_KEYS[] = {KeyCode::ESCAPE,  KeyCode::HOME,       KeyCode::DELETE,
                                         KeyCode::END,     KeyCode::LEFT_ARROW, KeyCode::RIGHT_ARROW,
                                         KeyCode::KP_HOME, KeyCode::KP_END};

/// Private characters that some systems send for keys without a character.
constexpr struct {
    // Both ends belong to the range.
    char32_t first;
    char32_t last;
} FUNCTION_KEY_CHARACTERS[] = {{0xF700, 0xF703}, {0xF728, 0xF729}, {0xF72B, 0xF72D}, {0xF739, 0xF739}};

KeyCode toKeyCode(int key) {
    // The distance from the first key is carried over to the code: GLFW_KEY_C lies 2 after
    // GLFW_KEY_A and so gives the code 2 after KeyCode::A.
    for (const KeyRange& range : KEYS)
        if (key >= range.firstKey && key < range.firstKey + range.count)
            return static_cast<KeyCode>(static_cast<int>(range.firstCode) + key - range.firstKey);
    // Keys outside the table, GLFW_KEY_UNKNOWN among them, end here; onGLFWKeyCallback still sends
    // an event for them.
    return KeyCode::NONE;
}

// Works only for a window whose user pointer was set by installCallbacks.
GLViewImpl& viewOf(GLFWwindow* window) {
    return *static_cast<GLViewImpl*>(glfwGetWindowUserPointer(window));
}

void dispatchEvent(Event& event) {
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}

void logWindowError() {
    // glfwGetError sets this to null when no error is stored, hence the fallback text. Asking also
    // clears the error, so a second call would not find it again.
    const char* reason = nullptr;
    glfwGetError(&reason);
    log("the window can't be opened: %s", reason ? reason : "no reason is known");
}

void dispatchCustomEvent(const char* name) {
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(name);
}

} // namespace

GLViewImpl* GLViewImpl::createWithRect(const std::string& viewName, const Rect& rect, bool resizable) {
    auto* view = new GLViewImpl;
    return finishCreate(view, view->initWithRect(viewName, rect, resizable));
}

GLViewImpl::GLViewImpl() = default;

GLViewImpl::~GLViewImpl() {
    // Does nothing when end() has already closed the window.
    close();
}

bool GLViewImpl::initWithRect(const std::string& viewName, const Rect& rect, bool resizable) {
    metal::Device* device = metal::Device::systemDefault();
    if (!device) {
        // A missing device may also mean that there is no display. Metal is blamed only when the
        // display can be reached; the window error is logged in both cases.
        if (metal::connectToDisplay())
            log("Doesn't support metal.");
        logWindowError();
        return false;
    }
    // Depth and stencil belong to the pictures that are drawn, not to the window that shows them.
    const GLContextAttrs& attributes = getGLContextAttrs();
    glfwWindowHint(GLFW_RESIZABLE, resizable);
    glfwWindowHint(GLFW_VISIBLE, GLFW_TRUE);
    // Where window units are pixels, the size asked for grows with the monitor's scale: a width of
    // 960 at scale 2 becomes 1920 pixels.
    glfwWindowHint(GLFW_SCALE_TO_MONITOR, GLFW_TRUE);
    glfwWindowHint(GLFW_RED_BITS, attributes.redBits);
    glfwWindowHint(GLFW_GREEN_BITS, attributes.greenBits);
    glfwWindowHint(GLFW_BLUE_BITS, attributes.blueBits);
    glfwWindowHint(GLFW_ALPHA_BITS, attributes.alphaBits);
    glfwWindowHint(GLFW_SAMPLES, attributes.multisamplingCount);
    // GLFW applies hints to windows made after them, so all of them must be set before this call.
    GLFWwindow* handle = device->newWindow(static_cast<int>(rect.size.width),
                                           static_cast<int>(rect.size.height), viewName.c_str(), nullptr);
    if (!handle) {
        logWindowError();
        return false;
    }
    // From here getWindow() returns the handle, which readSize and installCallbacks rely on.
    _window = std::make_unique<platform::Window>(handle);
    _layer = std::make_shared<metal::CAMetalLayer>(handle);
    // The layer is shared with the backend from now on, so it can outlive this view's own pointer.
    backend::DeviceMTL::setCAMetalLayer(_layer);
    // Needs both the window and the layer. The callbacks are not installed yet, so the first size
    // has to be fetched here.
    readSize();
    installCallbacks();
    return true;
}

void GLViewImpl::installCallbacks() {
    GLFWwindow* window = getWindow();
    // GLFW takes plain functions, so the lambdas below capture nothing and find the view through
    // this pointer. It must be set before any of them can run.
    glfwSetWindowUserPointer(window, this);
    // Also called when only the number of pixels in a point changes.
    glfwSetFramebufferSizeCallback(window,
                                   [](GLFWwindow* w, int, int) { viewOf(w).onGLFWWindowSizeFunCallback(); });
    glfwSetWindowIconifyCallback(
        window, [](GLFWwindow* w, int iconified) { viewOf(w).onGLFWWindowIconifyCallback(iconified); });
    glfwSetWindowFocusCallback(
        window, [](GLFWwindow* w, int focused) { viewOf(w).onGLFWWindowFocusCallback(focused); });
    glfwSetMouseButtonCallback(window, [](GLFWwindow* w, int button, int action, int modifiers) {
        viewOf(w).onGLFWMouseCallBack(button, action, modifiers);
    });
    glfwSetCursorPosCallback(
        window, [](GLFWwindow* w, double x, double y) { viewOf(w).onGLFWMouseMoveCallBack(x, y); });
    glfwSetScrollCallback(
        window, [](GLFWwindow* w, double x, double y) { viewOf(w).onGLFWMouseScrollCallback(x, y); });
    glfwSetKeyCallback(window, [](GLFWwindow* w, int key, int, int action, int modifiers) {
        viewOf(w).onGLFWKeyCallback(key, action, modifiers);
    });
    glfwSetCharCallback(
        window, [](GLFWwindow* w, unsigned int character) { viewOf(w).onGLFWCharCallback(character); });
}

void GLViewImpl::end() {
    close();
    // This may delete the view, so no member may be touched afterwards.
    release();
}

void GLViewImpl::close() {
    if (!_window)
        return;
    // The layer was made from the window's handle and is closed while that window still exists.
    // Resetting the pointer would not be enough, as the backend may hold the layer too.
    _layer->close();
    _window.reset();
}

void GLViewImpl::pollEvents() {
    // It may be minimised while it is on another desktop.
    if (_window && _isIconified)
        followMinimising();
    // Tested after followMinimising, which runs application code.
    if (!_window)
        return;
    // Only a request tells that another program has destroyed it, and a picture that stands still makes none.
    // This one changes nothing and waits for no answer, but takes as long as the rest of a frame.
    if (++_polls % 64 == 0)
        glfwSetCursor(getWindow(), nullptr);
    // The installed callbacks run inside this call, so the input handlers below work on the thread
    // that polls.
    glfwPollEvents();
}

bool GLViewImpl::windowShouldClose() const {
    // A closed view counts as one that should close, and GLFW is not asked about a null window.
    return !_window || glfwWindowShouldClose(getWindow());
}

void GLViewImpl::setSmallestSize(const Size& size) {
    // GLFW counts limits in cursor units. With 0.5 frame units in each, a smallest size of 400x300
    // becomes 800x600; rounding up keeps the limit from falling below the size asked for.
    const Size cursorUnits = size / _frameUnitsPerCursorUnit;
    glfwSetWindowSizeLimits(getWindow(), static_cast<int>(std::ceil(cursorUnits.width)),
                            static_cast<int>(std::ceil(cursorUnits.height)), GLFW_DONT_CARE, GLFW_DONT_CARE);
}

GLFWwindow* GLViewImpl::getWindow() const {
    // Null before the window is opened and after it is closed.
    return _window ? _window->getHandle() : nullptr;
}

void GLViewImpl::readSize() {
    int pixelWidth;
    int pixelHeight;
    int cursorWidth;
    int cursorHeight;
    float pixelsPerPoint;
    glfwGetFramebufferSize(getWindow(), &pixelWidth, &pixelHeight);
    glfwGetWindowSize(getWindow(), &cursorWidth, &cursorHeight);
    glfwGetWindowContentScale(getWindow(), &pixelsPerPoint, nullptr);
    // Keeps the last good sizes when the window reports none, and keeps cursorWidth from being a
    // divisor of 0 below.
    if (pixelWidth <= 0 || pixelHeight <= 0 || cursorWidth <= 0)
        return;
    _layer->setDrawableSize(static_cast<unsigned int>(pixelWidth), static_cast<unsigned int>(pixelHeight));
    // Set before setFrameSize, which calls into the director, so that code run from there finds
    // the factor that belongs to the new size.
    _retinaFactor = pixelsPerPoint;
    setFrameSize(static_cast<float>(pixelWidth) / pixelsPerPoint,
                 static_cast<float>(pixelHeight) / pixelsPerPoint);
    // Cursor positions come in GLFW's window units. With 1920 pixels at scale 2 the frame is 960
    // wide; if the window is 1920 units wide, each unit is 0.5 frame units.
    _frameUnitsPerCursorUnit = getFrameSize().width / static_cast<float>(cursorWidth);
}

void GLViewImpl::onGLFWWindowSizeFunCallback() {
    readSize();
    // Follows readSize, so the layer already has its new size when the current drawable is reset.
    // Listeners are told last and find all sizes up to date.
    backend::DeviceMTL::resetCurrentDrawable();
    dispatchCustomEvent("glview_window_resized");
}

void GLViewImpl::onGLFWWindowIconifyCallback(bool iconified) {
    // Remembered because pollEvents keeps checking for as long as GLFW calls the window iconified.
    _isIconified = iconified;
    followMinimising();
}

void GLViewImpl::followMinimising() {
    // GLFW's word alone is not enough: the platform window must also say that it is minimised.
    const bool isMinimised = _isIconified && _window->isMinimised();
    // Stores the new state and compares the old one with it, so that the application is told once
    // for each change, however often this is polled.
    if (std::exchange(_isMinimised, isMinimised) == isMinimised)
        return;
    if (isMinimised)
        Application::getInstance()->applicationDidEnterBackground();
    else
        Application::getInstance()->applicationWillEnterForeground();
}

void GLViewImpl::onGLFWWindowFocusCallback(bool focused) {
    if (platform::Responder* responder = _window ? _window->getFirstResponder() : nullptr)
        responder->windowFocusChanged(focused);
    dispatchCustomEvent(focused ? "glview_window_focused" : "glview_window_unfocused");
}

void GLViewImpl::dispatchMouseEvent(EventMouse& event) {
    // Mouse events measure y upwards from the bottom of the design area, whereas touches measure
    // it downwards. With a viewport from 0 to 600 and scale 1.5, a cursor at y = 150 gives 300
    // here and 100 for a touch.
    event.setCursorPosition((_cursor.x - _viewPortRect.origin.x) / _scaleX,
                            (_viewPortRect.getMaxY() - _cursor.y) / _scaleY);
    dispatchEvent(event);
}

void GLViewImpl::onGLFWMouseCallBack(int button, int action, int modifiers) {
    const bool pressed = action == GLFW_PRESS;
    // Only the release of the left button ends a touch; other buttons may go up and down
    // meanwhile.
    const bool endsTouch = _mouseIsTouch && button == GLFW_MOUSE_BUTTON_LEFT && !pressed;
    // A touch that began in the scene ends there, though a text field may have opened meanwhile.
    platform::Responder* responder = _window->getFirstResponder();
    // When the responder takes the button, neither a touch nor a mouse event follows. A release
    // that ends a touch is not shown to it at all.
    if (responder && !endsTouch &&
        responder->mouseButtonChanged(button, action, modifiers, _cursor.x, _cursor.y))
        return;

    if (endsTouch) {
        // Cleared before the dispatch, so listeners that lead back here find no touch in progress.
        _mouseIsTouch = false;
        handleTouchesEnd(1, &MOUSE_POINTER, &_cursor.x, &_cursor.y);
    } else if (pressed && button == GLFW_MOUSE_BUTTON_LEFT && _viewPortRect.containsPoint(_cursor)) {
        // A press outside the viewport, as on the bars that SHOW_ALL can leave, starts no touch
        // and gives only the mouse event.
        _mouseIsTouch = true;
        handleTouchesBegin(1, &MOUSE_POINTER, &_cursor.x, &_cursor.y);
    }
    EventMouse event(pressed ? EventMouse::MouseEventType::DOWN : EventMouse::MouseEventType::UP);
    // The cast relies on MouseButton using GLFW's button numbers; the move handler casts the other
    // way.
    event.setMouseButton(static_cast<MouseButton>(button));
    dispatchMouseEvent(event);
}

void GLViewImpl::onGLFWMouseMoveCallBack(double x, double y) {
    // Stored before anyone is asked, because clicks and scrolling use this position even if the
    // responder takes the move.
    _cursor = Vec2(static_cast<float>(x), static_cast<float>(y)) * _frameUnitsPerCursorUnit;
    platform::Responder* responder = _window->getFirstResponder();
    // While a touch is in progress the responder is passed over, so a drag that began in the scene
    // stays there.
    if (responder && !_mouseIsTouch && responder->mouseMoved(_cursor.x, _cursor.y))
        return;

    if (_mouseIsTouch)
        handleTouchesMove(1, &MOUSE_POINTER, &_cursor.x, &_cursor.y);

    EventMouse event(EventMouse::MouseEventType::MOVE);
    // One event carries one button, so the first that is down counts, in this order. With none of
    // them down the event keeps its default.
    for (const MouseButton button : {MouseButton::LEFT, MouseButton::RIGHT, MouseButton::MIDDLE}) {
        if (glfwGetMouseButton(getWindow(), static_cast<int>(button)) == GLFW_PRESS) {
            event.setMouseButton(button);
            break;
        }
    }
    dispatchMouseEvent(event);
}

void GLViewImpl::onGLFWMouseScrollCallback(double x, double y) {
    EventMouse event(EventMouse::MouseEventType::SCROLL);
    // The vertical direction is turned round: GLFW's 1 for scrolling up is passed on as -1.
    event.setScrollData(static_cast<float>(x), static_cast<float>(-y));
    dispatchMouseEvent(event);
}

void GLViewImpl::onGLFWKeyCallback(int key, int action, int modifiers) {
    // The platform window comes first; a key that it takes causes neither a keyboard event nor any
    // text editing.
    if (_window->keyChanged(key, action, modifiers))
        return;

    const KeyCode code = toKeyCode(key);
    // Repeats send no keyboard event but go on to the text handling below, so a held backspace
    // keeps deleting.
    if (action != GLFW_REPEAT) {
        EventKeyboard event(code, action == GLFW_PRESS);
        dispatchEvent(event);
    }
    // Without this, letting go of backspace would delete a second time.
    if (action == GLFW_RELEASE)
        return;
    if (code == KeyCode::BACKSPACE)
        IMEDispatcher::sharedDispatcher()->dispatchDeleteBackward();
    else if (std::find(std::begin(TEXT_CONTROL_KEYS), std::end(TEXT_CONTROL_KEYS), code) !=
             std::end(TEXT_CONTROL_KEYS))
        IMEDispatcher::sharedDispatcher()->dispatchControlKey(code);
}

void GLViewImpl::onGLFWCharCallback(char32_t character) {
    platform::Responder* responder = _window->getFirstResponder();
    if (responder && responder->characterTyped(character))
        return;
    // These keys already arrive through onGLFWKeyCallback; here their characters, such as 0xF702,
    // would be inserted as text.
    for (const auto& range : FUNCTION_KEY_CHARACTERS)
        if (character >= range.first && character <= range.last)
            return;
    std::string text;
    // A character that can't be converted is dropped. The length passed on counts UTF-8 bytes, not
    // characters: U+00E9 has 2.
    if (StringUtils::UTF32ToUTF8(std::u32string(1, character), text))
        IMEDispatcher::sharedDispatcher()->dispatchInsertText(text.c_str(), text.size());
}

} // namespace engine
