/*
 * Turns sweep and power packets into measurements that are recorded, logged and, for power,
 * measured for display. The protocol decodes each packet into a local buffer, and its values pass
 * through a PacketSequence; work goes on only when that hands back a whole block. A power block
 * then takes the triggered or the rolling path. Both write the power history and the measured
 * values under the POWER_DATA lock, and log after releasing it.
 */
#include "analyser/acquisition/PacketIntake.h"

#include "analyser/accessory/AccessoryProtocol.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PowerMeasurements.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <array>

using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;
using Source = AccessoryProtocolRssiDataSource;
using Stage = Connection::Stage;

// Called after complete measurements in any run mode. The pause depends on the change from armed
// to taken, so a run that was not armed for a single measurement goes on.
void PacketIntake::endSingle() {
    if (AppState::sharedInstance()->misc.runMode.change(Misc::SINGLE_ARMED, Misc::SINGLE_TAKEN))
        _connection.pause();
}

// Sweeps

void PacketIntake::takeSweep(const unsigned char* packet, unsigned length) {
    std::array<float, 768> levels;
    unsigned count = 0;
    Source source{};
    unsigned char index = 0;
    if (_protocol->processSpectrumRssiDataPacket(packet, length, levels.data(), levels.size(), &count,
                                                 &source, &index) != 0)
        return;
    // Any packet that decodes counts as first data, even while its sweep is still incomplete.
    if (_connection.advance(Stage::WaitFirstData, Stage::Streaming))
        engine::log("Data Start Acked");
    const std::vector<float> sweep =
        _sweep.add(_protocol->maxRssiPacketsSequenceLength(source), index, {levels.data(), count});
    if (sweep.empty())
        return;

    AppState& state = *AppState::sharedInstance();
    const Band& band = getBand(source);
    state.liveDatabase->addRssiDataEvent(sweep.data(), static_cast<unsigned>(sweep.size()), band.recorded);
    // A region is logged only for the sub-1 GHz band; the other bands get REGION_USA as a fixed
    // value, whatever the user has set.
    const bool hasRegion = band.displayed == Settings::BAND_SUB1GHZ;
    const Settings::DisplaySub1GHzBand region = state.spectrumSettings.sub1GHzBand;
    // The database got the whole sweep, the log gets only the usable bins at its start. With 256
    // values and 200 usable bins it logs 200. The minimum is needed because first() must not ask
    // for more than the span holds.
    _log.add({true, band.displayed, hasRegion ? region : Settings::REGION_USA},
             std::span(sweep).first(std::min<std::size_t>(sweep.size(), _info.usableBinCount[band.index])));
    endSingle();
}

// Power

void PacketIntake::takePower(const unsigned char* packet, unsigned length) {
    std::array<float, 1000> levels;
    unsigned count = 0;
    unsigned char index = 0;
    bool isTriggered = false;
    if (_protocol->processPowerDataPacket(packet, length, levels.data(), levels.size(), &count, &index,
                                          &isTriggered) != 0) {
        engine::log("Error Processing Power packet");
        return;
    }
    // Must come before the returns below, so that packets whose samples are dropped still update
    // the trigger status.
    noteTrigger(isTriggered);
    AppState& state = *AppState::sharedInstance();
    const bool isRolling = state.isRollingMode();
    if (!isRolling && !isTriggered && !state.powerSettings.autoMode)
        return;
    // A length of 1 makes the sequence return each packet's samples at once, so a rolling trace
    // never waits for a block to fill.
    const std::vector<float> block = _powerBlock.add(
        isRolling ? 1 : _protocol->maxPowerPacketsSequenceLength(), index, {levels.data(), count});
    if (block.empty())
        return;
    if (isRolling)
        addRollingSamples(block);
    else
        addTriggeredSamples(block);
    state.misc.powerViewFrozen = false;
}

