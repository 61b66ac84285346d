#pragma once

#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/power/PowerTrace.h"
#include "engine/renderer/CustomCommand.h"

#include <deque>
#include <string>
#include <vector>

struct AccessoryInfo;
struct PowerChannel;

/// Power over time: the live trace, as fading sweeps or as one rolling record, and the reference trace. Reads
/// the levels under the vertical cursors on the way.
class PowerLayer : public ClippedLayer {
public:
    static PowerLayer* create();
    bool init() override;
    ~PowerLayer() override;

    void update(float dt) override;
    using ClippedLayer::draw;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, std::uint32_t flags) override;

    // These three take the locks themselves
    /// Makes the vertices of the samples that have arrived.
    void processDataFromHistory();
    /// Also fades the older sweeps, and removes those that are gone from the history.
    void processForDisplay(engine::Renderer* renderer, const engine::Mat4& transform, std::uint32_t flags);
    void processForReferenceDisplay(engine::Renderer* renderer, const engine::Mat4& transform,
                                    std::uint32_t flags);

    /// The caller owns it. Null when a shader file is missing; no trace is drawn then.
    engine::backend::ProgramState* createProgramState() const;
    void createCustomCommand(engine::CustomCommand& command) const;
    /// transform leads from the trace's vertices to the scene.
    void setupUniformsAndAttributes(engine::CustomCommand& command, const engine::Mat4& transform,
                                    PowerTrace& trace, const engine::Color4F& color) const;

protected:
    PowerLayer() = default;

    engine::Rect getClipRect() const override;

private:
    struct Placement;

    /// Copies of a history's triggered sweeps, oldest first.
    struct Sweeps {
        std::deque<PowerTrace> traces;
        std::vector<float> alpha;
    };

    void deriveSweeps(std::vector<std::vector<float>> sweeps, std::uint64_t firstNumber);
    void takeAndFadeLiveSweeps(const AccessoryInfo& info);

    void drawSweeps(engine::Renderer* renderer, Sweeps& sweeps, const Placement& placement);
    void drawRecord(engine::Renderer* renderer, PowerTrace& record, const Placement& placement);
    void drawTrace(engine::Renderer* renderer, PowerTrace& trace, float alpha, const Placement& placement);
    void readCursors(const PowerTrace& trace, const Placement& placement) const;

    float _lastDeltaTime = 0;

    Sweeps _liveSweeps;
    std::uint64_t _firstLiveSweepNumber = 0;
    PowerTrace _liveRecord;
    Sweeps _referenceSweeps;
    PowerTrace _referenceRecord;

    std::string _vertexShaderSource;
    std::string _fragmentShaderSource;
    engine::backend::UniformLocation _matrixLocation;
    engine::backend::UniformLocation _colorLocation;
    bool _hasProgram = false;
    std::deque<engine::CustomCommand> _customCommands; // one for each trace of a frame
    std::size_t _commandIndex = 0;
};
