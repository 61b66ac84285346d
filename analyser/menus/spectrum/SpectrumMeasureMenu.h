/*
 * Declares the measuring menu along with static accessors that read and write the shared spectrum
 * settings, so that they work without an open menu. Peak counts pass through isLine checks and a
 * percent scale, while guides are stored as given. Each band has a guide list cut from the full
 * one, and picker rows are translated through the band's own list. Only the peak rows belong to an
 * instance, and they are filled in by init.
 */
#pragma once

#include "analyser/menus/rows/ChoiceList.h"
#include "analyser/menus/rows/PickerRowMenu.h"

#include <array>

/// What the spectrum application marks and measures: peaks, channel guides, one access point, the site.
class SpectrumMeasureMenu : public PickerRowMenu {
public:
    using DisplayWaveType = SpectrumSettings::DisplayWaveType;
    using ChannelGuide = SpectrumSettings::ChannelGuide;

    static SpectrumMeasureMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    // Peaks. The heat map has none
    static DisplayWaveType getPeakOnTopDisplayWaveType() { return settings().peakOnTopWaveType; }
    static void setPeakOnTopDisplayWaveType(DisplayWaveType type);
    // Gives 0 for a type that is not a line.
    static unsigned char getPeakCountForDisplayWaveType(DisplayWaveType type);
    static void setPeakCountForDisplayWaveType(DisplayWaveType type, unsigned char count);
    static int getPercentFromPeakCount(unsigned char count);
    static unsigned char getPeakCountFromPercent(int percent);
    // Refreshes one peak row's texts; needs a menu whose init has run.
    void updatePeakLabelAndValue(unsigned row);

    static std::string getStringFromDisplayWaveType(DisplayWaveType type);
    static DisplayWaveType getDisplayWaveTypeFromPickerViewIndex(unsigned row);
    static unsigned getPickerViewIndexToDisplayWaveType(DisplayWaveType type);

    // Channel guides
    static ChannelGuide getChannelGuide_2_4GHz() { return settings().channelGuide2p4GHz; }
    static ChannelGuide getChannelGuide_5GHz() { return settings().channelGuide5GHz; }
    static ChannelGuide getChannelGuide_6E() { return settings().channelGuide6E; }
    // Stores the guide without checking that it belongs to the band.
    static void setChannelGuide_2_4GHz(ChannelGuide guide) { settings().channelGuide2p4GHz = guide; }
    static void setChannelGuide_5GHz(ChannelGuide guide) { settings().channelGuide5GHz = guide; }
    static void setChannelGuide_6E(ChannelGuide guide) { settings().channelGuide6E = guide; }

    // Looks in the full list, so one function names the guides of all three bands.
    static std::string getStringFromChannelGuide(ChannelGuide guide) { return GUIDES.getName(guide); }
    // Rows count within this band's list. A row number taken from one band must not be handed to
    // another band's function.
    static ChannelGuide getChannelGuideFromPickerViewIndex_2_4GHz(unsigned row) {
        return GUIDES_2P4GHZ.getValue(row);
    }
    static ChannelGuide getChannelGuideFromPickerViewIndex_5GHz(unsigned row) {
        return GUIDES_5GHZ.getValue(row);
    }
    static ChannelGuide getChannelGuideFromPickerViewIndex_6E(unsigned row) {
        return GUIDES_6E.getValue(row);
    }
    // The inverse of the lookup above, and bound to the same list.
    static unsigned getPickerViewIndexToChannelGuide_2_4GHz(ChannelGuide guide) {
        return GUIDES_2P4GHZ.getRow(guide);
    }
    static unsigned getPickerViewIndexToChannelGuide_5GHz(ChannelGuide guide) {
        return GUIDES_5GHZ.getRow(guide);
    }
    static unsigned getPickerViewIndexToChannelGuide_6E(ChannelGuide guide) {
        return GUIDES_6E.getRow(guide);
    }

    static bool getEnableSsidMeasure() { return settings().enableSsidMeasure; }
    static void setEnableSsidMeasure(bool on) { settings().enableSsidMeasure = on; }

private:
    using Guides = ChoiceList<ChannelGuide>;

    static const Guides GUIDES;
    static const Guides GUIDES_2P4GHZ;
    static const Guides GUIDES_5GHZ;
    static const Guides GUIDES_6E;

    SpectrumMeasureMenu() = default;

    static SpectrumSettings& settings() { return state().spectrumSettings; }
    // The result also holds GUIDE_NONE, even though that lies outside the range asked for.
    static Guides getGuidesBetween(ChannelGuide first, ChannelGuide last);

    MenuRow& addTitledRow(const char* titleKey);
    void addPeaksOnTopRow();
    MenuRow& addPeakRow(unsigned row);
    void addGuideRow(const char* titleKey, const Guides& guides, Shared<ChannelGuide>& setting);
    void addAccessPointRows();

    // Null until init fills them, in the order of the peak rows on screen.
    std::array<MenuRow*, 3> _peakRows{};
};
