/*
 * Turns rows of the database into the types that the rest of the program works with. find() looks
 * up the settings and the accessory behind an event and remembers them, since one pair serves many
 * events. In a replay, makeAccessoryInfo() and applySettings() use such an entry to put the state
 * back to how it was when recorded. The functions for calibration and region choose by the
 * recorded band.
 */
#include "analyser/recording/RecordedSettings.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"

#include <algorithm>

const RecordedSettings::Entry* RecordedSettings::find(std::int64_t appStateId) {
    constexpr std::size_t MOST_ENTRIES = 1 << 16; // some 20 MB
    auto found = _entries.find(appStateId);
    if (found == _entries.end()) {
        // A full cache is emptied as a whole, which destroys the entries that earlier calls
        // returned. This is why a result holds only until the next call.
        if (_entries.size() == MOST_ENTRIES)
            _entries.clear();
        const Database::AppStateRow appState = _database.getAppStateWithId(appStateId);
        // Stored before it is judged, so that the events of an entry that is of no use cost no
        // further queries.
        found =
            _entries
                .emplace(appStateId, Entry{appState, _database.getHardwareInfoWithId(appState.hardwareId)})
                .first;
    }
    const Entry& entry = found->second;
    return entry.hardware.valid && entry.appState.spectrumMode ? &entry : nullptr;
}

namespace {

/// Of a band below 1 GHz.
SpectrumSettings::DisplaySub1GHzBand getRegion(Database::SpectrumBand band) {
    // Relies on both enumerations listing the regions in the same order, the displayed one from 0:
    // the band two after FirstSub1GHz gives the region with value 2. For other bands the result
    // means nothing, so callers check the band first.
    return SpectrumSettings::DisplaySub1GHzBand(static_cast<int>(band) -
                                                static_cast<int>(Database::SpectrumBand::FirstSub1GHz));
}

} // namespace

Database::HardwareInfoRow::Calibration getCalibration(const Database::HardwareInfoRow& hardware,
                                                      Database::SpectrumBand band) {
    // The 5 and 6 GHz bands share one calibration. Below 1 GHz each region has its own, and a
    // region that is neither 315 nor 433 MHz gets that for 900 MHz.
    switch (getBand(band).index) {
    case AccessoryInfo::INDEX_2P4GHZ:
        return hardware.calibration2p4GHz;
    case AccessoryInfo::INDEX_5GHZ:
    case AccessoryInfo::INDEX_6GHZ:
        return hardware.calibration5GHz;
    default:
        return getRegion(band) == SpectrumSettings::REGION_315MHZ   ? hardware.calibration315MHz
               : getRegion(band) == SpectrumSettings::REGION_433MHZ ? hardware.calibration433MHz
                                                                    : hardware.calibration900MHz;
    }
}

bool isOfOtherRegion(Database::SpectrumBand band, SpectrumSettings::DisplaySub1GHzBand region) {
    // The index is tested first, since getRegion() fits only bands below 1 GHz. Sweeps of other
    // bands are therefore not of another region.
    return getBand(band).index == AccessoryInfo::INDEX_SUB1GHZ && getRegion(band) != region;
}

AccessoryInfo makeAccessoryInfo(const Database::HardwareInfoRow& hardware) {
    AccessoryInfo info;
    info.setProduct(hardware.product);
    info.version = hardware.version;
    info.candidate = hardware.candidate;
    info.fpgaProtocol = hardware.fpgaProtocol;
    info.fpgaVersion = hardware.fpgaVersion;
    // At most one character less than the array holds is copied. copy() writes no terminating
    // zero, so the last place is left for it.
    hardware.siliconId.copy(info.siliconId.data(), info.siliconId.size() - 1);

    info.supports900MHz = hardware.supports900MHz;
    info.supports433MHz = hardware.supports433MHz;
    info.supports315MHz = hardware.supports315MHz;
    // Must be set before the capability flags and the calibration below, which build on it. The
    // flags stand for below 1 GHz, 2.4 GHz and 5 GHz: an accessory with SSID support and 2.4 GHz
    // alone gets false, true, false.
    info.supportsSub1GHz = info.supports900MHz || info.supports433MHz || info.supports315MHz;
    info.supports2p4GHz = hardware.supports2p4GHz;
    info.supports5GHz = hardware.supports5GHz;
    info.supports6E = hardware.supports6E;
    info.supportPower = hardware.supportPower;
    info.supportsRssiZoom = hardware.supportsRssiZoom;
    info.ssidCapabilityFlags = {hardware.supportsSSID && info.supportsSub1GHz,
                                hardware.supportsSSID && info.supports2p4GHz,
                                hardware.supportsSSID && info.supports5GHz};
    // A recording answers no requests.
    info.challengeRequired = info.supportsStatus = info.concurrentSSIDAndSpectrum = false;
    if (info.hasInternalAttenuator) {
        for (const float step : hardware.attenuatorTable)
            info.attenuatorTable.push_back(step);
    }

    // A band that is not supported gets a default calibration, whatever the row says. The noise
    // floor is limited to the range of eight bits before the cast, which drops the fraction: -140
    // becomes -128 and -95.5 becomes -95.
    const auto convert = [](bool isSupported, const Database::HardwareInfoRow::Calibration& calibration) {
        if (!isSupported)
            return AccessoryInfo::Calibration();
        return AccessoryInfo::Calibration{
            calibration.multiplier, calibration.offset,
            static_cast<std::int8_t>(std::clamp(calibration.noiseFloor, -128.0f, 127.0f))};
    };
    // There is one place for all regions below 1 GHz, filled from the first supported of 900, 433
    // and 315 MHz. getCalibration() in contrast goes by the region of the band.
    info.setBandCalibration(AccessoryInfo::INDEX_SUB1GHZ,
                            convert(info.supportsSub1GHz, info.supports900MHz ? hardware.calibration900MHz
                                                          : info.supports433MHz
                                                              ? hardware.calibration433MHz
                                                              : hardware.calibration315MHz));
    info.setBandCalibration(AccessoryInfo::INDEX_2P4GHZ,
                            convert(info.supports2p4GHz, hardware.calibration2p4GHz));
    info.setBandCalibration(AccessoryInfo::INDEX_5GHZ, convert(info.supports5GHz, hardware.calibration5GHz));
    info.setBandCalibration(AccessoryInfo::INDEX_6GHZ, convert(info.supports6E, hardware.calibration5GHz));
    info.setPowerCalibration(convert(info.supportPower, hardware.calibrationPower));
    return info;
}

void applySettings(const RecordedSettings::Entry& settings, AppState& state) {
    const Database::AppStateRow& row = settings.appState;
    const auto& steps = settings.hardware.attenuatorTable;
    // Outer and inner attenuation add up. The row holds an index into the table: with 10 outside
    // and steps of 0, 10 and 20, index 2 gives 30. An index past the table, or an empty table,
    // adds nothing.
    state.misc.replayAttenuation =
        row.externalAttenuation +
        (row.internalAttenuation < steps.size() ? steps[row.internalAttenuation] : 0);

    SpectrumSettings& spectrum = state.spectrumSettings;
    spectrum.frequencyBand = getBand(row.spectrumBand).displayed;
    // For other bands the region on show stays as it was, as the row names none.
    if (spectrum.frequencyBand == SpectrumSettings::BAND_SUB1GHZ)
        spectrum.sub1GHzBand = getRegion(row.spectrumBand);
}
