/*
 * Drives the running program with random input: act throws for one habit, carries it out and lets
 * some frames pass. Mouse, keys and text go through the callbacks installed in GLFW, two-finger
 * gestures through the touches helpers, and some habits change the window, the accessory or the
 * program's state directly. Points are chosen afresh for each gesture, mostly within the popover
 * in front. A gesture ends the presses it began before it returns, because the test checks between
 * actions that no touch is still held.
 */
#include "tests/analyser/CarelessUser.h"

#include "analyser/Program.h"
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/report/SiteEvaluationPreview.h"
#include "tests/analyser/Damage.h"
#include "tests/support/ExpectWindowShowsScene.h"
#include "tests/support/RunningProgram.h"

#include <boost/core/demangle.hpp>

#include <algorithm>

using namespace engine;

namespace {

constexpr std::uint8_t PRODUCTS[] = {2, 6, 7, 10, 11, 12};
/// Comes first in the list of recordings.
constexpr const char* DAMAGED_RECORDING = " damaged.db";

constexpr int KEYS[] = {GLFW_KEY_ENTER, GLFW_KEY_ESCAPE, GLFW_KEY_TAB,    GLFW_KEY_BACKSPACE, GLFW_KEY_DELETE,
                        GLFW_KEY_LEFT,  GLFW_KEY_RIGHT,  GLFW_KEY_UP,     GLFW_KEY_DOWN,      GLFW_KEY_HOME,
                        GLFW_KEY_END,   GLFW_KEY_SPACE,  GLFW_KEY_A,      GLFW_KEY_C,         GLFW_KEY_V,
                        GLFW_KEY_X,     GLFW_KEY_Z,      GLFW_KEY_UNKNOWN};
// 0 stands twice, so two of the five entries hold no modifier.
constexpr int MODIFIERS[] = {0, 0, GLFW_MOD_SHIFT, GLFW_MOD_CONTROL, GLFW_MOD_CONTROL | GLFW_MOD_SHIFT};
// Among them are an exponent, parts of paths, format placeholders, quotes, a combining accent, a
// right-to-left override and a character beyond 16 bits.
constexpr std::u32string_view TEXTS[] = {
    U"a",      U"Office 2", U" ",      U"-1e99",         U"../",          U".",         U".db",
    U"%s%n{}", U"'\"\\<&(", U"会議室", U"e\u0301\u200d", U"\u05d0\u202e", U"\U0001f4e1"};

GLFWwindow* getWindow() {
    return static_cast<GLViewImpl*>(Director::getInstance()->getOpenGLView())->getWindow();
}

/// Calls what the view has installed with this setter. Input that takes this way also reaches text fields.
template <class Setter, class... Arguments>
void tellWindow(Setter setCallback, Arguments... arguments) {
    // GLFW has no getter for callbacks, but a setter returns the one it replaces. So null is set
    // for a moment and the old callback put back before it is called. The view must have installed
    // one.
    const auto callback = setCallback(getWindow(), nullptr);
    setCallback(getWindow(), callback);
    callback(getWindow(), arguments...);
}

void moveMouse(const Vec2& point) {
    // GLFW counts y from the top of the window, so a point of the scene is converted first.
    const Vec2 cursor = Director::getInstance()->convertToUI(point);
    tellWindow(glfwSetCursorPosCallback, cursor.x, cursor.y);
}

void changeButton(int action, int button = GLFW_MOUSE_BUTTON_LEFT) {
    tellWindow(glfwSetMouseButtonCallback, button, action, 0);
}

void changeKey(int key, int action, int modifiers = 0) {
    tellWindow(glfwSetKeyCallback, key, 0, action, modifiers);
}

// Judged by the centre alone: a node that sticks out of the window counts while its centre is
// inside.
bool isInWindow(const Node* node) {
    return Rect(Vec2::ZERO, Director::getInstance()->getWinSize()).containsPoint(touches::centerOf(node));
}

bool isPressable(const Node* node) {
    const auto* widget = dynamic_cast<const ui::Widget*>(node);
    return widget && widget->isTouchEnabled() && widget->isEnabled();
}

} // namespace

