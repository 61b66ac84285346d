/*
 * Sets defaults for the settings records, keeps the demo's signal type in line with its hardware,
 * and turns records into byte images and back. One describe() for each record lists its fields in
 * stored order, and runs with a RecordWriter to encode or a RecordReader to decode, so both
 * directions share one layout. Limits act on reading alone. Decoding works on a record that
 * already holds values, and a field whose stored value is refused keeps its own.
 */
#include "analyser/state/Settings.h"

#include "analyser/state/Band.h"
#include "analyser/state/Bytes.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

SpectrumSettings::SpectrumSettings()
    : displayWaveTypes{Shared(WAVE_HEAT_MAP)},
      waveColors(std::to_array<engine::Color3B>(
          {{63, 63, 213}, {255, 0, 0}, {0, 255, 255}, {0, 255, 0}, {255, 0, 255}})) { // one for each kind
    // 5 is also the highest count that describe() lets back in.
    for (auto& count : peakCounts)
        count = 5;
}

std::size_t SpectrumSettings::getBandIndex() const {
    return getBand(frequencyBand).index;
}

PowerSettings::PowerSettings() {
    for (auto& type : measureTypes)
        type = MEASURE_NONE;
}

void CursorsDisplay::setVerticallMeasurePosititions(float a, float b) {
    verticalMeasurePositions = {std::min(a, b), std::max(a, b)};
}

void CursorsDisplay::setHorizontalMeasurePosititions(float a, float b) {
    horizontalMeasurePositions = {std::min(a, b), std::max(a, b)};
}

namespace {

// Signal types from the first to the last, both included and in the order of the enumeration, suit
// the model; the usual one replaces any other.
struct DemoModel {
    const char* packets;
    DemoState::SignalType firstSignal, lastSignal, usualSignal;
};

using enum DemoState::SignalType;

// In the order of DemoState::Hardware
constexpr DemoModel MODELS[] = {
    {"packets/Skarvo/Skarvo_", SIGNAL_NONE, SIGNAL_DSSS, SIGNAL_WIFI},
    {"packets/Skarvo2/Skarvo2_", SIGNAL_NONE, SIGNAL_DSSS, SIGNAL_WIFI},
    {"packets/SkarvoTarsel/SkarvoTarsel_", SIGNAL_NONE, SIGNAL_WIFI, SIGNAL_WIFI},
    {"packets/SkarvoS1G/Vanta/SkarvoS1G_", SIGNAL_900MHZ_USA, SIGNAL_900MHZ_SINGAPORE, SIGNAL_900MHZ_USA},
    {"packets/SkarvoS1G/Quendo/SkarvoS1G_", SIGNAL_315MHZ, SIGNAL_433MHZ, SIGNAL_315MHZ},
    {"packets/SkarvoDuvex/SkarvoDuvex_", SIGNAL_NONE, SIGNAL_WIFI, SIGNAL_WIFI},
    {"packets/Skarvo6E/Skarvo6E_", SIGNAL_NONE, SIGNAL_WIFI, SIGNAL_WIFI}};

} // namespace

// The hardware must be an index into MODELS, as it is not checked here.
const char* DemoState::getPackets() const {
    return MODELS[hardware].packets;
}

// Returns true only if the type was replaced. Hardware 2 accepts SIGNAL_NONE to SIGNAL_WIFI, so a
// type beyond these becomes SIGNAL_WIFI. Hardware outside the table changes nothing.
bool DemoState::makeSignalTypeValid() {
    if (hardware >= std::size(MODELS))
        return false;
    const DemoModel& model = MODELS[hardware];
    if (signalType >= model.firstSignal && signalType <= model.lastSignal)
        return false;
    signalType = model.usualSignal;
    return true;
}

namespace {

/// Both go through a record's fields in the order of the stored image.
class RecordWriter {
public:
    template <class Field>
    void value(const Field& field) {
        _bytes.put(plain(field));
    }
    // The limit is there only to match the reader's signature; the field is written as it stands.
    template <class Field>
    void atMost(const Field& field, int) {
        value(field);
    }
    template <class Field, class T>
    void within(const Field& field, T, T) {
        value(field);
    }
    // Holds the place of bytes without a field, so that the fields behind them keep their offsets.
    void unused(std::size_t count) { _bytes.putZeros(count); }

    std::vector<std::uint8_t> take() { return _bytes.take(); }

private:
    // Takes the value out of its Shared wrapper, so that the image holds the bare type.
    template <class T>
    static T plain(const Shared<T>& field) {
        return field;
    }
    template <class T>
    static T plain(const T& field) {
        return field;
    }

