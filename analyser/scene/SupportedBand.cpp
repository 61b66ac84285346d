#include "analyser/scene/SupportedBand.h"

#include "analyser/state/AccessoryInfo.h"
#include "analyser/state/Settings.h"

#include <algorithm>
#include <initializer_list>

namespace {

using Band = SpectrumSettings::DisplayFrequencyBand;
using Region = SpectrumSettings::DisplaySub1GHzBand;
using enum SpectrumSettings::DisplayFrequencyBand;
using enum SpectrumSettings::DisplaySub1GHzBand;

bool supports(const AccessoryInfo& accessory, Band band) {
    switch (band) {
    case BAND_2P4GHZ:
        return accessory.supports2p4GHz;
    case BAND_5GHZ:
        return accessory.supports5GHz;
    case BAND_6GHZ:
        return accessory.supports6E;
    case BAND_SUB1GHZ:
        return accessory.supportsSub1GHz;
    }
    return true;
}

bool supports(const AccessoryInfo& accessory, Region region) {
    if (region == REGION_315MHZ)
        return accessory.supports315MHz;
    if (region == REGION_433MHZ)
        return accessory.supports433MHz;
    return region > REGION_433MHZ || accessory.supports900MHz;
}

template <class T>
T firstSupported(const AccessoryInfo& accessory, std::initializer_list<T> choices, T otherwise) {
    const auto found = std::ranges::find_if(choices, [&](T choice) { return supports(accessory, choice); });
    return found == choices.end() ? otherwise : *found;
}

} // namespace

bool turnToSupportedBand(SpectrumSettings& settings, const AccessoryInfo& accessory) {
    const Band band = settings.frequencyBand;
    const Region region = settings.sub1GHzBand;
    if (supports(accessory, band) && (band != BAND_SUB1GHZ || supports(accessory, region)))
        return false;

    settings.frequencyBand =
        firstSupported(accessory, {BAND_2P4GHZ, BAND_5GHZ, BAND_6GHZ, BAND_SUB1GHZ}, band);
    if (settings.frequencyBand == BAND_SUB1GHZ)
        settings.sub1GHzBand =
            firstSupported(accessory, {region, REGION_USA, REGION_433MHZ, REGION_315MHZ}, region);
    return settings.frequencyBand != band || settings.sub1GHzBand != region;
}
