#pragma once

#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/recording/MainSceneDataHelper.h"
#include "engine/base/Clock.h"
#include "tests/support/CleanState.h"
#include "tests/support/SimulatedAccessory.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <map>

/// Sends known signals the whole way to the views: as packets through the intake into the recording, and from
/// there into the histories. Time passes only when the test says so. Sweeps run from -100 to 17.5 dBm in
/// steps of 0.5 dB, power samples from -60 to 3.75 dBm in steps of 0.25 dB.
class SignalFeed {
public:
    using Band = SpectrumSettings::DisplayFrequencyBand;
    static constexpr Band BANDS[] = {SpectrumSettings::BAND_2P4GHZ, SpectrumSettings::BAND_5GHZ,
                                     SpectrumSettings::BAND_6GHZ, SpectrumSettings::BAND_SUB1GHZ};
    static constexpr float NOISE = -95; // dBm

    SignalFeed() { engine::utils::holdTimeInMilliseconds(_now); }
    ~SignalFeed() { engine::utils::holdTimeInMilliseconds(0); }

    /// An accessory that has the band, which is put on display. Its level axis stands still.
    void connect(Band band) { connect(band, band == SpectrumSettings::BAND_SUB1GHZ ? 11 : 12); }
    void connect(Band band, std::uint8_t product) {
        state.spectrumSettings.frequencyBand = band;
        state.spectrumSettings.enableRssiScaling = false;
        SimulatedAccessory accessory(product);
        accessory.receive({START_BYTE, 3, 3});
        connection.setStage(Connection::Stage::SendDiscover);
        connection.advance(Connection::Stage::SendDiscover, Connection::Stage::WaitDiscover);
        receive(accessory.send());
        ASSERT_TRUE(connection.accept(Connection::Stage::DiscoverReceived));
        connection.advance(Connection::Stage::SendSettings, Connection::Stage::WaitSettingsAck);
        receive(makeSettingsEcho());
        connection.applySettings(0);
        state.misc.beginDisplay(false, _now, _now);
        load();
    }

    void receive(const Packet& bytes) {
        intake.process(nullptr, bytes.data(), static_cast<unsigned>(bytes.size()));
    }

    /// Of the displayed band.
    std::size_t getBinCount() const {
        return state.getAccessoryInfo().binsPerSweep[state.spectrumSettings.getBandIndex()];
    }
    std::int64_t getSweepPeriod() const {
        return std::lround(1000 *
                           state.getAccessoryInfo().sweepPeriod[state.spectrumSettings.getBandIndex()]);
    }

    /// One sweep of the displayed band, with these levels in some bins.
    void sweep(const std::map<std::size_t, float>& levels = {}, float elsewhere = NOISE) {
        using Source = AccessoryProtocolRssiDataSource;
        constexpr Source SOURCES[] = {Source::Sub1GHz, Source::Band2p4GHz, Source::Band5GHz,
                                      Source::Band6GHz};
        const std::size_t band = state.spectrumSettings.getBandIndex();
        const AccessoryInfo info = state.getAccessoryInfo();
        const unsigned packets = info.packetsPerSweep[band];
        for (unsigned index = 0; index < packets; ++index) {
            Packet codes;
            for (std::size_t bin = index; bin < info.binsPerSweep[band]; bin += packets)
                codes.push_back(
                    encode(levels.contains(bin) ? levels.at(bin) : elsewhere, info.bandCalibration[band]));
            receive(
                makeSpectrumPacket(connection.getProtocol()->getGeneration(), SOURCES[band], index, codes));
        }
    }

    /// The same sweep again and again at the accessory's pace; that many milliseconds pass.
    void sweepFor(std::int64_t duration, const std::map<std::size_t, float>& levels = {}) {
        for (const std::int64_t end = _now + duration; _now < end;
             wait(std::min(getSweepPeriod(), end - _now)))
            sweep(levels);
    }

    /// One block of power samples; the function gives the level of each by its number.
    void power(const std::function<float(std::size_t)>& getLevel, bool isTriggered = true) {
        const AccessoryInfo info = state.getAccessoryInfo();
        const unsigned packets = state.isRollingMode() ? 1 : info.powerPacketsPerSweep;
        const Generation& generation = connection.getProtocol()->getGeneration();
        for (unsigned index = 0; index < packets; ++index) {
            Packet codes;
            for (std::size_t sample = index; codes.size() < generation.power.count; sample += packets)
                codes.push_back(encode(getLevel(sample), info.powerCalibration));
            receive(makePowerPacket(generation, isTriggered, index, codes));
        }
    }

    std::int64_t now() const { return _now; }
    /// The display window follows the clock.
    void wait(std::int64_t milliseconds) {
        _now += milliseconds;
        engine::utils::holdTimeInMilliseconds(_now);
        state.misc.displayEndTime = state.misc.dataEndTime = _now;
    }

    /// A pass of the data-processing thread.
    void load() {
        wait(0);
        loader.processData();
    }

private:
    static std::uint8_t encode(float level, const AccessoryInfo::Calibration& calibration) {
        return static_cast<std::uint8_t>(std::lround((level - calibration.offset) / calibration.multiplier));
    }

    const CleanState _clean;
    std::int64_t _now = 1'000'000'000'000;

public:
    AppState& state = _clean.state;
    MainSceneDataHelper loader;
    Connection connection{[this] { loader.shouldReloadData(); }};
    PacketIntake intake{connection};
};
