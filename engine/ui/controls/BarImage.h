#pragma once

#include "engine/ui/ResourceData.h"
#include "engine/ui/Widget.h"

namespace engine {
class SpriteFrame;
}

namespace engine::ui {

class Scale9Sprite;

/// The image of a track or of a filling bar. Sliced, it stretches to the length that is to show; otherwise it
/// is scaled to the whole length and cut off, so it remembers what it was when whole.
class BarImage {
public:
    /// Makes the renderer, unsliced, as a protected child of the control.
    void createRenderer(Widget& control, int localZOrder);

    /// An empty name leaves the picture.
    void load(const std::string& name, Widget::TextureResType type);
    void load(SpriteFrame* spriteFrame);
    /// For a clone: the model's whole picture, whatever part of it shows.
    void copyPicture(const BarImage& model);

    Scale9Sprite* getRenderer() const { return _renderer; }
    const Size& getTextureSize() const { return _textureSize; }
    const ResourceData& getSource() const { return _source; }
    void setSource(const ResourceData& source) { _source = source; }

    void setSliced(bool sliced);
    /// Restricted to the image; they take effect while it is sliced.
    void setCapInsets(const Rect& capInsets);
    const Rect& getCapInsets() const { return _capInsets; }

    /// Makes the whole image that large.
    void stretchTo(const Size& size);
    /// Shows the first part of a bar whose whole has that size.
    void showPart(float fraction, const Size& wholeSize);

private:
    void finishLoad();
    void showWhole();

    Scale9Sprite* _renderer = nullptr; // held by the control
    ResourceData _source;
    Size _textureSize;
    Rect _textureRect;
    Rect _capInsets;
};

} // namespace engine::ui
