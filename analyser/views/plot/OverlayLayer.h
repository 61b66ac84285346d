#pragma once

#include "analyser/views/plot/Legends.h"
#include "engine/scene/Layer.h"

#include <string>
#include <vector>

namespace engine {
class Label;
class LayerColor;
} // namespace engine

/// The legends of a plot, each on a dark box: the band's frequencies in the bottom corners, levels along the
/// right edge, ages along the left edge of a waterfall. It also counts the fingers on the plot.
class OverlayLayer : public engine::Layer {
public:
    static OverlayLayer* create();
    bool init() override;

    /// The plot is a spectrum or a waterfall; else it is the power view.
    void setIsSpectrumMode(bool on) { _isSpectrumMode = on; }
    bool getIsSpectrumMode() const { return _isSpectrumMode; }
    void setIs2_4GHz(bool on) { _is2_4GHz = on; }
    bool getIs2_4GHz() const { return _is2_4GHz; }
    void setIs5GHz(bool on) { _is5GHz = on; }
    bool getIs5GHz() const { return _is5GHz; }
    void setIs6E(bool on) { _is6E = on; }
    bool getIs6E() const { return _is6E; }
    void setIsSub1GHz(bool on) { _isSub1GHz = on; }
    bool getIsSub1GHz() const { return _isSub1GHz; }
    void setWaterfallMode(bool on) { _waterfallMode = on; }
    bool getWaterfallMode() const { return _waterfallMode; }
    void setShowFreqLabel(bool on) { _showFreqLabel = on; }
    bool getShowFreqLabel() const { return _showFreqLabel; }

    /// Removes the legends; the next frame makes those that it needs again.
    void clearDrawings();

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

private:
    /// Both are children.
    struct Tag {
        engine::Label* label;
        engine::LayerColor* box;
    };

    void reportTouchCount() const;

    void showLegends();
    void showBandEdges();
    void showLevels();
    void showPowerLevels();
    void showAges();
    LegendLimits getLimits() const;

    bool addTag();
    /// Takes the next tag of the pool and puts the same anchor of its label and its box on the two points.
    void showTag(const std::string& text, const engine::Vec2& anchor, const engine::Vec2& labelPosition,
                 const engine::Vec2& boxPosition);
    void removeTagsFrom(std::size_t index);

    int _touchCount = 0;
    float _fade = 0; // 0 hidden, 1 shown
    bool _isSpectrumMode = true;
    bool _isSub1GHz = false;
    bool _is2_4GHz = false;
    bool _is5GHz = false;
    bool _is6E = false;
    bool _waterfallMode = false;
    bool _showFreqLabel = true;
    float _fontSize = 0;
    float _boxMargin = 0; // to the plot's edge
    float _boxHeight = 0;
    std::vector<Tag> _tags;
    std::size_t _tagsShown = 0; // so far in this frame
};
