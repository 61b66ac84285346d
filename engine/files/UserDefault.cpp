/*
 * Keeps settings by key in a preferences store and moves values over from an XML file as they are
 * asked for. A getter first looks for the key in that file, passes what it finds to its setter,
 * and then answers from the preferences. A setter stores the new value and then takes the key out
 * of the file. One lock covers these steps, and changes reach the disk with flush,
 * destroyInstance, the end of the process or the removal of an old entry.
 */
#include "engine/files/UserDefault.h"

#include "engine/base/Base64.h"
#include "engine/base/Log.h"
#include "platform/foundation/AtomicFile.h"
#include "platform/foundation/PreferencesDomain.h"
#include "platform/foundation/UserFolders.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <limits>
#include <mutex>
#include <optional>
#include <tinyxml2.h>

namespace engine {

namespace {

// Recursive because the calls nest: a getter calls a setter, and deleteValueForKey calls flush,
// each locking again on the same thread.
std::recursive_mutex mutex; // guards the instance and all that the settings are made of

struct Store {
    platform::PreferencesDomain preferences{platform::configurationFolder() + "/preferences.plist"};
    /// Older versions kept the settings here, an element for each key. The file is emptied key by key.
    const std::string legacyPath = platform::cachesFolder() + "/UserDefault.xml";
};

void save();

// Never destroyed: threads and static objects may use the settings until the process is gone.
Store& store() {
    static Store& instance = *new Store;
    // Runs once, on the first use of the store, so a process that never touches the settings saves
    // nothing at its end.
    [[maybe_unused]] static const int registered = std::atexit(save);
    return instance;
}

void save() {
    std::lock_guard lock(mutex);
    if (!store().preferences.synchronize())
        log("The preferences could not be saved");
}

// The file is loaded anew for each call. The result points into the caller's document and is valid
// only as long as that lives.
tinyxml2::XMLElement* findLegacyEntry(tinyxml2::XMLDocument& document, const char* key) {
    const char* path = store().legacyPath.c_str();
    const tinyxml2::XMLError result = document.LoadFile(path);
    if (result == tinyxml2::XML_ERROR_FILE_NOT_FOUND)
        return nullptr;
    tinyxml2::XMLElement* root = document.RootElement();
    if (!root) {
        std::fputs(result == tinyxml2::XML_ERROR_EMPTY_DOCUMENT ? "can not read xml file\n"
                                                                : "read root node error\n",
                   stderr);
        return nullptr;
    }
    // Once the last key has been moved, only the bare root is left, and the next lookup deletes
    // the file.
    if (!root->FirstChildElement())
        std::remove(path);
    return root->FirstChildElement(key);
}

/// Called when the preferences have a newer word on the key.
void removeLegacyEntry(const char* key) {
    tinyxml2::XMLDocument document;
    tinyxml2::XMLElement* entry = findLegacyEntry(document, key);
    // The newer word must be on disk before the old one goes.
    if (!entry || !store().preferences.synchronize())
        return;
    entry->Parent()->DeleteChild(entry);
    tinyxml2::XMLPrinter printer;
    document.Print(&printer);
    // CStrSize counts the NUL byte at the end, which must not get into the file.
    if (!platform::replaceFile(store().legacyPath, printer.CStr(), printer.CStrSize() - 1))
        log("An old setting could not be removed from %s", store().legacyPath.c_str());
}

std::optional<std::string> legacyText(const char* key) {
    tinyxml2::XMLDocument document;
    const tinyxml2::XMLElement* entry = findLegacyEntry(document, key);
    if (!entry)
        return std::nullopt;
    // An element without text has no value to move. It is removed, and the getter goes on with the
    // preferences or the default.
    if (const char* text = entry->GetText())
        return text;
    removeLegacyEntry(key);
    return std::nullopt;
}

} // namespace

UserDefault* UserDefault::_userDefault = nullptr;

UserDefault* UserDefault::getInstance() {
    std::lock_guard lock(mutex);
    if (!_userDefault)
        _userDefault = new UserDefault;
    return _userDefault;
}

void UserDefault::destroyInstance() {
    std::lock_guard lock(mutex);
    if (!_userDefault)
        return;
    // Only the instance is deleted. The store stays, so a later getInstance finds the same
    // settings.
    save();
    delete _userDefault;
    _userDefault = nullptr;
}

// For <sound>true</sound> the first call stores true and removes the element, and later calls find
// only the preference. Any text other than exactly "true", even "1", is moved as false.
bool UserDefault::getBoolForKey(const char* key, bool defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key))
        setBoolForKey(key, *text == "true");
    const auto number = store().preferences.number(key);
    return number ? *number != 0 : defaultValue;
}