// Times are in milliseconds. A trigger 3500 ago gives NO_TRIGGER_FOR_2S, one 12000 ago
// NO_TRIGGER_FOR_10S; the longer limit is tested first because 12000 passes both. Below 2000 the
// status stays as it was.
void PacketIntake::noteTrigger(bool isTriggered) {
    Shared<std::int32_t>& status = AppState::sharedInstance()->misc.acquisitionStatus;
    const std::int64_t now = Connection::getTime();
    if (isTriggered) {
        _lastTriggerTime = now;
        status = TRIGGERED;
    } else if (now - _lastTriggerTime >= 10000) {
        status = NO_TRIGGER_FOR_10S;
    } else if (now - _lastTriggerTime >= 2000) {
        status = NO_TRIGGER_FOR_2S;
    }
}

float PacketIntake::getSecondsPerSample() const {
    return AppState::sharedInstance()->getPowerTimePerDivision() * AccessoryInfo::POWER_TIME_DIVISIONS /
           static_cast<float>(_info.powerPointsPerSweep);
}

void PacketIntake::addTriggeredSamples(const std::vector<float>& block) {
    AppState& state = *AppState::sharedInstance();
    {
        // One lock covers both writes, so whoever reads under it finds measured values that belong
        // to the newest block.
        AppState::DataLock lock({AppState::POWER_DATA});
        state.powerHistory.addData(block);
        setPowerMeasureDataFromData(&state.powerMeasureData, block, getSecondsPerSample());
    }
    engine::log("Power data Added: %d", static_cast<int>(block.size()));
    _log.add({}, block);
    endSingle();
}

void PacketIntake::addRollingSamples(const std::vector<float>& block) {
    constexpr std::size_t MOST_SAMPLES = 2000;
    const std::vector<float> samples = decimate(block);
    // A block shorter than the current skip can leave no sample at all.
    if (samples.empty())
        return;
    AppState& state = *AppState::sharedInstance();
    bool isFull = false;
    {
        AppState::DataLock lock({AppState::POWER_DATA});
        std::vector<float>& trace = state.powerHistory.rollingHistory;
        state.powerHistory.addRollingData(samples);
        // Noted before the cut: at 2100 samples the oldest 100 go, at exactly 2000 none do, and
        // both count as full. A single rolling measurement ends only then.
        isFull = trace.size() >= MOST_SAMPLES;
        if (isFull)
            trace.erase(trace.begin(), trace.end() - MOST_SAMPLES);
        // Only the newest samples that fit one sweep are measured. The minimum keeps the start
        // inside a trace that is still shorter than that.
        const auto shown =
            static_cast<std::ptrdiff_t>(std::min<std::size_t>(trace.size(), _info.powerPointsPerSweep));
        setPowerMeasureDataFromData(&state.powerMeasureData, {trace.end() - shown, trace.end()},
                                    getSecondsPerSample());
    }
    state.liveDatabase->addPowerMeterDataEvent(samples.data(), static_cast<unsigned>(samples.size()), false);
    _log.add({}, samples, static_cast<std::int64_t>(getSecondsPerSample() * 1000));
    if (isFull)
        endSingle();
}

/// A slow trace takes only some of the samples, which come as fast as for the reference scale.
std::vector<float> PacketIntake::decimate(const std::vector<float>& block) {
    AppState& state = *AppState::sharedInstance();
    const int reference = _info.decimationReferenceIndex;
    int skip = static_cast<int>(state.getPowerTimePerDivision() / _info.powerTimeScales[reference]);
    if (_info.productId == AccessoryInfo::FIRST_GENERATION &&
        state.powerSettings.timeScaleIndex == reference - 1)
        skip *= 2;
    std::vector<float> samples;
    for (const float sample : block) {
        // The countdown is a member, so the spacing carries over between blocks: with 3 left at
        // the end of one block, the first three samples of the next are passed over.
        if (_samplesToSkip > 0) {
            --_samplesToSkip;
        } else {
            samples.push_back(sample);
            _samplesToSkip = skip;
        }
    }
    return samples;
}