    ByteWriter _bytes;
};

class RecordReader {
public:
    RecordReader(const std::uint8_t* bytes, std::size_t size) : _bytes(bytes, size) {}

    template <class Field>
    void value(Field& field) {
        if (const auto stored = next(field))
            field = *stored;
    }
    /// Other values leave the field as it is.
    template <class Field>
    void atMost(Field& field, int highest) {
        const auto stored = next(field);
        // With a highest value of 5, a stored 7 is ignored here, whereas within() would turn it
        // into 5.
        if (stored && *stored >= 0 && *stored <= highest)
            field = *stored;
    }
    /// Other values become the nearest.
    template <class Field, class T>
    void within(Field& field, T lowest, T highest) {
        if (const auto stored = next(field))
            field = std::clamp<T>(*stored, lowest, highest);
    }
    void unused(std::size_t count) { _bytes.skip(count); }

private:
    template <class T>
    std::optional<T> next(const Shared<T>&) {
        // The T() only selects the overload for the bare type; its value is not used.
        return next(T());
    }
    template <class T>
    std::optional<T> next(const T&) {
        T stored;
        if (!_bytes.get(stored))
            return {};
        // NaN has to be stopped here, because std::clamp compares and would let it through.
        if constexpr (std::is_floating_point_v<T>) {
            if (!std::isfinite(stored))
                return {};
        }
        return stored;
    }

    ByteReader _bytes;
};

// Stored component by component, so the image does not depend on how Color3B is laid out.
template <class Archive>
void describeColor(Archive& archive, engine::Color3B& color) {
    archive.value(color.r);
    archive.value(color.g);
    archive.value(color.b);
}

// The calls are the stored format: their order gives the offsets and the field types give the
// widths. Adding, removing or moving one shifts what follows, and images already stored would be
// read wrongly. The settings are not const because the reader writes to them.
template <class Archive>
void describe(Archive& archive, CommonSettings& settings) {
    archive.value(settings.externalAttenuation);
    archive.atMost(settings.internalAttenuation, CommonSettings::ATTENUATION_28DB);
    archive.unused(2);
    archive.value(settings.showDots);
    archive.value(settings.spectrumMode);
    archive.value(settings.units);
    archive.value(settings.showXYLegends);
    archive.unused(1);
}

template <class Archive>
void describe(Archive& archive, SpectrumSettings& settings) {
    // The limit names the last accepted enumerator. One appended after it would be written but
    // ignored on reading until the limit is raised.
    archive.atMost(settings.displayMode, SpectrumSettings::MODE_BOTH);
    archive.unused(3);
    archive.atMost(settings.frequencyBand, SpectrumSettings::BAND_6GHZ);
    archive.atMost(settings.sub1GHzBand, SpectrumSettings::REGION_433MHZ);
    archive.value(settings.enableSSID);
    archive.value(settings.enableInternalSSID);
    // Each element has its own place in the image, so a longer array moves the fields behind it.
    for (auto& type : settings.displayWaveTypes)
        archive.value(type);
    archive.unused(2);
    archive.value(settings.decayHold);
    archive.value(settings.decayRate);
    archive.value(settings.averageTimePeriod);
    archive.value(settings.spectrumColorMap);
    archive.value(settings.waterfallColorMap);
    archive.value(settings.waterfallThresholdLow);
    archive.value(settings.waterfallThresholdHigh);
    archive.unused(4);
    for (auto& color : settings.waveColors)
        describeColor(archive, color);
    archive.value(settings.peakOnTopWaveType);
    for (auto& count : settings.peakCounts)
        archive.within(count, 0, 5);
    archive.within(settings.horizontalCursorPeakCount, 0, 5);
    archive.within(settings.verticalCursorPeakCount, 0, 5);
    archive.unused(1);
    archive.value(settings.channelGuide2p4GHz);
    archive.value(settings.channelGuide5GHz);
    archive.value(settings.channelGuide6E);
    archive.value(settings.enableSsidMeasure);
    archive.value(settings.enableRssiScaling);
    archive.value(settings.ssidSortCriteria);
    archive.value(settings.ssidSortOrder);
    // A stored 500 becomes 120 and a negative rate becomes 0.
    archive.within(settings.ssidRefreshRate, 0.0f, 120.0f);
    archive.value(settings.utilizationSortCriteria);
    archive.value(settings.utilizationSortOrder);
    archive.value(settings.channelGuideExpanded);
    archive.unused(1);
}

template <class Archive>
void describe(Archive& archive, PowerSettings& settings) {
    archive.atMost(settings.selectedChannelIndex, 1);
    // The lower limit keeps a stored zero from coming back as the persistence; it becomes 0.1.
    archive.within(settings.persistence, 0.1f, 20.0f);
    archive.value(settings.timeScaleIndex);
    archive.value(settings.amplitudeScaleIndex);
    archive.value(settings.triggerDelay);
    archive.value(settings.triggerHoldoff);
    archive.value(settings.autoMode);
    archive.value(settings.analogTriggerMode);
    archive.unused(2);
    archive.value(settings.analogTriggerLevel);
    archive.value(settings.analogTriggerRising);
    archive.atMost(settings.digitalTriggerType, PowerSettings::TRIGGER_A_THEN_B);
    archive.atMost(settings.digitalSourceA, 3);
    archive.atMost(settings.digitalSourceB, 3);
    archive.value(settings.digitalSourceASlopeRising);
    archive.value(settings.digitalSourceBSlopeRising);
    for (auto& type : settings.measureTypes)
        archive.value(type);
}

template <class Archive>
void describe(Archive& archive, PowerChannel& channel) {
    archive.value(channel.active);
    archive.unused(3);
    archive.value(channel.position);
    describeColor(archive, channel.color);
    archive.unused(1);
}

template <class Archive>
void describe(Archive& archive, CursorsDisplay& cursors) {
    archive.value(cursors.cursorsActive);
    archive.value(cursors.cursorsTracking);
    archive.value(cursors.verticalCursors);
    archive.value(cursors.horizontalCursors);
    archive.value(cursors.verticalUnitType);
    archive.value(cursors.verticalUnitOption);
    archive.value(cursors.horizontalUnitType);
    archive.value(cursors.horizontalUnitOption);
    describeColor(archive, cursors.cursorColor);
    archive.within(cursors.selectedCursor, 0, 1);
    // The order of this list belongs to the format too; the horizontal measure positions come
    // before the vertical ones.
    for (auto* positions :
         {&cursors.cursorPositions, &cursors.horizontalCursorPositions, &cursors.waterfallCursorPositions,
          &cursors.horizontalMeasurePositions, &cursors.verticalMeasurePositions}) {
        // A stored 1.3 becomes 1.0, while an infinite one leaves the position as it was.
        for (float& position : *positions)
            archive.within(position, 0.0f, 1.0f);
    }
}

template <class Archive>
void describe(Archive& archive, DemoState& demo) {
    // With seven models the highest index is 6, so a decoded value cannot lead getPackets()
    // outside the table.
    archive.atMost(demo.hardware, std::size(MODELS) - 1);
    // Taken as stored; matching it to the hardware is the work of makeSignalTypeValid().
    archive.value(demo.signalType);
    archive.value(demo.wifiSSID);
    archive.value(demo.internalSSID);
}

} // namespace

