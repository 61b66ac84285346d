#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Layer.h"

#include <array>
#include <cstddef>
#include <optional>

namespace engine {
class DrawNode;
}

/// Draws the measurement cursors over a plot and lets the user drag them. Their positions live in the state's
/// CursorsDisplay; the levels under them come from the plot's trace layer.
class CursorsLayer : public engine::Layer {
public:
    static CursorsLayer* create();
    bool init() override;

    /// Shows where neither the application nor a power trace gives the cursors a colour.
    void setCursorColor(const engine::Color3B& color) { _cursorColor = color; }
    const engine::Color3B& getCursorColor() const { return _cursorColor; }
    /// The plot is a spectrum or a waterfall; else it is the power view.
    void setSpectrumMode(bool on) { _spectrumMode = on; }
    bool getSpectrumMode() const { return _spectrumMode; }
    void setWaterfallMode(bool on) { _waterfallMode = on; }
    bool getWaterfallMode() const { return _waterfallMode; }

    /// Whether a touch at this point of the layer would take a cursor.
    bool isNearbyCursor(const engine::Vec2& point) const;

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);

    using Node::draw;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, std::uint32_t flags) override;

private:
    using Positions = std::array<float, 2>;
    /// Of each pair, the cursor that is within reach.
    struct Pick {
        std::optional<std::size_t> vertical;
        std::optional<std::size_t> horizontal;
    };

    bool isOnWaterfall() const { return _spectrumMode && _waterfallMode; }
    /// These two give null for a pair that this plot does not show.
    Positions* getVerticalPair() const;
    Positions* getHorizontalPair() const;
    Pick findCursors(const engine::Vec2& point) const;

    engine::Color3B getUsedColor() const;
    /// Without dashes it is solid.
    void drawCursor(const engine::Vec2& from, const engine::Vec2& to, int dashes,
                    const engine::Color3B& color);
    void drawTicks(std::size_t cursor, float x);

    engine::DrawNode* _drawNode = nullptr;
    engine::Color3B _cursorColor = engine::Color3B::GREEN;
    bool _isDraggingHorizontal = false;
    bool _isDraggingVertical = false;
    bool _spectrumMode = true;
    bool _waterfallMode = false;
};
