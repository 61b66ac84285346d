/*
 * Opens a real window for a test, steps the director through frames in it and reads back the
 * pixels. The constructor hands the view to the shared director, frames() and photograph() run its
 * main loop, and the destructor ends it, so only one such object should live at a time. A
 * photograph travels from a command in the render queue through a promise to the caller.
 */
#pragma once

#include "engine/base/Held.h"
#include "engine/director/Director.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/window/GLViewImpl.h"
#include "tests/support/IdleApplication.h"
#include "tests/support/PixelArt.h"

#include <future>
#include <limits>
#include <stdexcept>

namespace engine {

/// What a window showed, without its alpha.
struct WindowPicture {
    /// Counted from the lower left corner.
    Color4B pixel(int x, int y) const {
        // Rows are stored from the top while y counts from the bottom: at a height of 100, y = 0
        // is row 99.
        const Color4B& color = pixels[static_cast<std::size_t>(height - 1 - y) * width + x];
        return {color.r, color.g, color.b, 255};
    }
    /// The pixels in the middle of so many equal cells.
    PixelArt sample(int columns, int rows) const {
        PixelArt art(rows);
        // Cells count from the bottom too, so the art fills from its last line up. A width of 100
        // in 4 columns is read at x = 12, 37, 62 and 87.
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column)
                art[rows - 1 - row] += letterOf(
                    pixel((2 * column + 1) * width / (2 * columns), (2 * row + 1) * height / (2 * rows)));
        return art;
    }

    std::vector<Color4B> pixels; // the top row first
    int width;
    int height;
};

/// A director that runs whole frames in a real window. It ends with this object.
class WindowedDirector {
public:
    // Exact in binary, so eight frames add up to exactly one second.
    static constexpr float FRAME = 0.125f;

    WindowedDirector(float width, float height)
        : _view(GLViewImpl::createWithRect("", {0, 0, width, height}, true)) {
        if (!_view)
            throw std::runtime_error("this test needs a display");
        Director::getInstance()->setOpenGLView(_view);
    }
    ~WindowedDirector() {
        Director::getInstance()->end();
        frames(1);
    }

    Director* operator->() const { return Director::getInstance(); }
    GLViewImpl* view() const { return _view; }

    void frames(int count) const {
        for (int i = 0; i < count; ++i)
            Director::getInstance()->mainLoop(FRAME);
    }
    /// Runs one frame.
    static WindowPicture photograph(float dt = FRAME) {
        // The renderer gets a pointer to the command inside this node, so the node has to outlive
        // the frame.
        const Held<Photographer> photographer(finishCreate(new Photographer, true));
        Director::getInstance()->setNotificationNode(photographer);
        Director::getInstance()->mainLoop(dt);
        Director::getInstance()->setNotificationNode(nullptr);
        return photographer->picture->get_future().get();
    }

private:
    // Good for one frame: a promise takes a single value, and setting a second one throws.
    struct Photographer : Node {
        void draw(Renderer* renderer, const Mat4&, std::uint32_t) override {
            command.func = [picture = picture](const unsigned char* bytes, int width, int height) {
                const auto* begin = reinterpret_cast<const Color4B*>(bytes);
                picture->set_value({{begin, begin + std::size_t(width) * height}, width, height});
            };
            command.init(std::numeric_limits<float>::max());
            renderer->addCommand(&command);
        }
        CaptureScreenCallbackCommand command;
        std::shared_ptr<std::promise<WindowPicture>> picture =
            std::make_shared<std::promise<WindowPicture>>();
    };

    // Declared before the view, so that it exists when the window is created.
    IdleApplication _application;
    GLViewImpl* _view;
};

} // namespace engine
