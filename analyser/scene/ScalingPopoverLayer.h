#pragma once

#include "engine/scene/Layer.h"

#include <string>
#include <vector>

namespace engine {
class Label;
class Sprite;
namespace ui {
class ImageView;
}
} // namespace engine

/// Shows the steps of a plot's two scales around a magnifying glass while a gesture or a key changes them. A
/// scale with a count of 0 is left out.
class ScalingPopoverLayer : public engine::Layer {
public:
    static ScalingPopoverLayer* create();
    bool init() override;

    using Layer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// Both always fade.
    void show(bool /*animated*/) { _shown = true; }
    void hide(bool /*animated*/) { _shown = false; }
    /// Also while it fades out.
    bool isVisible() const override { return getOpacity() != 0; }

    /// A box for each step; otherwise a bar.
    void setIsHorizonatalScaleDiscrete(bool discrete) { set(_horizontal.discrete, discrete); }
    bool getIsHorizontalScaleDiscrete() const { return _horizontal.discrete; }
    void setHorizontalScaleCount(unsigned count) { set(_horizontal.count, count); }
    unsigned getHorizontalScaleCount() const { return _horizontal.count; }
    void setSelectedHorizontalScale(unsigned step) { set(_horizontal.selected, step); }
    unsigned getSelectedHorizontalScale() const { return _horizontal.selected; }
    void setPreviouslySelectedHorizontalScale(unsigned step) { set(_horizontal.previous, step); }
    unsigned getPreviouslySelectedHorizontalScale() const { return _horizontal.previous; }
    void setHorizontalScaleText(const std::string& text) { set(_horizontal.text, text); }
    std::string getHorizontalScaleText() const { return _horizontal.text; }

    void setIsVerticalScaleDiscrete(bool discrete) { set(_vertical.discrete, discrete); }
    bool getIsVerticalScaleDiscrete() const { return _vertical.discrete; }
    void setVerticalScaleCount(unsigned count) { set(_vertical.count, count); }
    unsigned getVerticalScaleCount() const { return _vertical.count; }
    void setSelectedVerticalScale(unsigned step) { set(_vertical.selected, step); }
    unsigned getSelectedVerticalScale() const { return _vertical.selected; }
    void setPreviouslySelectedVerticalScale(unsigned step) { set(_vertical.previous, step); }
    unsigned getPreviouslySelectedVerticalScale() const { return _vertical.previous; }
    void setVerticalScaleText(const std::string& text) { set(_vertical.text, text); }
    std::string getVerticalScaleText() const { return _vertical.text; }

    /// Past the end of the boxes there is a new one.
    engine::Sprite* getBoxSprite(int index);

private:
    struct Scale {
        bool hasBar() const { return count > 0 && !discrete; }
        float getFilledPart() const;

        unsigned count;
        unsigned selected;
        unsigned previous;
        bool discrete = true;
        std::string text{};
        engine::Label* label = nullptr;
        engine::ui::ImageView* track = nullptr;
        engine::ui::ImageView* fill = nullptr;
    };

    ScalingPopoverLayer() = default;

    template <class T>
    void set(T& field, const T& value) {
        _needsLayout |= field != value;
        field = value;
    }

    bool addScale(Scale& scale, const engine::Vec2& labelPosition, float fontSize);
    void layOut();
    /// These return the length that the scale takes.
    float layOutHorizontalScale(const engine::Rect& lens);
    float layOutVerticalScale(const engine::Rect& lens);
    void placeBoxes(const Scale& scale, const engine::Vec2& anchor, const engine::Vec2& first,
                    const engine::Vec2& stride);
    void layOutBackground(float leastWidth, float leastHeight);

    Scale _horizontal{.count = 16, .selected = 10, .previous = 9};
    Scale _vertical{.count = 6, .selected = 2, .previous = 0};
    bool _shown = false;
    bool _needsLayout = true;
    engine::Size _boxSize; // a quarter of the boxes' image
    float _boxGap = 0.0f;
    int _boxesPlaced = 0;

    // Children
    engine::ui::ImageView* _magnifier = nullptr;
    engine::ui::ImageView* _background = nullptr;
    std::vector<engine::Sprite*> _boxes;
};
