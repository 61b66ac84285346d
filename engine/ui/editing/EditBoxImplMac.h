#pragma once

#include "engine/ui/editing/EditBoxImplCommon.h"
#include "platform/appkit/TextField.h"

namespace engine {
class Sprite;
}

namespace engine::ui {

/// Edits the text in the desktop's text field. Nothing can be laid over the window's picture, so the field's
/// bitmap is shown by a sprite in the box, pixel on pixel.
class EditBoxImplMac : public EditBoxImplCommon, private platform::TextFieldDelegate {
public:
    explicit EditBoxImplMac(EditBox* editBox);
    ~EditBoxImplMac() override;

    bool isEditing() override { return _field.isOpen(); }
    bool takeTouch(Event* event) override;
    void updatePosition(float dt) override;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    void createNativeControl(const Rect& frame) override;
    void setNativeFont(const char* name, int size) override;
    void setNativeFontColor(const Color4B& color) override;
    void setNativeInputMode(EditBox::InputMode mode) override;
    void setNativeInputFlag(EditBox::InputFlag flag) override;
    void setNativeReturnType(EditBox::KeyboardReturnType type) override;
    void setNativeTextHorizontalAlignment(TextHAlignment alignment) override;
    void setNativeText(const char* text) override { _field.setText(text); }
    void setNativeVisible(bool visible) override;
    void updateNativeFrame(const Rect& screenRect) override;
    const char* getNativeDefaultFontName() override { return _field.getStyle().font.c_str(); }
    void nativeOpenKeyboard() override;
    void nativeCloseKeyboard() override { _field.close(); }
    void setNativeMaxLength(int maxLength) override { _field.setMaxLength(maxLength); }

    // The field shows no placeholder.
    void setNativePlaceHolder(const char*) override {}
    void setNativePlaceholderFont(const char*, int) override {}
    void setNativePlaceholderFontColor(const Color4B&) override {}

private:
    void textFieldDidBeginEditing() override { editBoxEditingDidBegin(); }
    void textFieldDidChange() override { editBoxEditingChanged(_field.getText()); }
    void textFieldDidEndEditing(Ending ending) override;
    bool textFieldIsCovered(float x, float y) override;

    void refreshPicture();

    platform::TextField _field{*this};
    EditBox::InputFlag _fieldFlag = EditBox::InputFlag::LOWERCASE_ALL_CHARACTERS;
    Rect _screenRect; // of the box, when the field was last placed
    Held<Sprite> _picture;
    bool _awaitsTouch = false;
};

} // namespace engine::ui
