/*
 * Declares a layer drawn as a rectangle with a disc made by a shader, and holds the values that
 * describe the disc. The setters only change fields, which draw reads, so no update call is needed
 * after them. The size goes another way, through setContentSize into the vertex buffer.
 */
#pragma once

#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/scene/Layer.h"

namespace engine {

/// A layer with a disc that runs from one colour in its centre to another at its rim. Outside it is
/// transparent.
class LayerRadialGradient : public Layer {
public:
    static LayerRadialGradient* create();
    static LayerRadialGradient* create(const Color4B& start, const Color4B& end, float radius,
                                       const Vec2& center, float expand);
    bool initWithColor(const Color4B& start, const Color4B& end, float radius, const Vec2& center,
                       float expand);
    ~LayerRadialGradient() override;

    void setStartColor(const Color4B& color) { _startColor = color; }
    // This also puts the opacity back to 255: after setStartOpacity(100) the call gives an opaque
    // start again, so set the colour first and the opacity second.
    void setStartColor(const Color3B& color) { _startColor = Color4B(color, 255); }
    const Color4B& getStartColor() const { return _startColor; }
    Color3B getStartColor3B() const { return Color3B(_startColor); }
    void setStartOpacity(std::uint8_t opacity) { _startColor.a = opacity; }
    std::uint8_t getStartOpacity() const { return _startColor.a; }

    void setEndColor(const Color4B& color) { _endColor = color; }
    // As with the start colour, an opacity set earlier is lost.
    void setEndColor(const Color3B& color) { _endColor = Color4B(color, 255); }
    const Color4B& getEndColor() const { return _endColor; }
    Color3B getEndColor3B() const { return Color3B(_endColor); }
    void setEndOpacity(std::uint8_t opacity) { _endColor.a = opacity; }
    std::uint8_t getEndOpacity() const { return _endColor.a; }

    void setRadius(float radius) { _radius = radius; }
    float getRadius() const { return _radius; }
    void setCenter(const Vec2& center) { _center = center; }
    const Vec2& getCenter() const { return _center; }
    /// The part of the radius, from 0 to 1, that keeps the start colour.
    void setExpand(float expand) { _expand = expand; }
    float getExpand() const { return _expand; }
    // Takes effect at the next draw, which hands it to the command.
    void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const { return _blendFunc; }

    // Overridden because the corners in the vertex buffer have to follow the size.
    void setContentSize(const Size& contentSize) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    LayerRadialGradient();

private:
    Color4B _startColor = Color4B::BLACK;
    Color4B _endColor = Color4B::BLACK;
    Vec2 _center;
    float _radius = 0;
    float _expand = 0;
    // A member and not a local of draw, since the renderer is given its address and runs it after
    // draw has returned. Its program state is made in the constructor and released in the
    // destructor.
    CustomCommand _customCommand;
    BlendFunc _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
};

} // namespace engine
