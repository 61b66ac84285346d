#include "engine/director/Director.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "engine/window/Application.h"
#include "engine/window/GLViewImpl.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

#include <future>
#include <limits>

using namespace engine;

namespace {

struct Program : Application {
    bool applicationDidFinishLaunching() override { return true; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
};

struct Picture {
    std::vector<Color4B> pixels;
    int width;
    int height;
};

/// Takes a picture of the window whenever it is drawn.
struct Photographer : Node {
    Photographer() {
        command.func = [this](const unsigned char* bytes, int width, int height) {
            const auto* begin = reinterpret_cast<const Color4B*>(bytes);
            picture.set_value({{begin, begin + std::size_t(width) * height}, width, height});
        };
    }
    void draw(Renderer* renderer, const Mat4&, std::uint32_t) override {
        command.init(std::numeric_limits<float>::max());
        renderer->addCommand(&command);
    }
    CaptureScreenCallbackCommand command;
    std::promise<Picture> picture;
};

TEST(SceneInWindowTest, ReachesTheEdgesOfAWindowThatGrows) {
    const Program program;
    GLViewImpl* view = GLViewImpl::createWithRect("", {0, 0, 200, 100}, true);
    ASSERT_NE(view, nullptr) << "this test needs a display";
    Director* director = Director::getInstance();
    director->setOpenGLView(view);
    Scene* scene = Scene::create();
    director->runWithScene(scene);

    for (const Size& size : {Size(200, 100), Size(300, 250)}) {
        glfwSetWindowSize(view->getWindow(), static_cast<int>(size.width), static_cast<int>(size.height));
        while (!view->getFrameSize().equals(size))
            director->mainLoop();
        view->setDesignResolutionSize(size.width, size.height, ResolutionPolicy::EXACT_FIT);

        scene->removeAllChildren();
        scene->addChild(LayerColor::create(Color4B::RED));
        Photographer photographer;
        scene->addChild(&photographer);
        director->mainLoop();
        scene->removeChild(&photographer, true);

        const Picture picture = photographer.picture.get_future().get();
        EXPECT_TRUE(Size(picture.width, picture.height).equals(size));
        EXPECT_EQ(std::count(picture.pixels.begin(), picture.pixels.end(), Color4B::RED),
                  picture.pixels.size());
    }
    director->end();
    director->mainLoop();
}

} // namespace
