/*
 * Turns samples into vertices in update and draws them in draw, for the live trace and the
 * reference. The histories are shared and locked, so both steps copy what they need under the lock
 * and do the longer work, such as deriving sweeps and issuing commands, after it. The copies are
 * PowerTrace objects, which keep their vertex buffers from frame to frame. Each drawn trace takes
 * the next command of a pool, and the trace that the cursors measure also fills in the measured
 * values, which draw has reset before.
 */
#include "analyser/views/power/PowerLayer.h"

#include "analyser/state/AppState.h"
#include "analyser/views/power/PowerAxis.h"
#include "analyser/views/power/PowerVertices.h"
#include "analyser/views/power/TimeZoom.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/ProgramState.h"

#include <algorithm>

using namespace engine;

/// Where the traces of one channel go in this frame.
struct PowerLayer::Placement {
    // The height at which a level is drawn: its place on the axis, moved by the channel's
    // position.
    float toY(float level) const { return axis.getY(level) + channel.position; }

    const Mat4& transform;
    LevelAxis axis;
    TimeZoom zoom;
    const PowerChannel& channel;
    bool isMeasured; // by the cursors
};

PowerLayer* PowerLayer::create() {
    auto* layer = new PowerLayer;
    return finishCreate(layer, layer->init());
}

bool PowerLayer::init() {
    if (!ClippedLayer::init())
        return false;
    FileUtils* files = FileUtils::getInstance();
    const std::string vertexPath = files->fullPathForFilename("shaders/PowerLayerShader.vsh");
    const std::string fragmentPath = files->fullPathForFilename("shaders/PowerLayerShader.fsh");
    // Unless both files are found, the sources stay empty and _hasProgram stays false. The layer
    // is still created then, so samples are processed and cursors read without a visible trace.
    if (!vertexPath.empty() && !fragmentPath.empty()) {
        _vertexShaderSource = files->getStringFromFile(vertexPath);
        _fragmentShaderSource = files->getStringFromFile(fragmentPath);
    }
    // This also has the program compiled before the first frame.
    if (backend::ProgramState* programState = createProgramState()) {
        // The locations hold for the program state of every command, as all are made from the same
        // two sources.
        _matrixLocation = programState->getUniformLocation("u_MVPMatrix");
        _colorLocation = programState->getUniformLocation("u_color");
        _hasProgram = true;
        programState->release();
    }
    scheduleUpdate();
    return true;
}

PowerLayer::~PowerLayer() {
    // Each command in the pool owns the program state that createCustomCommand gave it.
    for (CustomCommand& command : _customCommands)
        command.getPipelineDescriptor().programState->release();
}

Rect PowerLayer::getClipRect() const {
    // A trace at the highest level lies on the upper edge.
    Rect rect = ClippedLayer::getClipRect();
    rect.size.height += 1;
    return rect;
}

// From samples to vertices

void PowerLayer::update(float dt) {
    processDataFromHistory();
    // draw is not told the time, so the fading there goes by this.
    _lastDeltaTime = dt;
}

void PowerLayer::processDataFromHistory() {
    AppState& state = *AppState::sharedInstance();
    PowerHistory<float>& power = state.powerHistory;
    std::vector<std::vector<float>> pending;
    std::uint64_t firstPending = 0;
    {
        AppState::DataLock lock({AppState::POWER_DATA});
        // Read and cleared under the lock, so that the flag and the samples it stands for are
        // taken together.
        if (!std::exchange(power.hasNewData, false))
            return;
        // A rolling record is made anew as a whole, whereas a triggered sweep is processed once.
        if (state.isRollingMode()) {
            power.processedRollingHistory = makeVertices(
                power.rollingHistory, state.getAccessoryInfo().powerPointsPerSweep, _contentSize.width);
            return;
        }
        // processedHistory runs parallel to the front of history. With 10 sweeps, 7 of them
        // processed and the first numbered 40, the last three are copied and firstPending is 47.
        pending.assign(power.history.begin() + std::ssize(power.processedHistory), power.history.end());
        firstPending = power.firstSweepNumber + power.processedHistory.size();
    }
    deriveSweeps(std::move(pending), firstPending);
}

