#pragma once

#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/window/Application.h"
#include "engine/window/GLViewImpl.h"

#include <filesystem>
#include <future>
#include <limits>
#include <stdexcept>
#include <vector>

/// A real window with a running scene, black at first, whose every frame is read back. A point is a pixel,
/// and the program's resources are found. Needs a display. Made after a SignalFeed, it ends before it.
class PlotWindow {
public:
    PlotWindow(int width, int height) : _width(width), _height(height) {
        const engine::Size size(static_cast<float>(width), static_cast<float>(height));
        engine::GLView* view = engine::GLViewImpl::createWithRect("", {engine::Vec2::ZERO, size}, true);
        if (!view)
            throw std::runtime_error("this test needs a display");
        engine::Director* director = engine::Director::getInstance();
        director->setOpenGLView(view);
        view->setDesignResolutionSize(size.width, size.height, engine::ResolutionPolicy::SHOW_ALL);
        const std::filesystem::path resources = std::filesystem::absolute("resources");
        engine::FileUtils::getInstance()->setSearchPaths(
            {resources / "res/desktop/sd", resources / "res", resources});
        scene = engine::Scene::create();
        _photographer = new Photographer;
        scene->addChild(_photographer);
        _photographer->release();
        director->runWithScene(scene);
        frame();
    }
    ~PlotWindow() {
        engine::Director::getInstance()->end();
        engine::Director::getInstance()->mainLoop();
    }
    PlotWindow(const PlotWindow&) = delete;
    PlotWindow& operator=(const PlotWindow&) = delete;

    /// Makes a view and puts it in front of the others.
    template <class View>
    View* add(const engine::Rect& rect) {
        View* view = View::create();
        view->setPosition(rect.origin);
        view->setContentSize(rect.size);
        scene->addChild(view);
        return view;
    }

    void frame(float dt = 1.0f / 60) {
        _photographer->picture = {};
        engine::Director::getInstance()->mainLoop(dt);
        _pixels = _photographer->picture.get_future().get();
        if (std::ssize(_pixels) != _width * _height)
            throw std::runtime_error("the window does not fit on the display");
    }

    /// Of the last frame, counted from the lower left corner.
    engine::Color3B pixel(int x, int y) const {
        return engine::Color3B(_pixels.at((_height - 1 - y) * _width + x));
    }
    engine::Color3B pixel(const engine::Vec2& point) const {
        return pixel(static_cast<int>(point.x), static_cast<int>(point.y));
    }
    /// The top row first.
    const std::vector<engine::Color4B>& pixels() const { return _pixels; }

    /// The smallest rectangle around the pixels of an area that pass a test; all zero when none does.
    template <class Test>
    engine::Rect find(const engine::Rect& area, Test test) const {
        engine::Rect found;
        for (float y = area.getMinY(); y < area.getMaxY(); ++y) {
            for (float x = area.getMinX(); x < area.getMaxX(); ++x) {
                if (const engine::Rect cell(x, y, 1, 1); test(pixel(cell.origin)))
                    found = found.size.width > 0 ? found.unionWithRect(cell) : cell;
            }
        }
        return found;
    }
    engine::Rect find(const engine::Rect& area, const engine::Color3B& color) const {
        return find(area, [&color](const engine::Color3B& pixel) { return pixel == color; });
    }
    engine::Rect findDrawn(const engine::Rect& area) const {
        return find(area, [](const engine::Color3B& pixel) { return pixel != engine::Color3B::BLACK; });
    }
    bool isBlack(const engine::Rect& area) const { return findDrawn(area).size.width == 0; }

    engine::Scene* scene = nullptr;

private:
    struct Program : engine::Application {
        bool applicationDidFinishLaunching() override { return true; }
        void applicationDidEnterBackground() override {}
        void applicationWillEnterForeground() override {}
    };

    struct Photographer : engine::Node {
        Photographer() {
            command.func = [this](const unsigned char* bytes, int width, int height) {
                const auto* begin = reinterpret_cast<const engine::Color4B*>(bytes);
                picture.set_value({begin, begin + width * height});
            };
        }
        void draw(engine::Renderer* renderer, const engine::Mat4&, std::uint32_t) override {
            command.init(std::numeric_limits<float>::max());
            renderer->addCommand(&command);
        }

        engine::CaptureScreenCallbackCommand command;
        std::promise<std::vector<engine::Color4B>> picture;
    };

    const int _width;
    const int _height;
    const Program _program;
    Photographer* _photographer = nullptr; // a child of the scene
    std::vector<engine::Color4B> _pixels;
};
