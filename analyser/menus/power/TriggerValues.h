#pragma once

#include "analyser/menus/rows/NumberWheels.h"
#include "analyser/state/Settings.h"

#include <string>

// The trigger's times as texts, and with its level on the wheels of a picker.

std::string getTimeText(float seconds);
const NumberWheels& getTimeWheels();

/// They take the level in dBm, whatever the units that it is shown in.
const NumberWheels& getLevelWheels(CommonSettings::Units units);

Picker::Rows getRowsForWatts(float watts);
