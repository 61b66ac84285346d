/*
 * Checks what an edit box shows and which callbacks it sends, first on a stage without a window
 * and then in a real one. A listener joins the callbacks into one string, so the tests compare
 * their order as well as their content. While the box is edited its labels are hidden, and in a
 * window the first responder receives the keys. Input is sent either straight to that responder or
 * through the callbacks that the view has installed in GLFW, which also tests how input is shared
 * with the rest of the scene.
 */
#include "engine/ui/editing/EditBox.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/script/ScriptEngineManager.h"
#include "engine/text/Label.h"
#include "engine/window/GLViewImpl.h"
#include "platform/appkit/Window.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/engine/ui/WidgetStage.h"
#include "tests/support/IdleApplication.h"

#include <GLFW/glfw3.h>
#include <gmock/gmock.h>

using namespace engine;
using namespace engine::ui;

namespace {

constexpr auto IMAGE_FILE = Widget::TextureResType::IMAGE_FILE;
constexpr Size BOX_SIZE(200, 40);

// Notes each callback as a word followed by a space. The end is noted with the number of its
// action: in these tests 1 after Tab, 3 after Enter and 0 when editing stops for another reason.
struct Listener : EditBoxDelegate {
    void editBoxEditingDidBegin(EditBox*) override { heard += "began "; }
    void editBoxTextChanged(EditBox*, const std::string& text) override { heard += text + " "; }
    void editBoxEditingDidEndWithAction(EditBox* box, EditBoxEndAction action) override {
        heard += "ended " + std::to_string(static_cast<int>(action)) + " with " + box->getText() + " ";
    }
    void editBoxReturn(EditBox* box) override {
        heard += "return ";
        // The hook runs after the note, so a test can reopen or remove the box from inside the
        // last callback.
        if (onReturn)
            onReturn(box);
    }

    std::string heard;
    std::function<void(EditBox*)> onReturn;
};

// Finds the first visible child, or null while the box is being edited. The cast is unchecked, so
// it suits boxes whose visible children are labels.
Label* shownLabel(EditBox* box) {
    for (Node* child : box->getChildren())
        if (child->isVisible())
            return static_cast<Label*>(child);
    return nullptr;
}

std::string shownText(EditBox* box) {
    return shownLabel(box) ? shownLabel(box)->getString() : "(nothing)";
}

/// Without a window: no keys arrive, but the editing begins and ends.
class EditBoxTest : public StageTest {
protected:
    EditBoxTest() {
        box->setDelegate(&listener);
        box->setPosition(300, 300);
        scene->addChild(box);
    }
    // The listener is destroyed right after this body, so the box leaves the scene first. If it is
    // still being edited, its last callbacks then reach a living delegate.
    ~EditBoxTest() override { scene->removeAllChildren(); }

