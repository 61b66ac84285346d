#pragma once

#include "engine/scene/Layer.h"

namespace engine {
class Label;
}

/// Covers the window, and keeps every touch from it, while an accessory is being connected.
class ConnectionPopoverLayer : public engine::Layer {
public:
    static ConnectionPopoverLayer* create();
    bool init() override;

    void setContentSize(const engine::Size& size) override;
    void onEnter() override;

    bool touchBegan(engine::Touch*, engine::Event*) { return true; }

private:
    ConnectionPopoverLayer() = default;
    void layOut();

    // Children
    engine::Node* _backdrop = nullptr;
    engine::Node* _panel = nullptr;
    engine::Label* _message = nullptr;
};
