#pragma once

#include "analyser/menus/rows/PickerRowMenu.h"

#include <optional>

/// The trigger of the power application. The accessory applies it, so every change is sent there; without
/// one, and while the trace rolls, nothing can be changed.
class TriggerMenu : public PickerRowMenu {
public:
    using DigitalTriggerType = PowerSettings::DigitalTriggerType;

    static TriggerMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;
    void updateContent() override;
    /// Puts the rows of that type of trigger in the place of the other's.
    void setupAnalogOrDigitalUI(bool analog);

    static void setPickerViewWithTime(PickerViewMenu* picker, float seconds);
    /// The value is in the units given: dBm, or watts.
    static void setPickerViewWithValue(PickerViewMenu* picker, float value, CommonSettings::Units units);

    // These only read and write the settings
    static float getTriggerDelay() { return settings().triggerDelay; }
    static void setTriggerDelay(float seconds) { settings().triggerDelay = seconds; }
    static float getTriggerHoldoff() { return settings().triggerHoldoff; }
    static void setTriggerHoldoff(float seconds) { settings().triggerHoldoff = seconds; }
    static bool getAutoMode() { return settings().autoMode; }
    static void setAutoMode(bool on) { settings().autoMode = on; }
    static bool getIsAnalogTriggerMode() { return settings().analogTriggerMode; }
    static void setIsAnalogTriggerMode(bool analog) { settings().analogTriggerMode = analog; }
    static float getAnalogTriggerLevel() { return settings().analogTriggerLevel; }
    static void setAnalogTriggerLevel(float dBm) { settings().analogTriggerLevel = dBm; }
    static bool getAnalogTriggerRising() { return settings().analogTriggerRising; }
    static void setAnalogTriggerRising(bool rising) { settings().analogTriggerRising = rising; }
    static DigitalTriggerType getDigitalTriggerType() { return settings().digitalTriggerType; }
    static void setDigitalTriggerType(DigitalTriggerType type) { settings().digitalTriggerType = type; }
    static unsigned char getDigitalSourceA() { return settings().digitalSourceA; }
    static void setDigitalSourceA(unsigned char input) { settings().digitalSourceA = input; }
    static unsigned char getDigitalSourceB() { return settings().digitalSourceB; }
    static void setDigitalSourceB(unsigned char input) { settings().digitalSourceB = input; }
    static bool getDigitalSourceASlopeRising() { return settings().digitalSourceASlopeRising; }
    static void setDigitalSourceASlopeRising(bool rising) { settings().digitalSourceASlopeRising = rising; }
    static bool getDigitalSourceBSlopeRising() { return settings().digitalSourceBSlopeRising; }
    static void setDigitalSourceBSlopeRising(bool rising) { settings().digitalSourceBSlopeRising = rising; }

private:
    struct DigitalSource;

    TriggerMenu() = default;

    static PowerSettings& settings() { return state().powerSettings; }

    MenuRow& addTriggerRow();
    void addTimeRow(const char* titleKey, float (*get)(), void (*set)(float));
    void addAnalogRows();
    void addDigitalRows();
    MenuRow& addSourceRow(const DigitalSource& source);

    std::size_t _commonRowCount = 0;
    std::optional<bool> _hasAnalogRows; // nothing before the rows of either type are made
    // The inputs that the arrows have come to; a press on the name between them applies one
    unsigned char _pendingSourceA = 0;
    unsigned char _pendingSourceB = 0;
};
