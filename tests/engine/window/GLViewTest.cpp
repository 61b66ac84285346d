/*
 * Checks the arithmetic between window, design area and pixels, and the translation of pointers
 * into touches, on a view that has no window. The tests set a frame size and a design size, then
 * read the results from the view and from what it passes on to the director, the camera and the
 * renderer. Those are shared by the whole process, so each test sets its sizes before it reads
 * them.
 */
#include "engine/window/GLView.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/Touch.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Types.h"
#include "engine/scene/Camera.h"

#include <numeric>

#include <gtest/gtest.h>

using namespace engine;

namespace {

class TestView : public GLView {
public:
    // Sets the pixels per point directly, as there is no screen to ask.
    explicit TestView(float retinaFactor = 1) { _retinaFactor = retinaFactor; }

    void end() override { release(); }
    bool isOpenGLReady() const override { return true; }
    void swapBuffers() override {}
};

} // namespace

TEST(GLView, laysTheDesignAreaIntoTheWindow) {
    // The window is twice as wide as the design area and just as high, so the scales are 2 and 1.
    // NO_BORDER takes the larger: the viewport is 800 high, starts at (400 - 800) / 2 = -200, and
    // 200 / 2 = 100 design units are cut off at either end. SHOW_ALL takes the smaller and centres
    // it at (800 - 400) / 2 = 200. The two FIXED policies keep one side and fit the other to the
    // window.
    const struct {
        ResolutionPolicy policy;
        Rect viewport;
        Size design;
        Rect visible;
    } cases[] = {
        {ResolutionPolicy::EXACT_FIT, {0, 0, 800, 400}, {400, 400}, {0, 0, 400, 400}},
        {ResolutionPolicy::NO_BORDER, {0, -200, 800, 800}, {400, 400}, {0, 100, 400, 200}},
        {ResolutionPolicy::SHOW_ALL, {200, 0, 400, 400}, {400, 400}, {0, 0, 400, 400}},
        {ResolutionPolicy::FIXED_HEIGHT, {0, 0, 800, 400}, {800, 400}, {0, 0, 800, 400}},
        {ResolutionPolicy::FIXED_WIDTH, {0, 0, 800, 400}, {400, 200}, {0, 0, 400, 200}},
    };
    for (const auto& [policy, viewport, design, visible] : cases) {
        SCOPED_TRACE(static_cast<int>(policy));
        TestView view;
        view.setFrameSize(800, 400);
        view.setDesignResolutionSize(400, 400, policy);
        EXPECT_TRUE(view.getViewPortRect().equals(viewport));
        EXPECT_TRUE(view.getDesignResolutionSize().equals(design));
        EXPECT_TRUE(view.getVisibleRect().equals(visible));
        EXPECT_TRUE(Director::getInstance()->getWinSize().equals(design));
    }
}

TEST(GLView, growsTheDesignAreaWithTheWindow) {
    TestView view;
    view.setFrameSize(960, 640);
    view.setDesignResolutionSize(960, 640, ResolutionPolicy::SHOW_ALL);
    // The scale stays 1, so the design area takes on the new size of the window.
    view.setFrameSize(1201, 701);
    EXPECT_EQ(view.getDesignResolutionSize().width, 1201);
    EXPECT_EQ(view.getVisibleSize().height, 701);
    EXPECT_EQ(Director::getInstance()->getWinSize().width, 1201);

    view.setFrameSize(0, 0);
    // A design area without width is refused as well, and the earlier one stays in force.
    view.setDesignResolutionSize(0, 640, ResolutionPolicy::SHOW_ALL);
    EXPECT_EQ(view.getFrameSize().width, 1201) << "a minimised window keeps its size";
    EXPECT_EQ(view.getDesignResolutionSize().width, 1201);
}

