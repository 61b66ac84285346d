/*
 * Saves and loads configuration slots in the engine's key-value store, where the keys of a slot
 * share a prefix made from its number. One walk, describe, serves both directions: with a
 * SlotWriter it stores the parts of the state, with a SlotReader it overwrites the factory values
 * of a fresh one. load checks the format version before the walk and repairs the result after it.
 * The reader notes damaged lists and carries on, so isDamaged has its final answer only when the
 * walk is over.
 */
#include "analyser/state/StoredState.h"

#include "analyser/state/Bytes.h"
#include "engine/files/UserDefault.h"

#include <algorithm>
#include <string>

namespace {

using Floats = std::vector<float>;
using Sweeps = std::vector<Floats>;

constexpr const char* APP_VERSION_KEY = "app_version";
constexpr const char* VERSION_KEY = "version";

engine::Data toData(const std::vector<std::uint8_t>& bytes) {
    engine::Data data;
    data.copy(bytes.data(), static_cast<std::int64_t>(bytes.size()));
    return data;
}

// Slot 2 turns the name "version" into the key "config2.version", which keeps the slots apart.
// Another prefix would no longer find what is already stored.
class Slot {
protected:
    explicit Slot(int number) : _prefix("config" + std::to_string(number) + ".") {}
    std::string key(const char* name) const { return _prefix + name; }

    engine::UserDefault* const _store = engine::UserDefault::getInstance();

private:
    const std::string _prefix;
};

class SlotWriter : Slot {
public:
    explicit SlotWriter(int number) : Slot(number) {}

    void value(const char* name, bool value) { _store->setBoolForKey(key(name).c_str(), value); }
    void value(const char* name, std::int32_t value) { _store->setIntegerForKey(key(name).c_str(), value); }
    // Goes through the signed overload; SlotReader casts the number back, so masks keep all their
    // bits.
    void value(const char* name, std::uint32_t number) { value(name, static_cast<std::int32_t>(number)); }
    void value(const char* name, const std::string& text) {
        _store->setStringForKey(key(name).c_str(), text);
    }
    void value(const char* name, const Floats& floats) {
        ByteWriter bytes;
        put(bytes, floats);
        data(name, bytes.take());
    }
    void value(const char* name, const Sweeps& sweeps) {
        ByteWriter bytes;
        // The count comes first, then the sweeps with their own lengths. SlotReader expects
        // exactly this layout.
        bytes.put(static_cast<std::uint32_t>(sweeps.size()));
        for (const Floats& sweep : sweeps)
            put(bytes, sweep);
        data(name, bytes.take());
    }
    template <class Record>
    void record(const char* name, const Record& record) {
        data(name, encodeRecord(record));
    }

private:
    void data(const char* name, const std::vector<std::uint8_t>& bytes) {
        _store->setDataForKey(key(name).c_str(), toData(bytes));
    }
    static void put(ByteWriter& bytes, const Floats& floats) {
        bytes.put(static_cast<std::uint32_t>(floats.size()));
        for (const float value : floats)
            bytes.put(value);
    }
};

/// A key that is missing leaves its value as it is.
class SlotReader : Slot {
public:
    explicit SlotReader(int number) : Slot(number) {}

    void value(const char* name, bool& value) { value = _store->getBoolForKey(key(name).c_str(), value); }
    void value(const char* name, std::int32_t& value) {
        value = _store->getIntegerForKey(key(name).c_str(), value);
    }
    void value(const char* name, std::uint32_t& number) {
        number = static_cast<std::uint32_t>(
            _store->getIntegerForKey(key(name).c_str(), static_cast<std::int32_t>(number)));
    }
    void value(const char* name, std::string& text) {
        text = _store->getStringForKey(key(name).c_str(), text);
    }
    void value(const char* name, Floats& floats) {
        const engine::Data stored = data(name);
        ByteReader bytes(stored.getBytes(), static_cast<std::size_t>(stored.getSize()));
        // A missing key gives null data, which is no damage. In stored data, bytes left over count
        // as damage just as a list cut short does.
        if (!stored.isNull())
            _damaged |= !get(bytes, floats) || bytes.getBytesLeft() > 0;
    }
    void value(const char* name, Sweeps& sweeps) {
        constexpr std::uint32_t MOST_SWEEPS = 1000;
        const engine::Data stored = data(name);
        if (stored.isNull())
            return;
        ByteReader bytes(stored.getBytes(), static_cast<std::size_t>(stored.getSize()));
        std::uint32_t count = 0;
        // The count is checked before the resize, so that a corrupt one cannot demand a huge
        // allocation. Damage found in an earlier list also ends the call here; load then clears
        // the whole reference anyway.
        _damaged |= !bytes.get(count) || count > MOST_SWEEPS;
        if (_damaged)
            return;
        sweeps.resize(count);
        for (Floats& sweep : sweeps)
            _damaged |= !get(bytes, sweep);
        _damaged |= bytes.getBytesLeft() > 0;
    }
    template <class Record>
    void record(const char* name, Record& record) {
        const engine::Data stored = data(name);
        decodeRecord(stored.getBytes(), static_cast<std::size_t>(stored.getSize()), record);
    }

