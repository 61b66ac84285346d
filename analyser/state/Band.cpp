/*
 * Translates between the names that different parts of the program give to one frequency band. A
 * constant table has a row for each band, joining its names with its frequency range and sweep
 * size. Each getBand overload searches the table by the member that matches its argument's type
 * and returns a reference to the whole row, valid as long as the program runs. getBandRange falls
 * back on the same rows, but takes sub-GHz regions from a list of its own.
 */
#include "analyser/state/Band.h"

#include <algorithm>
#include <iterator>

namespace {

using Source = AccessoryProtocolRssiDataSource;

// The first row is also what find() returns when nothing matches, so 2.4 GHz has to stay in front.
constexpr Band BANDS[] = {{SpectrumSettings::BAND_2P4GHZ,
                           AccessoryInfo::INDEX_2P4GHZ,
                           Source::Band2p4GHz,
                           RecordedBand::Band2p4GHz,
                           AccessPointBand::Band2p4GHz,
                           {2400, 2500},
                           256},
                          {SpectrumSettings::BAND_5GHZ,
                           AccessoryInfo::INDEX_5GHZ,
                           Source::Band5GHz,
                           RecordedBand::Band5GHz,
                           AccessPointBand::Band5GHz,
                           {5145, 5860},
                           512},
                          {SpectrumSettings::BAND_6GHZ,
                           AccessoryInfo::INDEX_6GHZ,
                           Source::Band6GHz,
                           RecordedBand::Band6GHz,
                           AccessPointBand::Band6GHz,
                           {5925, 7125},
                           768},
                          {SpectrumSettings::BAND_SUB1GHZ,
                           AccessoryInfo::INDEX_SUB1GHZ,
                           Source::Sub1GHz,
                           RecordedBand::FirstSub1GHz,
                           {},
                           {902, 928},
                           256}};

template <class Name, class Sought>
const Band& find(Name Band::*name, Sought sought) {
    // An empty accessPoints equals no sought value, so the sub-GHz row is never found by an access
    // point's band.
    const auto* const found = std::ranges::find(BANDS, sought, name);
    return found == std::end(BANDS) ? BANDS[0] : *found;
}

} // namespace

const Band& getBand(SpectrumSettings::DisplayFrequencyBand displayed) {
    return find(&Band::displayed, displayed);
}

const Band& getBand(AccessoryProtocolRssiDataSource source) {
    return find(&Band::source, source);
}

const Band& getBand(RecordedBand recorded) {
    // Folds codes 3 to 9 onto 2, the one sub-GHz code in the table: 5 finds the sub-GHz row, while
    // 0, 1, 2 and 10 are sought as they are.
    const bool isSub1GHz = recorded > RecordedBand::FirstSub1GHz && recorded < RecordedBand::Band6GHz;
    return find(&Band::recorded, isSub1GHz ? RecordedBand::FirstSub1GHz : recorded);
}

const Band& getBand(AccessPointBand accessPoints) {
    return find(&Band::accessPoints, accessPoints);
}

FrequencyRange getBandRange(SpectrumSettings::DisplayFrequencyBand band,
                            SpectrumSettings::DisplaySub1GHzBand region) {
    static constexpr FrequencyRange REGIONS[] = {{902, 928}, {755, 787}, {862, 869}, {916, 928},
                                                 {917, 924}, {866, 928}, {299, 345}, {387, 464}};
    // Region 2 gives 862 to 869; an index past the list falls through to the band's row, whose
    // range equals the first entry.
    if (band == SpectrumSettings::BAND_SUB1GHZ && region < std::size(REGIONS))
        return REGIONS[region];
    return getBand(band).range;
}