int UserDefault::getIntegerForKey(const char* key, int defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key))
        setIntegerForKey(key, std::atoi(text->c_str()));
    const auto number = store().preferences.number(key);
    // A number that an int cannot hold, such as 3000000000, gives the default instead of going
    // through the cast.
    const bool fits =
        number && *number >= std::numeric_limits<int>::min() && *number <= std::numeric_limits<int>::max();
    return fits ? static_cast<int>(*number) : defaultValue;
}

float UserDefault::getFloatForKey(const char* key, float defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key))
        setFloatForKey(key, static_cast<float>(std::atof(text->c_str())));
    return static_cast<float>(store().preferences.number(key).value_or(defaultValue));
}

double UserDefault::getDoubleForKey(const char* key, double defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key))
        setDoubleForKey(key, std::atof(text->c_str()));
    return store().preferences.number(key).value_or(defaultValue);
}

// The text is moved as it stands, without conversion.
std::string UserDefault::getStringForKey(const char* key, const std::string& defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key))
        setStringForKey(key, *text);
    return store().preferences.string(key).value_or(defaultValue);
}

Data UserDefault::getDataForKey(const char* key, const Data& defaultValue) {
    std::lock_guard lock(mutex);
    if (const auto text = legacyText(key)) {
        unsigned char* bytes = nullptr;
        const int size = base64Decode(reinterpret_cast<const unsigned char*>(text->data()),
                                      static_cast<std::uint32_t>(text->size()), &bytes);
        Data decoded;
        decoded.fastSet(bytes, size);
        // The XML file holds data as Base64. If decoding leaves no buffer, nothing is stored and
        // the old entry stays where it is.
        if (bytes)
            setDataForKey(key, decoded);
    }
    const auto bytes = store().preferences.data(key);
    // Data stored with a length of zero is answered with the default, just like a missing key.
    if (!bytes || bytes->empty())
        return defaultValue;
    Data data;
    data.copy(bytes->data(), static_cast<std::int64_t>(bytes->size()));
    return data;
}

void UserDefault::setBoolForKey(const char* key, bool value) {
    std::lock_guard lock(mutex);
    store().preferences.setBoolean(key, value);
    // Must follow the store: removeLegacyEntry saves the preferences before it touches the file,
    // and the new value has to be among them. The other setters keep the same order.
    removeLegacyEntry(key);
}

void UserDefault::setIntegerForKey(const char* key, int value) {
    std::lock_guard lock(mutex);
    store().preferences.setInteger(key, value);
    removeLegacyEntry(key);
}

// Takes no lock itself, as the call does everything under its own.
void UserDefault::setFloatForKey(const char* key, float value) {
    setDoubleForKey(key, value);
}

void UserDefault::setDoubleForKey(const char* key, double value) {
    std::lock_guard lock(mutex);
    store().preferences.setReal(key, value);
    removeLegacyEntry(key);
}

void UserDefault::setStringForKey(const char* key, const std::string& value) {
    std::lock_guard lock(mutex);
    store().preferences.setString(key, value.c_str());
    removeLegacyEntry(key);
}

void UserDefault::setDataForKey(const char* key, const Data& value) {
    std::lock_guard lock(mutex);
    store().preferences.setData(key, value.getBytes(), static_cast<std::size_t>(value.getSize()));
    removeLegacyEntry(key);
}

void UserDefault::flush() {
    save();
}

void UserDefault::deleteValueForKey(const char* key) {
    if (!key) {
        log("the key is invalid");
        return;
    }
    std::lock_guard lock(mutex);
    store().preferences.remove(key);
    // Without this the next getter would find the key in the XML file and bring the deleted value
    // back.
    removeLegacyEntry(key);
    flush();
}

bool UserDefault::isXMLFileExist() {
    // With an error code the check does not throw, and a path that cannot be examined counts as
    // missing.
    std::error_code error;
    return std::filesystem::exists(store().legacyPath, error);
}

// The reference stays valid until the process ends, because the store is never destroyed.
const std::string& UserDefault::getXMLFilePath() {
    return store().legacyPath;
}

} // namespace engine
