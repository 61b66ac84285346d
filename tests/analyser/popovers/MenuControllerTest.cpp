/*
 * Tests how the menu controller places, stacks, fades, hides and frees popovers, and who gets the
 * touches meanwhile. A covered popover stops running and comes back when the one above it closes.
 * Opener stands for a menu that is also the delegate of what it opens; it writes each callback and
 * its own end to a log, so that the order of closing and freeing can be checked.
 */
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "tests/analyser/popovers/PopoverStage.h"

using namespace engine;

namespace {

using MenuControllerTest = PopoverStage;

/// A menu that opens a picker or a text input, and notes what becomes of it.
struct Opener : ButtonMenu,
                PickerViewDataSource,
                PickerViewDelegate,
                LabelInputMenuDelegate,
                AlertViewDelegate {
    // The log is held by reference and written to even in the destructor, so it must outlive the
    // opener.
    explicit Opener(std::string& log) : log(log) {}
    ~Opener() override { log += "freed "; }

    void openPicker() {
        PickerViewMenu* picker = PickerViewMenu::create();
        picker->setDataSource(this);
        picker->setDelegate(this);
        MenuController::getInstance()->addMenu(picker, Rect::ZERO);
    }
    void openInput() { LabelInputMenu::showFromTop(this, "text", "title", "placeholder"); }

    unsigned int getNumberOfColumns() override { return 1; }
    unsigned int getNumberOfRowsPerColumn(unsigned int) override { return 9; }
    std::string getStringForElement(unsigned int, unsigned int) override { return "Row"; }
    void pickerViewWillExit(PickerViewMenu*) override { log += "picked "; }
    void labelInputMenuWillExit(LabelInputMenu*) override {
        log += "typed ";
        // The alert is opened from within the closing of the input, and its delegate is this menu,
        // which may be closing too.
        question = AlertViewLayer::create("", "Sure?", "", {"Yes"});
        question->setDelegate(this);
        question->show();
    }
    void alertViewLayerDidDismiss(AlertViewLayer*, int) override { log += "answered "; }

    std::string& log;
    AlertViewLayer* question = nullptr;
};

TEST_F(MenuControllerTest, APopoverStandsOnItsBoxWithinTheWindow) {
    const struct {
        float boxMiddle;
        float x;
    } cases[] = {{480, 288}, {20, 2}, {900, 574}};
    // The menu is 384 wide, so over a box centred at 480 it starts at 288. Over 20 and 900 it
    // would leave the window, and is held 2 away from the edge: at 2, and at 574 in a width of
    // 960.
    for (const auto& [boxMiddle, x] : cases) {
        auto* menu = new ButtonMenu;
        menus.addMenu(menu, Rect(boxMiddle - 10, 0, 20, 75));
        EXPECT_EQ(menu->getPosition(), Vec2(x, 75));
    }

    auto* atPoint = new ButtonMenu;
    menus.addMenuAtPoint(atPoint, {-5, 300});
    // A popover put at a point stays there, even partly outside the window.
    EXPECT_EQ(atPoint->getPosition(), Vec2(-5, 300));
    auto* onLastBox = new ButtonMenu;
    // An empty box stands for the last one used, here the box around 900.
    menus.addMenu(onLastBox, Rect::ZERO);
    EXPECT_EQ(onLastBox->getPosition(), Vec2(574, 75));
}

TEST_F(MenuControllerTest, EachTapBesideClosesOnePopoverAndReachesNothingElse) {
    ButtonMenu* lower = open(new ButtonMenu);
    open(new ButtonMenu);
    EXPECT_FALSE(lower->isRunning());

    touches::click(BESIDE);
    // One frame is too short for the first popover to have gone, so the second tap must be
    // swallowed and not close the lower one.
    window.frame();
    tapBackground(); // a double click
    ASSERT_EQ(menus.getTopMenu(), lower);
    bool pressed = false;
    lower->pressed = [&](int) { pressed = true; };
    touches::click(lower->buttons[0]);
    EXPECT_TRUE(pressed);
    // The lower popover had faded out when it was covered and must be fully visible again.
    EXPECT_EQ(lower->getOpacity(), 255);

    // With a popover open, even a tap on the bar only closes it; once none is left, the next tap
    // reaches the plot.
    touches::click({75, 37}); // on the bar
    pass();
    EXPECT_EQ(menus.getTopMenu(), nullptr);
    EXPECT_EQ(plotTouches, 0);
    touches::click(BESIDE);
    EXPECT_EQ(plotTouches, 1);
}

TEST_F(MenuControllerTest, APopoverThatFadesOutTakesNoTouches) {
    // Three ways for a popover to fade out: covered by another, closed alone, and closed with all
    // others.
    const std::function<void()> fades[] = {
        [&] {
            menus.addMenuAtPoint(new ButtonMenu, {0, 500});
        },
        [&] { menus.hideTopMenu(true); },
        [&] { menus.hideAllMenus(true); },
    };
    for (const auto& fade : fades) {
        open(new ButtonMenu);
        ButtonMenu* menu = open(new ButtonMenu);
        menu->pressed = [](int) { ADD_FAILURE(); };
        fade();
        // Touched at the start of the fade and again after a quarter of a second. Neither touch
        // may press the button or fall through to the plot.
        touches::click(menu->buttons[0]);
        pass(0.25f);
        touches::click(menu->buttons[0]);
        pass();
    }
    EXPECT_EQ(plotTouches, 0);
}

TEST_F(MenuControllerTest, PushesAndPopsMayOverlap) {
    ButtonMenu* first = open(new ButtonMenu);
    menus.addMenu(new ButtonMenu, Rect::ZERO);
    // The first popover is still fading out when it becomes the top one again, so the end of that
    // fade must not take it away.
    menus.hideTopMenu(false); // before the first has faded out
    pass();
    EXPECT_EQ(menus.getTopMenu(), first);
    EXPECT_TRUE(first->isRunning());

    open(new ButtonMenu);
    menus.hideTopMenu(true);
    // Opened while the second is still closing. The tap below then leads back to the first, so the
    // second has really left the stack.
    ButtonMenu* third = open(new ButtonMenu);
    EXPECT_EQ(menus.getTopMenu(), third);
    EXPECT_FALSE(first->isRunning());
    tapBackground();
    EXPECT_EQ(menus.getTopMenu(), first);
}

TEST_F(MenuControllerTest, LeavingTheSceneClosesAllAtOnceAndDelegatesOutliveTheirPopovers) {
    std::string log;
    open(new Opener(log))->openPicker();
    pass();
    menus.setMainScene(nullptr);
    // The picker reports to its delegate before the delegate is freed.
    EXPECT_EQ(log, "picked freed ");
    EXPECT_EQ(menus.getMenuBar(), nullptr);

    log.clear();
    menus.setMainScene(window.scene);
    Opener* opener = open(new Opener(log));
    opener->openInput();
    pass();
    menus.setMainScene(nullptr);
    pass();
    // The input and its opener are closed, but the unanswered question still keeps the opener
    // alive, so nothing is freed yet.
    ASSERT_EQ(log, "typed ");
    opener->question->dismiss(0);
    // The answer arrives first, and only then is the opener let go.
    EXPECT_EQ(log, "typed answered freed ");
}

TEST_F(MenuControllerTest, NothingOfThePopoversOrTheBarShowsInAScreenshot) {
    std::string log;
    // Leaves out the strip of 30 at the right, where the handle may still show.
    const Rect allButHandle(0, 0, 930, 640);
    menus.addMenu(new ButtonMenu, BOX);
    // The fade that is under way must not make the menu visible again during the quarter second
    // that follows.
    menus.hideMenuAndMenuBarTemporarily(); // while it fades in
    pass(0.25f);
    EXPECT_TRUE(window.isBlack(allButHandle));
    menus.showTemporarilyHiddenMenuAndMenuBar();

    for (auto openOnTop : {&Opener::openPicker, &Opener::openInput}) {
        Opener* opener = open(new Opener(log));
        (opener->*openOnTop)();
        pass();
        // Compared with the picture afterwards, so that everything hidden has to return exactly as
        // it was.
        const std::vector<Color4B> before = window.pixels();

        menus.hideMenuAndMenuBarTemporarily();
        window.frame();
        EXPECT_TRUE(window.isBlack(allButHandle));
        menus.showTemporarilyHiddenMenuAndMenuBar();
        pass();
        EXPECT_TRUE(window.pixels() == before);
    }
    menus.setMainScene(nullptr);
    window.scene->cleanup(); // the question holds its delegate, and that the log
}

} // namespace
