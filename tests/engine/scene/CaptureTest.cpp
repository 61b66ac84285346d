/*
 * Takes pictures of a real window and of a single node, and checks the pixels and the reports to
 * the callbacks. A capture is only requested by the call; it goes on while the director's loop
 * runs, and files are saved by the task pool. The tests therefore keep drawing until a callback
 * has changed a local variable. Every test starts with the same scene, whose colours tell top from
 * bottom.
 */
#include "engine/scene/Capture.h"

#include "engine/director/AsyncTaskPool.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/WindowedDirector.h"

#include <gtest/gtest.h>

#include <functional>
#include <future>

using namespace engine;

namespace {

// With a height of 40 the stripes are 10, 10 and 20 high.
constexpr int WIDTH = 60;
constexpr int HEIGHT = 40;

/// A window that shows, from the bottom up, a quarter red and a quarter green, which are one node, and blue.
class CaptureTest : public testing::Test {
protected:
    CaptureTest() {
        // The scene covers only the lower half; the blue above is the clear colour.
        director->setClearColor(Color4F::BLUE);
        showScene();
    }

    // Separate from the constructor because a restart drops the scene and a test then needs a new
    // one.
    void showScene() {
        Scene* scene = Scene::create();
        lowerHalf = LayerColor::create(Color4B::RED, WIDTH, HEIGHT / 2);
        scene->addChild(lowerHalf);
        Node* green = LayerColor::create(Color4B::GREEN, WIDTH, HEIGHT / 4);
        green->setPosition(0, HEIGHT / 4);
        // As a child of the red layer, green belongs to what captureNode() takes of lowerHalf.
        lowerHalf->addChild(green);
        director->runWithScene(scene);
        director->mainLoop();
    }

    /// Draws until the condition holds.
    void drawUntil(const std::function<bool()>& done) {
        // The limit turns a callback that never comes into a failure instead of an endless loop.
        for (int frame = 0; frame < 10000 && !done(); ++frame)
            director->mainLoop();
        ASSERT_TRUE(done());
    }

    TemporaryFolder folder; // outlasts the captures that the director is still saving
    WindowedDirector director{WIDTH, HEIGHT};
    LayerColor* lowerHalf = nullptr;
};

// Row 0 is the top of the image. Alpha is set to 255, so images with three or four bytes per pixel
// compare with the same opaque colours.
Color4B pixel(const Image& image, int x, int y) {
    const int size = image.getBitPerPixel() / 8;
    const unsigned char* at = image.getData() + (y * image.getWidth() + x) * size;
    return {at[0], at[1], at[2], 255};
}

TEST_F(CaptureTest, SavesWhatTheWindowShows) {
    int calls = 0;
    utils::captureScreen(
        [&](bool saved, const std::string& file) {
            ++calls;
            EXPECT_TRUE(saved);
            EXPECT_EQ(file, folder.path("shot.png"));
        },
        folder.path("shot.png"));
    // Asked for while the first capture is still pending, so it is dropped and its callback must
    // not run.
    utils::captureScreen([&](bool, const std::string&) { ADD_FAILURE() << "one capture at a time"; },
                         "second.png");
    drawUntil([&calls] { return calls > 0; });

    Image image;
    ASSERT_TRUE(image.initWithImageFile(folder.path("shot.png")));
    EXPECT_EQ(image.getWidth(), WIDTH);
    EXPECT_EQ(image.getHeight(), HEIGHT);
    EXPECT_EQ(pixel(image, 5, 5), Color4B::BLUE);
    // Row 35 from the top is 5 from the bottom, inside the red stripe.
    EXPECT_EQ(pixel(image, 5, HEIGHT - 5), Color4B::RED);
}

TEST_F(CaptureTest, SavesAlsoWhatIsTakenWhileTheDiskIsSlow) {
    std::promise<void> diskIsFree;
    // Occupies the pool's queue for files until the promise is kept. The wait has to happen on
    // another thread, because this one keeps the promise further down.
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::FILES, [](void*) {}, nullptr, [&] { diskIsFree.get_future().wait(); });
    int saved = 0;
    for (const char* name : {"first.png", "second.png"}) {
        utils::captureScreen([&saved](bool success, const std::string&) { saved += success; },
                             folder.path(name));
        // The frames also let the first capture get far enough for the second to be accepted,
        // though its file is not saved yet.
        for (int frame = 0; frame < 10; ++frame) // more than are under way at once
            director->mainLoop();
    }
    // Has to come before drawUntil(), since neither file can be saved until the queue is free.
    diskIsFree.set_value();
    drawUntil([&saved] { return saved == 2; });
}

TEST_F(CaptureTest, FailsForOtherFormatsAndForgetsAtARestart) {
    // No frame is drawn between this request and the restart, so the capture is still waiting when
    // it is dropped.
    utils::captureScreen([](bool, const std::string&) { ADD_FAILURE() << "the restart drops it"; },
                         "shot.png");
    director->restart();
    director->mainLoop();
    showScene();

    bool failed = false;
    // Set only when the callback reports that nothing was saved; a success would let drawUntil()
    // run into its limit.
    utils::captureScreen([&failed](bool saved, const std::string&) { failed = !saved; },
                         folder.path("shot.bmp"));
    drawUntil([&failed] { return failed; });
}

TEST_F(CaptureTest, DrawsOneNodeInAnySize) {
    for (const int scale : {1, 2}) {
        Image* image = nullptr;
        utils::captureNode(
            lowerHalf, [&image](Image* captured) { image = captured; }, static_cast<float>(scale));
        drawUntil([&image] { return image != nullptr; });
        EXPECT_EQ(image->getWidth(), WIDTH * scale);
        // Only the node's own half of the window: 20 rows, or 40 at scale 2. Green fills the upper
        // half of them and red the lower.
        EXPECT_EQ(image->getHeight(), HEIGHT / 2 * scale);
        EXPECT_EQ(pixel(*image, 5, 5), Color4B::GREEN);
        EXPECT_EQ(pixel(*image, 5, image->getHeight() - 5), Color4B::RED);
        // The callback hands the image over with a reference that the receiver has to release.
        image->release();
    }
}

} // namespace
