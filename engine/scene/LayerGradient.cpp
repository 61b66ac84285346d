/*
 * Gives the four corners of a LayerColor different colours, so that the fill runs from start to
 * end along a vector. The setters for the end colour, the opacities, the vector and the
 * interpolation store their value and have updateColor work out all corners again. Drawing is left
 * to the base class.
 */
#include "engine/scene/LayerGradient.h"

#include <cmath>
#include <numbers>

namespace engine {

LayerGradient* LayerGradient::create() {
    auto* layer = new LayerGradient;
    return finishCreate(layer, layer->init());
}

LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end) {
    auto* layer = new LayerGradient;
    return finishCreate(layer, layer->initWithColor(start, end));
}

LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end, const Vec2& vector) {
    auto* layer = new LayerGradient;
    return finishCreate(layer, layer->initWithColor(start, end, vector));
}

bool LayerGradient::init() {
    return initWithColor(Color4B::BLACK, Color4B::BLACK);
}

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end) {
    return initWithColor(start, end, Vec2(0, -1));
}

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector) {
    // The fields come first because the base call below reaches updateColor, which reads them. The
    // start alpha goes to _startOpacity and the node gets 255; otherwise that alpha would count
    // twice at the start and dim the end as well.
    _startOpacity = start.a;
    _endColor = Color3B(end);
    _endOpacity = end.a;
    _vector = vector;
    _compressedInterpolation = true;
    return LayerColor::initWithColor(Color4B(start.r, start.g, start.b, 255));
}

std::string LayerGradient::getDescription() const {
    return "<LayerGradient | Tag = " + std::to_string(_tag) + ">";
}

void LayerGradient::setStartColor(const Color3B& color) {
    setColor(color);
}

void LayerGradient::setEndColor(const Color3B& color) {
    _endColor = color;
    updateColor();
}

void LayerGradient::setStartOpacity(std::uint8_t opacity) {
    _startOpacity = opacity;
    updateColor();
}

void LayerGradient::setEndOpacity(std::uint8_t opacity) {
    _endOpacity = opacity;
    updateColor();
}

void LayerGradient::setVector(const Vec2& vector) {
    _vector = vector;
    updateColor();
}

void LayerGradient::setCompressedInterpolation(bool compressedInterpolation) {
    _compressedInterpolation = compressedInterpolation;
    updateColor();
}

void LayerGradient::updateColor() {
    // The plain colour is what remains when the vector is zero and has no direction to divide by.
    LayerColor::updateColor();
    const float length = _vector.length();
    if (length == 0)
        return;

    constexpr float DIAGONAL = std::numbers::sqrt2_v<float>;
    Vec2 u = _vector / length;
    // Stretches u until |x| + |y| is √2, as it is for a diagonal unit vector, so that opposite
    // corners reach the full colours: (0, -1) becomes (0, -1.414).
    if (_compressedInterpolation)
        u.scale(DIAGONAL / (std::abs(u.x) + std::abs(u.y)));

    const float opacity = _displayedOpacity / 255.0f;
    const Color4F start(_displayedColor, _startOpacity * opacity / 255.0f);
    const Color4F end(_endColor, _endOpacity * opacity / 255.0f);
    const float shares[] = {u.x + u.y, u.y - u.x, u.x - u.y, -u.x - u.y};
    // A share from -√2 to √2 becomes a start portion from 0 to 1. For the vector (0, -1) the lower
    // corners have -1.414, which gives 0, and the upper ones 1.414, which gives 1. Without
    // compression the portions are about 0.15 and 0.85.
    for (std::size_t i = 0; i < std::size(shares); ++i)
        _vertices[i].color = end + (start - end) * ((DIAGONAL + shares[i]) / (2 * DIAGONAL));
}

} // namespace engine
