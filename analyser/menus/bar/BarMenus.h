#pragma once

#include "analyser/popovers/MenuController.h"

/// A new popover for one of the bar's menus; null for a value that has none.
MenuLayer* createBarMenu(MenuController::Menu menu);
