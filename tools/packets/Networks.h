#pragma once

#include "analyser/state/AccessPoint.h"

#include <vector>

/// A Wi-Fi network of the building in which the demo takes place.
struct Network {
    AccessPoint accessPoint;
    float load; // share of the time in which it sends
};

const std::vector<Network>& getNetworks();
