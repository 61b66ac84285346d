#pragma once

#include "engine/sprites/Sprite.h"

namespace engine {

/// Stands for one letter of a label, as an invisible child. The letter's quad in the atlas of the label
/// follows its position, colour and visibility.
class LabelLetter : public Sprite {
public:
    static LabelLetter* create() { return createWithTexture(nullptr, Rect::ZERO); }
    static LabelLetter* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);

    /// Whether the letter is shown.
    void setVisible(bool visible) override;
    bool isVisible() const override { return _letterVisible; }

    void draw(Renderer*, const Mat4&, std::uint32_t) override {}
    void updateTransform() override;

protected:
    void updateColor() override;

private:
    LabelLetter() = default;

    bool _letterVisible = true;
};

} // namespace engine
