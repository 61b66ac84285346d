#pragma once

#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/backend/Types.h"
#include "engine/scene/BlendProtocol.h"
#include "engine/scene/Layer.h"

namespace engine {

/// A layer filled with one colour.
class LayerColor : public Layer, public BlendProtocol {
public:
    /// Without a size: as large as the window; without a colour: transparent.
    static LayerColor* create();
    static LayerColor* create(const Color4B& color);
    static LayerColor* create(const Color4B& color, float width, float height);
    bool init() override;
    bool initWithColor(const Color4B& color);
    bool initWithColor(const Color4B& color, float width, float height);
    ~LayerColor() override;

    void changeWidth(float width);
    void changeHeight(float height);
    void changeWidthAndHeight(float width, float height);

    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    LayerColor();

    void updateColor() override;

    struct Vertex {
        Vec3 position;
        Color4F color;
    };
    /// Lower left, lower right, upper left, upper right. They reach the GPU when the layer is drawn.
    Vertex _vertices[4];

private:
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    CustomCommand _customCommand;
    backend::UniformLocation _mvpMatrixLocation;
};

} // namespace engine
