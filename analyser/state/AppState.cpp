/*
 * Holds the program's one shared state and switches the display between live data and a replay,
 * and between spectrum and power. beginLiveDisplay, beginReplay and showPresentAccessory take all
 * data locks before they change anything, and start a new period through misc.beginDisplay. The
 * first replay puts the live accessory, band and start time into _interrupted, and
 * beginLiveDisplay puts them back. Level and scale functions work from a copy of whichever
 * accessory record is set at the time.
 */
#include "analyser/state/AppState.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/ChannelGuide.h"

#include <algorithm>

const std::string AppState::DESKTOP_FOLDER = "Skarvo";
const std::string AppState::FONT_REGULAR = "fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf";
const std::string AppState::FONT_BOLD = "fonts/mplus-TESTFLIGHT-063/mplus-1c-bold.ttf";
const std::string AppState::SITE_EVAL_SCREENSHOT_NAME = "__TMP.png";
const engine::Color3B AppState::CURSORS_SPECTRUM_COLOR(255, 255, 130);
const engine::Color3B AppState::CURSORS_WATERFALL_HORZ_COLOR(0, 255, 255);

AppState* AppState::sharedInstance() {
    static AppState& instance = *new AppState;
    return &instance;
}

AppState::AppState() : liveDatabase(new DatabaseController), playbackDatabase(new DatabaseController) {}

// Locks

AppState::DataLock::DataLock(std::initializer_list<DataMutex> mutexes) {
    // The loop follows this fixed order and not the caller's: {POWER_DATA, SPECTRUM_DATA} still
    // locks the spectrum first, so two threads cannot each wait for the other's lock. The mutexes
    // are not recursive, so a thread must not name one that it already holds.
    for (const DataMutex mutex : {SPECTRUM_DATA, ACCESS_POINT_DATA, POWER_DATA}) {
        if (std::ranges::find(mutexes, mutex) != mutexes.end())
            _locks[mutex] = std::unique_lock(sharedInstance()->_dataMutexes[mutex]);
    }
}

AccessoryInfo AppState::getAccessoryInfo() {
    std::scoped_lock lock(_recordsMutex);
    return _accessoryInfo;
}

void AppState::setAccessoryInfo(const AccessoryInfo& info) {
    std::scoped_lock lock(_recordsMutex);
    _accessoryInfo = info;
}

ChannelZoom AppState::getChannelZoom() {
    std::scoped_lock lock(_recordsMutex);
    return _channelZoom;
}

void AppState::setChannelZoom(const ChannelZoom& zoom) {
    std::scoped_lock lock(_recordsMutex);
    _channelZoom = zoom;
}

// What is on show

void AppState::beginLiveDisplay() {
    const DataLock lock;
    // This comes before beginDisplay, which needs the restored start time. The reset marks the
    // replay as over.
    if (_interrupted) {
        setAccessoryInfo(_interrupted->accessory);
        spectrumSettings.frequencyBand = _interrupted->band;
        spectrumSettings.sub1GHzBand = _interrupted->region;
        misc.dataStartTime = _interrupted->dataStart;
        _interrupted.reset();
    }
    misc.beginDisplay(false, misc.dataStartTime, getTimestamp());
}

bool AppState::beginPowerDisplay() {
    {
        // The block ends this lock before beginLiveDisplay takes the same mutexes, which would
        // otherwise deadlock.
        const DataLock lock;
        if (!getAccessoryInfo().supportPower)
            return false;
        commonSettings.spectrumMode = false;
    }
    beginLiveDisplay();
    return true;
}

void AppState::setRunMode(MiscellaneousSettingsAndInfo::RunMode runMode) {
    const DataLock lock;
    // Tested under the same locks under which showPresentAccessory sets spectrumMode, so that it
    // cannot turn the display between the test and the assignment.
    if (!commonSettings.spectrumMode)
        misc.runMode = runMode;
}

void AppState::beginReplay(std::int64_t start, std::int64_t end) {
    const DataLock lock;
    // Only the first replay saves: when one replay follows another, the current accessory and band
    // already belong to a recording and must not replace the live ones.
    if (!_interrupted)
        _interrupted = {getAccessoryInfo(), spectrumSettings.frequencyBand, spectrumSettings.sub1GHzBand,
                        misc.dataStartTime};
    misc.beginDisplay(true, start, end);
}

