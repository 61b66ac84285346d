/*
 * Feeds made-up input to a real window and checks which engine events come out. The fixture
 * fetches the callbacks that the view installed in GLFW and calls them itself, while listeners and
 * the IME delegate write what reaches them into one log. Since they share that log, a test checks
 * the order across touches, mouse, keys and text with a single string. SetUp has to create the
 * view before the callbacks can be fetched.
 */
#include "engine/window/GLViewImpl.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/IMEDelegate.h"
#include "engine/events/Touch.h"
#include "platform/appkit/Window.h"

#include <sstream>

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

/// A window whose input the tests make up: they call what GLFW would call.
class GLViewImplTest : public testing::Test, private IMEDelegate {
protected:
    void SetUp() override {
        view = GLViewImpl::createWithRect("Test", {0, 0, 400, 300}, true);
        ASSERT_TRUE(view) << "this test needs a display";
        // The pool holds the reference from creation. This second one keeps the view alive until
        // TearDown, even if the pool is cleared earlier.
        view->retain();
        // The window is twice the design area in both directions, so positions in the log are half
        // of those passed to moveMouse.
        view->setDesignResolutionSize(200, 150, ResolutionPolicy::SHOW_ALL);
        window = view->getWindow();
        dispatcher->setEnabled(true);
        attachWithIME();
        listen();
    }

    void TearDown() override {
        // The dispatcher belongs to the director and outlives the fixture, while the listeners'
        // lambdas point to the fixture. Left in place, they would be called on a destroyed object.
        for (EventListener* listener : listeners)
            dispatcher->removeEventListener(listener);
        detachWithIME();
        // The view is null when SetUp failed, since TearDown runs even then.
        if (view)
            view->release();
        // Drops the pool's reference too, so that one test's view and window do not linger into
        // the next.
        PoolManager::getInstance()->getCurrentPool()->clear();
    }

    void listen() {
        auto* touch = EventListenerTouchOneByOne::create();
        touch->onTouchBegan = [this](Touch* t, Event*) {
            note("touch began", t->getLocationInView());
            // Claims the touch. Without true here, its moves and its end would not be delivered to
            // this listener.
            return true;
        };
        touch->onTouchMoved = [this](Touch* t, Event*) { note("touch moved", t->getLocationInView()); };
        touch->onTouchEnded = [this](Touch* t, Event*) { note("touch ended", t->getLocationInView()); };
        add(touch);

        auto* mouse = EventListenerMouse::create();
        mouse->onMouseDown = [this](EventMouse* e) { noteButton("down", e); };
        mouse->onMouseUp = [this](EventMouse* e) { noteButton("up", e); };
        mouse->onMouseMove = [this](EventMouse* e) { note("mouse moved", e->getLocationInView()); };
        mouse->onMouseScroll = [this](EventMouse* e) {
            note("scrolled", {e->getScrollX(), e->getScrollY()});
        };
        add(mouse);

        auto* keyboard = EventListenerKeyboard::create();
        keyboard->onKeyPressed = [this](EventKeyboard::KeyCode code, Event*) {
            heard << "pressed " << static_cast<int>(code) << "; ";
        };
        keyboard->onKeyReleased = [this](EventKeyboard::KeyCode code, Event*) {
            heard << "released " << static_cast<int>(code) << "; ";
        };
        add(keyboard);

        for (const char* name : {"glview_window_resized", "glview_window_focused", "glview_window_unfocused"})
            add(EventListenerCustom::create(name, [this, name](EventCustom*) { heard << name << "; "; }));
    }

    void add(EventListener* listener) {
        // Gives the listeners the priorities 1, 2, 3 and so on, in the order they are added.
        dispatcher->addEventListenerWithFixedPriority(listener, static_cast<int>(listeners.size()) + 1);
        listeners.push_back(listener);
    }

    void note(const char* what, const Vec2& where) {
        heard << what << " " << where.x << "," << where.y << "; ";
    }
    void noteButton(const char* what, EventMouse* event) {
        heard << what << " " << static_cast<int>(event->getMouseButton()) << "; ";
    }

    // Returns the log and empties it, so that the next check sees just what came after this one.
    std::string takeHeard() {
        const std::string text = heard.str();
        heard.str("");
        return text;
    }

