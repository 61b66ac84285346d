/*
 * A button with pictures for its normal, pressed and disabled states and an optional title.
 * Loading fills _images, and the normal picture also feeds the size through setupNormalTexture.
 * getVirtualRendererSize tells the sizing code in Widget how large the content is, taken from
 * picture, title or both. Press changes choose the picture to show and zoom it along with the
 * title.
 */
#include "engine/ui/controls/Button.h"

#include "engine/actions/TransformActions.h"
#include "engine/base/ObjectFactory.h"
#include "engine/text/Label.h"
#include "engine/ui/ImageLoading.h"

namespace engine::ui {

namespace {

constexpr float ZOOM_SECONDS = 0.05f;

// Nothing else here refers to this object; it exists for what its constructor does with the name
// and the function during static initialisation.
const ObjectFactory::TInfo registration("Button", &Button::createInstance);

// Both take a null node: a button need not have a title.

void scaleAtOnce(Node* node, float scale) {
    if (!node)
        return;
    // A zoom still running would go on changing the scale after it is set here.
    node->stopAllActions();
    node->setScale(scale, scale);
}

void scaleGradually(Node* node, float scale) {
    if (!node)
        return;
    // Stops the zoom in progress, so that two of them do not pull at the same node.
    node->stopAllActions();
    node->runAction(ScaleTo::create(ZOOM_SECONDS, scale, scale));
}

} // namespace

Button::Button() {
    setTouchEnabled(true);
}

Button* Button::create() {
    auto* button = new Button;
    return finishCreate(button, button->init());
}

Button* Button::create(const std::string& normalImage, const std::string& selectedImage,
                       const std::string& disableImage, TextureResType texType) {
    auto* button = new Button;
    return finishCreate(button, button->init(normalImage, selectedImage, disableImage, texType));
}

bool Button::init(const std::string& normalImage, const std::string& selectedImage,
                  const std::string& disableImage, TextureResType texType) {
    // If the base fails to initialise, no image is loaded.
    if (!Widget::init())
        return false;
    loadTextures(normalImage, selectedImage, disableImage, texType);
    return true;
}

void Button::initRenderer() {
    _images.createRenderers(*this, Scale9Sprite::RenderingType::SIMPLE);
}

// Images

void Button::loadTextures(const std::string& normal, const std::string& selected, const std::string& disabled,
                          TextureResType texType) {
    loadTextureNormal(normal, texType);
    loadTexturePressed(selected, texType);
    loadTextureDisabled(disabled, texType);
}

void Button::loadTextureNormal(const std::string& file, TextureResType texType) {
    _images.load(StateImages::NORMAL, file, texType);
    // Has to come before setupNormalTexture, which applies _customSize when the size is not
    // ignored. With a 120x40 image and no size set, the button becomes 120x40; the other way round
    // it would be given a zero size.
    adoptAsCustomSize(getNormalTextureSize());
    setupNormalTexture();
}

void Button::loadTexturePressed(const std::string& file, TextureResType texType) {
    _images.load(StateImages::PRESSED, file, texType);
    // Only the normal picture counts for the size, so loading this one just refreshes the
    // displayed colours.
    updateChildrenDisplayedRGBA();
}

void Button::loadTextureDisabled(const std::string& file, TextureResType texType) {
    _images.load(StateImages::DISABLED, file, texType);
    updateChildrenDisplayedRGBA();
}

void Button::loadTextureNormal(SpriteFrame* spriteFrame) {
    _images.load(StateImages::NORMAL, spriteFrame);
    setupNormalTexture();
}

void Button::loadTexturePressed(SpriteFrame* spriteFrame) {
    _images.load(StateImages::PRESSED, spriteFrame);
    updateChildrenDisplayedRGBA();
}

void Button::loadTextureDisabled(SpriteFrame* spriteFrame) {
    _images.load(StateImages::DISABLED, spriteFrame);
    updateChildrenDisplayedRGBA();
}

void Button::setupNormalTexture() {
    updateChildrenDisplayedRGBA();
    // Without unified sizes the picture's size is offered, and Widget decides whether to use it.
    // With them, an unsliced button takes the larger of title and picture, and a sliced one keeps
    // the size it has.
    if (!_unifySize)
        updateContentSizeWithTextureSize(getNormalTextureSize());
    else if (!isScale9Enabled())
        updateContentSizeWithTextureSize(getNormalSize());
}

void Button::setCapInsets(const Rect& capInsets) {
    for (StateImages::State state : StateImages::STATES)
        _images.setCapInsets(state, capInsets);
}

void Button::onScale9Changed() {
    _images.setRenderingType(renderingType(isScale9Enabled()));
    for (StateImages::State state : StateImages::STATES)
        _images.setCapInsets(state, _images.getCapInsets(state));
    // No earlier style is left standing when setBright is called again with the unchanged value.
    _brightStyle = BrightStyle::NONE;
    setBright(_bright);
}

// Size

void Button::ignoreContentAdaptWithSize(bool ignore) {
    // With unified sizes the argument has no effect: the size is worked out afresh and _ignoreSize
    // stays as it was.
    if (_unifySize)
        updateContentSize();
    else
        SliceableWidget::ignoreContentAdaptWithSize(ignore);
}

void Button::updateContentSize() {
    if (_unifySize) {
        // Going to Node directly leaves _customSize as requested, where Widget's setter would
        // overwrite it with the computed size. That setter would also have called onSizeChanged,
        // so it is called by hand here. If neither flag is set, the function leaves the size
        // alone.
        Node::setContentSize(isScale9Enabled() ? _customSize : getNormalSize());
        onSizeChanged();
    } else if (_ignoreSize) {
        setContentSize(getVirtualRendererSize());
    }
}

void Button::onSizeChanged() {
    // The child widgets are updated first, then the title is placed for the new size.
    Widget::onSizeChanged();
    if (_title)
        updateTitleLocation();
}

// Each axis takes the larger value: a 90x20 title on a 60x40 picture gives 90x40. Without a title
// the picture alone counts.
Size Button::getNormalSize() const {
    const Size title = _title ? _title->getContentSize() : Size::ZERO;
    const Size& image = getRendererNormal()->getContentSize();
    return {std::max(title.width, image.width), std::max(title.height, image.height)};
}

Size Button::getVirtualRendererSize() const {
    if (_unifySize)
        return getNormalSize();
    // A button made of text alone is measured by its title; an empty title does not count.
    if (_title && !_images.isLoaded(StateImages::NORMAL) && !_title->getString().empty())
        return _title->getContentSize();
    return getNormalTextureSize();
}

// Looks

Node* Button::getVirtualRenderer() {
    // The disabled state wins over any style. A bright button whose style is NONE has no renderer
    // to offer, so callers must expect null.
    if (!_bright)
        return _images.getRenderer(StateImages::DISABLED);
    if (_brightStyle == BrightStyle::NORMAL)
        return getRendererNormal();
    return _brightStyle == BrightStyle::HIGHLIGHTED ? _images.getRenderer(StateImages::PRESSED) : nullptr;
}

void Button::onPressStateChangedToNormal() {
    _images.showNormal();
    // Without a pressed picture the zoom is the only sign of a press, so it is undone here
    // whatever _pressedActionEnabled says. With one, there is a zoom to undo only if that flag is
    // set.
    if (!_images.isLoaded(StateImages::PRESSED)) {
        scaleAtOnce(getRendererNormal(), 1);
        scaleAtOnce(_title, 1);
    } else if (_pressedActionEnabled) {
        scaleAtOnce(getRendererNormal(), 1);
        scaleAtOnce(_images.getRenderer(StateImages::PRESSED), 1);
        (_unifySize ? scaleGradually : scaleAtOnce)(_title, 1);
    }
}

void Button::onPressStateChangedToPressed() {
    _images.showPressed();
    // _zoomScale is what is added to the normal scale: 0.1 gives 1.1, and a negative value shrinks
    // the button.
    const float zoom = 1 + _zoomScale;
    if (!_images.isLoaded(StateImages::PRESSED)) {
        scaleAtOnce(getRendererNormal(), zoom);
        scaleAtOnce(_title, zoom);
    } else if (_pressedActionEnabled) {
        scaleAtOnce(getRendererNormal(), zoom);
        // The pressed picture and the title grow over ZOOM_SECONDS, while the normal picture takes
        // its new scale at once.
        scaleGradually(_images.getRenderer(StateImages::PRESSED), zoom);
        scaleGradually(_title, zoom);
    }
}

void Button::onPressStateChangedToDisabled() {
    _images.showDisabled();
    getRendererNormal()->setScale(1);
    _images.getRenderer(StateImages::PRESSED)->setScale(1);
}

// Cloning

void Button::copySpecialProperties(Widget* model) {
    // A model of another type is ignored, and nothing below is copied.
    const auto* button = dynamic_cast<Button*>(model);
    if (!button)
        return;
    copySlicing(*button);
    _images.copyPictures(button->_images);
    _images.copySources(button->_images);
    // Follows the copying of the pictures, because it takes the button's size from the normal one.
    setupNormalTexture();
    for (StateImages::State state : StateImages::STATES)
        _images.setCapInsets(state, button->_images.getCapInsets(state));

    // A model without a title leaves the title of this button untouched.
    if (button->_title) {
        setTitleText(button->getTitleText());
        setTitleColor(button->getTitleColor()); // before the font: a bitmap font takes no colour
        setTitleFontName(button->getTitleFontName());
        setTitleFontSize(button->getTitleFontSize());
    }
    setPressedActionEnabled(button->_pressedActionEnabled);
    setZoomScale(button->_zoomScale);
    setBright(_bright); // now with the images
}

} // namespace engine::ui
