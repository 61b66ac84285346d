#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "tests/support/WindowedDirector.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(SceneInWindowTest, ReachesTheEdgesOfAWindowThatGrows) {
    const WindowedDirector director(200, 100);
    GLViewImpl* view = director.view();
    Scene* scene = Scene::create();
    director->runWithScene(scene);

    for (const Size& size : {Size(200, 100), Size(300, 250)}) {
        glfwSetWindowSize(view->getWindow(), static_cast<int>(size.width), static_cast<int>(size.height));
        while (!view->getFrameSize().equals(size))
            director.frames(1);
        view->setDesignResolutionSize(size.width, size.height, ResolutionPolicy::EXACT_FIT);

        scene->removeAllChildren();
        scene->addChild(LayerColor::create(Color4B::RED));

        const WindowPicture picture = director.photograph();
        EXPECT_TRUE(Size(picture.width, picture.height).equals(size));
        EXPECT_EQ(std::count(picture.pixels.begin(), picture.pixels.end(), Color4B::RED),
                  picture.pixels.size());
    }
}

} // namespace
