#pragma once

#include <cstdint>

namespace engine {

/// A growable array of bare pointers that owns nothing they point to. One place is always free.
struct ValueArray {
    std::int64_t num;
    std::int64_t max;
    void** arr;
};

/// A capacity of 0 means 7.
ValueArray* valueArrayNew(std::int64_t capacity);
void valueArrayFree(ValueArray* array);

void valueArrayDoubleCapacity(ValueArray* array);
void valueArrayEnsureExtraCapacity(ValueArray* array, std::int64_t extra);

/// The first place of the value, or -1.
std::int64_t valueArrayGetIndexOfValue(const ValueArray* array, const void* value);
bool valueArrayContainsValue(const ValueArray* array, const void* value);

void valueArrayAppendValue(ValueArray* array, void* value);
void valueArrayAppendValueWithResize(ValueArray* array, void* value);
void valueArrayAppendArray(ValueArray* array, const ValueArray* plusArray);
void valueArrayAppendArrayWithResize(ValueArray* array, const ValueArray* plusArray);
void valueArrayInsertValueAtIndex(ValueArray* array, void* value, std::int64_t index);

void valueArrayRemoveAllValues(ValueArray* array);
void valueArrayRemoveValueAtIndex(ValueArray* array, std::int64_t index);
void valueArrayRemoveValue(ValueArray* array, const void* value);
/// The last value takes the free place.
void valueArrayFastRemoveValueAtIndex(ValueArray* array, std::int64_t index);
/// Removes the first occurrence of each value of the second array.
void valueArrayRemoveArray(ValueArray* array, const ValueArray* minusArray);
/// Removes every occurrence of each value of the second array.
void valueArrayFullRemoveArray(ValueArray* array, const ValueArray* minusArray);

} // namespace engine
