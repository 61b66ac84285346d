#pragma once

#include "analyser/menus/rows/RowMenu.h"
#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/popovers/LabelInputMenuDelegate.h"
#include "analyser/popovers/PickerViewDelegate.h"

#include <cstdint>
#include <string>

/// Changes between live data and the replay of a recording, and saves either as a new recording.
class HistoryMenu : public RowMenu,
                    public LabelInputMenuDelegate,
                    public PickerViewDelegate,
                    public AlertViewDelegate {
public:
    static HistoryMenu* create();
    bool init() override;

    static bool getIsPlayBackMode() { return state().misc.isPlaybackMode; }
    static void setIsPlayBackMode(bool on) { state().misc.isPlaybackMode = on; }
    static bool getShowTrimGuides() { return state().misc.showTrimGuides; }
    static void setShowTrimGuides(bool shown) { state().misc.showTrimGuides = shown; }

    void showUIForOpeningPlayback();
    /// Replays from the beginning; no accessory connects meanwhile. A failure is told to the user, and ends
    /// the replay that was going on.
    void openFileForPlayback(std::string path);
    /// What was being measured goes on.
    static void changeToLiveMode();

    void pickerViewWillExit(PickerViewMenu* picker) override;
    void labelInputMenuWillExit(LabelInputMenu* input) override;
    /// Of a notice that nothing was saved under the typed name.
    void alertViewLayerDidDismiss(AlertViewLayer*, int index) override;

private:
    /// What is saved once it has a name. Live data go on while the user types.
    struct SaveRequest {
        bool isFromPlayback = false;
        bool opensAfterwards = false;
        std::int64_t from = 0;
        std::int64_t to = 0;
    };

    HistoryMenu() = default;

    void askForName(std::int64_t from, std::int64_t to, bool opensAfterwards);
    void showNameInput(const std::string& text);
    void save(const std::string& path);

    SaveRequest _saveRequest;
    std::string _typedName;
};