void AppState::showPresentAccessory(bool isRecordingNew) {
    const DataLock lock;
    const std::int64_t now = getTimestamp();
    misc.isDemo = !misc.isAccessoryConnected;
    // The replay stays on show; a new recording only moves the start time that beginLiveDisplay
    // will restore.
    if (_interrupted) {
        if (isRecordingNew)
            _interrupted->dataStart = now;
        return;
    }
    // Power mode goes on only with an accessory that measures power; otherwise the display falls
    // back to spectrum and begins anew, even without a new recording.
    const bool servesApplication = commonSettings.spectrumMode || getAccessoryInfo().supportPower;
    if (servesApplication && !isRecordingNew)
        return;
    if (!servesApplication) {
        commonSettings.spectrumMode = true;
        misc.menuBarUpdateRequested = true;
    }
    misc.beginDisplay(false, isRecordingNew ? now : misc.dataStartTime.get(), now);
    clearAllData(false);
    resetRssiLimits();
}

// Levels

float AppState::getAttenuation() {
    if (misc.isPlaybackMode)
        return misc.replayAttenuation;
    if (misc.isDemo)
        return 0.0f;
    const auto table = getAccessoryInfo().attenuatorTable;
    // As an unsigned number a negative step becomes huge, so one comparison covers both ends: with
    // three table entries, steps 3 and -1 add nothing to the external attenuation.
    const std::size_t step = commonSettings.internalAttenuation;
    return commonSettings.externalAttenuation + (step < table.size() ? table[step] : 0.0f);
}

float AppState::getDefaultMinRssiLimit() {
    return getAccessoryInfo().bandMinLevel[spectrumSettings.getBandIndex()];
}

float AppState::getMaxRssiLimit() {
    return getAccessoryInfo().bandMaxLevel[spectrumSettings.getBandIndex()];
}

float AppState::getDefaultMaxRssiLimit() {
    // A quarter of the way up the range: limits of -110 and -10 give -82.5 - 2.5 = -85.
    return 0.75f * getDefaultMinRssiLimit() + 0.25f * getMaxRssiLimit();
}

float AppState::getMaxRssiInData() {
    float maximum = withSpectrumGroup(spectrumSettings.getBandIndex(),
                                      [](const auto& group) { return group.history.getMaximum(); });
    for (const AccessPoint* accessPoint : accessPoints) {
        // With this argument order std::max keeps the old maximum when rssi is not a number, since
        // the comparison is then false.
        if (isInDisplayedBand(*accessPoint))
            maximum = std::max(maximum, accessPoint->rssi);
    }
    return maximum;
}

void AppState::resetRssiLimits() {
    misc.rssiLimitLow = getDefaultMinRssiLimit();
    // With scaling the upper limit starts low and raiseRssiLimit lifts it; without, it is already
    // at the band's maximum, where raiseRssiLimit changes nothing.
    misc.rssiLimitHigh = spectrumSettings.enableRssiScaling ? getDefaultMaxRssiLimit() : getMaxRssiLimit();
}

void AppState::raiseRssiLimit(float level) {
    // With a limit of -40 and a band maximum of -10, a level of -39 gives -37, -60 leaves -40, and
    // -5 stops at -10.
    misc.rssiLimitHigh =
        std::min(std::max(misc.rssiLimitHigh.get(), level + RSSI_HEADROOM), getMaxRssiLimit());
}

// Power and time scales

namespace {

/// An index into the accessory's scales is kept as it was stored, whatever accessory comes.
template <class List>
int holdWithin(const List& scales, int index) {
    // The list must not be empty, since clamp needs ordered bounds; callers test this first. With
    // 10 scales a stored 12 is used as 9.
    return std::clamp(index, 0, static_cast<int>(scales.size()) - 1);
}

template <class List>
float getScale(const List& scales, int index) {
    return scales.empty() ? 0.0f : scales[holdWithin(scales, index)];
}

template <class List>
bool moveIndex(const List& scales, Shared<std::int32_t>& index, int step) {
    if (scales.empty())
        return false;
    // The step starts from the index in use, not the stored one: with 10 scales and 12 stored, -1
    // stores 8, while +1 reaches 10, is refused and leaves 12.
    const int moved = holdWithin(scales, index) + step;
    if (moved != holdWithin(scales, moved))
        return false;
    index = moved;
    return true;
}

} // namespace

