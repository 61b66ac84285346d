#pragma once

#include "analyser/menus/rows/RowMenu.h"

/// The cursors' menu, in both applications. Each direction has a unit type and a unit option of its own; the
/// accessors reach those of the direction that is set.
class SpectrumCursors : public RowMenu {
public:
    using UnitType = CursorsDisplay::UnitType;

    static SpectrumCursors* create();
    bool init() override;

    static bool getCursorsActive() { return cursors().cursorsActive; }
    static void setCursorsActive(bool on) { cursors().cursorsActive = on; }
    static bool getCursorsVertical() { return cursors().verticalCursors; }
    static void setCursorsVertical(bool vertical);
    static bool getCursorsTracking() { return cursors().cursorsTracking == 1; }
    static void setCursorsTracking(bool tracking) { cursors().cursorsTracking = tracking; }

    /// The spectrum application knows the base unit only.
    static UnitType getCursorsUnitType();
    static void setCursorsUnitType(UnitType type);
    static unsigned char getUnitOption();
    /// Option 1 of a phase or a ratio makes the cursors' present places its reference.
    static void setCursorsUnitOption(unsigned char option);

private:
    SpectrumCursors() = default;

    static CursorsDisplay& cursors() { return state().cursorsDisplay; }

    void addUnitTypeRow();
    void addUnitOptionRow();
};
