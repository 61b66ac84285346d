#include "analyser/scene/SupportedBand.h"

#include "analyser/state/AccessoryInfo.h"

bool turnToSupportedBand(SpectrumSettings& settings, const AccessoryInfo& accessory) {
    using Band = SpectrumSettings::DisplayFrequencyBand;
    using Region = SpectrumSettings::DisplaySub1GHzBand;
    using enum SpectrumSettings::DisplayFrequencyBand;
    using enum SpectrumSettings::DisplaySub1GHzBand;

    const Region region = settings.sub1GHzBand;
    if (accessory.supportsBand(settings.frequencyBand, region))
        return false;

    const std::pair<Band, Region> choices[] = {{BAND_2P4GHZ, region},        {BAND_5GHZ, region},
                                               {BAND_6GHZ, region},          {BAND_SUB1GHZ, region},
                                               {BAND_SUB1GHZ, REGION_USA},   {BAND_SUB1GHZ, REGION_433MHZ},
                                               {BAND_SUB1GHZ, REGION_315MHZ}};
    for (const auto& [newBand, newRegion] : choices) {
        if (accessory.supportsBand(newBand, newRegion)) {
            settings.frequencyBand = newBand;
            settings.sub1GHzBand = newRegion;
            return true;
        }
    }
    return false;
}

bool SupportedBand::turn(SpectrumSettings& settings, const AccessoryInfo& accessory, bool isDemo) {
    const Choice before(settings.frequencyBand, settings.sub1GHzBand);
    // A demo below 1 GHz tunes to its signal, which is nobody's choice.
    const bool isTuned =
        isDemo && accessory.supportsSub1GHz && before.first == SpectrumSettings::BAND_SUB1GHZ;
    if (before != _shown && !isTuned)
        _chosen = before;
    if (_chosen != before && !isTuned && accessory.supportsBand(_chosen.first, _chosen.second)) {
        settings.frequencyBand = _chosen.first;
        settings.sub1GHzBand = _chosen.second;
    } else {
        turnToSupportedBand(settings, accessory);
    }
    _shown = {settings.frequencyBand, settings.sub1GHzBand};
    return _shown != before;
}
