#pragma once

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstddef>
#include <cstdint>
#include <optional>

/// Codes of a sweep in an accessory's packets.
enum class AccessoryProtocolRssiDataSource { Unknown, Band2p4GHz, Band5GHz, Sub1GHz, Band6GHz };
/// Codes of a recorded sweep; 2 to 9 are the sub-GHz regions.
enum class RecordedBand : std::uint8_t { Band2p4GHz = 0, Band5GHz = 1, FirstSub1GHz = 2, Band6GHz = 10 };

/// Edges in MHz.
struct FrequencyRange {
    float low = 0.0f;
    float high = 0.0f;
};

/// A frequency band: what each room calls it, and how much of it there is.
struct Band {
    SpectrumSettings::DisplayFrequencyBand displayed;
    AccessoryInfo::BandIndex index;
    AccessoryProtocolRssiDataSource source;
    RecordedBand recorded; // below 1 GHz the first region's
    std::optional<AccessPointBand> accessPoints;
    FrequencyRange range; // below 1 GHz the first region's
    std::size_t mostBins; // of a sweep
};

/// By any of its names; 2.4 GHz for one that no band has.
const Band& getBand(SpectrumSettings::DisplayFrequencyBand displayed);
const Band& getBand(AccessoryProtocolRssiDataSource source);
const Band& getBand(RecordedBand recorded);
const Band& getBand(AccessPointBand accessPoints);

/// A region that does not exist counts as REGION_USA.
FrequencyRange getBandRange(SpectrumSettings::DisplayFrequencyBand band,
                            SpectrumSettings::DisplaySub1GHzBand region);