template <class Record>
std::vector<std::uint8_t> encodeRecord(const Record& record) {
    RecordWriter writer;
    // describe() wants a record that it may change, so a copy is passed and the caller's stays
    // const.
    Record copy = record;
    describe(writer, copy);
    return writer.take();
}

template <class Record>
void decodeRecord(const std::uint8_t* bytes, std::size_t size, Record& record) {
    // Measured once for each record type by encoding a default record. That works because the size
    // follows from the field types and not from their values.
    static const std::size_t fullSize = encodeRecord(Record()).size();
    // An image longer than the known layout is refused whole and the record stays untouched. A
    // shorter one is still read, and fields whose read fails keep what they held.
    if (size > fullSize)
        return;
    RecordReader reader(bytes, size);
    describe(reader, record);
}

// The templates are defined in this source file, so other files can link only to the types listed
// here. A new record needs its own describe() and a line in both groups.
template std::vector<std::uint8_t> encodeRecord(const CommonSettings&);
template std::vector<std::uint8_t> encodeRecord(const SpectrumSettings&);
template std::vector<std::uint8_t> encodeRecord(const PowerSettings&);
template std::vector<std::uint8_t> encodeRecord(const PowerChannel&);
template std::vector<std::uint8_t> encodeRecord(const CursorsDisplay&);
template std::vector<std::uint8_t> encodeRecord(const DemoState&);
template void decodeRecord(const std::uint8_t*, std::size_t, CommonSettings&);
template void decodeRecord(const std::uint8_t*, std::size_t, SpectrumSettings&);
template void decodeRecord(const std::uint8_t*, std::size_t, PowerSettings&);
template void decodeRecord(const std::uint8_t*, std::size_t, PowerChannel&);
template void decodeRecord(const std::uint8_t*, std::size_t, CursorsDisplay&);
template void decodeRecord(const std::uint8_t*, std::size_t, DemoState&);
