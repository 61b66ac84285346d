/*
 * Runs a scene in a real window and checks what the window itself shows. One test resizes the
 * window and counts red pixels up to the edges; the other compares the window with the scene over
 * frames that change and frames that do not. Both let the director run frames before they look, as
 * the picture appears only through them.
 */
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "tests/support/ExpectWindowShowsScene.h"

#include <gtest/gtest-spi.h>

using namespace engine;

namespace {

TEST(SceneInWindowTest, ReachesTheEdgesOfAWindowThatGrows) {
    const WindowedDirector director(200, 100);
    GLViewImpl* view = director.view();
    Scene* scene = Scene::create();
    director->runWithScene(scene);

    for (const Size& size : {Size(200, 100), Size(300, 250)}) {
        glfwSetWindowSize(view->getWindow(), static_cast<int>(size.width), static_cast<int>(size.height));
        // The new size may arrive some frames after the request, so frames run until the view
        // reports it.
        while (!view->getFrameSize().equals(size))
            director.frames(1);
        view->setDesignResolutionSize(size.width, size.height, ResolutionPolicy::EXACT_FIT);

        scene->removeAllChildren();
        // Created without a size after the design resolution is set, so that it fills the new one.
        scene->addChild(LayerColor::create(Color4B::RED));

        const WindowPicture picture = director.photograph();
        EXPECT_TRUE(Size(picture.width, picture.height).equals(size));
        EXPECT_EQ(std::count(picture.pixels.begin(), picture.pixels.end(), Color4B::RED),
                  picture.pixels.size());
    }
}

TEST(SceneInWindowTest, IsOnShowWhetherItMovesOrStandsStill) {
    const WindowedDirector director(64, 48);
    Scene* scene = Scene::create();
    scene->addChild(LayerColor::create(Color4B::RED, 20, 10));
    director->runWithScene(scene);
    for (int frame = 0; frame < 6; ++frame) {
        // Integer division gives 0 for frames 0 to 2 and 1 for frames 3 to 5, so still frames come
        // both before and after the move.
        scene->setPositionX(static_cast<float>(frame / 3)); // moves once
        director.frames(1);
        expectWindowShowsScene();
    }

    GLFWwindow* window = director.view()->getWindow();
    glfwHideWindow(window); // the windows of other tests would expose it
    expectWindowShowsScene();
    director.frames(1);
    GLFWwindow* context = glfwGetCurrentContext();
    // glClear acts on the current context, so the window's is made current for it and the former
    // one put back afterwards.
    glfwMakeContextCurrent(window);
    glClear(GL_COLOR_BUFFER_BIT);
    glfwMakeContextCurrent(context);
    EXPECT_NONFATAL_FAILURE(expectWindowShowsScene(), "200"); // a frame like the last does not mend it
}

} // namespace