    Listener listener;
    EditBox* box = EditBox::create(BOX_SIZE, "", IMAGE_FILE);
};

TEST_F(EditBoxTest, ShowsItsTextOrElseThePlaceholder) {
    box->setInputMode(EditBox::InputMode::SINGLE_LINE);
    box->setPlaceHolder("Name");
    EXPECT_STREQ(box->getText(), "");
    EXPECT_EQ(shownText(box), "Name");
    EXPECT_FLOAT_EQ(shownLabel(box)->getBoundingBox().getMidY(), BOX_SIZE.height / 2);

    box->setText("aé");
    // A null text is ignored and the one before it stays.
    box->setText(nullptr);
    EXPECT_EQ(shownText(box), "aé");
    // The label keeps 5 units free at the left and right: 200 - 2 * 5 = 190.
    EXPECT_TRUE(shownLabel(box)->getBoundingBox().equals({5, 0, 190, 40}));

    box->setInputFlag(EditBox::InputFlag::PASSWORD);
    box->setText("aé");
    EXPECT_EQ(shownText(box), "●●●");
    // Only editing is reported, not a text set by code.
    EXPECT_EQ(listener.heard, "");
}

TEST_F(EditBoxTest, KeepsTheOtherHalfOfItsFont) {
    EXPECT_EQ(box->getFontSize(), 26);
    // Name and size can be changed one at a time: serif 12 becomes serif 20, then monospace 20.
    // The placeholder has a font of its own and stays at 26.
    box->setFont("serif", 12);
    box->setFontSize(20);
    EXPECT_STREQ(box->getFontName(), "serif");
    box->setFontName("monospace");
    EXPECT_EQ(box->getFontSize(), 20);
    EXPECT_EQ(box->getPlaceholderFontSize(), 26);
}

TEST_F(EditBoxTest, StopsEditingWhenItCanNoLongerBeSeen) {
    // The box is hidden itself, taken off the stage, or hidden through its parent. Each way undoes
    // itself, so that the next round can click the box again.
    const std::function<void()> endings[] = {
        [&] { box->setVisible(false), box->setVisible(true); },
        [&] { box->onExit(), box->onEnter(); },
        [&] {
            // Hiding the scene makes no call on the box, so frames have to run for it to notice.
            scene->setVisible(false), director.frame(), director.frame(), director.frame(),
                scene->setVisible(true);
        },
    };
    box->setText("text");
    for (const auto& end : endings) {
        touches::click(box);
        EXPECT_EQ(shownText(box), "(nothing)");
        end();
        // The exchange empties the record for the next round.
        EXPECT_EQ(std::exchange(listener.heard, ""), "began ended 0 with text return ");
        EXPECT_EQ(shownText(box), "text");
    }
}

TEST_F(EditBoxTest, DoesNotOpenOnceItsCallbackHasRemovedIt) {
    director.frame(); // the scene is its only owner now
    box->addClickEventListener([this](Ref*) { box->removeFromParent(); });
    // The callback destroys the box during the click, so the click must not go on to open it.
    touches::click(box);
    EXPECT_EQ(listener.heard, "");
}

TEST_F(EditBoxTest, TellsItsScriptHandler) {
    // Records the names of edit box events and the release of handlers. The other methods only
    // fill in the interface with neutral answers.
    struct Script : ScriptEngineProtocol {
        int dispatchScriptEvent(ScriptEvent* event) override {
            if (event->type == ScriptEventType::EDIT_BOX)
                heard += static_cast<CommonScriptData*>(event->data)->eventName + std::string(" ");
            return 0;
        }
        void removeHandlerBinding(int handler) override { heard += "removed " + std::to_string(handler); }
        int getScriptKind() override { return 0; }
        void removeObjectBinding(Ref*) override {}
        bool takeAssertion(const char*) override { return false; }
        void setInScriptCall(bool) override {}
        bool isInScriptCall() override { return false; }
        void onObjectReleased(Ref*) override {}
        void afterTransitionExit() override {}

        std::string heard;
    };
    auto* script = new Script;
    ScriptEngineManager::getInstance()->setScriptEngine(script);
    box->registerScriptEditBoxHandler(7);
    box->openKeyboard();
    box->removeFromParent();
    // Removal ends the editing, and the frame then lets go of the box. Handler 7 must be released
    // after the last event has been sent to it.
    director.frame();
    EXPECT_EQ(script->heard, "began ended return removed 7");
    ScriptEngineManager::getInstance()->removeScriptEngine();
}

using EditBoxLookTest = PictureTest;

TEST_F(EditBoxLookTest, ShowsTheImageOfEachState) {
    EditBox* box =
        EditBox::create({5, 4}, Scale9Sprite::create(file(NINE)), nullptr, Scale9Sprite::create(file({"B"})));
    box->setCapInsetsNormalRenderer({1, 1, 1, 1});
    EXPECT_EQ(look(box), NINE_STRETCHED);
    box->setHighlighted(true);
    // There is no pressed image, so the normal one stays.
    EXPECT_EQ(look(box), NINE_STRETCHED);
    box->setEnabled(false);
    EXPECT_EQ(look(box), PixelArt(4, "BBBBB"));

    box = EditBox::create({5, 4}, file({"R"}), file({"G"}), "missing.png", IMAGE_FILE);
    box->setHighlighted(true);
    EXPECT_EQ(look(box), PixelArt(4, "GGGGG"));
    box->setEnabled(false);
    // The disabled image cannot be loaded, so the normal red one is drawn in gray.
    EXPECT_TRUE(looksGrayedRed(box));
}

/// In a real window, whose input goes to its first responder.
class EditBoxInWindowTest : public PictureTest {
protected:
    EditBoxInWindowTest() {
        director->setOpenGLView(view);
        Scene* scene = Scene::create();
        box = EditBox::create(BOX_SIZE, "", IMAGE_FILE);
        box->setAnchorPoint(Vec2::ZERO);
        box->setInputMode(EditBox::InputMode::SINGLE_LINE);
        box->setFont(FONT.c_str(), 14);
        box->setDelegate(&listener);
        scene->addChild(box);
        director->runWithScene(scene);
        // One turn of the loop puts the scene on stage before a test touches the box.
        director->mainLoop();
    }
    // As above, the box has to go while its listener still exists.
    ~EditBoxInWindowTest() override { director->getRunningScene()->removeAllChildren(); }

