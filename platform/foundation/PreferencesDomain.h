#pragma once

#include "platform/foundation/PropertyList.h"

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

namespace platform {

/// The program's settings of one user: objects under text keys, held in memory and written by synchronize().
/// It does not lock; its owner does.
class PreferencesDomain {
public:
    /// Takes over what the file holds.
    explicit PreferencesDomain(std::string path);

    /// Each answers nothing when the key is absent or holds another kind of object. Every number, and a
    /// boolean as 0 or 1, can be read as a number.
    std::optional<double> number(const char* key) const;
    std::optional<std::string> string(const char* key) const;
    std::optional<std::vector<unsigned char>> data(const char* key) const;

    /// Each replaces an object of any kind.
    void setBoolean(const char* key, bool value);
    void setInteger(const char* key, int value);
    void setReal(const char* key, double value);
    void setString(const char* key, const char* value);
    void setData(const char* key, const void* bytes, std::size_t size);

    void remove(const char* key);

    /// False when changes could not be written; they stay pending.
    bool synchronize();

private:
    plist_t entryForWriting(const char* key);

    std::string _path;
    PropertyList _objects;
    bool _changed = false;
};

} // namespace platform
