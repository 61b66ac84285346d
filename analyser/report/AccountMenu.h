#pragma once

#include "analyser/menus/rows/PickerRowMenu.h"
#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/popovers/LabelInputMenuDelegate.h"
#include "analyser/state/AccessPoint.h"

#include <string>
#include <vector>

/// Prepares a site report: for whom it is made, where, and of which access point. Its last button starts it.
class AccountMenu : public PickerRowMenu, public AlertViewDelegate, public LabelInputMenuDelegate {
public:
    static AccountMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    static std::string getAccountName() { return state().accountState.accountName; }
    static void setAccountName(std::string name) { state().accountState.accountName = std::move(name); }
    static std::string getAccountLocation() { return state().accountState.accountAddress; }
    static void setAccountLocation(std::string address) {
        state().accountState.accountAddress = std::move(address);
    }

    /// Copies the access points of the displayed band, for the picker. Takes ACCESS_POINT_DATA.
    void loadSSID();
    /// Among those loaded last; -1 when none has these six bytes.
    int getPickerViewIndexUsingBssid(const unsigned char* bssid) const;

    std::string getStringForElement(unsigned column, unsigned row) override;
    void labelInputMenuWillExit(LabelInputMenu* input) override;
    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

private:
    enum class Editing { NOTHING, NAME, ADDRESS };

    AccountMenu() = default;

    void editName(const std::string& text);
    void editAddress();
    Picker makeAccessPointPicker();
    std::string getAccessPointTitle() const;
    void generateReport();
    void waitForGrade();

    Editing _editing = Editing::NOTHING;
    std::string _refusedName; // while a notice says so
    std::vector<AccessPoint> _accessPoints;
};