    /// Whether a list did not add up.
    bool isDamaged() const { return _damaged; }

private:
    engine::Data data(const char* name) { return _store->getDataForKey(key(name).c_str()); }
    // The length is held against the bytes left before the resize: with 10 bytes left, 2 floats
    // pass and 3 fail. _floatCount runs on over all lists of this reader, so once it exceeds the
    // limit, later lists fail as well.
    bool get(ByteReader& bytes, Floats& floats) {
        constexpr std::size_t MOST_FLOATS = 1000000;
        std::uint32_t length = 0;
        if (!bytes.get(length) || length > bytes.getBytesLeft() / sizeof(float))
            return false;
        _floatCount += length;
        if (_floatCount > MOST_FLOATS)
            return false;
        floats.resize(length);
        for (float& value : floats)
            bytes.get(value);
        return true;
    }

    std::size_t _floatCount = 0;
    bool _damaged = false;
};

/// Takes a writer or a reader through all that a slot holds.
template <class Slot, class State>
void describe(Slot& slot, State& state) {
    // These names are part of the stored format: after a renaming, the old value is not found and
    // the factory value stays. A field added here is both saved and loaded, and its type needs a
    // matching overload in the writer and the reader.
    slot.record("common_settings", state.commonSettings);
    slot.record("spectrum_settings", state.spectrumSettings);
    slot.record("power_setting", state.powerSettings);
    slot.record("power_channel0", state.powerChannel);
    slot.record("reference_channel0", state.referenceChannel);
    slot.record("cursors", state.cursorsDisplay);
    slot.record("demo", state.demoState);
    slot.value("graticule", state.graticule);
    slot.value("alerts", state.alerts);
    slot.value("account_name", state.accountState.accountName);
    slot.value("account_address", state.accountState.accountAddress);

    auto& reference = state.referencePowerHistory;
    slot.value("referenceHistory.history", reference.history);
    slot.value("referenceHistory.processedHistory", reference.processedHistory);
    slot.value("referenceHistory.alpha", reference.alpha);
    slot.value("referenceHistory.rollingHistory", reference.rollingHistory);
    slot.value("referenceHistory.processedRollingHistory", reference.processedRollingHistory);
    slot.value("referenceHistory.maxRollPointsNeeded", reference.maxRollPointsNeeded);
    slot.value("referenceHistory.timeScaleIndex", reference.timeScaleIndex);
    slot.value("referenceHistory.amplitudeScaleIndex", reference.amplitudeScaleIndex);
    slot.value("referenceHistory.isValid", reference.isValid);
}

bool isSlot(int slot) {
    return slot >= 0 && slot < StoredState::SLOT_COUNT;
}

} // namespace

bool StoredState::isOutdated() {
    std::int32_t version = 0;
    // A missing key leaves 0, which is below APP_VERSION and so counts as outdated. Only slot 0 is
    // asked, whatever the other slots hold.
    SlotReader(0).value(APP_VERSION_KEY, version);
    return version < APP_VERSION;
}

std::optional<StoredState> StoredState::load(int slot) {
    if (!isSlot(slot))
        return {};
    SlotReader reader(slot);
    // Stays -1 when the key is missing, which marks an empty slot. Versions 0 to 7 are read; 8
    // would be a newer format and is refused.
    std::int32_t version = -1;
    reader.value(VERSION_KEY, version);
    if (version < 0 || version > CONFIG_VERSION)
        return {};

    StoredState state;
    describe(reader, state);
    // One bad list gives up the reference as a whole, since its other lists and isValid may have
    // loaded and would no longer fit together. The settings are kept.
    if (reader.isDamaged())
        state.referencePowerHistory.clear();
    // The two thresholds are stored independently of their order. A low of -30 with a high of -50
    // becomes -50 for both.
    SpectrumSettings& spectrum = state.spectrumSettings;
    spectrum.waterfallThresholdLow =
        std::min(spectrum.waterfallThresholdLow.get(), spectrum.waterfallThresholdHigh.get());
    // Must follow describe, which can bring in a signal that the stored hardware cannot hear.
    state.demoState.makeSignalTypeValid();
    state.demoState.internalSSID = false;
    return state;
}

bool StoredState::save(int slot) const {
    if (!isSlot(slot))
        return false;
    SlotWriter writer(slot);
    writer.value(APP_VERSION_KEY, APP_VERSION);
    writer.value(VERSION_KEY, CONFIG_VERSION);
    describe(writer, *this);
    // Comes last, so that it covers every value set above.
    engine::UserDefault::getInstance()->flush();
    return true;
}
