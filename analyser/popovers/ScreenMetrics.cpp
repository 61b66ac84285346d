#include "analyser/popovers/ScreenMetrics.h"

#include "engine/director/Director.h"

float widthForScreenType(float fraction0, float fraction1, float fraction2, float desktopPoints) {
    const float visible = engine::Director::getInstance()->getVisibleSize().width;
    return forScreenType<float>(
        {fraction0 * visible, fraction1 * visible, fraction2 * visible, desktopPoints});
}
