/*
 * Turns measured values into rows of text and hands them to the shared DataLogger. Requests to
 * start or stop are left in dataLoggingStage and take effect when the next values are added, stop
 * before start. A header goes ahead of the first row and of each change of kind, and changed
 * settings are written before the next row. If the file cannot be opened or written, the stage
 * goes back to LOG_OFF.
 */
#include "analyser/acquisition/MeasurementLog.h"

#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/DataLogger.h"
#include "analyser/state/AppState.h"
#include "analyser/state/LocalTime.h"
#include "analyser/state/UserFiles.h"
#include "engine/base/Log.h"

#include <array>
#include <charconv>
#include <utility>

using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;

namespace {

/// Always with a decimal point, whatever the user's language.
template <class Number>
void append(std::string& text, Number value, std::chars_format format, int precision) {
    // Large enough for the longest float with 4 decimals: sign, 39 digits, point and decimals make
    // 45 characters. No terminator is written, so the end comes from the result.
    std::array<char, 64> digits;
    text.append(digits.data(),
                std::to_chars(digits.data(), digits.data() + digits.size(), value, format, precision).ptr);
}

/// How the frequencies of a band's bins are written.
struct AxisStyle {
    std::chars_format format;
    int precision;
    const char* beforeFirst;
};

std::string getFrequencyString(const MeasurementLog::Kind& kind) {
    // In the order of AccessoryInfo::BandIndex
    static constexpr AxisStyle STYLES[] = {{std::chars_format::fixed, 2, ""},
                                           {std::chars_format::fixed, 1, ""},
                                           {std::chars_format::fixed, 1, " "},
                                           {std::chars_format::general, 10, " "}};
    const AccessoryInfo info = AppState::sharedInstance()->getAccessoryInfo();
    const Band& band = getBand(kind.band);
    const FrequencyRange range = getBandRange(kind.band, kind.region);
    // Logs have always ended 1 MHz before the plot there.
    const bool isSingapore = kind.band == Settings::BAND_SUB1GHZ && kind.region == Settings::REGION_SINGAPORE;
    const double last = isSingapore ? 927 : range.high;
    // The first and last bin lie on the ends of the range, hence one step fewer than bins: 80 MHz
    // over 161 bins would give 0.5 MHz.
    double step = (last - range.low) / static_cast<double>(band.mostBins - 1);
    AxisStyle style = STYLES[band.index];
    // The first generation has a bin per MHz whatever the range, so its frequencies are written as
    // whole numbers.
    if (info.productId == AccessoryInfo::FIRST_GENERATION) {
        step = 1;
        style = {std::chars_format::fixed, 0, " "};
    }
    std::string text = std::string("Freq (MHz):,") + style.beforeFirst;
    // The step comes from the most bins of the band, so a model that uses fewer of them has an
    // axis that ends earlier.
    for (std::uint32_t bin = 0; bin < info.usableBinCount[band.index]; ++bin) {
        append(text, range.low + bin * step, style.format, style.precision);
        text += ',';
    }
    // The comma after the last frequency becomes the end of the line.
    text.back() = '\n';
    return text;
}

std::string stringFromSettings(bool isSpectrum) {
    if (isSpectrum)
        return "Spectrum Mode :: Frequency: MHz :: Amplitude: dBm\n";
    AppState& state = *AppState::sharedInstance();
    const float powerPerDivision = state.getAccessoryInfo().getPowerLevelPerDivision();
    const auto format = AppState::getStringWithEngrUnitsFromFloatWithPrecision;
    return "time:," + format(state.getPowerTimePerDivision(), 0) + ",s/div, Power:," +
           format(powerPerDivision, 2) + ",dBm/div,\n";
}

std::string headerString(bool withSettings, const MeasurementLog::Kind& kind) {
    const std::string settings = withSettings ? stringFromSettings(kind.isSpectrum) : "";
    // Power has no axis, so its header is the title and, if wanted, the settings.
    return kind.isSpectrum ? "Spectrum\n" + settings + getFrequencyString(kind) : "Power\n" + settings;
}

std::string stringFromFloatArray(std::span<const float> values) {
    std::string text;
    for (const float value : values) {
        append(text, value, std::chars_format::fixed, 4);
        text += ',';
    }
    text.back() = '\n';
    return text;
}

} // namespace

