/*
 * Runs the desktop's text field behind an edit box and shows its bitmap through a sprite inside
 * the box. While the field is open, draw moves it to the box's place in the window and renews the
 * sprite's texture when the field has something new to show. What the field reports goes to the
 * common base, which tells the delegate and the script. Three units meet here: world points,
 * window points and pixels. The field works in pixels, so sizes are converted on the way in, and
 * the sprite is scaled back to the box's units.
 */
#include "engine/ui/editing/EditBoxImplMac.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/events/Event.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/Helper.h"
#include "engine/window/Device.h"
#include "engine/window/GLViewImpl.h"

#include <cmath>
#include <utility>

namespace engine::ui {

namespace {

using Kind = platform::TextField::Kind;
using EndAction = EditBoxDelegate::EditBoxEndAction;
using Horizontal = platform::TextStyle::Horizontal;

// Each in the order of the enumeration that it is looked up by.
constexpr EndAction END_ACTIONS[] = {EndAction::UNKNOWN, EndAction::TAB_TO_NEXT, EndAction::TAB_TO_PREVIOUS,
                                     EndAction::RETURN};
constexpr const char* FLAG_NAMES[] = {"PASSWORD",
                                      "SENSITIVE",
                                      "INITIAL_CAPS_WORD",
                                      "INITIAL_CAPS_SENTENCE",
                                      "INITIAL_CAPS_ALL_CHARACTERS",
                                      "LOWERCASE_ALL_CHARACTERS"};

/// Null when the director runs without one.
platform::Window* findWindow() {
    // The cast also gives null for a missing view, so one test covers both cases.
    const auto* view = dynamic_cast<GLViewImpl*>(Director::getInstance()->getOpenGLView());
    return view ? view->getCocoaWindow() : nullptr;
}

float pixelsPerWindowPoint() {
    const GLView* view = Director::getInstance()->getOpenGLView();
    return view ? view->getRetinaFactor() : 1;
}

// With a view scale of 1.5 and a retina factor of 2, one world point is 3 pixels. Without a view,
// lengths pass unchanged.
float pixelsPerWorldPoint() {
    const GLView* view = Director::getInstance()->getOpenGLView();
    return view ? view->getScaleX() * view->getRetinaFactor() : 1;
}

int toPixel(float length) {
    return static_cast<int>(std::lround(length));
}

} // namespace

EditBoxImpl* __createSystemEditBox(EditBox* editBox) {
    return new EditBoxImplMac(editBox);
}

EditBoxImplMac::EditBoxImplMac(EditBox* editBox) : EditBoxImplCommon(editBox) {}

EditBoxImplMac::~EditBoxImplMac() = default;

void EditBoxImplMac::createNativeControl(const Rect& frame) {
    const Size pixels = frame.size * pixelsPerWorldPoint();
    // This frame has a size but no place yet. The height is needed at once, as a font size below 0
    // is derived from it. updateNativeFrame sets the place later.
    _field.setFrame({.width = toPixel(pixels.width), .height = toPixel(pixels.height)});
    _picture = Sprite::create();
    _picture->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    _editBox->addProtectedChild(_picture, LABEL_Z_ORDER);
    // Comes last because it reaches for the sprite.
    setNativeVisible(false);
}

// Settings

void EditBoxImplMac::setNativeFont(const char* name, int size) {
    // The style is read, changed and written back whole, so that colour and alignment survive a
    // change of font.
    platform::TextStyle style = _field.getStyle();
    style.font = *name ? Device::findFont(name) : platform::SYSTEM_FONT;
    // The field's height is in pixels already, so the default is not scaled: 60 pixels give a font
    // of 40. A given size is in world points, and 20 at 3 pixels per point becomes 60.
    style.size = size < 0 ? defaultFontSize(static_cast<float>(_field.getFrame().height))
                          : static_cast<int>(static_cast<float>(size) * pixelsPerWorldPoint());
    _field.setStyle(style);
}

void EditBoxImplMac::setNativeFontColor(const Color4B& color) {
    platform::TextStyle style = _field.getStyle();
    style.red = color.r;
    style.green = color.g;
    style.blue = color.b;
    style.alpha = color.a;
    _field.setStyle(style);
}

void EditBoxImplMac::setNativeTextHorizontalAlignment(TextHAlignment alignment) {
    platform::TextStyle style = _field.getStyle();
    style.horizontal = alignment == TextHAlignment::CENTER  ? Horizontal::CENTRE
                       : alignment == TextHAlignment::RIGHT ? Horizontal::RIGHT
                                                            : Horizontal::LEFT;
    _field.setStyle(style);
}

void EditBoxImplMac::setNativeInputMode(EditBox::InputMode mode) {
    // A password field keeps its kind whatever the mode, or its text would become readable.
    if (_field.getKind() != Kind::PASSWORD)
        _field.setKind(mode == EditBox::InputMode::ANY ? Kind::MULTI_LINE : Kind::SINGLE_LINE);
}

void EditBoxImplMac::setNativeInputFlag(EditBox::InputFlag flag) {
    // Stores the new flag and compares the old one in one step. Setting the same flag twice leaves
    // the field alone.
    if (std::exchange(_fieldFlag, flag) == flag)
        return;
    if (flag == EditBox::InputFlag::PASSWORD) {
        _field.setKind(Kind::PASSWORD);
        return;
    }
    // A field of another kind is not touched, so one with several lines keeps them.
    if (_field.getKind() == Kind::PASSWORD)
        _field.setKind(Kind::SINGLE_LINE);
    log("%s not implemented", FLAG_NAMES[static_cast<int>(flag)]);
}

void EditBoxImplMac::setNativeReturnType(EditBox::KeyboardReturnType) {
    log("setReturnType not implemented");
}

// Editing

void EditBoxImplMac::nativeOpenKeyboard() {
    // A click may come before the next frame is drawn.
    if (Director::getInstance()->getOpenGLView())
        updateNativeFrame(Helper::convertBoundingBoxToScreen(_editBox));
    _field.open(findWindow());
}

void EditBoxImplMac::setNativeVisible(bool visible) {
    // Showing affects the sprite alone, and nativeOpenKeyboard opens the field. Hiding also closes
    // the field, so no hidden box goes on taking keys.
    _picture->setVisible(visible);
    if (!visible)
        _field.close();
}

void EditBoxImplMac::textFieldDidEndEditing(Ending ending) {
    // Nothing may follow this call, since the box and this object may be gone when it returns.
    editBoxEditingDidEnd(_field.getText(), END_ACTIONS[static_cast<int>(ending)]);
}

/// The field lies in the scene, and only the scene knows who takes a click there. So the touch begins before
/// the window makes it begin, and ends again when it comes through to the box.
bool EditBoxImplMac::textFieldIsCovered(float x, float y) {
    GLView* view = Director::getInstance()->getOpenGLView();
    // A box that takes no touches would never get the trial touch, and a click outside the
    // viewport does not concern the scene. Neither counts as covered.
    if (!_editBox->isTouchEnabled() || !view->getViewPortRect().containsPoint({x, y}))
        return false;
    _awaitsTouch = true;
    view->handleTouchesBegin(1, &GLViewImpl::MOUSE_POINTER, &x, &y);
    // takeTouch clears the flag when the touch arrives at the box. If it is still set here,
    // something else in the scene received the touch, so the field closes and the click counts as
    // covered.
    if (std::exchange(_awaitsTouch, false)) {
        _field.close();
        return true;
    }
    // The touch did reach the box and was just a trial, so it is cancelled and leaves no touch
    // pending in the view.
    view->handleTouchesCancel(1, &GLViewImpl::MOUSE_POINTER, &x, &y);
    return false;
}

bool EditBoxImplMac::takeTouch(Event* event) {
    // Without a trial under way this is an ordinary touch, which is left to the widget. A trial
    // touch is used up here and goes no further.
    if (!std::exchange(_awaitsTouch, false))
        return false;
    event->stopPropagation();
    return true;
}

void EditBoxImplMac::updatePosition(float dt) {
    if (!isEditing())
        return;
    _field.advance(dt);
    // No node is told when one above it is hidden.
    if (!Widget::isAncestorsVisible(_editBox))
        _field.close();
}

// The picture

void EditBoxImplMac::draw(Renderer*, const Mat4&, std::uint32_t) {
    if (!isEditing())
        return;
    // Not only when the box has moved: its place in the window also changes with the window's size.
    const Rect screenRect = Helper::convertBoundingBoxToScreen(_editBox);
    if (!screenRect.equals(_screenRect))
        updateNativeFrame(screenRect);
    // Follows the placing, so that the bitmap is drawn for the current frame. An unchanged field
    // keeps its texture.
    if (_field.needsDisplay())
        refreshPicture();
}

void EditBoxImplMac::updateNativeFrame(const Rect& screenRect) {
    _screenRect = screenRect;
    const Rect pixels = screenRect * pixelsPerWindowPoint();
    // Written as a negation so that a size that is not a number is caught too. An empty size would
    // mean a division by zero below.
    if (!(pixels.size.width > 0 && pixels.size.height > 0)) {
        _field.setFrame({});
        return;
    }
    const Size& box = _editBox->getContentSize();
    // A box 200 wide that covers 400 pixels has 0.5 units to the pixel, and the label inset of 5
    // becomes 10 pixels.
    const Vec2 pixelSize(box.width / pixels.size.width, box.height / pixels.size.height); // in the box
    const platform::TextField::Frame frame{toPixel(pixels.origin.x),           toPixel(pixels.origin.y),
                                           toPixel(pixels.size.width),         toPixel(pixels.size.height),
                                           toPixel(LABEL_INSET / pixelSize.x), pixelsPerWindowPoint()};
    _field.setFrame(frame);
    // The font is given in pixels and depends on the box's scale, which may have changed with the
    // frame.
    refreshNativeFont();

    // The frame was rounded to whole pixels, so the sprite is shifted by the difference. An origin
    // at 10.4 rounds to 10, and at 0.5 units to the pixel the sprite moves by -0.2. The sign turns
    // for y, because the window counts downwards and the box upwards.
    _picture->setPosition((static_cast<float>(frame.x) - pixels.origin.x) * pixelSize.x,
                          box.height - (static_cast<float>(frame.y) - pixels.origin.y) * pixelSize.y);
    _picture->setScale(pixelSize.x, pixelSize.y);
}

void EditBoxImplMac::refreshPicture() {
    const platform::TextBitmap bitmap = _field.draw();
    const Size pixels(static_cast<float>(bitmap.width), static_cast<float>(bitmap.height));
    auto* texture = new Texture2D;
    const bool filled =
        !bitmap.pixels.empty() &&
        texture->initWithData(bitmap.pixels.data(), std::ssize(bitmap.pixels), backend::PixelFormat::RGBA8888,
                              bitmap.width, bitmap.height, pixels);
    // Without a usable bitmap the sprite is hidden, so the texture it had before does not show.
    _picture->setVisible(filled);
    if (filled) {
        _picture->setTexture(texture);
        _picture->setTextureRect(Rect(Vec2::ZERO, texture->getContentSize()));
        // In pixels, because the sprite's scale turns them into the box's units.
        _picture->setContentSize(pixels);
        // The bitmap's colours are blended as already multiplied by alpha. Opacity must therefore
        // dim the colours too, or a fading box would look too bright.
        _picture->setBlendFunc(BlendFunc::ALPHA_PREMULTIPLIED);
        _picture->setOpacityModifyRGB(true);
    }
    // Gives up the reference from new on both paths. A texture in use lives on through the sprite.
    texture->release();
}

} // namespace engine::ui