void CarelessUser::act() {
    static constexpr struct {
        int weight;
        void (CarelessUser::*action)();
    } HABITS[] = {{110, &CarelessUser::click},      {10, &CarelessUser::doubleClick},
                  {36, &CarelessUser::drag},        {8, &CarelessUser::moveTwoFingers},
                  {6, &CarelessUser::pressKey},     {4, &CarelessUser::type},
                  {10, &CarelessUser::wait},        {3, &CarelessUser::resize},
                  {1, &CarelessUser::minimise},     {30, &CarelessUser::steer},
                  {2, &CarelessUser::plugOrUnplug}, {2, &CarelessUser::openDamagedRecording},
                  {2, &CarelessUser::askForReport}};
    int total = 0;
    for (const auto& habit : HABITS)
        total += habit.weight;
    const auto* habit = HABITS;
    // Walks the list, taking off the weights passed. The weights add up to 224; a draw of 130
    // leaves 20 after click and 10 after doubleClick, which is within the 36 of drag. As no draw
    // exceeds the total, the walk stops at the last habit at the latest.
    for (int left = _dice.between(1, total); left > habit->weight; ++habit)
        left -= habit->weight;

    // By weight alone, typing and keys come up in 10 of 224 draws, too seldom to do much to an
    // open text field.
    if (_program.find<LabelInputMenu>() && _dice.oneIn(2))
        _dice.oneIn(2) ? type() : pressKey();
    else
        (this->*habit->action)();
    hesitate();
    if (_dice.oneIn(10))
        expectWindowShowsScene();
    // typeid of the object, not the pointer, gives the class it really has rather than Node.
    if (const Node* popover = findFrontPopover())
        _popoversSeen.insert(boost::core::demangle(typeid(*popover).name()));
}

// Pointing

void CarelessUser::click() {
    const int button = _dice.oneIn(30) ? GLFW_MOUSE_BUTTON_RIGHT : GLFW_MOUSE_BUTTON_LEFT;
    moveMouse(choosePoint());
    changeButton(GLFW_PRESS, button);
    // The window may be resized or the accessory unplugged while the button is down; the release
    // follows in any case, at the same point.
    getDistracted();
    changeButton(GLFW_RELEASE, button);
}

void CarelessUser::doubleClick() {
    moveMouse(choosePoint());
    for (const int action : {GLFW_PRESS, GLFW_RELEASE, GLFW_PRESS, GLFW_RELEASE}) {
        changeButton(action);
        // Where no frame comes between, several events reach the program within the same one.
        if (_dice.oneIn(3))
            _program.frame();
    }
}

void CarelessUser::drag() {
    Vec2 point = choosePoint();
    moveMouse(point);
    changeButton(GLFW_PRESS);
    // One step serves the whole drag, which therefore runs straight and may leave the window.
    const Vec2 step = chooseStep();
    for (int steps = _dice.between(1, 4); steps > 0; --steps) {
        moveMouse(point += step);
        getDistracted();
    }
    changeButton(GLFW_RELEASE);
}

void CarelessUser::moveTwoFingers() {
    struct Finger {
        std::intptr_t id; // not the mouse's
        Vec2 point;
        Vec2 step;
    } fingers[] = {{1, choosePoint(), chooseStep()}, {2, choosePoint(), chooseStep()}};
    for (const Finger& finger : fingers)
        touches::press(finger.point, finger.id);
    // With 0 steps the fingers come up without having moved.
    for (int steps = _dice.between(0, 4); steps > 0; --steps) {
        for (Finger& finger : fingers)
            touches::move(finger.point += finger.step, finger.id);
        getDistracted();
    }
    // They are lifted in the order of the array, so the swap lets either go first.
    if (_dice.oneIn(2))
        std::swap(fingers[0], fingers[1]);
    for (const Finger& finger : fingers) {
        (_dice.oneIn(8) ? touches::cancel : touches::release)(finger.point, finger.id);
        getDistracted();
    }
}

// Typing

void CarelessUser::pressKey() {
    const int key = _dice.pick(KEYS);
    const int modifiers = _dice.pick(MODIFIERS);
    changeKey(key, GLFW_PRESS, modifiers);
    while (_dice.oneIn(3))
        changeKey(key, GLFW_REPEAT, modifiers);
    hesitate();
    changeKey(key, GLFW_RELEASE, modifiers);
}

void CarelessUser::type() {
    const std::u32string_view text = _dice.pick(TEXTS);
    // Repeated 60 times, even a single character makes a text longer than most fields expect, and
    // "Office 2" makes 480 characters.
    for (int times = _dice.oneIn(10) ? 60 : 1; times > 0; --times)
        for (const char32_t character : text)
            tellWindow(glfwSetCharCallback, character);
    if (_dice.oneIn(3)) {
        changeKey(GLFW_KEY_ENTER, GLFW_PRESS);
        changeKey(GLFW_KEY_ENTER, GLFW_RELEASE);
    }
}

// The window and the accessory

void CarelessUser::wait() {
    // At most 6 frames of 0.25 s, which is 1.5 s of the program's time.
    for (int frames = _dice.between(1, 6); frames > 0; --frames)
        _program.frame(0.25f);
}

