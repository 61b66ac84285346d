#pragma once

namespace engine::ui {

class LayoutParameter;

/// Implemented by nodes that tell a layout manager how they want to be placed.
class LayoutParameterProtocol {
public:
    virtual ~LayoutParameterProtocol() = default;
    virtual LayoutParameter* getLayoutParameter() const = 0;
};

} // namespace engine::ui