    /// Calls a callback of the window as GLFW does.
    template <class Callback, class... Arguments>
    void input(Callback (*install)(GLFWwindow*, Callback), Arguments... arguments) {
        // A GLFW setter returns the callback it replaces. Installing null is thus the way to read
        // the current one, which goes back at once. The view must have installed one, because the
        // result is called without a check.
        const Callback callback = install(window, nullptr);
        install(window, callback);
        callback(window, arguments...);
    }

    void moveMouse(double x, double y) { input(glfwSetCursorPosCallback, x, y); }
    void click(int action, int button = GLFW_MOUSE_BUTTON_LEFT) {
        input(glfwSetMouseButtonCallback, button, action, 0);
    }
    void key(int key, int action) { input(glfwSetKeyCallback, key, 0, action, 0); }

    // IMEDelegate
    bool canAttachWithIME() override { return true; }
    bool canDetachWithIME() override { return true; }
    // The text comes with a length, so it is copied by that length and not up to a terminating
    // zero.
    void insertText(const char* text, std::size_t length) override { heard << std::string(text, length); }
    void deleteBackward() override { heard << "delete; "; }
    void controlKey(EventKeyboard::KeyCode code) override {
        heard << "control " << static_cast<int>(code) << "; ";
    }

    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    GLViewImpl* view = nullptr;
    GLFWwindow* window = nullptr;
    // Serves TearDown as the list of what to remove, and its size yields the next priority.
    std::vector<EventListener*> listeners;
    std::ostringstream heard;
};

} // namespace

TEST_F(GLViewImplTest, turnsTheLeftButtonIntoATouch) {
    moveMouse(100, 50);
    click(GLFW_PRESS);
    // This lies beyond the right edge of the 400 wide window, yet the touch goes on, at 500 / 2 =
    // 250. Touches count y from the top and the mouse from the bottom: 60 becomes 30 for the touch
    // and 150 - 30 = 120 for the mouse.
    moveMouse(500, 60);
    click(GLFW_RELEASE);
    EXPECT_EQ(takeHeard(),
              "mouse moved 50,125; touch began 50,25; down 0; touch moved 250,30; mouse moved 250,120; "
              "touch ended 250,30; up 0; ");

    // The pointer is still outside, so this press begins no touch, though the mouse events are
    // sent as before.
    click(GLFW_PRESS);
    click(GLFW_RELEASE);
    click(GLFW_PRESS, GLFW_MOUSE_BUTTON_RIGHT);
    // The vertical direction is turned round on the way: 2 goes in and -2 comes out.
    input(glfwSetScrollCallback, 1.0, 2.0);
    EXPECT_EQ(takeHeard(), "down 0; up 0; down 1; scrolled 1,-2; ")
        << "outside the viewport there are no touches";
}

TEST_F(GLViewImplTest, hasACodeForEachKey) {
    const struct {
        int key;
        int code;
    } cases[] = {
        {GLFW_KEY_A, 124},          {GLFW_KEY_Z, 149},         {GLFW_KEY_0, 76},
        {GLFW_KEY_KP_9, 85},        {GLFW_KEY_F1, 47},         {GLFW_KEY_F12, 58},
        {GLFW_KEY_F13, 0},          {GLFW_KEY_MENU, 0},        {GLFW_KEY_ENTER, 164},
        {GLFW_KEY_KP_ENTER, 35},    {GLFW_KEY_UP, 28},         {GLFW_KEY_DOWN, 29},
        {GLFW_KEY_RIGHT_SUPER, 19}, {GLFW_KEY_KP_DECIMAL, 74}, {GLFW_KEY_WORLD_1, 123},
        {GLFW_KEY_WORLD_2, 0},      {GLFW_KEY_UNKNOWN, 0},     {GLFW_KEY_RIGHT_SHIFT, 13},
        {GLFW_KEY_BACKSLASH, 120},  {GLFW_KEY_SPACE, 59},
    };
    // The repeat in the middle must add nothing to the log. Keys without a code of their own, such
    // as F13, still send both events, with code 0.
    for (const auto& [glfwKey, code] : cases) {
        key(glfwKey, GLFW_PRESS);
        key(glfwKey, GLFW_REPEAT);
        key(glfwKey, GLFW_RELEASE);
        EXPECT_EQ(takeHeard(),
                  "pressed " + std::to_string(code) + "; released " + std::to_string(code) + "; ");
    }
}