void PowerLayer::deriveSweeps(std::vector<std::vector<float>> sweeps, std::uint64_t firstNumber) {
    // Done without the lock, on copies, so the intake can go on meanwhile.
    for (std::vector<float>& sweep : sweeps)
        sweep = makeSweepVertices(sweep, _contentSize.width);

    PowerHistory<float>& power = AppState::sharedInstance()->powerHistory;
    AppState::DataLock lock({AppState::POWER_DATA});
    // Sweeps are matched by number, as indices shift when old ones are dropped. If 47 to 49 were
    // pending and the history now begins at 48 with nothing processed, 47 is skipped and 48 and 49
    // are appended. After each append the expected number is one higher.
    for (std::size_t i = 0; i < sweeps.size(); ++i) {
        // The intake may have dropped sweeps meanwhile.
        if (firstNumber + i != power.firstSweepNumber + power.processedHistory.size())
            continue;
        power.processedHistory.push_back(std::move(sweeps[i]));
        power.alpha.push_back(1);
    }
}

// Drawing

void PowerLayer::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    // Has the commands of the last frame used again from the first one on.
    _commandIndex = 0;
    AppState& state = *AppState::sharedInstance();
    if (!state.referenceChannel.active)
        state.powerSettings.selectedChannelIndex = 0; // nothing shows which trace the cursors would measure
    // The level of a trace that is gone would still be believed.
    CursorMeasuredValues& values = state.cursorMeasuredValues;
    values.cursorValue[0].fill(Shared(NAN));
    values.cursorScreenY[0].fill(Shared(NAN));
    processForDisplay(renderer, transform, flags);
    processForReferenceDisplay(renderer, transform, flags);
}

void PowerLayer::processForDisplay(Renderer* renderer, const Mat4& transform, std::uint32_t) {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    const Placement placement{transform, getPowerAxis(info, _contentSize),
                              TimeZoom::ofLiveTrace(info.powerTimeScales, state.misc), state.powerChannel,
                              state.powerSettings.selectedChannelIndex == 0};
    // Comes before the fading, so sweeps are not faded here while the plot has no area.
    if (!placement.axis.isUsable())
        return;
    if (!state.isRollingMode()) {
        takeAndFadeLiveSweeps(info);
        drawSweeps(renderer, _liveSweeps, placement);
        return;
    }
    {
        // setRecord copies the samples, so the lock can end before the drawing.
        AppState::DataLock lock({AppState::POWER_DATA});
        _liveRecord.setRecord(state.powerHistory.processedRollingHistory, info.powerPointsPerSweep);
    }
    drawRecord(renderer, _liveRecord, placement);
}

namespace {

/// Returns how many of the oldest sweeps had faded out before.
std::size_t fade(PowerHistory<float>& power, float step) {
    std::size_t faded = 0;
    // The newest sweep stays at 1 and the older ones lose a step, except for empty ones, which
    // keep their alpha. With a step of 0.2, the values 0, 0.3 and 1 become 0, 0.1 and 1, and the
    // result is 1. A sweep that drops to 0 or below in this call is counted in the next.
    for (std::size_t i = 0; i < power.alpha.size(); ++i) {
        float& alpha = power.alpha[i];
        if (alpha <= 0)
            faded = i + 1;
        else if (power.processedHistory[i].empty())
            continue;
        alpha = i + 1 == power.alpha.size() ? 1 : alpha - step;
    }
    return faded;
}

} // namespace

