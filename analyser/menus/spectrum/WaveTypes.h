#pragma once

#include "analyser/menus/rows/ChoiceList.h"

/// The kinds of trace, in the order of the pickers.
inline const ChoiceList<SpectrumSettings::DisplayWaveType> WAVE_TYPES{
    {SpectrumSettings::WAVE_NONE, "SPECTRUM_WAVE_NONE"},
    {SpectrumSettings::WAVE_RAW, "SPECTRUM_WAVE_RAW"},
    {SpectrumSettings::WAVE_DECAY, "SPECTRUM_WAVE_DECAY"},
    {SpectrumSettings::WAVE_AVERAGE, "SPECTRUM_WAVE_AVERAGE"},
    {SpectrumSettings::WAVE_MAX_HOLD, "SPECTRUM_WAVE_MAX_HOLD"},
    {SpectrumSettings::WAVE_MIN_HOLD, "SPECTRUM_WAVE_MIN_HOLD"},
    {SpectrumSettings::WAVE_HEAT_MAP, "SPECTRUM_WAVE_HEAT_MAP"}};
