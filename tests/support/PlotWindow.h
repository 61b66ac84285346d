#pragma once

#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "tests/support/WindowedDirector.h"

#include <filesystem>
#include <stdexcept>
#include <vector>

/// A real window with a running scene, black at first, whose every frame is read back. A point is a pixel,
/// and the program's resources are found. Needs a display. Made after a SignalFeed, it ends before it.
class PlotWindow {
public:
    PlotWindow(int width, int height) : _width(width), _height(height), _director(width, height) {
        _director.view()->setDesignResolutionSize(width, height, engine::ResolutionPolicy::SHOW_ALL);
        const std::filesystem::path resources = std::filesystem::absolute("resources");
        engine::FileUtils::getInstance()->setSearchPaths(
            {resources / "res/desktop/sd", resources / "res", resources});
        scene = engine::Scene::create();
        _director->runWithScene(scene);
        frame();
    }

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
        _pixels = _director.photograph(dt).pixels;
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
    const int _width;
    const int _height;
    const engine::WindowedDirector _director;
    std::vector<engine::Color4B> _pixels;
};
