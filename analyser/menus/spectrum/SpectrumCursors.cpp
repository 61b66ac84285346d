/*
 * Builds the cursor menu and keeps its texts in step with the shared cursor settings. The rows
 * hold no state: their titles and selections are worked out from the direction, the unit type and
 * the application mode whenever they are asked for. A change of direction therefore switches the
 * unit rows to the other direction's stored type and option.
 */
#include "analyser/menus/spectrum/SpectrumCursors.h"

namespace {

// Texts of the unit option row. Without a secondOption the row's second segment is not shown.
struct UnitTexts {
    Caption title;
    Caption firstOption;
    std::optional<Caption> secondOption = {};
};

UnitTexts getUnitTexts() {
    const bool isVertical = SpectrumCursors::getCursorsVertical();
    switch (SpectrumCursors::getCursorsUnitType()) {
    case CursorsDisplay::UNIT_PHASE:
        return {"CURSOR_UNIT_PHASE_TITLE", "CURSOR_UNIT_OPTION_DIVISION", "CURSOR_UNIT_OPTION_CURSOR"};
    case CursorsDisplay::UNIT_RATIO:
        return {"CURSOR_UNIT_RATIO_TITLE",
                isVertical ? "CURSOR_UNIT_OPTION_DIVISION" : "CURSOR_UNIT_OPTION_GRID",
                "CURSOR_UNIT_OPTION_CURSOR"};
    default:
        // Vertical cursors choose between two units here. Horizontal ones have a single unit,
        // taken from the common settings, so secondOption stays empty.
        if (isVertical)
            return {"CURSOR_UNIT_BASE_TITLE", Caption::literal("s"), Caption::literal("Hz")};
        const bool isDbm = AppState::sharedInstance()->commonSettings.units == CommonSettings::UNITS_DBM;
        return {"CURSOR_UNIT_BASE_TITLE", Caption::literal(isDbm ? "dBm" : "mW")};
    }
}

} // namespace

SpectrumCursors* SpectrumCursors::create() {
    auto* menu = new SpectrumCursors;
    return engine::finishCreate(menu, menu->init());
}

bool SpectrumCursors::init() {
    if (!MenuLayer::init())
        return false;
    // The waterfall shows both pairs at once.
    const auto hasDirection = [] {
        // The direction can be chosen outside the spectrum application, and inside it in each
        // display mode but the waterfall alone.
        return !state().commonSettings.spectrumMode ||
               state().spectrumSettings.displayMode != SpectrumSettings::MODE_WATERFALL;
    };
    addRow().offOn(getCursorsActive, setCursorsActive);
    addRow().choice(getCursorsVertical, setCursorsVertical,
                    {{"CURSORS_HORIZONTAL_BUTTON", false}, {"CURSORS_VERTICAL_BUTTON", true}}, hasDirection);
    addRow().choice(getCursorsTracking, setCursorsTracking,
                    {{"CURSORS_INDEPENDENT_BUTTON", false}, {"CURSORS_TRACKING_BUTTON", true}});
    // Decided once, when the menu is built. In spectrum mode getCursorsUnitType answers UNIT_BASE
    // whatever is stored, so a type row would have no effect.
    if (!state().commonSettings.spectrumMode)
        addUnitTypeRow();
    addUnitOptionRow();
    return true;
}

void SpectrumCursors::addUnitTypeRow() {
    const auto segmentOf = [](const char* key, UnitType type, MenuRow::Condition isShown = {}) {
        // The type is captured by value, because the button's functions are called after segmentOf
        // has returned.
        return MenuRow::Button{.title = key,
                               .action = [type] { setCursorsUnitType(type); },
                               .isSelected = [type] { return getCursorsUnitType() == type; },
                               .isShown = std::move(isShown)};
    };
    // Phase is offered for vertical cursors only, so its segment goes when the direction turns
    // horizontal.
    addRow()
        .segment(segmentOf("CURSORS_UNIT_TYPE_BASE", CursorsDisplay::UNIT_BASE))
        .segment(segmentOf("CURSORS_UNIT_TYPE_PHASE", CursorsDisplay::UNIT_PHASE, getCursorsVertical))
        .segment(segmentOf("CURSORS_UNIT_TYPE_RATIO", CursorsDisplay::UNIT_RATIO));
}

void SpectrumCursors::addUnitOptionRow() {
    addRow()
        .title([] { return getUnitTexts().title.get(); })
        .segment({.title = [] { return getUnitTexts().firstOption.get(); },
                  .action = [] { setCursorsUnitOption(0); },
                  .isSelected = [] { return getUnitOption() == 0; }})
        .segment({.title = [] { return getUnitTexts().secondOption.value_or(Caption::literal("")).get(); },
                  .action = [] { setCursorsUnitOption(1); },
                  .isSelected = [] { return getUnitOption() != 0; },
                  .isShown = [] { return getUnitTexts().secondOption.has_value(); }});
}

// The two flags are kept opposite; getCursorsVertical reads just the first.
void SpectrumCursors::setCursorsVertical(bool vertical) {
    cursors().verticalCursors = vertical;
    cursors().horizontalCursors = !vertical;
}

SpectrumCursors::UnitType SpectrumCursors::getCursorsUnitType() {
    if (state().commonSettings.spectrumMode)
        return CursorsDisplay::UNIT_BASE;
    return getCursorsVertical() ? cursors().verticalUnitType : cursors().horizontalUnitType;
}

void SpectrumCursors::setCursorsUnitType(UnitType type) {
    (getCursorsVertical() ? cursors().verticalUnitType : cursors().horizontalUnitType) = type;
}

unsigned char SpectrumCursors::getUnitOption() {
    return getCursorsVertical() ? cursors().verticalUnitOption : cursors().horizontalUnitOption;
}

void SpectrumCursors::setCursorsUnitOption(unsigned char option) {
    // The option is stored before the early return, so option 0 and the base unit are kept too but
    // leave the reference alone. Choosing option 1 for a horizontal ratio, for example, sets
    // horizontalUnitOption to 1 and then passes horizontalCursorPositions 0 and 1 on as the
    // reference.
    CursorsDisplay& display = cursors();
    (getCursorsVertical() ? display.verticalUnitOption : display.horizontalUnitOption) = option;
    if (option != 1 || getCursorsUnitType() == CursorsDisplay::UNIT_BASE)
        return;
    if (getCursorsVertical())
        display.setVerticallMeasurePosititions(display.cursorPositions[0], display.cursorPositions[1]);
    else
        display.setHorizontalMeasurePosititions(display.horizontalCursorPositions[0],
                                                display.horizontalCursorPositions[1]);
}
