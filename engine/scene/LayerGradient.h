#pragma once

#include "engine/scene/LayerColor.h"

namespace engine {

/// A layer that runs from one colour to another in a straight direction, from top to bottom unless told
/// otherwise. The start colour is the colour of the node.
class LayerGradient : public LayerColor {
public:
    static LayerGradient* create();
    static LayerGradient* create(const Color4B& start, const Color4B& end);
    static LayerGradient* create(const Color4B& start, const Color4B& end, const Vec2& vector);
    bool init() override;
    bool initWithColor(const Color4B& start, const Color4B& end);
    bool initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector);

    std::string getDescription() const override;

    void setStartColor(const Color3B& color);
    const Color3B& getStartColor() const { return _realColor; }
    void setEndColor(const Color3B& color);
    const Color3B& getEndColor() const { return _endColor; }
    void setStartOpacity(std::uint8_t opacity);
    std::uint8_t getStartOpacity() const { return _startOpacity; }
    void setEndOpacity(std::uint8_t opacity);
    std::uint8_t getEndOpacity() const { return _endOpacity; }
    /// Points from the start to the end; its length does not matter, without any the layer has one colour.
    void setVector(const Vec2& vector);
    const Vec2& getVector() const { return _vector; }
    /// Whether the full colours are reached at the edges in every direction, not only in diagonal ones.
    void setCompressedInterpolation(bool compressedInterpolation);
    bool isCompressedInterpolation() const { return _compressedInterpolation; }

protected:
    LayerGradient() = default;

    void updateColor() override;

private:
    Color3B _endColor;
    std::uint8_t _startOpacity = 255;
    std::uint8_t _endOpacity = 255;
    Vec2 _vector{0, -1};
    bool _compressedInterpolation = true;
};

} // namespace engine