void CarelessUser::resize() {
    const auto resizeWithin = [this](int least, int most) {
        // Drawn in a statement of its own: C++ leaves the order of evaluating arguments open, so
        // two draws within the call could swap width and height for the same seed.
        const int width = _dice.between(least, most);
        glfwSetWindowSize(getWindow(), width, _dice.between(least, most));
    };
    // Little can be hit in a tiny window, so it seldom stays.
    if (_dice.oneIn(2)) {
        resizeWithin(1, _dice.pick(std::array{1, 8, 100, 1000}));
        wait();
        if (_dice.oneIn(6))
            return;
    }
    resizeWithin(300, 1000);
}

void CarelessUser::minimise() {
    tellWindow(glfwSetWindowFocusCallback, GLFW_FALSE);
    Application& application = _program;
    application.applicationDidEnterBackground();
    if (_dice.oneIn(3))
        plugOrUnplug();
    // Real time, in which the program's other threads go on while no frame is run.
    std::this_thread::sleep_for(std::chrono::milliseconds(_dice.between(0, 150)));
    hesitate();
    application.applicationWillEnterForeground();
    tellWindow(glfwSetWindowFocusCallback, GLFW_TRUE);
}

void CarelessUser::plugOrUnplug() {
    // Comes first in either case, so that an old accessory is gone before a new one is plugged in.
    _program.bus.unplug();
    if (_dice.oneIn(2))
        return;
    const std::uint8_t product = _dice.pick(PRODUCTS);
    _program.bus.plugIn(product, !_dice.oneIn(10));
    if (_dice.oneIn(4))
        _program.bus.withAccessory(
            [this](SimulatedAccessory& accessory) { accessory.batteryVolts = 5 * _dice.fraction(); });
}

/// Presses the buttons that decide what is measured and shown, often before the last press has had its
/// effect.
void CarelessUser::steer() {
    // The switch button is listed twice and so comes up twice as often as the others.
    static constexpr const char* BUTTONS[] = {
        "MENU_BAR_SWITCH_BUTTON",         "MENU_BAR_SWITCH_BUTTON",   "MENU_BAR_PAUSE_BUTTON",
        "MENU_BAR_PLAY_BUTTON",           "MENU_BAR_SINGLE_BUTTON",   "MENU_BAR_SPECTRUM_BUTTON",
        "MENU_BAR_DEMO_BUTTON",           "MENU_BAR_CAPTURE_BUTTON",  "SPECTRUM_MENU_BAND_2_4GHZ",
        "SPECTRUM_MENU_BAND_5GHZ",        "SPECTRUM_MENU_BAND_6E",    "SPECTRUM_MENU_MODE_REAL_BUTTON",
        "SPECTRUM_MENU_MODE_BOTH_BUTTON", "CAPTURE_MENU_LIVE_BUTTON", "SPECTRUM_MENU_MODE_WATERFALL_BUTTON",
        "CAPTURE_MENU_OPEN_BUTTON",       "FILE_PICKER_SELECT_BUTTON"};
    for (int presses = _dice.between(1, 6); presses > 0; --presses) {
        // Null when the button is not there at the moment; the try still counts as one of the
        // presses.
        const ui::Button* button = _program.findButton(_dice.pick(BUTTONS));
        if (!button)
            continue;
        const Vec2 point = touches::centerOf(button); // which may be gone after a frame
        touches::press(point);
        if (_dice.oneIn(6))
            _program.pass(1.25f); // a long press
        touches::release(point);
        if (_dice.oneIn(8))
            plugOrUnplug();
        if (_dice.oneIn(20))
            chooseDemoModel();
        hesitate();
    }
}

void CarelessUser::chooseDemoModel() {
    AppState& state = _program.state;
    // The model of the demo is changed only while no accessory is connected or being connected.
    if (state.misc.isAccessoryConnected || state.misc.connecting)
        return;
    state.demoState.hardware = DemoState::Hardware(_dice.between(0, DemoState::DEMO_HDWR_SKARVO_6E));
    // Has to follow the change of hardware, which the old signal type may not suit, and precede
    // the restart that takes up both.
    state.demoState.makeSignalTypeValid();
    program::restartFromDiscovery();
}

// Short cuts to where chance alone would seldom lead

void CarelessUser::askForReport() {
    AppState& state = _program.state;
    {
        // Held while an access point is picked from the shared list, and released at the end of
        // the block, before the report begins.
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        if (findFrontPopover() || !state.commonSettings.spectrumMode || state.accessPoints.empty())
            return;
        state.misc.ssidMeasureState.setAccessPoint(_dice.pick(state.accessPoints));
    }
    _program.scene().performSiteEvaluationSequence();
}