void MeasurementLog::add(const Kind& kind, std::span<const float> values,
                         std::optional<std::int64_t> interval) {
    // Remembered before any return, so that the kind is up to date even while nothing is logged.
    // On the first call _kind is empty and differs from every kind.
    const bool isNewKind = std::exchange(_kind, kind) != kind;
    // The user may ask for something else at any time.
    Shared<Misc::DataLoggingStage>& stage = AppState::sharedInstance()->misc.dataLoggingStage;
    if (stage.change(Misc::LOG_STOP_REQUESTED, Misc::LOG_OFF))
        DataLogger::sharedInstance()->stopDataLogging();
    const bool isStarting = stage.change(Misc::LOG_START_REQUESTED, Misc::LOG_RUNNING);
    if (isStarting)
        startDataLogging();
    // The file decides and not the stage, so a log that could not be opened ends here too.
    if (!DataLogger::sharedInstance()->getIsLogging())
        return;

    // The exchange has to come first: after isStarting it would be skipped, the flag would stay
    // set and the second row would repeat the settings.
    const bool withSettings = std::exchange(_settingsChanged, false) || isStarting;
    std::string text;
    if (isStarting || isNewKind)
        text = headerString(withSettings, kind);
    else if (withSettings)
        text = stringFromSettings(kind.isSpectrum);
    // Three values with an interval of 5 ms become three rows, at 0, 5 and 10 ms; without an
    // interval they share one.
    const std::size_t valuesPerRow = interval ? 1 : values.size();
    std::int64_t offset = 0;
    for (; !values.empty(); values = values.subspan(valuesPerRow)) {
        text += getTimeString(offset) + stringFromFloatArray(values.first(valuesPerRow));
        offset += interval.value_or(0);
    }
    if (!DataLogger::sharedInstance()->logString(text)) {
        engine::log("The data log ends: it cannot be written");
        // Changes just LOG_RUNNING, so a request that the user has made in the meantime is kept.
        stage.change(Misc::LOG_RUNNING, Misc::LOG_OFF);
    }
}

void MeasurementLog::startDataLogging() {
    DataLogger& logger = *DataLogger::sharedInstance();
    logger.stopDataLogging(); // the one before may not have ended yet
    const std::string path = AppState::getWritablePath() + makeFreeName("Skarvo_" + getLocalTime(), ".csv");
    if (!logger.startDataLogging(path, "w")) {
        engine::log("The data log %s cannot be opened", path.c_str());
        AppState::sharedInstance()->misc.dataLoggingStage.change(Misc::LOG_RUNNING, Misc::LOG_OFF);
    }
    _startTime = Connection::getTime();
    _isFirstRow = true;
}

void MeasurementLog::endDataLogging() {
    DataLogger::sharedInstance()->stopDataLogging();
    // Set without a condition, so a start that is still requested is dropped as well.
    AppState::sharedInstance()->misc.dataLoggingStage = Misc::LOG_OFF;
}

/// The first row has the date; the others tell the seconds since then.
std::string MeasurementLog::getTimeString(std::int64_t offset) {
    if (std::exchange(_isFirstRow, false))
        return getLocalTime("%Y-%m-%d %H:%M:%S.000,");
    std::string text;
    // Opened at 1000 ms, a value with offset 10 that is added at 3500 gets 2.510.
    const std::int64_t elapsed = Connection::getTime() + offset - _startTime;
    append(text, static_cast<double>(elapsed) / 1000, std::chars_format::fixed, 3);
    return text + ',';
}