void PowerLayer::takeAndFadeLiveSweeps(const AccessoryInfo& info) {
    AppState& state = *AppState::sharedInstance();
    // A sweep lasts at least until the next one has come in whole.
    const float sweepTime = static_cast<float>(info.powerPacketsPerSweep) * info.powerPacketInterval;
    // A wish of 0.2 s with sweeps of 0.5 s gives 0.50001 s, so the older sweep is still just
    // visible when the next arrives.
    const float wanted = state.powerSettings.persistence;
    const float persistence = wanted < sweepTime ? sweepTime + 0.00001f : wanted;

    PowerHistory<float>& power = state.powerHistory;
    std::deque<PowerTrace>& traces = _liveSweeps.traces;
    AppState::DataLock lock({AppState::POWER_DATA});
    // Drops the copies of sweeps that have left the history. If the copies begin at 40 and the
    // history at 42, two go, and copy i belongs to processed sweep i again.
    for (; _firstLiveSweepNumber < power.firstSweepNumber && !traces.empty(); ++_firstLiveSweepNumber)
        traces.pop_front();
    // Needed as well as the loop, which stops early when it runs out of copies.
    _firstLiveSweepNumber = power.firstSweepNumber;
    // Only sweeps without a copy are converted; the others keep their vertex buffers.
    for (std::size_t i = traces.size(); i < power.processedHistory.size(); ++i)
        traces.emplace_back().setSweep(power.processedHistory[i]);

    power.alpha.resize(power.processedHistory.size(), 1);
    // Copied before the removal below, so it still matches the traces in number and order. The
    // traces catch up in the next frame.
    _liveSweeps.alpha = power.alpha;
    // At a persistence of 2 s, a frame of 0.02 s takes off 0.01, so a sweep is gone after about
    // 100 frames.
    power.removeOldest(fade(power, _lastDeltaTime / persistence));
}

void PowerLayer::processForReferenceDisplay(Renderer* renderer, const Mat4& transform, std::uint32_t) {
    AppState& state = *AppState::sharedInstance();
    if (!state.referenceChannel.active)
        return;
    const AccessoryInfo info = state.getAccessoryInfo();
    int capturedScale = 0;
    // Depends on the scale at which the reference was captured, not on the mode of the live trace.
    // It must not be asked before capturedScale is set below.
    const auto isRolling = [&] { return capturedScale < info.rollingTimeScaleLimit; };
    {
        AppState::DataLock lock({AppState::SPECTRUM_DATA});
        ReferencePowerHistory<float>& reference = state.referencePowerHistory;
        if (!reference.isValid)
            return;
        capturedScale = reference.timeScaleIndex;
        if (isRolling()) {
            _referenceRecord.setRecord(reference.processedRollingHistory, reference.maxRollPointsNeeded);
        } else {
            reference.alpha.resize(reference.processedHistory.size(), 1);
            _referenceSweeps.alpha = reference.alpha;
            _referenceSweeps.traces.resize(reference.processedHistory.size());
            for (std::size_t i = 0; i < reference.processedHistory.size(); ++i)
                _referenceSweeps.traces[i].setSweep(reference.processedHistory[i]);
        }
    }

    const Placement placement{transform, getPowerAxis(info, _contentSize),
                              TimeZoom::ofReference(info.powerTimeScales, state.misc, capturedScale,
                                                    state.powerSettings.timeScaleIndex),
                              state.referenceChannel, state.powerSettings.selectedChannelIndex == 1};
    if (!placement.axis.isUsable())
        return;
    if (isRolling())
        drawRecord(renderer, _referenceRecord, placement);
    else
        drawSweeps(renderer, _referenceSweeps, placement);
}

void PowerLayer::drawSweeps(Renderer* renderer, Sweeps& sweeps, const Placement& placement) {
    // Goes by the alpha values, so there must be a trace for each of them.
    for (std::size_t i = 0; i < sweeps.alpha.size(); ++i) {
        if (sweeps.alpha[i] > 0)
            drawTrace(renderer, sweeps.traces[i], sweeps.alpha[i], placement);
    }
    // The cursors measure the newest sweep, which is the last.
    if (!sweeps.traces.empty())
        readCursors(sweeps.traces.back(), placement);
}

void PowerLayer::drawRecord(Renderer* renderer, PowerTrace& record, const Placement& placement) {
    drawTrace(renderer, record, 1, placement);
    readCursors(record, placement);
}

