#pragma once

#include "engine/ui/controls/SliceableWidget.h"
#include "engine/ui/controls/StateImages.h"
#include "engine/window/TextAlignment.h"

namespace engine {
class Label;
}

namespace engine::ui {

/// A push button: one of three images with a title on it. Without a pressed image it grows while it is
/// pressed; without a disabled one it turns grey. It is as large as its normal image, or else as its title.
class Button : public SliceableWidget {
public:
    static Button* create();
    /// An empty name leaves that state without an image.
    static Button* create(const std::string& normalImage, const std::string& selectedImage = "",
                          const std::string& disableImage = "",
                          TextureResType texType = TextureResType::IMAGE_FILE);
    static Ref* createInstance() { return create(); }
    using Widget::init;
    virtual bool init(const std::string& normalImage, const std::string& selectedImage,
                      const std::string& disableImage, TextureResType texType);

    std::string getDescription() const override { return "Button"; }

    /// @name Images
    /// @{
    void loadTextures(const std::string& normal, const std::string& selected, const std::string& disabled,
                      TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTextureNormal(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTexturePressed(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTextureDisabled(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTextureNormal(SpriteFrame* spriteFrame);
    void loadTexturePressed(SpriteFrame* spriteFrame);
    void loadTextureDisabled(SpriteFrame* spriteFrame);
    void resetNormalRender() { _images.reset(StateImages::NORMAL); }
    void resetPressedRender() { _images.reset(StateImages::PRESSED); }
    void resetDisabledRender() { _images.reset(StateImages::DISABLED); }

    ResourceData getNormalFile() const { return _images.getSource(StateImages::NORMAL); }
    ResourceData getPressedFile() const { return _images.getSource(StateImages::PRESSED); }
    ResourceData getDisabledFile() const { return _images.getSource(StateImages::DISABLED); }
    Scale9Sprite* getRendererNormal() const { return _images.getRenderer(StateImages::NORMAL); }
    virtual Size getNormalTextureSize() const { return _images.getTextureSize(StateImages::NORMAL); }

    void setCapInsets(const Rect& capInsets);
    void setCapInsetsNormalRenderer(const Rect& insets) { _images.setCapInsets(StateImages::NORMAL, insets); }
    void setCapInsetsPressedRenderer(const Rect& insets) {
        _images.setCapInsets(StateImages::PRESSED, insets);
    }
    void setCapInsetsDisabledRenderer(const Rect& insets) {
        _images.setCapInsets(StateImages::DISABLED, insets);
    }
    const Rect& getCapInsetsNormalRenderer() const { return _images.getCapInsets(StateImages::NORMAL); }
    const Rect& getCapInsetsPressedRenderer() const { return _images.getCapInsets(StateImages::PRESSED); }
    const Rect& getCapInsetsDisabledRenderer() const { return _images.getCapInsets(StateImages::DISABLED); }
    /// @}

    /// @name Title
    /// There is none until one of the setters is called.
    /// @{
    Label* getTitleRenderer() const { return _title; }
    Label* getTitleLabel() const { return _title; }
    /// Takes the place of the title before. The label has no parent yet.
    void setTitleLabel(Label* label);
    void setTitleText(const std::string& text);
    std::string getTitleText() const;
    void setTitleColor(const Color3B& color);
    Color3B getTitleColor() const;
    /// Of the font in use: choose the font first.
    void setTitleFontSize(float size);
    /// -1 without a title.
    float getTitleFontSize() const;
    /// A bitmap font or TrueType file, or, when there is no file of that name, a font of the system.
    void setTitleFontName(const std::string& name);
    std::string getTitleFontName() const;
    void setTitleAlignment(TextHAlignment hAlignment);
    void setTitleAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment);
    /// @}

    /// Lets the pressed image grow too.
    void setPressedActionEnabled(bool enabled) { _pressedActionEnabled = enabled; }
    /// By how much the button grows while it is pressed: 0.1 is a tenth.
    void setZoomScale(float scale) { _zoomScale = scale; }
    float getZoomScale() const { return _zoomScale; }

    void ignoreContentAdaptWithSize(bool ignore) override;
    /// That of the present look.
    Node* getVirtualRenderer() override;
    Size getVirtualRendererSize() const override;
    /// Large enough for the title and for the normal renderer.
    virtual Size getNormalSize() const;

protected:
    Button();

    void initRenderer() override;
    void setupNormalTexture();
    void updateContentSize();
    void onScale9Changed() override;
    void onSizeChanged() override;
    void adaptRenderers() override { _images.fit(_contentSize); }

    virtual void createTitleRenderer();
    void createTitleRendererIfNull();
    virtual void updateTitleLocation();

    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    void onPressStateChangedToDisabled() override;

    Widget* createCloneInstance() override { return create(); }
    void copySpecialProperties(Widget* model) override;

private:
    StateImages _images;
    Label* _title = nullptr;
    float _zoomScale = 0.1f;
    bool _pressedActionEnabled = false;
};

} // namespace engine::ui
