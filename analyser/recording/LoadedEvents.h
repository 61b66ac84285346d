#pragma once

#include "analyser/recording/RecordedSettings.h"
#include "analyser/state/Histories.h"

#include <cstddef>
#include <deque>
#include <optional>

/// What was read of a recording, but is not yet on show.
struct LoadedEvents {
    /// For the sweeps of all bands together. Three hours at ten sweeps a second take half of it.
    static constexpr std::size_t MOST_SWEEP_BYTES = 256 << 20;

    void addSweep(const Database::EventRow& event, const RecordedSettings::Entry& recordedUnder);
    void addReport(Database::EventRow event);
    /// What came before is not to be shown any more.
    void clear();

    bool hasSweeps() const;

    bool isClearDue = false;                         // before these
    bool hasRefused = false;                         // a sweep that its band cannot hold
    std::optional<RecordedSettings::Entry> settings; // of the last event
    std::deque<Database::EventRow> reports;
    SpectrumHistory<float, 256> atSub1GHz;
    SpectrumHistory<float, 256> at2p4GHz;
    SpectrumHistory<float, 512> at5GHz;
    SpectrumHistory<float, 768> at6GHz;

private:
    std::size_t _reportBytes = 0;
};
