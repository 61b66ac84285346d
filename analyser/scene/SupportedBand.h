#pragma once

struct AccessoryInfo;
struct SpectrumSettings;

/// Turns to a band and a region that the accessory can sweep, if it has one; true when a setting changed.
bool turnToSupportedBand(SpectrumSettings& settings, const AccessoryInfo& accessory);