void CarelessUser::openDamagedRecording() {
    const std::string path = AppState::getWritablePath() + DAMAGED_RECORDING;
    // A file left by an earlier call is already damaged; the recording is to be saved afresh.
    std::filesystem::remove(path);
    DatabaseController& live = *_program.state.liveDatabase;
    if (!live.saveToDatabase(path, live.getMinTimestamp(), live.getMaxTimestamp()))
        return;
    // Done before the checks below, so that even if they return, the file stays in the list for
    // steer to come upon.
    damageRecording(path, _dice);
    if (findFrontPopover() || !_program.state.commonSettings.spectrumMode)
        return;
    MenuController::getInstance()->showMenuOverBox(MenuController::HISTORY_MENU,
                                                   Rect(choosePoint(), Size(1, 1)));
    // Gives the menu time to appear before its buttons are looked for.
    _program.pass(0.5f);
    // Opens the list, then selects in it. Stops by chance or when a button cannot be pressed,
    // which leaves the menu open for the next action.
    for (const char* key : {"CAPTURE_MENU_OPEN_BUTTON", "FILE_PICKER_SELECT_BUTTON"})
        if (_dice.oneIn(6) || !_program.press(key))
            return;
}

// Choices

void CarelessUser::hesitate() {
    constexpr float FRAME_SECONDS[] = {0.001f, 1.0f / 60, 0.1f, 0.3f, 0.6f};
    // Another frame follows until the dice say stop, so there is no upper limit, and the lengths
    // mix smooth running with stutter.
    while (!_dice.oneIn(3))
        _program.frame(_dice.pick(FRAME_SECONDS));
}

void CarelessUser::getDistracted() {
    // None of these presses a mouse button or puts down a finger, so no gesture starts within
    // another.
    constexpr void (CarelessUser::*DISTRACTIONS[])() = {&CarelessUser::wait, &CarelessUser::resize,
                                                        &CarelessUser::minimise, &CarelessUser::plugOrUnplug,
                                                        &CarelessUser::type};
    if (_dice.oneIn(40))
        (this->*_dice.pick(DISTRACTIONS))();
    else if (_dice.oneIn(3))
        hesitate();
}

Node* CarelessUser::findFrontPopover() const {
    // The order decides when several are open: an alert comes before a label input, that before
    // the preview, and menus come last. The result is null when nothing is open.
    for (Node* popover :
         std::initializer_list<Node*>{_program.find<AlertViewLayer>(), _program.find<LabelInputMenu>(),
                                      _program.find<SiteEvaluationPreview>()})
        if (popover)
            return popover;
    return MenuController::getInstance()->getTopMenu();
}

Vec2 CarelessUser::choosePoint() {
    Node* root = findFrontPopover();
    // With nothing in front, some of the points go to the menu bar and the others to the scene at
    // large.
    if (!root && _dice.oneIn(2))
        root = MenuController::getInstance()->getMenuBar();
    // Now and then the root is dropped, so that things behind a popover are touched too.
    std::vector<Node*> nodes = _program.findAll<Node>(_dice.oneIn(12) ? nullptr : root);
    // Plots, rows of tables and some handles listen for touches without being widgets.
    const bool widgetsOnly = !_dice.oneIn(4);
    std::erase_if(nodes,
                  [&](const Node* node) { return !isInWindow(node) || (widgetsOnly && !isPressable(node)); });
    // The test for an empty list comes first, since there would be nothing to pick. The scene as a
    // whole also yields points where nothing listens.
    return choosePointIn(nodes.empty() || _dice.oneIn(12) ? _program.scene() : *_dice.pick(nodes));
}

Vec2 CarelessUser::choosePointIn(const Node& node) {
    const Size size = node.getContentSize();
    // The point is drawn in the node's own coordinates, then converted: in a node of 80 by 40,
    // fractions of 0.25 and 0.5 give (20, 20). Braces, unlike parentheses, fix the order of the
    // two draws.
    return node.convertToWorldSpace(Vec2{size.width * _dice.fraction(), size.height * _dice.fraction()});
}

Vec2 CarelessUser::chooseStep() {
    const float reach = _dice.pick(std::array{4.0f, 60.0f, 200.0f, 1500.0f});
    // Subtracting 0.5 lets a step go either way: fractions of 0.75 and 0.25 with a reach of 200
    // give (50, -50).
    return Vec2{_dice.fraction() - 0.5f, _dice.fraction() - 0.5f} * reach;
}
