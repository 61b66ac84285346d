/*
 * Checks how the displayed band is fitted to the connected accessory. The free function changes
 * band or region if the accessory cannot sweep them, and returns whether it did. A SupportedBand
 * object also remembers, from one turn() call to the next, the choice it had to replace, and puts
 * it back when the accessory allows it again. The order of the calls therefore matters in its
 * tests: each works on the settings that the previous one left.
 */
#include "analyser/scene/SupportedBand.h"

#include "analyser/state/AccessoryInfo.h"
#include "analyser/state/Settings.h"

#include <gtest/gtest.h>

namespace {

using enum SpectrumSettings::DisplayFrequencyBand;
using enum SpectrumSettings::DisplaySub1GHzBand;

TEST(SupportedBand, TurnsOnlyWhereTheAccessoryCanSweep) {
    using Choice = std::pair<SpectrumSettings::DisplayFrequencyBand, SpectrumSettings::DisplaySub1GHzBand>;
    AccessoryInfo singleBand, low, noModel;
    singleBand.supports2p4GHz = true;
    low.supportsSub1GHz = low.supports433MHz = low.supports315MHz = true;
    noModel.supportsSub1GHz = true;
    // A region that does not matter is left alone: at 2.4 GHz it stays Japan. With 433 and 315 MHz
    // both on offer, Japan turns to 433 MHz, but a chosen 315 MHz stays. An accessory that names
    // no band, or no region, changes nothing.
    const struct {
        AccessoryInfo accessory;
        Choice before, after;
    } cases[] = {
        {singleBand, {BAND_5GHZ, REGION_JAPAN}, {BAND_2P4GHZ, REGION_JAPAN}},
        {singleBand, {BAND_2P4GHZ, REGION_USA}, {BAND_2P4GHZ, REGION_USA}},
        {low, {BAND_SUB1GHZ, REGION_JAPAN}, {BAND_SUB1GHZ, REGION_433MHZ}},
        {low, {BAND_6GHZ, REGION_315MHZ}, {BAND_SUB1GHZ, REGION_315MHZ}},
        {noModel, {BAND_SUB1GHZ, REGION_USA}, {BAND_SUB1GHZ, REGION_USA}},
        {AccessoryInfo{}, {BAND_5GHZ, REGION_USA}, {BAND_5GHZ, REGION_USA}},
    };
    for (const auto& [accessory, before, after] : cases) {
        SpectrumSettings settings;
        std::tie(settings.frequencyBand, settings.sub1GHzBand) = before;
        EXPECT_EQ(turnToSupportedBand(settings, accessory), before != after);
        EXPECT_EQ(Choice(settings.frequencyBand, settings.sub1GHzBand), after);
    }
}

TEST(SupportedBand, ComesBackToWhatTheUserHasChosen) {
    AccessoryInfo own, demo;
    demo.supports2p4GHz = own.supports2p4GHz = own.supports5GHz = own.supports6E = true;
    SpectrumSettings settings;
    SupportedBand band;
    settings.frequencyBand = BAND_5GHZ;
    EXPECT_FALSE(band.turn(settings, own, false));
    EXPECT_TRUE(band.turn(settings, demo, true));
    EXPECT_FALSE(band.turn(settings, demo, true));
    EXPECT_EQ(settings.frequencyBand, BAND_2P4GHZ);
    EXPECT_TRUE(band.turn(settings, own, false));
    EXPECT_EQ(settings.frequencyBand, BAND_5GHZ);

    EXPECT_TRUE(band.turn(settings, demo, true));
    settings.frequencyBand = BAND_6GHZ; // by the user
    // A choice made since the last turn outranks the remembered one, so 5 GHz must not come back
    // here.
    EXPECT_FALSE(band.turn(settings, own, false));
    EXPECT_EQ(settings.frequencyBand, BAND_6GHZ);
}

TEST(SupportedBand, ComesBackToARegion) {
    AccessoryInfo own, other;
    own.supportsSub1GHz = own.supports900MHz = true;
    other.supportsSub1GHz = other.supports433MHz = true;
    SpectrumSettings settings;
    SupportedBand band;
    settings.frequencyBand = BAND_SUB1GHZ;
    settings.sub1GHzBand = REGION_EUROPE;
    EXPECT_FALSE(band.turn(settings, own, false));
    EXPECT_TRUE(band.turn(settings, other, false));
    settings.sub1GHzBand = REGION_JAPAN; // by a demo that is like the own one
    // Nothing is restored during a demo; the next call outside it brings back Europe.
    EXPECT_FALSE(band.turn(settings, own, true));
    EXPECT_TRUE(band.turn(settings, own, false));
    EXPECT_EQ(settings.sub1GHzBand, REGION_EUROPE);
}

} // namespace
