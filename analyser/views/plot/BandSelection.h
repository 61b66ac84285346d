#pragma once

#include "analyser/state/AppState.h"

#include <array>
#include <optional>

/// Which band a view shows. Of several that are switched on it is the first of 2.4, 5, 6 GHz and sub-GHz.
class BandSelection {
public:
    void setShouldRender2_4GHz(bool on) { _isOn[AccessoryInfo::INDEX_2P4GHZ] = on; }
    void setShouldRender5GHz(bool on) { _isOn[AccessoryInfo::INDEX_5GHZ] = on; }
    void setShouldRender6E(bool on) { _isOn[AccessoryInfo::INDEX_6GHZ] = on; }
    void setShouldRenderSub1GHz(bool on) { _isOn[AccessoryInfo::INDEX_SUB1GHZ] = on; }
    bool getShouldRender2_4GHz() const { return _isOn[AccessoryInfo::INDEX_2P4GHZ]; }
    bool getShouldRender5GHz() const { return _isOn[AccessoryInfo::INDEX_5GHZ]; }
    bool getShouldRender6E() const { return _isOn[AccessoryInfo::INDEX_6GHZ]; }
    bool getShouldRenderSub1GHz() const { return _isOn[AccessoryInfo::INDEX_SUB1GHZ]; }

    /// Switches this band on and the others off.
    void selectBand(SpectrumSettings::DisplayFrequencyBand band);
    std::optional<AccessoryInfo::BandIndex> getSelectedBand() const;

protected:
    explicit BandSelection(bool allOn) { _isOn.fill(allOn); }
    ~BandSelection() = default;

private:
    std::array<bool, 4> _isOn;
};
