#pragma once

#include "engine/grids/FadeOutTiles.h"
#include "engine/grids/NodeGrid.h"
#include "engine/grids/ShuffledTiles.h"
#include "engine/grids/SplitTiles.h"
#include "engine/transitions/TransitionEaseScene.h"
#include "engine/transitions/TransitionScene.h"

namespace engine {

/// A transition that shows a scene through a grid effect, the outgoing one at first.
class TransitionWithGrid : public TransitionScene, public TransitionEaseScene {
public:
    void onEnter() override;
    void onExit() override;

protected:
    TransitionWithGrid() { _gridNode = NodeGrid::create(); }

    /// All that happens to the grid, before it is eased.
    virtual ActionInterval* effect() = 0;

    Held<NodeGrid> _gridNode; // no child: the transition enters, leaves and draws it
};

/// The outgoing scene goes tile by tile, and the incoming one shows through.
class TransitionTiles : public TransitionWithGrid {
public:
    virtual ActionInterval* actionWithSize(const Size& gridSize) = 0;
    ActionInterval* easeActionWithAction(ActionInterval* action) override { return action; }

    using TransitionScene::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    void sceneOrder() override { _inSceneOnTop = false; }
    ActionInterval* effect() override;
};

template <class Effect>
class TransitionTilesBy : public TransitionTiles {
public:
    static TransitionTilesBy* create(float duration, Scene* scene) {
        return createWithDuration<TransitionTilesBy>(duration, scene);
    }
    ActionInterval* actionWithSize(const Size& gridSize) override {
        return Effect::create(_duration, gridSize);
    }
};

using TransitionTurnOffTiles = TransitionTilesBy<TurnOffTiles>;
using TransitionFadeTR = TransitionTilesBy<FadeOutTRTiles>;
using TransitionFadeBL = TransitionTilesBy<FadeOutBLTiles>;
using TransitionFadeUp = TransitionTilesBy<FadeOutUpTiles>;
using TransitionFadeDown = TransitionTilesBy<FadeOutDownTiles>;

/// The outgoing scene leaves in strips, and the incoming one comes back the same way.
class TransitionSplit : public TransitionWithGrid {
public:
    /// The way out.
    virtual ActionInterval* action() = 0;
    ActionInterval* easeActionWithAction(ActionInterval* action) override;
    void switchTargetToInscene() { _gridNode->setTarget(_inScene); }

    using TransitionScene::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    static constexpr unsigned int STRIPS = 3;

    ActionInterval* effect() override;
};

template <class Effect>
class TransitionSplitBy : public TransitionSplit {
public:
    static TransitionSplitBy* create(float duration, Scene* scene) {
        return createWithDuration<TransitionSplitBy>(duration, scene);
    }
    ActionInterval* action() override { return Effect::create(_duration / 2, STRIPS); }
};

using TransitionSplitCols = TransitionSplitBy<SplitCols>;
using TransitionSplitRows = TransitionSplitBy<SplitRows>;

} // namespace engine
