#pragma once

#include "engine/scene/Scene.h"

/// The smallest scene that shows the engine at work: a title, a picture and a button that ends the program.
/// The analyser does not run it.
class HelloWorld : public engine::Scene {
public:
    static engine::Scene* createScene() { return create(); }
    static HelloWorld* create();
    bool init() override;

    void menuCloseCallback(engine::Ref* sender);

private:
    HelloWorld() = default;
};
