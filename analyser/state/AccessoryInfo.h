#pragma once

#include "analyser/state/FixedList.h"
#include "analyser/state/Settings.h"

#include <array>
#include <cmath>
#include <cstdint>

/// The connected or simulated accessory: who it is and what it can do. Lists of three or four stand in the
/// order of BandIndex. A plain value without heap members, since it is replaced while every view reads it.
struct AccessoryInfo {
    enum BandIndex { INDEX_SUB1GHZ, INDEX_2P4GHZ, INDEX_5GHZ, INDEX_6GHZ };
    enum Product : std::uint8_t {
        FIRST_GENERATION = 2,
        SECOND_GENERATION = 6,
        FIRST_DUAL_BAND = 7,
        SECOND_DUAL_BAND = 10,
        SUB_GHZ = 11,
        TRI_BAND = 12
    };

    static constexpr float POWER_TIME_DIVISIONS = 10; // across the power plot
    static constexpr float POWER_LEVEL_DIVISIONS = 8;

    /// From the accessory's codes to dBm. Every level is NaN while the multiplier is.
    struct Calibration {
        float getLevel(int code) const { return static_cast<float>(code) * multiplier + offset; }

        float multiplier = NAN;
        float offset = NAN;
        std::int8_t noiseFloor = 0; // the smallest code that counts
    };

    /// Gives a new record what all accessories of a product share. Which sub-GHz model it is, its
    /// calibrations and its attenuators are for the caller to add.
    void setProduct(std::uint8_t product);
    /// These set the level range too, and the band's heat-map rows.
    void setBandCalibration(BandIndex band, const Calibration& calibration);
    void setPowerCalibration(const Calibration& calibration);

    bool hearsAccessPoints() const { return supportsSSID || ssidCapabilityFlags != std::array<bool, 3>{}; }
    /// The region counts below 1 GHz only.
    bool supportsBand(SpectrumSettings::DisplayFrequencyBand band,
                      SpectrumSettings::DisplaySub1GHzBand region) const;
    float getPowerLevelPerDivision() const { return (powerMaxLevel - powerMinLevel) / POWER_LEVEL_DIVISIONS; }

    std::uint8_t productId = 0; // a Product
    std::uint8_t version = 0;
    std::uint8_t candidate = 0;
    std::array<std::uint8_t, 3> identity{};
    std::uint8_t fpgaProtocol = 0;
    std::uint8_t fpgaVersion = 0;
    std::array<char, 33> siliconId{}; // terminated

    bool challengeRequired = false; // must answer a challenge before it streams
    bool supportsStatus = false;    // answers status requests
    bool supportsSub1GHz = false;   // any of the next three
    bool supports900MHz = false;
    bool supports433MHz = false;
    bool supports315MHz = false;
    bool supports2p4GHz = false;
    bool supports5GHz = false;
    bool supports6E = false;
    std::array<bool, 3> ssidCapabilityFlags{}; // bands on which it hears access points
    bool supportsSSID = false;                 // set by no generation
    bool supportPower = false;
    bool supportsRssiZoom = false;         // can sweep a section of the band
    bool concurrentSSIDAndSpectrum = true; // access points and sweeps are requested together
    bool polledData = false;               // data must be requested again and again
    bool hasInternalAttenuator = false;

    FixedList<float, 8> attenuatorTable{}; // dB of each step
    float spectrumAttenuation = 0.0f;      // dB

    std::uint8_t powerPacketsPerSweep = 1;
    std::array<std::uint8_t, 4> packetsPerSweep{1, 1, 1, 1};
    std::array<std::uint32_t, 4> binsPerSweep{256, 256, 512, 768};
    std::array<std::uint32_t, 4> usableBinCount{95, 95, 1000, 1000}; // filled with measurements
    std::uint32_t powerPointsPerSweep = 240;                         // across the ten time divisions
    std::array<std::uint32_t, 4> heatMapRows{256, 256, 256, 256};

    std::array<float, 4> sweepPeriod{0.1f, 0.1f, 0.1f, 0.1f}; // seconds, as the next three
    float powerPacketInterval = 0.1f;
    float ssidReportDelay = 0.0f;
    float ssidReportInterval = 2.0f;

    FixedList<float, 18> powerTimeScales{};     // seconds per division
    FixedList<float, 8> powerAmplitudeScales{}; // dB per division
    std::int32_t decimationReferenceIndex = -1; // time scale whose samples are taken undecimated
    std::int32_t rollingTimeScaleLimit = -1;    // time scales below it roll; -1: none

    float powerMinLevel = -40.0f; // dBm; NaN without a power meter
    float powerMaxLevel = 0.0f;
    std::array<float, 4> bandMinLevel{-90.0f, -90.0f, -90.0f, -90.0f}; // dBm
    std::array<float, 4> bandMaxLevel{-10.0f, -10.0f, -10.0f, -10.0f};
    Calibration powerCalibration{};
    std::array<Calibration, 4> bandCalibration{};
};
