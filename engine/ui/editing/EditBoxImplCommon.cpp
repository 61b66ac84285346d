/*
 * Keeps an edit box's settings and shows its text or placeholder in two labels while the
 * platform's field is closed. A setter stores the value here and passes it on through a native
 * hook, so getters answer without asking the field. Opening the keyboard hides the labels. The
 * field then reports back through the editBoxEditing methods, which store the text before telling
 * the delegate and the script, and the end of editing brings the labels back. initWithSize must
 * run before the setters, since they reach into the labels.
 */
#include "engine/ui/editing/EditBoxImplCommon.h"

#include "engine/base/Log.h"
#include "engine/math/AffineTransform.h"
#include "engine/script/ScriptEngineManager.h"
#include "engine/text/Label.h"
#include "engine/ui/Helper.h"

#include <cstring>

namespace engine::ui {

namespace {

constexpr const char* PASSWORD_MASK = "\u25CF";

} // namespace

// The name must not be null. An empty name or a size of 0 or less is still stored, but the label
// keeps the font or size it had.
void EditBoxImplCommon::Caption::setFont(const char* name, int size) {
    fontName = name;
    fontSize = size;
    if (!fontName.empty())
        label->setSystemFontName(fontName);
    if (size > 0)
        label->setSystemFontSize(static_cast<float>(size));
}

void EditBoxImplCommon::Caption::setColor(const Color4B& newColor) {
    color = newColor;
    label->setTextColor(color);
}

// Scales the size by the horizontal factor of the label's world transform, which holds for a box
// that is not rotated. Size 20 in a box scaled by 1.5 gives 30, and a fraction is cut off.
int EditBoxImplCommon::Caption::nativeFontSize() const {
    return static_cast<int>(static_cast<float>(fontSize) * label->getNodeToWorldAffineTransform().a);
}

EditBoxImplCommon::EditBoxImplCommon(EditBox* editBox) : EditBoxImpl(editBox) {
    // The colours are set directly, not through setColor, because the labels do not exist yet.
    // initInactiveLabels applies them.
    _text.color = Color4B::WHITE;
    _placeholder.color = Color4B(Color3B::GRAY);
}

EditBoxImplCommon::~EditBoxImplCommon() = default;

bool EditBoxImplCommon::initWithSize(const Size& size) {
    // The order matters. The labels take their default font from the native control, and
    // setContentSize places labels that must exist by then. It also replaces the empty size with
    // which they were first placed.
    createNativeControl(Rect(Vec2::ZERO, size));
    initInactiveLabels(size);
    setContentSize(size);
    return true;
}

// Settings

void EditBoxImplCommon::setText(const char* text) {
    // Null changes nothing, whereas an empty string clears the text and brings up the placeholder.
    if (!text)
        return;
    setNativeText(text);
    _text.string = text;
    refreshInactiveText();
}

void EditBoxImplCommon::setFont(const char* name, int size) {
    _text.setFont(name, size);
    refreshNativeFont();
}

void EditBoxImplCommon::refreshNativeFont() {
    setNativeFont(getFontName(), _text.nativeFontSize());
}

void EditBoxImplCommon::setFontColor(const Color4B& color) {
    _text.setColor(color);
    setNativeFontColor(color);
}

void EditBoxImplCommon::setTextHorizontalAlignment(TextHAlignment alignment) {
    _alignment = alignment;
    setNativeTextHorizontalAlignment(alignment);
    refreshLabelAlignment();
}

void EditBoxImplCommon::setPlaceHolder(const char* text) {
    if (!text)
        return;
    _placeholder.string = text;
    setNativePlaceHolder(getPlaceHolder());
    _placeholder.label->setString(_placeholder.string);
    placeInactiveLabels(_contentSize); // the placeholder is centred by its own height
}

void EditBoxImplCommon::setPlaceholderFont(const char* name, int size) {
    _placeholder.setFont(name, size);
    setNativePlaceholderFont(getPlaceholderFontName(), _placeholder.nativeFontSize());
    placeInactiveLabels(_contentSize);
}

void EditBoxImplCommon::setPlaceholderFontColor(const Color4B& color) {
    _placeholder.setColor(color);
    setNativePlaceholderFontColor(color);
}

void EditBoxImplCommon::setInputMode(EditBox::InputMode mode) {
    _inputMode = mode;
    setNativeInputMode(mode);
    // The mode decides between one centred line and wrapped lines from the top, so the labels are
    // laid out anew.
    placeInactiveLabels(_contentSize);
}

void EditBoxImplCommon::setInputFlag(EditBox::InputFlag flag) {
    _inputFlag = flag;
    setNativeInputFlag(flag);
}

void EditBoxImplCommon::setMaxLength(int maxLength) {
    _maxLength = maxLength;
    setNativeMaxLength(maxLength);
}

void EditBoxImplCommon::setReturnType(EditBox::KeyboardReturnType type) {
    _returnType = type;
    setNativeReturnType(type);
}

void EditBoxImplCommon::setVisible(bool visible) {
    if (visible) {
        // Showing the box brings back the labels, not the field, which appears when the keyboard
        // opens.
        refreshInactiveText();
    } else {
        setNativeVisible(false);
        hideLabels();
    }
}

void EditBoxImplCommon::setContentSize(const Size& size) {
    // A box 100 wide leaves 90 for the text, with 5 free at either side.
    _contentSize = Size(size.width - 2 * LABEL_INSET, size.height);
    log("[Edit text] content size = (%f, %f)", _contentSize.width, _contentSize.height);
    placeInactiveLabels(_contentSize);
}

void EditBoxImplCommon::draw(Renderer*, const Mat4&, std::uint32_t flags) {
    if (flags)
        updateNativeFrame(Helper::convertBoundingBoxToScreen(_editBox));
}

// The labels

void EditBoxImplCommon::initInactiveLabels(const Size& size) {
    for (Caption* caption : {&_text, &_placeholder}) {
        caption->label = Label::create();
        caption->label->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
        caption->label->setTextColor(caption->color);
        _editBox->addChild(caption->label, LABEL_Z_ORDER);
    }
    _text.label->setOverflow(Label::Overflow::CLAMP);
    _text.label->setVisible(false);
    _placeholder.label->enableWrap(false);

    // A copy, because the pointer may lead into the field's own style, which setFont changes
    // before the name is used again.
    const std::string fontName = getNativeDefaultFontName();
    setFont(fontName.c_str(), defaultFontSize(size.height));
    setPlaceholderFont(fontName.c_str(), defaultFontSize(size.height));
}

void EditBoxImplCommon::placeInactiveLabels(const Size& size) {
    const bool multiLine = _inputMode == EditBox::InputMode::ANY;
    const auto place = [&](Label* label, float height) {
        // The labels hang from their upper left corner. In a box 40 high, a placeholder 20 high
        // gets its top at (40 + 20) / 2 = 30 and so reaches down to 10. With several lines the top
        // is at 40 - 5 = 35.
        label->setPosition(LABEL_INSET, multiLine ? size.height - LABEL_INSET : (size.height + height) / 2);
        label->setVerticalAlignment(multiLine ? TextVAlignment::TOP : TextVAlignment::CENTER);
    };
    _text.label->setDimensions(size.width, size.height);
    _text.label->enableWrap(multiLine);
    // The text label is as high as the box, so on a single line its top is the top of the box and
    // the vertical alignment does the centring.
    place(_text.label, size.height);
    place(_placeholder.label, _placeholder.label->getContentSize().height);
}

void EditBoxImplCommon::setInactiveText(const char* text) {
    // The mask goes to the label alone. getText still returns the real text.
    if (_inputFlag != EditBox::InputFlag::PASSWORD) {
        _text.label->setString(text);
        return;
    }
    std::string mask;
    for (std::size_t bytes = std::strlen(text); bytes > 0; --bytes)
        mask += PASSWORD_MASK;
    _text.label->setString(mask);
}

void EditBoxImplCommon::refreshLabelAlignment() {
    _text.label->setHorizontalAlignment(_alignment);
    _placeholder.label->setHorizontalAlignment(_alignment);
}

void EditBoxImplCommon::refreshInactiveText() {
    setInactiveText(getText());
    refreshLabelAlignment();
    // During editing the label's string is kept up to date, but both labels stay hidden, or they
    // would show through behind the field.
    if (_editingMode)
        return;
    _text.label->setVisible(!_text.string.empty());
    _placeholder.label->setVisible(_text.string.empty());
}

void EditBoxImplCommon::hideLabels() {
    _text.label->setVisible(false);
    _placeholder.label->setVisible(false);
}

// Editing. A delegate may remove the box, so it is held wherever one can be reached.

void EditBoxImplCommon::openKeyboard() {
    const Held<EditBox> held(_editBox);
    _editBox->setBrightStyle(Widget::BrightStyle::HIGHLIGHTED);
    // The labels are hidden and the mode is set before the field opens. A delegate that sets the
    // text as editing begins would otherwise make a label visible again.
    hideLabels();
    _editingMode = true;
    setNativeVisible(true);
    nativeOpenKeyboard();
}

void EditBoxImplCommon::closeKeyboard() {
    const Held<EditBox> held(_editBox);
    nativeCloseKeyboard();
    _editingMode = false;
}

void EditBoxImplCommon::editBoxEditingDidBegin() {
    const Held<EditBox> held(_editBox);
    if (EditBoxDelegate* delegate = _editBox->getDelegate())
        delegate->editBoxEditingDidBegin(_editBox);
    sendScriptEvent("began");
}

void EditBoxImplCommon::editBoxEditingChanged(const std::string& text) {
    const Held<EditBox> held(_editBox);
    // Stored first, so that a delegate or script that asks the box for its text gets the new one.
    _text.string = text;
    if (EditBoxDelegate* delegate = _editBox->getDelegate())
        delegate->editBoxTextChanged(_editBox, std::string(text)); // a copy, since it may set another
    sendScriptEvent("changed");
}

void EditBoxImplCommon::editBoxEditingDidEnd(const std::string& text,
                                             EditBoxDelegate::EditBoxEndAction action) {
    const Held<EditBox> held(_editBox);
    _text.string = text;
    if (EditBoxDelegate* delegate = _editBox->getDelegate())
        delegate->editBoxEditingDidEndWithAction(_editBox, action);
    // Asked for again, since the first call may have given the box another delegate or none.
    if (EditBoxDelegate* delegate = _editBox->getDelegate())
        delegate->editBoxReturn(_editBox);
    sendScriptEvent("ended");
    sendScriptEvent("return");
    // A delegate that is not content with the text may have opened the box again.
    if (!isEditing())
        onEndEditing(_text.string);
}

void EditBoxImplCommon::onEndEditing(const std::string&) {
    if (_editBox->isBright())
        _editBox->setBrightStyle(Widget::BrightStyle::NORMAL);
    // Must be cleared before refreshInactiveText, which otherwise returns without showing a label.
    _editingMode = false;
    setNativeVisible(false);
    refreshInactiveText();
}

void EditBoxImplCommon::sendScriptEvent(const char* name) {
    // A handler of 0 means that no script listens, and then the script engine is not even looked
    // up.
    const int handler = _editBox->getScriptEditBoxHandler();
    ScriptEngineProtocol* script = handler ? ScriptEngineManager::getInstance()->getScriptEngine() : nullptr;
    if (!script)
        return;
    CommonScriptData data{handler, {}, _editBox, {}};
    // The name array starts out as zeros and its last byte is never written, so the name stays
    // terminated even if it is cut.
    std::strncpy(data.eventName, name, sizeof data.eventName - 1);
    ScriptEvent event{ScriptEventType::EDIT_BOX, &data};
    script->dispatchScriptEvent(&event);
}

} // namespace engine::ui