bool AppState::isRollingMode() {
    const AccessoryInfo info = getAccessoryInfo();
    return !info.powerTimeScales.empty() &&
           holdWithin(info.powerTimeScales, powerSettings.timeScaleIndex) < info.rollingTimeScaleLimit;
}

float AppState::getPowerTimePerDivision() {
    return getScale(getAccessoryInfo().powerTimeScales, powerSettings.timeScaleIndex);
}

float AppState::getPowerAmplitudePerDivision() {
    return getScale(getAccessoryInfo().powerAmplitudeScales, powerSettings.amplitudeScaleIndex);
}

bool AppState::incrementPowerTimeScale() {
    return moveIndex(getAccessoryInfo().powerTimeScales, powerSettings.timeScaleIndex, 1);
}

bool AppState::decrementPowerTimeScale() {
    return moveIndex(getAccessoryInfo().powerTimeScales, powerSettings.timeScaleIndex, -1);
}

bool AppState::incrementPowerAmplitudeScale() {
    return moveIndex(getAccessoryInfo().powerAmplitudeScales, powerSettings.amplitudeScaleIndex, 1);
}

bool AppState::decrementPowerAmplitudeScale() {
    return moveIndex(getAccessoryInfo().powerAmplitudeScales, powerSettings.amplitudeScaleIndex, -1);
}

unsigned AppState::getDisplayTimeScaleSmallest() {
    return DISPLAY_TIME_RANGE_SCALES.front();
}

unsigned AppState::getDisplayTimeScaleLargest() {
    return DISPLAY_TIME_RANGE_SCALES.back();
}

unsigned AppState::getDisplayTimeScaleNextSmallest(unsigned seconds) {
    const auto& scales = DISPLAY_TIME_RANGE_SCALES;
    // The first scale not below the given time, so its predecessor is strictly smaller: 300 gives
    // 180, 400 gives 300, and 60 stays 60. The list must be ascending.
    const auto reached = std::lower_bound(scales.begin(), scales.end(), seconds);
    return reached == scales.begin() ? scales.front() : *std::prev(reached);
}

unsigned AppState::getDisplayTimeScaleNextLargest(unsigned seconds) {
    const auto& scales = DISPLAY_TIME_RANGE_SCALES;
    // The first scale strictly above: 300 and 400 both give 600, and 10800 stays.
    const auto above = std::upper_bound(scales.begin(), scales.end(), seconds);
    return above == scales.end() ? scales.back() : *above;
}

void AppState::requestWaterfallRedraw() {
    forEachSpectrumGroup([](auto& group) { group.waterfall.needsRedraw = true; });
}

// Clearing

void AppState::clearSpectrumData(bool keepSSID) {
    forEachSpectrumGroup([](auto& group) { group.clear(); });
    if (!keepSSID)
        clearSpectrumSSIDData();
}

void AppState::clearAllData(bool keepSSID) {
    clearSpectrumData(keepSSID);
    powerHistory.clear();
    powerMeasureData.clear();
    cursorMeasuredValues.clear();
}

// Channel guides

std::vector<unsigned short> AppState::getChannelsFromChannelGuide(SpectrumSettings::ChannelGuide guide) {
    const ChannelGuide* found = ChannelGuide::find(guide);
    return found ? found->channels : std::vector<unsigned short>();
}

int AppState::getNumRowsForChannelGuide(SpectrumSettings::ChannelGuide guide) {
    const ChannelGuide* found = ChannelGuide::find(guide);
    return found ? found->rows : 1;
}

void AppState::getChannelFrequencyBoundary(SpectrumSettings::ChannelGuide guide, unsigned short channel,
                                           float* low, float* high) {
    const ChannelGuide* found = ChannelGuide::find(guide);
    // getCentre is called only for a channel that the guide contains. A centre of 2412000 and a
    // width of 20000 give the edges 2402000 and 2422000.
    const bool known = found && found->contains(channel);
    if (low)
        *low = known ? static_cast<float>(found->getCentre(channel) - found->width / 2) : 0.0f;
    if (high)
        *high = known ? static_cast<float>(found->getCentre(channel) + found->width / 2) : 0.0f;
}

std::vector<unsigned short>
AppState::getPrimaryWifiChannelsFromChannelGuide(SpectrumSettings::ChannelGuide guide,
                                                 unsigned short channel) {
    const ChannelGuide* found = ChannelGuide::find(guide);
    return found ? found->getPrimaryChannels(channel) : std::vector<unsigned short>();
}
