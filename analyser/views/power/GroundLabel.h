#pragma once

#include "engine/ui/Scale9Sprite.h"

struct PowerChannel;

namespace engine {
class Label;
}

/// Names a power channel at the left edge of the plot, with its tip at the channel's ground.
class GroundLabel : public engine::ui::Scale9Sprite {
public:
    static GroundLabel* create();
    bool init() override;

    void show(const std::string& name, const PowerChannel& channel, bool isSelected);

private:
    engine::Label* _name = nullptr; // a child
};
