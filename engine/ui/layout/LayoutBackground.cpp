#include "engine/scene/LayerGradient.h"
#include "engine/ui/ImageLoading.h"
#include "engine/ui/layout/Layout.h"

#include <utility>

namespace engine::ui {

namespace {

constexpr int COLOR_Z_ORDER = -2;
constexpr int IMAGE_Z_ORDER = -1;

} // namespace

// Colour

void Layout::setBackGroundColorType(BackGroundColorType type) {
    if (_colorType == type)
        return;
    _colorType = type;
    if (_solidLayer)
        removeProtectedChild(std::exchange(_solidLayer, nullptr), true);
    if (_gradientLayer)
        removeProtectedChild(std::exchange(_gradientLayer, nullptr), true);

    LayerColor* layer = nullptr;
    if (type == BackGroundColorType::SOLID) {
        layer = _solidLayer = LayerColor::create();
        setBackGroundColor(_solidColor);
    } else if (type == BackGroundColorType::GRADIENT) {
        layer = _gradientLayer = LayerGradient::create();
        setBackGroundColor(_gradientStartColor, _gradientEndColor);
        setBackGroundColorVector(_gradientVector);
    } else {
        return;
    }
    layer->setContentSize(_contentSize);
    layer->setOpacity(_colorOpacity);
    addProtectedChild(layer, COLOR_Z_ORDER, INVALID_TAG);
}

void Layout::setBackGroundColor(const Color3B& color) {
    _solidColor = color;
    if (_solidLayer)
        _solidLayer->setColor(color);
}

void Layout::setBackGroundColor(const Color3B& start, const Color3B& end) {
    _gradientStartColor = start;
    _gradientEndColor = end;
    if (_gradientLayer) {
        _gradientLayer->setStartColor(start);
        _gradientLayer->setEndColor(end);
    }
}

void Layout::setBackGroundColorOpacity(std::uint8_t opacity) {
    _colorOpacity = opacity;
    if (_solidLayer)
        _solidLayer->setOpacity(opacity);
    if (_gradientLayer)
        _gradientLayer->setOpacity(opacity);
}

void Layout::setBackGroundColorVector(const Vec2& vector) {
    _gradientVector = vector;
    if (_gradientLayer)
        _gradientLayer->setVector(vector);
}

// Image

void Layout::addBackGroundImage() {
    _image = Scale9Sprite::create();
    _image->setRenderingType(renderingType(_imageScale9Enabled));
    addProtectedChild(_image, IMAGE_Z_ORDER, INVALID_TAG);
    _image->setPosition(_contentSize / 2);
}

void Layout::fitBackGroundImage() {
    if (!_image)
        return;
    _image->setPosition(_contentSize / 2);
    _image->setPreferredSize(_imageScale9Enabled ? _contentSize : _imageTextureSize);
}

void Layout::setBackGroundImage(const std::string& fileName, TextureResType texType) {
    if (fileName.empty())
        return;
    if (!_image)
        addBackGroundImage();
    _imageFileName = fileName;
    _imageTexType = texType;
    loadImage(*_image, fileName, texType);

    _imageTextureSize = _image->getContentSize();
    fitBackGroundImage();
    _image->setColor(_imageColor);
    _image->setOpacity(_imageOpacity);
}

void Layout::removeBackGroundImage() {
    if (!_image)
        return;
    removeProtectedChild(std::exchange(_image, nullptr), true);
    _imageFileName.clear();
    _imageTextureSize = Size::ZERO;
}

void Layout::setBackGroundImageScale9Enabled(bool enabled) {
    if (_imageScale9Enabled == enabled)
        return;
    _imageScale9Enabled = enabled;
    if (!_image)
        addBackGroundImage();
    _image->setRenderingType(renderingType(enabled));
    fitBackGroundImage();
    setBackGroundImageCapInsets(_imageCapInsets);
}

void Layout::setBackGroundImageCapInsets(const Rect& capInsets) {
    _imageCapInsets = capInsets;
    if (_image && _imageScale9Enabled)
        _image->setCapInsets(capInsets);
}

void Layout::setBackGroundImageColor(const Color3B& color) {
    _imageColor = color;
    if (_image)
        _image->setColor(color);
}

void Layout::setBackGroundImageOpacity(std::uint8_t opacity) {
    _imageOpacity = opacity;
    if (_image)
        _image->setOpacity(opacity);
}

ResourceData Layout::getRenderFile() const {
    return makeResourceData(_imageFileName, _imageTexType);
}

} // namespace engine::ui