TEST(GLView, convertsPointsToPixels) {
    TestView view(2);
    view.setFrameSize(800, 400);
    view.setDesignResolutionSize(200, 200, ResolutionPolicy::SHOW_ALL);
    view.setViewPortInPoints(0, 0, 200, 200);
    // SHOW_ALL scales by 2 and leaves 200 points free on the left. With two pixels to a point, x
    // is 200 * 2 = 400 and each side is 200 * 2 * 2 = 800.
    EXPECT_EQ(Camera::getDefaultViewport(), (Viewport{400, 0, 800, 800}));

    // A design unit is four pixels here: 400 + 10.3 * 4 = 441.2, cut to 441. Reading it back gives
    // (441 - 400) / 4 = 10.25, which is why the result differs a little from what was set.
    view.setScissorInPoints(10.3f, 20, 50, 60);
    EXPECT_EQ(Director::getInstance()->getRenderer()->getScissorRect(), (ScissorRect{441, 80, 200, 240}));
    EXPECT_TRUE(view.getScissorRect().equals({10.25f, 20, 50, 60}));

    TestView uneven(1.75f);
    // Neither side is a whole number of points. Multiplying back by 1.75 can end just below 1013,
    // where plain truncation would lose a column.
    uneven.setFrameSize(1013 / 1.75f, 700 / 1.75f);
    const Size design = uneven.getDesignResolutionSize();
    uneven.setViewPortInPoints(0, 0, design.width, design.height);
    EXPECT_EQ(Camera::getDefaultViewport(), (Viewport{0, 0, 1013, 700})) << "every pixel of the window";
}

TEST(GLView, turnsPointersIntoTouches) {
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->setEnabled(true);
    std::vector<std::string> heard;
    const auto note = [&](const char* what) {
        // The callback holds a reference to the local log, so the listener has to be removed
        // before this test returns.
        return [&heard, what](const std::vector<Touch*>& touches, Event*) {
            std::string line = what;
            for (const Touch* touch : touches) {
                EXPECT_EQ(touch->getReferenceCount(), 1u) << "a touch lives until its end was delivered";
                const Vec2 place = touch->getLocationInView();
                line += " " + std::to_string(touch->getID()) + ":" +
                        std::to_string(static_cast<int>(place.x)) + "," +
                        std::to_string(static_cast<int>(place.y));
            }
            heard.push_back(line);
        };
    };
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = note("began");
    listener->onTouchesMoved = note("moved");
    listener->onTouchesEnded = note("ended");
    listener->onTouchesCancelled = note("cancelled");
    dispatcher->addEventListenerWithFixedPriority(listener, 1);

    TestView view;
    view.setFrameSize(800, 400);
    view.setDesignResolutionSize(200, 200, ResolutionPolicy::SHOW_ALL);
    // The window's identifiers may be any numbers, while touches are numbered from 0. With a scale
    // of 2 and a left margin of 200, the point (200, 100) becomes (0, 50) and (400, 200) becomes
    // (100, 100).
    const std::intptr_t ids[] = {70, 71};
    const float xs[] = {200, 400};
    const float ys[] = {100, 200};
    view.handleTouchesBegin(2, ids, xs, ys);
    // Pointer 70 is already down, so a second begin is ignored.
    view.handleTouchesBegin(1, ids, xs, ys);
    view.handleTouchesMove(1, ids + 1, xs, ys);
    view.handleTouchesEnd(1, ids, xs, ys);
    // Pointer 70 has ended, so its move is ignored and adds no line to the log.
    view.handleTouchesMove(1, ids, xs, ys);
    view.handleTouchesCancel(1, ids + 1, xs, ys);
    EXPECT_EQ(heard, (std::vector<std::string>{"began 0:0,50 1:100,100", "moved 1:0,50", "ended 0:0,50",
                                               "cancelled 1:0,50"}));

    heard.clear();
    // One pointer more than the view can follow. The highest number given out is 14, and the
    // pointer left over gets no touch.
    std::vector<std::intptr_t> many(GLView::MAX_TOUCHES + 1);
    std::iota(many.begin(), many.end(), 1);
    const std::vector<float> places(many.size());
    view.handleTouchesBegin(static_cast<int>(many.size()), many.data(), places.data(), places.data());
    ASSERT_EQ(heard.size(), 1u);
    // The space and the colon tie the match to a touch's number, so that a coordinate cannot match
    // by accident.
    EXPECT_NE(heard[0].find(" 14:"), std::string::npos);
    EXPECT_EQ(heard[0].find(" 15:"), std::string::npos);
    dispatcher->removeEventListener(listener);
}
