#pragma once

#include "analyser/state/Settings.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>

/// Writes what is measured into a CSV log, while the user wants one.
class MeasurementLog {
public:
    /// What values stand for.
    struct Kind {
        bool operator==(const Kind&) const = default;

        bool isSpectrum = false; // else power
        SpectrumSettings::DisplayFrequencyBand band{};
        SpectrumSettings::DisplaySub1GHzBand region{};
    };

    /// Adds a row. Values that were measured some ms after one another get a row each. Starts and ends the
    /// log when the user has asked for it.
    void add(const Kind& kind, std::span<const float> values, std::optional<std::int64_t> interval = {});
    /// The next row comes after the settings that it was measured under.
    void settingsChanged() { _settingsChanged = true; }
    void endDataLogging();

private:
    void startDataLogging();
    std::string getTimeString(std::int64_t offset);

    std::optional<Kind> _kind; // of the last values, logged or not
    bool _settingsChanged = false;
    bool _isFirstRow = false;
    std::int64_t _startTime = 0; // as Connection::getTime has it
};
