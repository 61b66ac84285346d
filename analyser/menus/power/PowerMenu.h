#pragma once

#include "analyser/menus/rows/AttenuationMenu.h"

/// The power application's attenuation and its reference trace.
class PowerMenu : public AttenuationMenu {
public:
    static PowerMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    static bool getReferenceActive() { return state().referenceChannel.active; }
    static void setReferenceActive(bool shown) { state().referenceChannel.active = shown; }

    // These take the locks themselves
    static bool getReferenceValid();
    static void grabReferenceChannel();
    static void clearReferenceChannel();

private:
    PowerMenu() = default;
};
