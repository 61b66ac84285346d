/*
 * Saves and loads configuration slots and keeps a few lasting facts in the engine's UserDefault
 * store. Configurations pass through the StoredState base of AppState, so measured data and the
 * replay state stay out of them. The two first-use times are written only while they read as zero,
 * and the installation UUID is replaced only when it does not parse.
 */
#include "analyser/state/AppState.h"
#include "engine/files/UserDefault.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/string_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

#include <stdexcept>

void AppState::reset() {
    // Assigns the base part alone; the mutexes and constant pointers of AppState could not be
    // assigned.
    static_cast<StoredState&>(*this) = StoredState();
}

bool AppState::saveConfig(int slot) {
    if (!_interrupted)
        return save(slot);
    // During a replay the settings hold the recording's band. The live one is put into a copy, so
    // that saving does not disturb the display.
    StoredState own = *this;
    own.spectrumSettings.frequencyBand = _interrupted->band;
    own.spectrumSettings.sub1GHzBand = _interrupted->region;
    return own.save(slot);
}

bool AppState::loadConfig(int slot) {
    const auto stored = load(slot);
    if (stored)
        static_cast<StoredState&>(*this) = *stored;
    return stored.has_value();
}

namespace {

constexpr const char* FIRST_DEMO_RUN = "first_demo_run";
constexpr const char* FIRST_HARDWARE_CONNECT = "first_hardware_connect";
constexpr const char* INSTALLATION_UUID = "installation_uuid";

// The store knows signed numbers only; read as unsigned, seconds last until 2106.
std::uint32_t readTime(const char* key) {
    return static_cast<std::uint32_t>(engine::UserDefault::getInstance()->getIntegerForKey(key));
}

void recordTimeOnce(const char* key) {
    if (readTime(key) != 0)
        return;
    engine::UserDefault* store = engine::UserDefault::getInstance();
    // From 2147483648 seconds on, the stored number is negative, and readTime turns it back into
    // the same unsigned value.
    store->setIntegerForKey(key, static_cast<std::int32_t>(AppState::getTimestamp() / 1000));
    store->flush();
}

bool isUuid(const std::string& text) {
    try {
        // The parsed value is dropped; only whether the parser throws matters.
        boost::uuids::string_generator()(text);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

} // namespace

void AppState::recordFirstHardwareConnect() {
    recordTimeOnce(FIRST_HARDWARE_CONNECT);
}

bool AppState::hasFirstHardwareConnectRecord() {
    return getFirstHardwareConnect() != 0;
}

void AppState::recordFirstDemoRun() {
    recordTimeOnce(FIRST_DEMO_RUN);
}

std::uint32_t AppState::getFirstHardwareConnect() {
    return readTime(FIRST_HARDWARE_CONNECT);
}

std::uint32_t AppState::getFirstDemoRun() {
    return readTime(FIRST_DEMO_RUN);
}

std::string AppState::getInstallationUUID() {
    engine::UserDefault* store = engine::UserDefault::getInstance();
    std::string uuid = store->getStringForKey(INSTALLATION_UUID);
    if (!isUuid(uuid)) {
        uuid = to_string(boost::uuids::random_generator()());
        store->setStringForKey(INSTALLATION_UUID, uuid);
        store->flush();
    }
    return uuid;
}
