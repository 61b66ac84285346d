#pragma once

#include "analyser/recording/MainSceneDataHelper.h"
#include "engine/scene/Scene.h"

#include <cstdint>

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

private:
    SweepScene() = default;
    /// What is on show ends now; the recording forgets what is older than a day.
    void followClock();
    void drawSweep();

    MainSceneDataHelper _dataHelper;
    std::int64_t _lastPruneTime = 0;
    // Children
    engine::DrawNode* _plot = nullptr;
    engine::Label* _accessory = nullptr;
    engine::Label* _lowEdge = nullptr;
    engine::Label* _highEdge = nullptr;
};
