#pragma once

namespace engine {

struct BlendFunc;

/// Implemented by nodes whose way of blending with what lies behind them can be chosen.
class BlendProtocol {
public:
    virtual ~BlendProtocol() = default;
    virtual void setBlendFunc(const BlendFunc& blendFunc) = 0;
    virtual const BlendFunc& getBlendFunc() const = 0;
};

} // namespace engine
