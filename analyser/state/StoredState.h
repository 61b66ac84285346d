#pragma once

#include "analyser/state/Histories.h"
#include "analyser/state/Settings.h"

#include <cstdint>
#include <optional>

/// What a configuration slot keeps. A new one holds the factory values.
struct StoredState {
    enum GraticuleDisplayMask : std::uint32_t {
        GRATICULE_CROSS_HAIRS = 1,
        GRATICULE_MAJOR_TICS = 2,
        GRATICULE_MINOR_TICS = 4,
        GRATICULE_MAJOR_GRID = 8,
        GRATICULE_MINOR_GRID = 16,
        GRATICULE_ALL = 31
    };
    enum AlertsOptionMask : std::uint32_t { ALERT_ON_START = 1, ALERT_ON_DISCONNECT = 2, ALERT_ALL = 3 };

    static constexpr int SLOT_COUNT = 4;
    static constexpr int APP_VERSION = 11;
    static constexpr int CONFIG_VERSION = 7; // format of the records

    /// Whether the slots come from a program too old to be read, or there are none.
    static bool isOutdated();
    /// Nothing when the slot holds no configuration. What is damaged in it has its factory value.
    static std::optional<StoredState> load(int slot);
    bool save(int slot) const;

    CommonSettings commonSettings;
    SpectrumSettings spectrumSettings;
    PowerSettings powerSettings;
    PowerChannel powerChannel;
    PowerChannel referenceChannel{.active = false};
    CursorsDisplay cursorsDisplay;
    DemoState demoState;
    AccountState accountState;
    std::uint32_t graticule = GRATICULE_ALL; // main thread only, as alerts
    std::uint32_t alerts = ALERT_ALL;
    ReferencePowerHistory<float> referencePowerHistory; // SPECTRUM_DATA
};
