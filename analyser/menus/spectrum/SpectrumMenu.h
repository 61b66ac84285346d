/*
 * Declares the main spectrum menu, which is both a menu with attenuation rows and the delegate of
 * the alerts it shows. Most settings are reached through static accessors on the shared state, so
 * other code can use them with no menu open. Methods that refresh texts belong to an instance and
 * work on row pointers that are null until the rows exist. The plain setters only store a value;
 * restarting the stream or redrawing is left to the private methods that answer the rows, such as
 * chooseDisplayMode.
 */
#pragma once

#include "analyser/menus/rows/AttenuationMenu.h"
#include "analyser/popovers/AlertViewDelegate.h"

/// What the spectrum application measures and shows: band, display mode, access points, traces and levels.
/// Which rows there are is decided by the accessory at the moment the menu opens.
class SpectrumMenu : public AttenuationMenu, public AlertViewDelegate {
public:
    using DisplayFrequencyBand = SpectrumSettings::DisplayFrequencyBand;
    using DisplaySub1GHzBand = SpectrumSettings::DisplaySub1GHzBand;
    using DisplayMode = SpectrumSettings::DisplayMode;
    using DisplayWaveType = SpectrumSettings::DisplayWaveType;

    // The constructor is private, so this is the way to get a menu; it runs init and hands the
    // result to finishCreate.
    static SpectrumMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;
    // Lets only changes of position through to the rows.
    void sliderEventChanged(engine::Ref* sender, engine::ui::Slider::EventType type) override;

    // Band and display mode
    static DisplayFrequencyBand getFrequencyBand() { return settings().frequencyBand; }
    // Does not touch the region, which keeps its value while another band is set.
    static void setFrequencyBand(DisplayFrequencyBand band) { settings().frequencyBand = band; }
    static DisplaySub1GHzBand getSub1GHzBand() { return settings().sub1GHzBand; }
    // Has a visible effect only while the band is BAND_SUB1GHZ, since the current band ignores the
    // region otherwise.
    static void setSub1GHzBand(DisplaySub1GHzBand region) { settings().sub1GHzBand = region; }
    static DisplayMode getDisplayMode() { return settings().displayMode; }
    static void setDisplayMode(DisplayMode mode) { settings().displayMode = mode; }
    static bool getSpectrumMode() { return state().commonSettings.spectrumMode; }
    // Lives in the common settings because other menus depend on it: the cursor menu, for one,
    // leaves out its unit type row while this is on.
    static void setSpectrumMode(bool on) { state().commonSettings.spectrumMode = on; }

    // Counts what the present accessory offers, so the number can change when another one is
    // connected.
    static unsigned getNumberOfAvailableBands();
    /// The number of bands when the accessory lacks the one that is set.
    static unsigned getPickerViewIndexOfCurrentBand();
    // Gives an empty text for a row past the end, so the index of a band that is not offered may
    // be passed in.
    static std::string getStringFromBandPickerViewIndex(unsigned row);
    // Takes a row of the list as it is now. Keep no row number across a change of accessory, as it
    // may then mean another band.
    static void setBandFromPickerViewIndex(unsigned row);

    // Access points (SpectrumMenuAccessPoints.cpp)
    static bool isSSIDSupported() { return state().getAccessoryInfo().hearsAccessPoints(); }
    /// Whether scans and sweeps take turns, so that there is an interval to choose.
    static bool isRefreshSSIDSupported() { return !state().getAccessoryInfo().concurrentSSIDAndSpectrum; }
    static bool getEnableSSID() { return settings().enableSSID; }
    // The measuring menu reads this when it is built, and has access point rows only if it is on.
    static void setEnableSSID(bool on) { settings().enableSSID = on; }
    static bool getEnableInternalSSID() { return settings().enableInternalSSID; }
    static void setEnableInternalSSID(bool on) { settings().enableInternalSSID = on; }
    static float getSSIDRefreshRate() { return settings().ssidRefreshRate; }
    static void setSSIDRefreshRate(float seconds);
    static float getSSIDRefreshFromPercent(int percent);
    static int getPercentFromSSIDRefreshValue(float seconds);
    void updateSSIDRefreshValueText();

    void showSSIDUnableAlertView();
    void showSSIDUnableInWaterfallAlertView();
    void showAccessPointUtilizationUnableAlertView();
    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

    // Traces and levels (SpectrumMenuTraces.cpp)
    /// Traces count from 0.
    static DisplayWaveType getDisplayWaveType(unsigned trace);
    static void setDisplayWaveType(unsigned trace, DisplayWaveType type);
    static std::string getStringFromDisplayWaveType(DisplayWaveType type);
    static engine::Color3B getColorFromDisplayWaveType(DisplayWaveType type);
    static DisplayWaveType getDisplayWaveTypeFromPickerViewIndex(unsigned row);
    static unsigned getPickerViewIndexToDisplayWaveType(DisplayWaveType type);

    static float getDecayHold() { return settings().decayHold; }
    static void setDecayHold(float seconds) { settings().decayHold = seconds; }
    static float getDecayHoldFromPercent(int percent);
    static int getPercentFromDecayHold(float seconds);
    // Follows _holdRow without a null check, so it may be called only once that row has been
    // added.
    void updateHoldValueText() { _holdRow->refreshTexts(); }

    static float getDecayRate() { return settings().decayRate; }
    static void setDecayRate(float dB) { settings().decayRate = dB; }
    static float getDecayRateFromPercent(int percent);
    static int getPercentFromDecayRate(float dB);
    // Needs _rateRow to be set, for the same reason.
    void updateRateValueText() { _rateRow->refreshTexts(); }

    static float getAverageTimePeriod() { return settings().averageTimePeriod; }
    static void setAverageTimePeriod(float seconds) { settings().averageTimePeriod = seconds; }
    static float getAverageTimePeriodFromPercent(int percent);
    static int getPercentFromAverageTimePeriod(float seconds);
    // Needs _averageRow to be set.
    void updateAverageValueText() { _averageRow->refreshTexts(); }

    static bool getEnableRssiScaling() { return settings().enableRssiScaling; }
    static void setEnableRssiScaling(bool on) { settings().enableRssiScaling = on; }

private:
    // A declaration is enough here, because addTraceSliderRow takes it by reference.
    struct TraceSlider;

    SpectrumMenu() = default;

    static SpectrumSettings& settings() { return state().spectrumSettings; }
    // True for MODE_BOTH as well, where the waterfall shares the screen with the spectrum.
    static bool isSpectrumShown() { return getDisplayMode() != SpectrumSettings::MODE_WATERFALL; }

    void addBandRow();
    void chooseDisplayMode(DisplayMode mode);

    void addAccessPointRows();
    void switchAccessPoints(bool on);
    void toggleAccessPointTable();
    void toggleUtilizationTable();

    void addTraceRows();
    MenuRow& addTraceSliderRow(const TraceSlider& slider);
    static Picker makeTracePicker(unsigned trace);
    static void clearDisplay();
    static void switchLevelScaling(bool on);

    // Null also after the menu is built if the accessory gives no cause for the row, so test it
    // before use.
    MenuRow* _refreshRow = nullptr; // not with every accessory
    MenuRow* _holdRow = nullptr;
    MenuRow* _rateRow = nullptr;
    MenuRow* _averageRow = nullptr;
};
