#pragma once

#include "engine/scene/BlendProtocol.h"
#include "engine/ui/ResourceData.h"
#include "engine/ui/controls/SliceableWidget.h"

namespace engine {
class SpriteFrame;
}

namespace engine::ui {

class Scale9Sprite;

/// Shows one image: as large as it is, stretched as a whole, or stretched in nine slices.
class ImageView : public SliceableWidget, public BlendProtocol {
public:
    static ImageView* create();
    /// Empty when the image cannot be loaded.
    static ImageView* create(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    static Ref* createInstance() { return create(); }
    using Widget::init;
    virtual bool init(const std::string& file, TextureResType texType);

    std::string getDescription() const override { return "ImageView"; }

    /// An empty name changes nothing.
    void loadTexture(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTexture(SpriteFrame* spriteFrame);
    ResourceData getRenderFile() const { return _source; }
    /// Ignored while the image is sliced.
    void setTextureRect(const Rect& rect);

    void setCapInsets(const Rect& capInsets);
    const Rect& getCapInsets() const { return _capInsets; }

    void setBlendFunc(const BlendFunc& blendFunc) override;
    const BlendFunc& getBlendFunc() const override;

    Node* getVirtualRenderer() override;
    Size getVirtualRendererSize() const override { return _textureSize; }

protected:
    ImageView() = default;

    void initRenderer() override;
    void setupTexture();
    void onScale9Changed() override;
    void onSizeChanged() override;
    void adaptRenderers() override;
    Widget* createCloneInstance() override { return create(); }
    void copySpecialProperties(Widget* model) override;

private:
    Scale9Sprite* _renderer = nullptr;
    ResourceData _source;
    Size _textureSize;
    Rect _capInsets;
    bool _fitDirty = true;
};

} // namespace engine::ui
