/*
 * Converts between property lists and the engine's Value trees, for reading and for writing files.
 * Reading parses the bytes, checks the type of the root and then builds maps and vectors
 * recursively through toValue. Writing goes the other way through the toPropertyList overloads,
 * and one value that cannot be held makes the whole result null, so that nothing is written. Maps
 * are therefore rid of their null values before they are converted.
 */
#include "engine/base/StringUtils.h"
#include "engine/files/FileUtils.h"
#include "platform/foundation/PropertyList.h"

#include <cstdlib>

namespace engine {

namespace {

using platform::PropertyList;

Value toValue(plist_t object);

ValueMap toValueMap(plist_t dictionary) {
    ValueMap map;
    plist_dict_iter position = nullptr;
    // The iterator is allocated by the library and has to be freed after the loop.
    plist_dict_new_iter(dictionary, &position);
    for (;;) {
        char* key = nullptr;
        plist_t object = nullptr;
        plist_dict_next_item(dictionary, position, &key, &object);
        // The end of the dictionary shows only as an object that is still null, so both variables
        // are reset in every round.
        if (!object)
            break;
        map[key] = toValue(object);
        // Each key is a copy that the caller must free, and the map has made its own string from
        // it. The object still belongs to the dictionary and must not be freed here.
        std::free(key);
    }
    std::free(position);
    return map;
}

ValueVector toValueVector(plist_t array) {
    ValueVector vector;
    plist_array_iter position = nullptr;
    plist_array_new_iter(array, &position);
    for (;;) {
        plist_t object = nullptr;
        // As with dictionaries, the item is borrowed from the array and a null one marks the end.
        plist_array_next_item(array, position, &object);
        if (!object)
            break;
        vector.push_back(toValue(object));
    }
    std::free(position);
    return vector;
}

/// Binary data and dates have no counterpart and become null values.
Value toValue(plist_t object) {
    std::uint8_t boolean = 0;
    std::uint64_t integer = 0;
    double real = 0;
    switch (plist_get_node_type(object)) {
    case PLIST_STRING:
        return Value(plist_get_string_ptr(object, nullptr));
    case PLIST_BOOLEAN:
        plist_get_bool_val(object, &boolean);
        return Value(boolean != 0);
    case PLIST_REAL:
        plist_get_real_val(object, &real);
        return Value(real);
    case PLIST_UINT:
        plist_get_uint_val(object, &integer);
        // Negative numbers survive the unsigned type: -1 was widened to 64 bits with all bits set,
        // and the cast brings back -1.
        return Value(static_cast<int>(integer));
    case PLIST_DICT:
        return Value(toValueMap(object));
    case PLIST_ARRAY:
        return Value(toValueVector(object));
    default:
        return Value();
    }
}

// Tests for valid UTF-8 by trying the conversion; the converted text is thrown away.
bool isWritableText(const std::string& text) {
    std::u32string ignored;
    return StringUtils::UTF8ToUTF32(text, ignored);
}

PropertyList toPropertyList(const Value& value);

/// Null, like the next two, when there is something in it that property lists cannot hold.
PropertyList toPropertyList(const ValueMap& map) {
    PropertyList dictionary(plist_new_dict());
    for (const auto& [key, value] : map) {
        PropertyList object = toPropertyList(value);
        // Returning here frees the dictionary with everything already put into it, and the object
        // that was not yet released.
        if (!object || !isWritableText(key))
            return nullptr;
        // The dictionary takes over the node, so release must give up ownership, or the node would
        // be freed twice.
        plist_dict_set_item(dictionary.get(), key.c_str(), object.release());
    }
    return dictionary;
}

PropertyList toPropertyList(const ValueVector& vector) {
    PropertyList array(plist_new_array());
    for (const Value& value : vector) {
        PropertyList object = toPropertyList(value);
        if (!object)
            return nullptr;
        plist_array_append_item(array.get(), object.release());
    }
    return array;
}

PropertyList toPropertyList(const Value& value) {
    switch (value.getType()) {
    case Value::Type::BYTE:
    case Value::Type::INTEGER:
        // Widening to a signed 64-bit number first extends the sign, which toValue relies on to
        // get a negative number back.
        return PropertyList(plist_new_uint(static_cast<std::uint64_t>(std::int64_t{value.asInt()})));
    case Value::Type::UNSIGNED:
        return PropertyList(plist_new_uint(value.asUnsignedInt()));
    case Value::Type::FLOAT:
    case Value::Type::DOUBLE:
        return PropertyList(plist_new_real(value.asDouble()));
    case Value::Type::BOOLEAN:
        return PropertyList(plist_new_bool(value.asBool()));
    case Value::Type::STRING:
        return isWritableText(value.asString()) ? PropertyList(plist_new_string(value.asString().c_str()))
                                                : nullptr;
    case Value::Type::VECTOR:
        return toPropertyList(value.asValueVector());
    case Value::Type::MAP:
        return toPropertyList(value.asValueMap());
    default:
        return nullptr;
    }
}

// A null list stops before the writer is called, so a file already at the path is left alone.
bool write(const PropertyList& list, const std::string& path) {
    return list && platform::writePropertyList(list, path);
}

// A null list has the type PLIST_NONE, so it fails this check like a root of the wrong type, and
// the callers return an empty container.
bool hasRoot(const PropertyList& list, plist_type type) {
    return plist_get_node_type(list.get()) == type;
}

} // namespace

ValueMap FileUtils::getValueMapFromFile(const std::string& filename) const {
    const Data data = getDataFromFile(filename);
    return getValueMapFromData(data.getBytes(), static_cast<int>(data.getSize()));
}

ValueMap FileUtils::getValueMapFromData(const void* bytes, int size) const {
    // This must come before the cast to unsigned, which would turn -1 into 4294967295.
    if (size <= 0)
        return {};
    const auto list =
        platform::parsePropertyList(static_cast<const char*>(bytes), static_cast<unsigned>(size));
    return hasRoot(list, PLIST_DICT) ? toValueMap(list.get()) : ValueMap();
}

ValueVector FileUtils::getValueVectorFromFile(const std::string& filename) const {
    const std::string text = getStringFromFile(filename);
    const auto list = platform::parsePropertyList(text.data(), text.size());
    return hasRoot(list, PLIST_ARRAY) ? toValueVector(list.get()) : ValueVector();
}

bool FileUtils::writeToFile(const ValueMap& dict, const std::string& fullPath) const {
    return writeValueMapToFile(dict, fullPath);
}

bool FileUtils::writeValueMapToFile(const ValueMap& dict, const std::string& fullPath) const {
    // Callers count on the null values being gone from their map as well.
    valueMapCompact(const_cast<ValueMap&>(dict));
    return write(toPropertyList(dict), fullPath);
}

// Null values are not taken out here, unlike in a map: a vector that holds one is not written and
// the result is false.
bool FileUtils::writeValueVectorToFile(const ValueVector& vecData, const std::string& fullPath) const {
    return write(toPropertyList(vecData), fullPath);
}

// Goes through the nested containers first and then drops the null values of this level: {a: null,
// b: [1, null]} becomes {b: [1]}.
void FileUtils::valueMapCompact(ValueMap& valueMap) const {
    for (auto& [key, value] : valueMap)
        compact(value);
    std::erase_if(valueMap, [](const auto& entry) { return entry.second.isNull(); });
}

void FileUtils::valueVectorCompact(ValueVector& valueVector) const {
    for (Value& value : valueVector)
        compact(value);
    // The remaining values move up, so indices behind a null value change.
    std::erase_if(valueVector, [](const Value& value) { return value.isNull(); });
}

void FileUtils::compact(Value& value) const {
    if (value.getType() == Value::Type::MAP)
        valueMapCompact(value.asValueMap());
    else if (value.getType() == Value::Type::VECTOR)
        valueVectorCompact(value.asValueVector());
}

} // namespace engine
