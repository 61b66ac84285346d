#pragma once

#include <ctime>
#include <string>

class AppState;
struct SiteInfo;

// What the state knows of the access point under measurement, for its report. The caller holds
// ACCESS_POINT_DATA.

/// All of a report but its date and its file.
SiteInfo measureSite(const AppState& state);

/// Adds the date, and a file in the folder whose name is safe whatever the SSID and the account's name hold.
void nameSiteReport(SiteInfo& site, const AppState& state, const std::tm& time, const std::string& folder);
