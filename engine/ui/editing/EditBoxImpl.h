#pragma once

#include "engine/ui/editing/EditBox.h"

namespace engine::ui {

/// All that an edit box leaves to its platform: the text, how it is shown, and how it is edited.
class EditBoxImpl {
public:
    explicit EditBoxImpl(EditBox* editBox) : _editBox(editBox) {}
    virtual ~EditBoxImpl() = default;
    EditBoxImpl(const EditBoxImpl&) = delete;
    EditBoxImpl& operator=(const EditBoxImpl&) = delete;

    EditBox* getEditBox() const { return _editBox; }

    virtual bool initWithSize(const Size& size) = 0;

    virtual void setText(const char* text) = 0;
    virtual const char* getText() = 0;
    virtual void setFont(const char* name, int size) = 0;
    virtual const char* getFontName() = 0;
    virtual int getFontSize() = 0;
    virtual void setFontColor(const Color4B& color) = 0;
    virtual const Color4B& getFontColor() = 0;
    virtual void setTextHorizontalAlignment(TextHAlignment alignment) = 0;
    virtual TextHAlignment getTextHorizontalAlignment() = 0;

    virtual void setPlaceHolder(const char* text) = 0;
    virtual const char* getPlaceHolder() = 0;
    virtual void setPlaceholderFont(const char* name, int size) = 0;
    virtual const char* getPlaceholderFontName() = 0;
    virtual int getPlaceholderFontSize() = 0;
    virtual void setPlaceholderFontColor(const Color4B& color) = 0;
    virtual const Color4B& getPlaceholderFontColor() = 0;

    virtual void setInputMode(EditBox::InputMode mode) = 0;
    virtual EditBox::InputMode getInputMode() = 0;
    virtual void setInputFlag(EditBox::InputFlag flag) = 0;
    virtual EditBox::InputFlag getInputFlag() = 0;
    virtual void setMaxLength(int maxLength) = 0;
    virtual int getMaxLength() = 0;
    virtual void setReturnType(EditBox::KeyboardReturnType type) = 0;
    virtual EditBox::KeyboardReturnType getReturnType() = 0;

    virtual bool isEditing() = 0;
    virtual void openKeyboard() = 0;
    virtual void closeKeyboard() = 0;
    /// True when a touch that has come to the box is not for the widget.
    virtual bool takeTouch(Event* /*event*/) { return false; }
    virtual void doAnimationWhenKeyboardMove(float duration, float distance) = 0;

    /// What has happened to the box.
    virtual void setPosition(const Vec2& position) = 0;
    virtual void setVisible(bool visible) = 0;
    virtual void setContentSize(const Size& size) = 0;
    virtual void setAnchorPoint(const Vec2& anchorPoint) = 0;
    virtual void onEnter() = 0;
    /// Called ten times a second while the box runs.
    virtual void updatePosition(float /*dt*/) {}
    /// The flags are 0 unless the box has moved.
    virtual void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) = 0;

protected:
    EditBox* _editBox; // the owner
};

/// The implementation for this platform. The caller owns it.
EditBoxImpl* __createSystemEditBox(EditBox* editBox);

} // namespace engine::ui
