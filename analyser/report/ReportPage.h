#pragma once

#include "analyser/state/AppState.h"
#include "engine/math/Size.h"

#include <algorithm>
#include <string>

/// The sheet of a site report, as the preview and the PDF share it. Lengths are points of a US Letter page,
/// heights counted from its foot.
namespace page {

constexpr float WIDTH = 612;
constexpr float HEIGHT = 792;
constexpr float BORDER_INSET = 36;
constexpr float MARGIN = 72;
constexpr float TEXT_WIDTH = WIDTH - 2 * MARGIN;
constexpr float LOGO_TOP = HEIGHT - 61.2f;
constexpr float COLUMN_GAP = 10;
constexpr float RIGHT_COLUMN = (WIDTH + COLUMN_GAP) / 2;
constexpr float SCREENSHOT_FLOOR = 108;

// Font sizes
constexpr float TITLE_SIZE = 24;
constexpr float GRADE_SIZE = 75;
constexpr float NETWORK_SIZE = 13;
constexpr float FIGURE_SIZE = 12; // of the screenshot's heading too
constexpr float FOOTNOTE_SIZE = 10;
constexpr float ACCOUNT_SIZE = 11;

// Steps down the page
constexpr float BLOCK_GAP = 18; // below the grade, and below the network
constexpr float FIGURE_PITCH = 17;
constexpr float FOOTNOTE_GAP = 2;
constexpr float HEADING_HEIGHT = 20;
constexpr float ACCOUNT_PITCH = 14;

constexpr const char* LOGO_FILE = "res/pdf/tornquil_logo.png";
constexpr float LOGO_DENSITY = 4; // pixels a point
// So much smaller on the screen, that one would be jagged.
constexpr const char* SCREEN_LOGO_FILE = "res/pdf/tornquil_logo_screen.png";
constexpr float SCREEN_LOGO_DENSITY = 2;

inline std::string getScreenshotPath() {
    return AppState::getWritablePath() + AppState::SITE_EVAL_SCREENSHOT_NAME;
}

/// What makes a picture that hangs from this height fit between the margins and above the account lines.
inline float getScreenshotScale(const engine::Size& picture, float top) {
    return std::min({1.0f, TEXT_WIDTH / picture.width, (top - SCREENSHOT_FLOOR) / picture.height});
}

} // namespace page
