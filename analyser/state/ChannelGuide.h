#pragma once

#include "analyser/state/Band.h"

#include <vector>

/// A way to divide a band into channels, drawn as a strip of buttons. Frequencies are in kHz.
struct ChannelGuide {
    /// Null for GUIDE_NONE and unknown guides.
    static const ChannelGuide* find(SpectrumSettings::ChannelGuide guide);

    bool contains(unsigned short channel) const;
    int getCentre(unsigned short channel) const;
    /// The 20 MHz channels wholly inside the channel. Guides that are not Wi-Fi have none.
    std::vector<unsigned short> getPrimaryChannels(unsigned short channel) const;

    SpectrumSettings::ChannelGuide guide;
    int baseFrequency; // centre of a channel 0
    int width;         // of each channel
    int rows;          // in which the buttons are staggered
    std::vector<unsigned short> channels;
};
