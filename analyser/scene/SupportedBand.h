#pragma once

#include "analyser/state/Settings.h"

#include <utility>

struct AccessoryInfo;

/// Turns to a band and a region that the accessory can sweep, if it has one; true when a setting changed.
bool turnToSupportedBand(SpectrumSettings& settings, const AccessoryInfo& accessory);

/// The same while accessories come and go: comes back to what the user has chosen last as soon as one has it.
class SupportedBand {
public:
    bool turn(SpectrumSettings& settings, const AccessoryInfo& accessory, bool isDemo);

private:
    using Choice = std::pair<SpectrumSettings::DisplayFrequencyBand, SpectrumSettings::DisplaySub1GHzBand>;

    Choice _chosen{};
    Choice _shown{};
};
