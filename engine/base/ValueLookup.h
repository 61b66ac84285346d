#pragma once

#include "engine/base/Value.h"

#include <string>

/// Safe reading of maps that come from files, where any key can be missing or hold anything.
namespace engine {

/// The value under the key when it is a number, a boolean or a text, else null.
inline const Value* scalarAt(const ValueMap& map, const std::string& key) {
    const auto entry = map.find(key);
    return entry != map.end() && entry->second.getType() < Value::Type::VECTOR ? &entry->second : nullptr;
}

inline int integerAt(const ValueMap& map, const std::string& key, int defaultValue) {
    const Value* value = scalarAt(map, key);
    return value ? value->asInt() : defaultValue;
}

inline std::string stringAt(const ValueMap& map, const std::string& key, const std::string& defaultValue) {
    const Value* value = scalarAt(map, key);
    return value ? value->asString() : defaultValue;
}

/// The map under the key, or an empty one.
inline const ValueMap& mapAt(const ValueMap& map, const std::string& key) {
    const auto entry = map.find(key);
    return entry != map.end() && entry->second.getType() == Value::Type::MAP ? entry->second.asValueMap()
                                                                             : ValueMapNull;
}

} // namespace engine
