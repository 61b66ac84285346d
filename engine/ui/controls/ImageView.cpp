#include "engine/ui/controls/ImageView.h"

#include "engine/base/Log.h"
#include "engine/base/ObjectFactory.h"
#include "engine/ui/Helper.h"
#include "engine/ui/ImageLoading.h"
#include "engine/ui/Scale9Sprite.h"

namespace engine::ui {

namespace {

constexpr int IMAGE_Z_ORDER = -1;

const ObjectFactory::TInfo registration("ImageView", &ImageView::createInstance);

} // namespace

ImageView* ImageView::create() {
    auto* view = new ImageView;
    return finishCreate(view, view->init());
}

ImageView* ImageView::create(const std::string& file, TextureResType texType) {
    auto* view = new ImageView;
    return finishCreate(view, view->init(file, texType));
}

bool ImageView::init(const std::string& file, TextureResType texType) {
    if (!Widget::init())
        return false;
    loadTexture(file, texType);
    return true;
}

void ImageView::initRenderer() {
    _renderer = Scale9Sprite::create();
    _renderer->setRenderingType(Scale9Sprite::RenderingType::SIMPLE);
    addProtectedChild(_renderer, IMAGE_Z_ORDER);
}

void ImageView::loadTexture(const std::string& file, TextureResType texType) {
    if (file.empty())
        return;
    _source = makeResourceData(file, texType);
    loadImage(*_renderer, file, texType);
    adoptAsCustomSize(_renderer->getOriginalSize());
    setupTexture();
}

void ImageView::loadTexture(SpriteFrame* spriteFrame) {
    _renderer->initWithSpriteFrame(spriteFrame);
    setupTexture();
}

void ImageView::setupTexture() {
    _textureSize = _renderer->getOriginalSize();
    updateChildrenDisplayedRGBA();
    updateContentSizeWithTextureSize(_textureSize);
    _fitDirty = true;
}

void ImageView::setTextureRect(const Rect& rect) {
    if (isScale9Enabled())
        return;
    if (_renderer)
        _renderer->setTextureRect(rect);
    else
        log("Warning!! you should load texture before set the texture's rect!");
}

void ImageView::setCapInsets(const Rect& capInsets) {
    _capInsets = Helper::restrictCapInsetRect(capInsets, _textureSize);
    if (isScale9Enabled())
        _renderer->setCapInsets(_capInsets);
}

void ImageView::onScale9Changed() {
    _renderer->setRenderingType(renderingType(isScale9Enabled()));
    setCapInsets(_capInsets);
    _fitDirty = true;
}

void ImageView::setBlendFunc(const BlendFunc& blendFunc) {
    _renderer->setBlendFunc(blendFunc);
}

const BlendFunc& ImageView::getBlendFunc() const {
    return _renderer->getBlendFunc();
}

Node* ImageView::getVirtualRenderer() {
    return _renderer;
}

void ImageView::onSizeChanged() {
    Widget::onSizeChanged();
    _fitDirty = true;
}

void ImageView::adaptRenderers() {
    if (!std::exchange(_fitDirty, false))
        return;
    _renderer->setPreferredSize(_contentSize);
    _renderer->setPosition(_contentSize * 0.5f);
}

void ImageView::copySpecialProperties(Widget* model) {
    const auto* view = dynamic_cast<ImageView*>(model);
    if (!view)
        return;
    copySlicing(*view);
    loadTexture(view->_renderer->getSpriteFrame());
    setCapInsets(view->_capInsets);
}

} // namespace engine::ui
