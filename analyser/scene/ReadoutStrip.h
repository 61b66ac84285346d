#pragma once

#include "analyser/scene/ReadoutLayout.h"
#include "analyser/scene/Readouts.h"
#include "engine/scene/Node.h"

#include <array>

namespace engine {
class Label;
}

/// The labels of the readouts, along the bottom of the window; they appear as the bar slides out.
class ReadoutStrip : public engine::Node {
public:
    static ReadoutStrip* create(float height);

    void updateTexts();
    void layOut(float opacity, float handleWidth);

private:
    ReadoutStrip() = default;
    bool initWithHeight(float height);

    Readouts _readouts;
    ReadoutLayout _layout;
    std::array<engine::Label*, READOUT_COUNT> _labels{}; // children
};