    // Null when nothing is being edited, so press may be called only during editing.
    platform::Responder* responder() const { return view->getCocoaWindow()->getFirstResponder(); }
    void press(int key) { responder()->keyChanged(key, GLFW_PRESS, 0); }

    /// Calls what the view has installed with this setter.
    template <class Setter, class... Arguments>
    void tellWindow(Setter setCallback, Arguments... arguments) {
        // GLFW has no getter for a callback, but its setters return the previous one. It is taken
        // out here and put back at once.
        const auto callback = setCallback(view->getWindow(), nullptr);
        setCallback(view->getWindow(), callback);
        callback(view->getWindow(), arguments...);
    }
    void click(const Vec2& point) {
        // GLFW measures y from the top and the scene from the bottom: in a window 100 high, 20
        // becomes 80.
        tellWindow(glfwSetCursorPosCallback, point.x, view->getFrameSize().height - point.y);
        for (const int action : {GLFW_PRESS, GLFW_RELEASE})
            tellWindow(glfwSetMouseButtonCallback, GLFW_MOUSE_BUTTON_LEFT, action, 0);
    }

    IdleApplication application;
    Director* director = Director::getInstance();
    GLViewImpl* view = GLViewImpl::createWithRect("Test", {0, 0, 300, 100});
    Listener listener;
    EditBox* box;
};

TEST_F(EditBoxInWindowTest, ReportsWhatIsTyped) {
    box->setText("old");
    box->setMaxLength(2);
    touches::click(box);
    ASSERT_TRUE(responder());
    // Editing starts with the whole text selected, so the first character replaces "old". The
    // limit of 2 counts characters, not bytes, and the b is refused without a callback.
    for (const char32_t character : {U'日', U'a', U'b'})
        responder()->characterTyped(character);
    // Here y counts from the top, so 80 is 20 above the bottom and inside the box. The editing
    // goes on.
    EXPECT_TRUE(responder()->mouseButtonChanged(GLFW_MOUSE_BUTTON_LEFT, GLFW_PRESS, 0, 190, 80));
    press(GLFW_KEY_TAB);
    EXPECT_EQ(listener.heard, "began 日 日a ended 1 with 日a return ");
    EXPECT_EQ(shownText(box), "日a");
    EXPECT_FALSE(responder());
}

TEST_F(EditBoxInWindowTest, MayBeOpenedAgainOrRemovedByItsDelegate) {
    box->openKeyboard();
    // The box is opened again from its own last callback, and the end of the first editing must
    // not close the second.
    listener.onReturn = [](EditBox* ended) { ended->openKeyboard(); };
    press(GLFW_KEY_ENTER);
    ASSERT_TRUE(responder());
    EXPECT_EQ(shownText(box), "(nothing)");

    listener.onReturn = [](EditBox* ended) { ended->removeFromParent(); };
    // 20 from the top is 80 above the bottom and so over the box, which is 40 high. The press ends
    // the editing but is left for others to handle.
    EXPECT_FALSE(responder()->mouseButtonChanged(GLFW_MOUSE_BUTTON_LEFT, GLFW_PRESS, 0, 190, 20));
    EXPECT_EQ(listener.heard, "began ended 3 with  return began ended 0 with  return ");
}

TEST_F(EditBoxInWindowTest, WhatLiesOverItIsClickedFirst) {
    Widget* lid = Widget::create();
    lid->setAnchorPoint(Vec2::ZERO);
    lid->setContentSize({50, 40});
    lid->setTouchEnabled(true);
    lid->addClickEventListener([this](Ref*) { listener.heard += "lid "; });
    director->getRunningScene()->addChild(lid);
    box->setText("mm");
    box->openKeyboard();
    director->mainLoop();

    // The lid covers the left 50 units of the box. This click lands beside it and behind the text,
    // which drops the selection and puts the caret at the end.
    click({190, 20});
    responder()->characterTyped('i');
    EXPECT_STREQ(box->getText(), "mmi") << "the caret was set beside the lid";
    EXPECT_EQ(std::exchange(listener.heard, ""), "began mmi ");
    // The point belongs to both, but the lid lies on top: the editing ends and the lid gets the
    // click.
    click({25, 20});
    EXPECT_EQ(listener.heard, "ended 0 with mmi return lid ");
    EXPECT_FALSE(responder());
    click({25, 20});
    EXPECT_THAT(listener.heard, testing::EndsWith("lid lid "));
}

TEST_F(EditBoxInWindowTest, AKeyIsReleasedWhereItWasPressed) {
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = [this](EventKeyboard::KeyCode, Event*) { listener.heard += "pressed "; };
    keys->onKeyReleased = [this](EventKeyboard::KeyCode, Event*) { listener.heard += "released "; };
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(keys, box);
    const auto change = [this](int key, int action) { tellWindow(glfwSetKeyCallback, key, 0, action, 0); };
    change(GLFW_KEY_A, GLFW_PRESS);
    box->openKeyboard();
    // The listener saw this key go down, so it must also see it come up, although the box took the
    // keyboard in between.
    change(GLFW_KEY_A, GLFW_RELEASE);
    EXPECT_EQ(std::exchange(listener.heard, ""), "pressed began released ");
    for (const int key : {GLFW_KEY_ENTER, GLFW_KEY_TAB}) {
        box->openKeyboard();
        listener.heard.clear();
        change(key, GLFW_PRESS);
        EXPECT_FALSE(responder());
        // The reverse case: the box took the press and closed, so the listener must not be told of
        // a release without a press.
        change(key, GLFW_RELEASE);
        EXPECT_THAT(listener.heard, testing::EndsWith("return "));
    }
}

TEST_F(EditBoxInWindowTest, TheTextStaysInPlaceWhenEditingBegins) {
    for (const auto mode : {EditBox::InputMode::SINGLE_LINE, EditBox::InputMode::ANY}) {
        for (const auto alignment : {TextHAlignment::LEFT, TextHAlignment::CENTER, TextHAlignment::RIGHT}) {
            box->setInputMode(mode);
            box->setTextHorizontalAlignment(alignment);
            box->setText("Lobby 日本語");
            const PixelArt atRest = look(box);
            // A blank picture would make the comparison below meaningless.
            EXPECT_NE(atRest, PixelArt(40, std::string(200, '.')));

            box->openKeyboard();
            EXPECT_NE(look(box), atRest) << "all is selected";
            // Moving the caret to the end removes the selection, whose highlight would change the
            // picture.
            press(GLFW_KEY_END);
            responder()->windowFocusChanged(false); // hides the caret
            EXPECT_EQ(look(box), atRest);
            // Ends the editing, so that the next mode and alignment start from a box at rest.
            press(GLFW_KEY_TAB);
        }
    }
}

} // namespace
