/*
 * Keeps settings in a property list dictionary that is read once, at construction, and changed in
 * memory. Getters look an entry up and copy its value out; setters go through entryForWriting(),
 * which finds or makes the entry and marks the domain as changed. synchronize() writes the whole
 * dictionary, and only when that mark is set. The root is a dictionary from the constructor on,
 * which the other methods rely on.
 */
#include "platform/foundation/PreferencesDomain.h"

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace platform {

PreferencesDomain::PreferencesDomain(std::string path) : _path(std::move(path)) {
    // Through a stream, since the file's buffer throws when reading fails.
    std::ostringstream bytes;
    // A file that doesn't exist leaves the content empty, which parses to no list and so leads to
    // the new dictionary below.
    bytes << std::ifstream(_path, std::ios::binary).rdbuf();
    const std::string content = bytes.str();
    _objects = parsePropertyList(content.data(), content.size());
    if (plist_get_node_type(_objects.get()) == PLIST_DICT)
        return;

    _objects.reset(plist_new_dict());
    // A file that is there but cannot be read must not be lost to the next synchronize().
    const std::string keptAs = _path + ".damaged";
    // On a first start there is no file, the rename fails and nothing is reported. An earlier file
    // of the new name is replaced.
    if (std::rename(_path.c_str(), keptAs.c_str()) == 0)
        std::fprintf(stderr, "The preferences cannot be read. The file is kept as %s\n", keptAs.c_str());
}

std::optional<double> PreferencesDomain::number(const char* key) const {
    const plist_t object = plist_dict_get_item(_objects.get(), key);
    std::uint8_t boolean = 0;
    std::uint64_t integer = 0;
    double real = 0;
    // An absent key gives a null object, whose type is none of these, so it ends in the default
    // case.
    switch (plist_get_node_type(object)) {
    case PLIST_BOOLEAN:
        plist_get_bool_val(object, &boolean);
        return boolean;
    case PLIST_UINT:
        plist_get_uint_val(object, &integer);
        // Undoes the cast in setInteger(): -1 is stored as 18446744073709551615 and becomes -1
        // again here.
        return static_cast<std::int64_t>(integer);
    case PLIST_REAL:
        plist_get_real_val(object, &real);
        return real;
    default:
        return std::nullopt;
    }
}

std::optional<std::string> PreferencesDomain::string(const char* key) const {
    // The pointer leads into the entry itself, so the text is copied before a setter can change or
    // free it.
    const char* text = plist_get_string_ptr(plist_dict_get_item(_objects.get(), key), nullptr);
    return text ? std::optional<std::string>(text) : std::nullopt;
}

std::optional<std::vector<unsigned char>> PreferencesDomain::data(const char* key) const {
    std::uint64_t size = 0;
    const char* bytes = plist_get_data_ptr(plist_dict_get_item(_objects.get(), key), &size);
    return bytes ? std::optional<std::vector<unsigned char>>({bytes, bytes + size}) : std::nullopt;
}

void PreferencesDomain::setBoolean(const char* key, bool value) {
    plist_set_bool_val(entryForWriting(key), value);
}

void PreferencesDomain::setInteger(const char* key, int value) {
    plist_set_uint_val(entryForWriting(key), static_cast<std::uint64_t>(std::int64_t{value}));
}

void PreferencesDomain::setReal(const char* key, double value) {
    plist_set_real_val(entryForWriting(key), value);
}

void PreferencesDomain::setString(const char* key, const char* value) {
    plist_set_string_val(entryForWriting(key), value);
}

void PreferencesDomain::setData(const char* key, const void* bytes, std::size_t size) {
    plist_set_data_val(entryForWriting(key), static_cast<const char*>(bytes), size);
}

void PreferencesDomain::remove(const char* key) {
    plist_dict_remove_item(_objects.get(), key);
    // Set even if the key was absent; that costs one needless write at most.
    _changed = true;
}

bool PreferencesDomain::synchronize() {
    if (!_changed)
        return true;
    const std::filesystem::path folder = std::filesystem::path(_path).parent_path();
    std::error_code error; // a folder that cannot be made fails the write
    // True only when the folder was made just now, so one that already exists keeps the
    // permissions it has. A new one is open to its owner alone.
    if (std::filesystem::create_directories(folder, error))
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    _changed = !writePropertyList(_objects, _path);
    return !_changed;
}

plist_t PreferencesDomain::entryForWriting(const char* key) {
    _changed = true;
    plist_t entry = plist_dict_get_item(_objects.get(), key);
    if (!entry) {
        // The boolean is a mere placeholder: the setter that called gives the entry its real type
        // and value. The dictionary owns the entry from the next line on, so callers must not free
        // it.
        entry = plist_new_bool(false);
        plist_dict_set_item(_objects.get(), key, entry);
    }
    return entry;
}

} // namespace platform
