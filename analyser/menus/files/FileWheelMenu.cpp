/*
 * Fills a picker wheel with the user's files, as the wheel's own data source. Asking for the
 * columns reads the folder and filters it through isListed; the rows and texts are then served
 * from that list, so the columns have to be asked for first.
 */
#include "analyser/menus/files/FileWheelMenu.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/UserFiles.h"

bool FileWheelMenu::init() {
    if (!PickerViewMenu::init())
        return false;
    setDataSource(this);
    // The layouts of the base class go first, so that the button row comes before the wheel.
    removeAllLayouts();
    _buttonRow.emplace(*this);
    addLayout(getPickerLayout());
    return true;
}

float FileWheelMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.9f, 0.6f, 0.5f, 480);
}

void FileWheelMenu::updateContent() {
    _buttonRow->refresh();
}

unsigned FileWheelMenu::getNumberOfColumns() {
    _fileNames = listUserFiles();
    std::erase_if(_fileNames, [this](const std::string& name) { return !isListed(name); });
    return 1;
}

unsigned FileWheelMenu::getNumberOfRowsPerColumn(unsigned) {
    return static_cast<unsigned>(_fileNames.size());
}

std::string FileWheelMenu::getStringForElement(unsigned, unsigned row) {
    return row < _fileNames.size() ? getEllipsis().shorten(_fileNames[row]) : "[Unknown]";
}

std::string FileWheelMenu::getFileName(const std::vector<unsigned>& rows) const {
    // Looked up by row, as the wheel's own texts are shortened.
    return !rows.empty() && rows.front() < _fileNames.size() ? _fileNames[rows.front()] : "";
}

void FileWheelMenu::stopWheel() {
    if (const std::vector<unsigned> rows = getCurrentlyCenteredRows(); !rows.empty())
        centerSelection(0, rows.front(), false);
}
