/*
 * Derives widths, boxes and line thickness from the window and the screen type at the moment of
 * the call. Nothing is stored, so callers have to ask again after the window changes.
 */
#include "analyser/popovers/ScreenMetrics.h"

#include "analyser/popovers/MenuController.h"
#include "engine/director/Director.h"
#include "engine/window/GLView.h"

float widthForScreenType(float fraction0, float fraction1, float fraction2, float desktopPoints) {
    const float visible = engine::Director::getInstance()->getVisibleSize().width;
    return forScreenType<float>(
        {fraction0 * visible, fraction1 * visible, fraction2 * visible, desktopPoints});
}

engine::Rect getBoxAboveMenuBar() {
    const engine::Rect window = engine::Director::getInstance()->getOpenGLView()->getVisibleRect();
    const float barHeight =
        MenuController::getInstance()->getMenuControllerHeight(AppState::sharedInstance()->misc.screenType);
    return {window.origin.x, window.origin.y + barHeight, window.size.width,
            std::max(window.size.height - barHeight, 0.0f)};
}

float getDividerThickness(float engine::Size::*side) {
    constexpr float PIXELS = 2;
    engine::Director* director = engine::Director::getInstance();
    const float frame = director->getOpenGLView()->getFrameSize().*side;
    return frame > 0 ? PIXELS * (director->getVisibleSize().*side) / frame : PIXELS;
}
