#pragma once

#include "engine/math/Color.h"

#include <string>

struct AccessPoint;

// What the columns of the two tables show of an access point.

struct SignalBar {
    float percent;
    engine::Color3B color;
};

/// From a short red bar at -90 dBm through yellow to a full green one at -30 dBm.
SignalBar getSignalBar(float rssi);
std::string getLevelText(float rssi);

std::string getSecurityText(const AccessPoint& accessPoint);
/// One whose security is not known counts as locked.
bool isLocked(const AccessPoint& accessPoint);
/// Such as "b/g/n".
std::string getModeText(const AccessPoint& accessPoint);
/// The primary channel, and its side in a 40 MHz pair.
std::string getChannelText(const AccessPoint& accessPoint);
/// The same with the channel to change to, unless it is the best already: "6->11", or "6->?" without advice.
std::string getChannelAdviceText(const AccessPoint& accessPoint);
/// The centre of the primary channel in GHz.
std::string getFrequencyText(const AccessPoint& accessPoint);

struct GradeColumns {
    std::string percent;
    std::string letter;
    std::string both; // for a table with room for one column
};

GradeColumns getGradeColumns(const AccessPoint& accessPoint);
