/*
 * Constant pairs of image stem and title key, which the menu bar hands to its buttons when it
 * builds them or changes their look.
 */
#pragma once

/// The look of a button of the bar.
struct ButtonSkin {
    // With the stem "PlayIcon" the two images are PlayIconUnselected.png and PlayIconSelected.png,
    // so a new skin needs both.
    const char* imageStem; // of <stem>Unselected.png and <stem>Selected.png; null: plain black
    const char* titleKey;  // null: no title
};

namespace skins {

// Used for the stretch of empty bar in the expanded layout and for the status button.
constexpr ButtonSkin BLANK{nullptr, nullptr};
constexpr ButtonSkin SPECTRUM{"SpectrumIcon", "MENU_BAR_SPECTRUM_BUTTON"};
constexpr ButtonSkin POWER{"QuilletIcon", "MENU_BAR_POWER_BUTTON"};
constexpr ButtonSkin CURSORS{"CursorIcon", "MENU_BAR_CURSORS_BUTTON"};
constexpr ButtonSkin MEASURE{"MeasureIcon", "MENU_BAR_MEASURE_BUTTON"};
constexpr ButtonSkin TRIGGER{"TriggerIcon", "MENU_BAR_TRIGGER_BUTTON"};
constexpr ButtonSkin DEMO{"DemoIcon", "MENU_BAR_DEMO_BUTTON"};
constexpr ButtonSkin SETTINGS{"SettingsIcon", "MENU_BAR_SETTINGS_BUTTON"};
constexpr ButtonSkin PAUSE{"PauseIcon", "MENU_BAR_PAUSE_BUTTON"};
constexpr ButtonSkin PLAY{"PlayIcon", "MENU_BAR_PLAY_BUTTON"};
constexpr ButtonSkin SINGLE_SHOT{"SingleShotIcon", "MENU_BAR_SINGLE_BUTTON"};
constexpr ButtonSkin PLAY_BAR_SHOWN{"CaptureFlyIn", nullptr};
constexpr ButtonSkin PLAY_BAR_HIDDEN{"CaptureFlyOut", nullptr};
// This skin and the next share one title key, so the image alone tells them apart.
constexpr ButtonSkin SWITCH_TO_POWER{"QuilletIcon", "MENU_BAR_SWITCH_BUTTON"};
constexpr ButtonSkin SWITCH_TO_SPECTRUM{"SpectrumIcon", "MENU_BAR_SWITCH_BUTTON"};
constexpr ButtonSkin RECORDINGS{"Capture", "MENU_BAR_CAPTURE_BUTTON"};

} // namespace skins
