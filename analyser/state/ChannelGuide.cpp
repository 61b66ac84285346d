/*
 * Describes channel guides as table rows and computes with them in kHz. find() looks a guide up,
 * getCentre turns a channel number into a frequency by way of the guide's base, and
 * getPrimaryChannels compares such centres to list the 20 MHz channels that a wider channel
 * covers. Because it compares frequencies and not numbers, guides with different bases can be
 * matched with each other.
 */
#include "analyser/state/ChannelGuide.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace {

// Channel numbers count in this step in all guides, however wide their channels are.
constexpr int CHANNEL_STEP = 5000; // kHz

// Includes the last channel if the steps reach it: 1, 233 and 4 give 1, 5, 9 and so on to 233, 59
// channels.
std::vector<unsigned short> everyChannel(int first, int last, int step = 1) {
    std::vector<unsigned short> channels;
    for (int channel = first; channel <= last; channel += step)
        channels.push_back(static_cast<unsigned short>(channel));
    return channels;
}

/// The 20 MHz channels of the 6 GHz band, of which no guide is shown.
const ChannelGuide PRIMARY_6GHZ{SpectrumSettings::GUIDE_NONE, 5950000, 20000, 1, everyChannel(1, 233, 4)};

// Compares guides by their order, so the enumerators must stay grouped with 5 GHz after 2.4 GHz
// and 6 GHz last. The dereference needs both 20 MHz guides to be in the table of find().
const ChannelGuide& getPrimaryGuide(SpectrumSettings::ChannelGuide guide) {
    if (guide >= SpectrumSettings::GUIDE_6E_80MHZ)
        return PRIMARY_6GHZ;
    return *ChannelGuide::find(guide >= SpectrumSettings::GUIDE_5GHZ_20MHZ
                                   ? SpectrumSettings::GUIDE_5GHZ_20MHZ
                                   : SpectrumSettings::GUIDE_2P4GHZ_20MHZ);
}

} // namespace

const ChannelGuide* ChannelGuide::find(SpectrumSettings::ChannelGuide guide) {
    // Built on the first call and kept until the program ends, so returned pointers stay valid.
    // The two 40 MHz guides of 2.4 GHz have bases 10 MHz to either side of the 20 MHz guide's:
    // channel 5 of BELOW and channel 1 of ABOVE share the centre 2422000.
    static const ChannelGuide GUIDES[] = {
        {SpectrumSettings::GUIDE_B, 2407000, 22000, 5, everyChannel(1, 14)},
        {SpectrumSettings::GUIDE_G, 2407000, 20000, 5, everyChannel(1, 13)},
        {SpectrumSettings::GUIDE_2P4GHZ_20MHZ, 2407000, 20000, 5, everyChannel(1, 13)},
        {SpectrumSettings::GUIDE_2P4GHZ_40MHZ_BELOW, 2397000, 40000, 9, everyChannel(5, 13)},
        {SpectrumSettings::GUIDE_2P4GHZ_40MHZ_ABOVE, 2417000, 40000, 9, everyChannel(1, 9)},
        {SpectrumSettings::GUIDE_ZIGBEE, 2350000, 2000, 1, everyChannel(11, 26)},
        {SpectrumSettings::GUIDE_CUSTOM, 2397500, 4000, 1, everyChannel(1, 20)},
        {SpectrumSettings::GUIDE_5GHZ_20MHZ, 5000000, 20000, 1, {36,  40,  44,  48,  52,  56,  60,  64,  100,
                                                                 104, 108, 112, 116, 120, 124, 128, 132, 136,
                                                                 140, 144, 149, 153, 157, 161, 165}},
        {SpectrumSettings::GUIDE_5GHZ_40MHZ,
         5000000,
         40000,
         1,
         {38, 46, 54, 62, 102, 110, 118, 126, 134, 142, 151, 159}},
        {SpectrumSettings::GUIDE_5GHZ_80MHZ, 5000000, 80000, 1, {42, 58, 106, 122, 138, 155}},
        {SpectrumSettings::GUIDE_5GHZ_160MHZ, 5000000, 160000, 1, {50, 114}},
        {SpectrumSettings::GUIDE_6E_80MHZ, 5950000, 80000, 1, everyChannel(7, 215, 16)},
        {SpectrumSettings::GUIDE_6E_160MHZ, 5950000, 160000, 1, everyChannel(15, 207, 32)},
    };
    const auto found = std::find_if(std::begin(GUIDES), std::end(GUIDES),
                                    [guide](const ChannelGuide& entry) { return entry.guide == guide; });
    return found == std::end(GUIDES) ? nullptr : found;
}

bool ChannelGuide::contains(unsigned short channel) const {
    return std::find(channels.begin(), channels.end(), channel) != channels.end();
}

int ChannelGuide::getCentre(unsigned short channel) const {
    constexpr int CHANNEL_14 = 2484000; // the one channel off the raster
    // The formula alone would put channel 14 at 2477000.
    return guide == SpectrumSettings::GUIDE_B && channel == 14 ? CHANNEL_14
                                                               : baseFrequency + CHANNEL_STEP * channel;
}

std::vector<unsigned short> ChannelGuide::getPrimaryChannels(unsigned short channel) const {
    if (!contains(channel) || guide == SpectrumSettings::GUIDE_ZIGBEE ||
        guide == SpectrumSettings::GUIDE_CUSTOM)
        return {};
    // Channel 14 is missing from the 20 MHz guide, so the search below would find nothing for it.
    if (guide == SpectrumSettings::GUIDE_B)
        return {channel};
    const ChannelGuide& primary = getPrimaryGuide(guide);
    std::vector<unsigned short> inside;
    for (const unsigned short candidate : primary.channels) {
        const int distance = std::abs(primary.getCentre(candidate) - getCentre(channel));
        // The candidate's far edge may touch the channel's edge but not pass it. For 80 MHz
        // channel 42 at 5210000, channel 36 is 30000 away and 30000 + 10000 <= 40000 holds;
        // channel 52 is 50000 away and fails. That leaves 36, 40, 44 and 48.
        if (distance + primary.width / 2 <= width / 2)
            inside.push_back(candidate);
    }
    return inside;
}
