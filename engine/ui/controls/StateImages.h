#pragma once

#include "engine/ui/ResourceData.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/Widget.h"

#include <array>

namespace engine::ui {

/// The normal, the pressed and the disabled image of a control, of which it shows one. The normal image
/// stands in for those that are missing. After a load, the control calls its updateChildrenDisplayedRGBA().
class StateImages {
public:
    enum State { NORMAL, PRESSED, DISABLED };
    static constexpr State STATES[] = {NORMAL, PRESSED, DISABLED};

    /// Makes the renderers as protected children of the control, behind its other parts.
    void createRenderers(Widget& control, Scale9Sprite::RenderingType type);
    /// Makes them as children of a node.
    void createRenderersIn(Node& parent);

    /// An empty name, a null frame and an image that cannot be found count as not loaded, and leave the
    /// picture before in the renderer.
    void load(State state, const std::string& name, Widget::TextureResType type);
    void load(State state, SpriteFrame* spriteFrame);
    /// Forgets that there was an image.
    void reset(State state);
    /// For a clone: what the renderers show; and the names that they were loaded by.
    void copyPictures(const StateImages& model);
    void copySources(const StateImages& model);

    Scale9Sprite* getRenderer(State state) const { return _images[state].renderer; }
    bool isLoaded(State state) const { return _images[state].loaded; }
    const Size& getTextureSize(State state) const { return _images[state].textureSize; }
    const ResourceData& getSource(State state) const { return _images[state].source; }

    void setRenderingType(Scale9Sprite::RenderingType type);
    /// Restricted to the image; they take effect while the images are sliced.
    void setCapInsets(State state, const Rect& capInsets);
    const Rect& getCapInsets(State state) const { return _images[state].capInsets; }

    /// Lays the renderers over a control of that size. Costs nothing while size and images stay the same.
    void fit(const Size& size);

    void showNormal();
    void showPressed();
    /// Without a disabled image, the normal one in grey.
    void showDisabled();

private:
    struct Image {
        Scale9Sprite* renderer = nullptr; // held by its parent
        ResourceData source;
        Size textureSize;
        Rect capInsets;
        bool loaded = false;
    };

    void finishLoad(State state, bool loaded);
    void setVisible(bool normal, bool pressed, bool disabled);

    std::array<Image, std::size(STATES)> _images;
    Size _fittedSize;
    bool _fitDirty = true;
};

} // namespace engine::ui
