/*
 * Turns a band setting into four switches, of which selectBand() leaves at most one on, and reads
 * the first that is on back as an index.
 */
#include "analyser/views/plot/BandSelection.h"

void BandSelection::selectBand(SpectrumSettings::DisplayFrequencyBand band) {
    setShouldRender2_4GHz(band == SpectrumSettings::BAND_2P4GHZ);
    setShouldRender5GHz(band == SpectrumSettings::BAND_5GHZ);
    setShouldRender6E(band == SpectrumSettings::BAND_6GHZ);
    setShouldRenderSub1GHz(band == SpectrumSettings::BAND_SUB1GHZ);
}

std::optional<AccessoryInfo::BandIndex> BandSelection::getSelectedBand() const {
    for (const AccessoryInfo::BandIndex band : {AccessoryInfo::INDEX_2P4GHZ, AccessoryInfo::INDEX_5GHZ,
                                                AccessoryInfo::INDEX_6GHZ, AccessoryInfo::INDEX_SUB1GHZ}) {
        if (_isOn[band])
            return band;
    }
    // Reached when all four switches are off.
    return std::nullopt;
}
