#pragma once

#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

/// Shows one text. It is as large as the text, or, when it keeps a size of its own, wraps the text in that.
class Text : public Widget, public BlendProtocol {
public:
    enum class Type { SYSTEM, TTF };

    static Text* create();
    static Text* create(const std::string& text, const std::string& fontName, float fontSize);
    static Ref* createInstance() { return create(); }
    using Widget::init;
    virtual bool init(const std::string& text, const std::string& fontName, float fontSize);

    std::string getDescription() const override { return "Label"; }

    void setString(const std::string& text);
    const std::string& getString() const { return _label->getString(); }
    int getStringLength() const { return _label->getStringLength(); }
    virtual Sprite* getLetter(int index) { return _label->getLetter(index); }

    /// A TrueType file, or, when there is no file of that name, a font of the system.
    void setFontName(const std::string& name);
    const std::string& getFontName() const { return _fontName; }
    Type getType() const { return _type; }
    void setFontSize(float size);
    float getFontSize() const { return _fontSize; }

    /// The box in which the text is wrapped and aligned.
    void setTextAreaSize(const Size& size);
    const Size& getTextAreaSize() const { return _label->getDimensions(); }
    /// What the text would need without that box.
    virtual Size getAutoRenderSize();
    void setTextHorizontalAlignment(TextHAlignment alignment) { _label->setHorizontalAlignment(alignment); }
    TextHAlignment getTextHorizontalAlignment() const { return _label->getHorizontalAlignment(); }
    void setTextVerticalAlignment(TextVAlignment alignment) { _label->setVerticalAlignment(alignment); }
    TextVAlignment getTextVerticalAlignment() const { return _label->getVerticalAlignment(); }

    void setTextColor(Color4B color) { _label->setTextColor(color); }
    const Color4B& getTextColor() const { return _label->getTextColor(); }
    void setBlendFunc(const BlendFunc& blendFunc) override { _label->setBlendFunc(blendFunc); }
    const BlendFunc& getBlendFunc() const override { return _label->getBlendFunc(); }

    /// Lets the text grow while it is pressed.
    void setTouchScaleChangeEnabled(bool enabled) { _touchScaleChangeEnabled = enabled; }
    bool isTouchScaleChangeEnabled() const { return _touchScaleChangeEnabled; }

    /// @name Effects
    /// @{
    void enableShadow(const Color4B& color, const Size& offset, int blurRadius);
    bool isShadowEnabled() const { return _label->isShadowEnabled(); }
    Size getShadowOffset() const { return _label->getShadowOffset(); }
    float getShadowBlurRadius() const { return _label->getShadowBlurRadius(); }
    Color4B getShadowColor() const { return Color4B(_label->getShadowColor()); }
    void enableOutline(const Color4B& color, int outlineSize);
    int getOutlineSize() const { return static_cast<int>(_label->getOutlineSize()); }
    /// Of TrueType fonts.
    void enableGlow(const Color4B& color);
    LabelEffect getLabelEffectType() const { return _label->getLabelEffectType(); }
    Color4B getEffectColor() const { return Color4B(_label->getEffectColor()); }
    void disableEffect();
    void disableEffect(LabelEffect effect);
    /// @}

    Node* getVirtualRenderer() override { return _label; }
    Size getVirtualRendererSize() const override { return _label->getContentSize(); }

protected:
    Text() = default;

    void initRenderer() override;
    void onSizeChanged() override;
    void adaptRenderers() override;
    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    Widget* createCloneInstance() override { return create(); }
    void copySpecialProperties(Widget* model) override;

private:
    /// Follows a change of what the label shows.
    void refit();
    void fitLabel();
    void copyEffects(const Text& model);

    Label* _label = nullptr;
    std::string _fontName = "Thonburi";
    float _fontSize = 10;
    Type _type = Type::SYSTEM;
    bool _touchScaleChangeEnabled = false;
    Vec2 _normalScale{1, 1}; // of the label
    bool _fitDirty = true;
};

} // namespace engine::ui