TEST_F(GLViewImplTest, sendsTypedTextToTheTextInput) {
    // The array behind the literal ends with a zero, which is skipped. The last character, U+F700,
    // is from the private use area and must not arrive as text, so the expected string lacks it.
    for (const char32_t character : U"aé日本語😀\uF700")
        if (character)
            input(glfwSetCharCallback, static_cast<unsigned>(character));
    EXPECT_EQ(takeHeard(), "aé日本語😀");

    // Repeats do reach the text input, unlike the keyboard listeners: holding backspace goes on
    // deleting and holding an arrow goes on moving.
    key(GLFW_KEY_BACKSPACE, GLFW_REPEAT);
    key(GLFW_KEY_LEFT, GLFW_REPEAT);
    key(GLFW_KEY_LEFT, GLFW_RELEASE);
    EXPECT_EQ(takeHeard(), "delete; control 26; released 26; ");
}

TEST_F(GLViewImplTest, offersInputToATextFieldFirst) {
    struct Field : platform::Responder {
        bool characterTyped(char32_t character) override { return character == 'a'; }
        bool keyChanged(int key, int, int) override { return key == GLFW_KEY_A; }
        // A position left of 100 is taken by the field and anything else is left to the scene. The
        // clicks below use 50 and 200 to get one of each.
        bool mouseButtonChanged(int, int, int, float x, float) override { return x < 100; }
    } field;
    // Pressed while no field is there, so the release belongs to the listeners too, although the
    // field would accept this key by then.
    key(GLFW_KEY_A, GLFW_PRESS);
    view->getCocoaWindow()->makeFirstResponder(&field);
    key(GLFW_KEY_A, GLFW_REPEAT);
    key(GLFW_KEY_A, GLFW_RELEASE);
    EXPECT_EQ(takeHeard(), "pressed 124; released 124; ") << "to whom the press went";
    // The field takes both the key and the character of 'a'. It refuses those of 'b', which go on
    // to the keyboard listener as code 125 and to the IME delegate as text.
    for (const int character : {'a', 'b'}) {
        key(GLFW_KEY_A + character - 'a', GLFW_PRESS);
        input(glfwSetCharCallback, static_cast<unsigned>(character));
    }
    EXPECT_EQ(takeHeard(), "pressed 125; b");

    // This click goes to the field. Its log is thrown away below, and it must not affect the touch
    // that follows.
    moveMouse(50, 50);
    click(GLFW_PRESS);
    click(GLFW_RELEASE);
    moveMouse(200, 50);
    takeHeard();
    click(GLFW_PRESS);
    // Moves into the part that the field claims while the button is down. The release must still
    // end the touch that began at 200.
    moveMouse(50, 50);
    click(GLFW_RELEASE);
    EXPECT_EQ(takeHeard(),
              "touch began 100,25; down 0; touch moved 25,25; mouse moved 25,125; touch ended 25,25; up 0; ")
        << "a touch ends where it began";
    // The field lives on this test's stack, while the window stays until TearDown.
    view->getCocoaWindow()->makeFirstResponder(nullptr);
}

TEST_F(GLViewImplTest, followsTheSizeOfTheWindow) {
    // Forgets what opening the window caused, so that the resize message found later belongs to
    // this change.
    takeHeard();
    glfwSetWindowSize(window, 500, 320);
    // The window system resizes in its own time, so this waits up to about five seconds for the
    // new width.
    for (int tries = 0; tries < 50 && view->getFrameSize().width != 500; ++tries)
        glfwWaitEventsTimeout(0.1);
    EXPECT_TRUE(view->getFrameSize().equals({500, 320}));
    // The scale of 2 is kept and the design area grows instead: 500 / 2 = 250 and 320 / 2 = 160.
    EXPECT_TRUE(view->getDesignResolutionSize().equals({250, 160}));
    EXPECT_NE(takeHeard().find("glview_window_resized; "), std::string::npos);
}

TEST_F(GLViewImplTest, forgetsItsWindowAtTheEnd) {
    EXPECT_TRUE(view->isOpenGLReady());
    EXPECT_FALSE(view->windowShouldClose());
    // Pays for the reference that end gives up. The count goes from 2 to 3 and back to 2, which
    // leaves TearDown and the pool one each to release.
    view->retain();
    view->end();
    EXPECT_EQ(view->getReferenceCount(), 2u) << "one of the test, one of the pool";
    EXPECT_FALSE(view->isOpenGLReady());
    EXPECT_TRUE(view->windowShouldClose());
    EXPECT_EQ(view->getWindow(), nullptr);
    // Polling has to be harmless when the window is gone. The check is that this call returns.
    view->pollEvents();
}
