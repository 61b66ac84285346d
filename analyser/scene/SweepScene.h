#pragma once

#include "analyser/recording/MainSceneDataHelper.h"
#include "engine/scene/Scene.h"

namespace engine {
class DrawNode;
class Label;
} // namespace engine

/// Stands in for the main scene: shows the newest sweep of the displayed band as a line, with the name of the
/// accessory and the edges of the band.
class SweepScene : public engine::Scene {
public:
    static SweepScene* create();

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    /// One pass of the loader; on the data-processing thread alone.
    void processData() { _dataHelper.processData(); }
    void reloadDataProcessing() { _dataHelper.shouldReloadData(); }
    bool getReloadDataProcessing() { return _dataHelper.getShouldReloadData(); }

private:
    SweepScene() = default;
    void drawSweep();

    MainSceneDataHelper _dataHelper;
    // Children
    engine::DrawNode* _plot = nullptr;
    engine::Label* _accessory = nullptr;
    engine::Label* _lowEdge = nullptr;
    engine::Label* _highEdge = nullptr;
};
