#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Node.h"

#include <string>
#include <vector>

namespace engine {
class Label;
class LayerColor;
} // namespace engine

/// The measurements of the power trace, a row each on a dark box. The node's place is its upper right corner.
class MeasurementPanel : public engine::Node {
public:
    static MeasurementPanel* create();
    bool init() override;

    /// The two lists belong together; there is no box for empty ones.
    void show(const std::vector<std::string>& names, const std::vector<std::string>& values,
              const engine::Color3B& color);

private:
    // Children
    engine::LayerColor* _box = nullptr;
    engine::Label* _names = nullptr; // a line each, as the values
    engine::Label* _values = nullptr;
};