void PowerLayer::drawTrace(Renderer* renderer, PowerTrace& trace, float alpha, const Placement& placement) {
    // The buffer is asked for last, so none is made for a trace that can't be drawn.
    if (!_hasProgram || !trace.isDrawable() || !trace.getVertexBuffer())
        return;
    // The renderer holds pointers to the commands already added in this frame. A deque leaves its
    // elements in place when it grows at the end; a vector could move them.
    if (_commandIndex == _customCommands.size())
        createCustomCommand(_customCommands.emplace_back());
    CustomCommand& command = _customCommands[_commandIndex++];

    const float width = _contentSize.width;
    Mat4 transform = placement.transform;
    // The vertices count samples across and dB upwards, so zooming or moving a channel changes
    // only this matrix, not the buffer. The scaling acts on a vertex first: at 3 points per dB, a
    // level of -20 lies 60 points below toY(0).
    transform.translate(width * placement.zoom.toPlot(trace.getStart()), placement.toY(0), 0);
    transform.scale(width * placement.zoom.scale * trace.getSpacing(), placement.axis.getPointsPerDb(), 1);
    setupUniformsAndAttributes(command, transform, trace, Color4F(placement.channel.color, alpha));
    renderer->addCommand(&command);
}

void PowerLayer::readCursors(const PowerTrace& trace, const Placement& placement) const {
    AppState& state = *AppState::sharedInstance();
    const CursorsDisplay& cursors = state.cursorsDisplay;
    // The NaN values set by draw remain when this returns, but the sample indices keep the
    // previous reading.
    if (!placement.isMeasured || !cursors.cursorsActive || !cursors.verticalCursors || !trace.isDrawable())
        return;
    CursorMeasuredValues& values = state.cursorMeasuredValues;
    for (const std::size_t cursor : {0, 1}) {
        // A cursor's position is a fraction of the plot, and the zoom turns it into a fraction of
        // the trace.
        const auto [sample, level] = trace.read(placement.zoom.toTrace(cursors.cursorPositions[cursor]));
        values.cursorValue[0][cursor] = level;
        values.cursorScreenY[0][cursor] = placement.toY(level);
        values.cursorSampleIndex[cursor] = sample;
    }
    values.cursorSampleCount = static_cast<std::int32_t>(trace.size());
}

// Commands

backend::ProgramState* PowerLayer::createProgramState() const {
    if (_vertexShaderSource.empty() || _fragmentShaderSource.empty())
        return nullptr;
    return new backend::ProgramState(_vertexShaderSource, _fragmentShaderSource);
}

// Sets what stays the same as long as the command lives. Its trace, colour, matrix and way of
// drawing change by frame and are set in setupUniformsAndAttributes.
void PowerLayer::createCustomCommand(CustomCommand& command) const {
    PipelineDescriptor& pipeline = command.getPipelineDescriptor();
    pipeline.programState = createProgramState();
    pipeline.setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT2, 0);
    pipeline.vertexLayout.setLayout(sizeof(Vec2), backend::VertexStepMode::VERTEX);
    command.setDrawType(CustomCommand::DrawType::ARRAY);
}

void PowerLayer::setupUniformsAndAttributes(CustomCommand& command, const Mat4& transform, PowerTrace& trace,
                                            const Color4F& color) const {
    const bool showDots = AppState::sharedInstance()->commonSettings.showDots;
    command.init(_globalZOrder);
    command.setPrimitiveType(showDots ? backend::PrimitiveType::POINT : backend::PrimitiveType::LINE_STRIP);
    command.setVertexBuffer(trace.getVertexBuffer());
    command.setVertexDrawInfo(0, static_cast<unsigned>(trace.size()));

    // Belongs to this command alone, so the colours and matrices of traces added before are left
    // as they are.
    backend::ProgramState* programState = command.getPipelineDescriptor().programState;
    // A vertex goes through the trace's transform first and the projection second.
    const Mat4 matrix = _director->getMatrix(PROJECTION_STACK) * transform;
    programState->setUniform(_matrixLocation, matrix.m, sizeof matrix.m);
    programState->setUniform(_colorLocation, &color, sizeof color);
}
