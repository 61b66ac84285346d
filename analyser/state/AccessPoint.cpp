#include "analyser/state/AccessPoint.h"

#include "analyser/state/ChannelGuide.h"

#include <algorithm>
#include <optional>

namespace {

/// The frequencies that an access point takes, in MHz.
struct Block {
    float centre;
    float width;
};

constexpr float CHANNEL_STEP = 5.0f;
constexpr float PAIR_OFFSET = 10.0f; // from a channel's centre to that of a pair it belongs to

/// Of its flags, the newest mode of the list.
int getKind(const AccessPoint& accessPoint) {
    for (const int flag : {AccessPoint::PHY_AX, AccessPoint::PHY_AC, AccessPoint::PHY_N, AccessPoint::PHY_A,
                           AccessPoint::PHY_G, AccessPoint::PHY_B}) {
        if (accessPoint.phyFlags & flag)
            return flag;
    }
    return 0;
}

std::optional<Block> getBlock2p4GHz(const AccessPoint& accessPoint, int channel) {
    if (channel < 1 || channel > 14)
        return {};
    const float centre = channel == 14 ? 2484.0f : 2407.0f + CHANNEL_STEP * channel;
    const int kind = getKind(accessPoint);
    if (kind != AccessPoint::PHY_G && kind != AccessPoint::PHY_N)
        return Block{centre, 22.0f};
    if (accessPoint.bandwidth == AccessPointBandWidth::Width10)
        return Block{centre, 10.0f};
    if (accessPoint.bandwidth != AccessPointBandWidth::Width40)
        return Block{centre, 20.0f};
    // A pair that would leave the band is drawn around its primary channel.
    if (accessPoint.sideband == AccessPointSideband::Lower && channel <= 9)
        return Block{centre + PAIR_OFFSET, 40.0f};
    if (accessPoint.sideband == AccessPointSideband::Upper && channel >= 5 && channel <= 13)
        return Block{centre - PAIR_OFFSET, 40.0f};
    return Block{centre, 40.0f};
}

float getCentre5GHz(int channel) {
    return 5000.0f + CHANNEL_STEP * static_cast<float>(channel);
}

bool isSegment(int channel) {
    return channel != 0 && channel != 255;
}

std::optional<Block> getBlock5GHz(const AccessPoint& accessPoint, int channel) {
    using Settings = SpectrumSettings;
    const int first = accessPoint.channelSegment1;
    const int second = accessPoint.channelSegment2;
    const auto isIn = [](Settings::ChannelGuide guide, int centre) {
        return centre > 0 && centre < 256 &&
               ChannelGuide::find(guide)->contains(static_cast<unsigned short>(centre));
    };
    const bool isPair = accessPoint.bandwidth == AccessPointBandWidth::Width40;
    const bool isWide = accessPoint.bandwidth == AccessPointBandWidth::Width80 ||
                        accessPoint.bandwidth == AccessPointBandWidth::Width160;

    if (channel < 36 || channel > 165)
        return {};
    if (!isPair && !isWide)
        return Block{getCentre5GHz(channel), 20.0f};

    if (isPair && !isSegment(first) && !isSegment(second)) {
        float centre = getCentre5GHz(channel);
        if (!isIn(Settings::GUIDE_5GHZ_40MHZ, channel)) {
            if (accessPoint.sideband == AccessPointSideband::Lower)
                centre += PAIR_OFFSET;
            else if (accessPoint.sideband == AccessPointSideband::Upper)
                centre -= PAIR_OFFSET;
        }
        return Block{centre, 40.0f};
    }

    // Accessories differ in which of the three numbers names the centre of the block.
    if (isPair && !isIn(Settings::GUIDE_5GHZ_40MHZ, channel) && accessPoint.channel == first)
        return Block{getCentre5GHz(channel), 40.0f};
    for (const int centre : {channel, first, second}) {
        if (isIn(Settings::GUIDE_5GHZ_160MHZ, centre))
            return Block{getCentre5GHz(centre), 160.0f};
    }
    if (isIn(Settings::GUIDE_5GHZ_80MHZ, channel))
        return Block{getCentre5GHz(channel), 80.0f};
    if (isIn(Settings::GUIDE_5GHZ_80MHZ, first)) {
        const bool isSplit = second != first && isIn(Settings::GUIDE_5GHZ_80MHZ, second);
        return isSplit ? Block{(getCentre5GHz(first) + getCentre5GHz(second)) / 2, 160.0f}
                       : Block{getCentre5GHz(first), 80.0f};
    }
    for (const int centre : {channel, first}) {
        if (isPair && isIn(Settings::GUIDE_5GHZ_40MHZ, centre))
            return Block{getCentre5GHz(centre), 40.0f};
    }
    return {};
}

std::optional<Block> getBlock6GHz(const AccessPoint& accessPoint, int channel) {
    if (channel < 1 || channel > 233 || channel % 4 != 1)
        return {};
    // Blocks of 20 MHz channels start where their size divides the channel's place.
    const int size = std::max(static_cast<int>(accessPoint.bandwidth) / 20, 1);
    const int place = (channel - 1) / 4;
    const int centre = 1 + 4 * (place - place % size) + 2 * (size - 1);
    return Block{5950.0f + CHANNEL_STEP * static_cast<float>(centre), 20.0f * static_cast<float>(size)};
}

std::optional<Block> getBlock(const AccessPoint& accessPoint) {
    const int channel = accessPoint.channel & 0xFF;
    switch (accessPoint.band) {
    case AccessPointBand::Band2p4GHz:
        return getBlock2p4GHz(accessPoint, channel);
    case AccessPointBand::Band5GHz:
        return getBlock5GHz(accessPoint, channel);
    case AccessPointBand::Band6GHz:
        return getBlock6GHz(accessPoint, channel);
    }
    return {};
}

} // namespace

bool AccessPoint::getChannelGeometry(float* centre, float* width) const {
    const std::optional<Block> block = getBlock(*this);
    if (!block)
        return false;
    *centre = block->centre;
    *width = block->width;
    return true;
}

bool AccessPoint::getAccessPointFrequencyBoundary(float* low, float* high) const {
    float centre, width;
    if (!getChannelGeometry(&centre, &width))
        return false;
    *low = centre - width / 2;
    *high = centre + width / 2;
    return true;
}

unsigned char AccessPoint::getBestOptimizedChannelFromHistory() const {
    const auto begin = optimizedChannelHistory.begin(), end = optimizedChannelHistory.end();
    unsigned char best = 0;
    std::ptrdiff_t mostOften = 0;
    for (auto entry = end; entry != begin;) {
        const unsigned char channel = *--entry;
        const std::ptrdiff_t often = std::count(begin, end, channel);
        if (channel != 0 && channel != 255 && often > mostOften) {
            best = channel;
            mostOften = often;
        }
    }
    return best;
}
