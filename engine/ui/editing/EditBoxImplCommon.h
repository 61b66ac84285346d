#pragma once

#include "engine/base/Held.h"
#include "engine/ui/editing/EditBoxImpl.h"

#include <string>

namespace engine {
class Label;
}

namespace engine::ui {

/// What is the same on all platforms: it keeps the settings, shows text or placeholder in labels while the
/// box rests, and passes on what the platform's own field reports. That field is reached through the native
/// hooks.
class EditBoxImplCommon : public EditBoxImpl {
public:
    explicit EditBoxImplCommon(EditBox* editBox);
    ~EditBoxImplCommon() override;

    bool initWithSize(const Size& size) override;

    void setText(const char* text) override;
    const char* getText() override { return _text.string.c_str(); }
    void setFont(const char* name, int size) override;
    const char* getFontName() override { return _text.fontName.c_str(); }
    int getFontSize() override { return _text.fontSize; }
    void setFontColor(const Color4B& color) override;
    const Color4B& getFontColor() override { return _text.color; }
    void setTextHorizontalAlignment(TextHAlignment alignment) override;
    TextHAlignment getTextHorizontalAlignment() override { return _alignment; }

    void setPlaceHolder(const char* text) override;
    const char* getPlaceHolder() override { return _placeholder.string.c_str(); }
    void setPlaceholderFont(const char* name, int size) override;
    const char* getPlaceholderFontName() override { return _placeholder.fontName.c_str(); }
    int getPlaceholderFontSize() override { return _placeholder.fontSize; }
    void setPlaceholderFontColor(const Color4B& color) override;
    const Color4B& getPlaceholderFontColor() override { return _placeholder.color; }

    void setInputMode(EditBox::InputMode mode) override;
    EditBox::InputMode getInputMode() override { return _inputMode; }
    void setInputFlag(EditBox::InputFlag flag) override;
    EditBox::InputFlag getInputFlag() override { return _inputFlag; }
    void setMaxLength(int maxLength) override;
    int getMaxLength() override { return _maxLength; }
    void setReturnType(EditBox::KeyboardReturnType type) override;
    EditBox::KeyboardReturnType getReturnType() override { return _returnType; }

    void openKeyboard() override;
    void closeKeyboard() override;
    void doAnimationWhenKeyboardMove(float, float) override {}

    void setPosition(const Vec2&) override {}
    void setVisible(bool visible) override;
    void setContentSize(const Size& size) override;
    void setAnchorPoint(const Vec2&) override {}
    void onEnter() override { setInactiveText(getText()); }
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

    void initInactiveLabels(const Size& size);
    void placeInactiveLabels(const Size& size);
    void setInactiveText(const char* text);
    void refreshLabelAlignment();
    virtual void refreshInactiveText();
    virtual void onEndEditing(const std::string& text);

    /// @name For the platform's field to call
    /// The box, and this object with it, may be gone when one of them returns.
    /// @{
    void editBoxEditingDidBegin();
    void editBoxEditingChanged(const std::string& text);
    void editBoxEditingDidEnd(const std::string& text, EditBoxDelegate::EditBoxEndAction action);
    /// @}

protected:
    static constexpr float LABEL_INSET = 5; // left and right, and above several lines
    static constexpr int LABEL_Z_ORDER = 9999;

    static int defaultFontSize(float height) { return static_cast<int>(height * 2 / 3); }
    /// Tells the field the font again, at the scale that the box has by now.
    void refreshNativeFont();

    /// @name Native hooks
    /// @{
    /// Hidden at first.
    virtual void createNativeControl(const Rect& frame) = 0;
    /// Font sizes are in points of the world.
    virtual void setNativeFont(const char* name, int size) = 0;
    virtual void setNativeFontColor(const Color4B& color) = 0;
    virtual void setNativePlaceholderFont(const char* name, int size) = 0;
    virtual void setNativePlaceholderFontColor(const Color4B& color) = 0;
    virtual void setNativeInputMode(EditBox::InputMode mode) = 0;
    virtual void setNativeInputFlag(EditBox::InputFlag flag) = 0;
    virtual void setNativeReturnType(EditBox::KeyboardReturnType type) = 0;
    virtual void setNativeTextHorizontalAlignment(TextHAlignment alignment) = 0;
    virtual void setNativeText(const char* text) = 0;
    virtual void setNativePlaceHolder(const char* text) = 0;
    virtual void setNativeVisible(bool visible) = 0;
    /// In the window's own points, from its upper left corner.
    virtual void updateNativeFrame(const Rect& screenRect) = 0;
    virtual const char* getNativeDefaultFontName() = 0;
    virtual void nativeOpenKeyboard() = 0;
    virtual void nativeCloseKeyboard() = 0;
    virtual void setNativeMaxLength(int /*maxLength*/) {}
    /// @}

private:
    /// The text or the placeholder, and the label that shows it.
    struct Caption {
        void setFont(const char* name, int size);
        void setColor(const Color4B& newColor);
        int nativeFontSize() const;

        Held<Label> label;
        std::string string;
        std::string fontName;
        int fontSize = -1;
        Color4B color;
    };

    void hideLabels();
    void sendScriptEvent(const char* name);

    Caption _text;
    Caption _placeholder;
    EditBox::InputMode _inputMode = EditBox::InputMode::SINGLE_LINE;
    EditBox::InputFlag _inputFlag = EditBox::InputFlag::INITIAL_CAPS_ALL_CHARACTERS;
    EditBox::KeyboardReturnType _returnType = EditBox::KeyboardReturnType::DEFAULT;
    TextHAlignment _alignment = TextHAlignment::LEFT;
    int _maxLength = -1;
    Size _contentSize; // of the box, without the insets at its sides
    bool _editingMode = false;
};

} // namespace engine::ui
