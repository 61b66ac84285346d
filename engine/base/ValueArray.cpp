/*
 * Keeps a growable list of raw pointers in a malloc'ed block, where num of max slots are used. The
 * pointers are compared by address and not freed here; only the block and the struct belong to the
 * array. Appending doubles a block as soon as it is full, so a free slot is ready for the next
 * append, and insertion relies on that. Removal by index expects an index from 0 to num - 1.
 */
#include "engine/base/ValueArray.h"

#include "engine/base/Assert.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

ValueArray* valueArrayNew(std::int64_t capacity) {
    auto* array = static_cast<ValueArray*>(std::calloc(1, sizeof(ValueArray)));
    ENGINE_ASSERT(array, "Not enough memory");
    // Growth works by doubling, and a max of 0 would stay 0 forever.
    array->max = capacity == 0 ? 7 : capacity;
    array->arr = static_cast<void**>(std::malloc(static_cast<std::size_t>(array->max) * sizeof(void*)));
    ENGINE_ASSERT(array->arr, "Not enough memory");
    return array;
}

void valueArrayFree(ValueArray* array) {
    if (!array)
        return;
    std::free(array->arr);
    std::free(array);
}

void valueArrayDoubleCapacity(ValueArray* array) {
    // realloc may move the block, so pointers into arr taken earlier must not be used after this
    // call.
    void* slots = std::realloc(array->arr, static_cast<std::size_t>(array->max) * 2 * sizeof(void*));
    ENGINE_ASSERT(slots, "valueArrayDoubleCapacity failed. Not enough memory");
    array->arr = static_cast<void**>(slots);
    array->max *= 2;
}

void valueArrayEnsureExtraCapacity(ValueArray* array, std::int64_t extra) {
    while (array->max < array->num + extra)
        valueArrayDoubleCapacity(array);
}

std::int64_t valueArrayGetIndexOfValue(const ValueArray* array, const void* value) {
    void** end = array->arr + array->num;
    void** place = std::find(array->arr, end, value);
    return place == end ? -1 : place - array->arr;
}

bool valueArrayContainsValue(const ValueArray* array, const void* value) {
    return valueArrayGetIndexOfValue(array, value) != -1;
}

void valueArrayAppendValue(ValueArray* array, void* value) {
    // Writes before it checks, so num must be below max on entry; the doubling afterwards restores
    // that.
    array->arr[array->num++] = value;
    if (array->num == array->max)
        valueArrayDoubleCapacity(array);
}

void valueArrayAppendValueWithResize(ValueArray* array, void* value) {
    valueArrayEnsureExtraCapacity(array, 1);
    valueArrayAppendValue(array, value);
}

void valueArrayAppendArray(ValueArray* array, const ValueArray* plusArray) {
    const std::int64_t count = plusArray->num; // the two may be the same array
    for (std::int64_t i = 0; i < count; ++i)
        valueArrayAppendValue(array, plusArray->arr[i]);
}

void valueArrayAppendArrayWithResize(ValueArray* array, const ValueArray* plusArray) {
    valueArrayEnsureExtraCapacity(array, plusArray->num);
    valueArrayAppendArray(array, plusArray);
}

void valueArrayInsertValueAtIndex(ValueArray* array, void* value, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index <= array->num, "valueArrayInsertValueAtIndex: invalid index");
    valueArrayAppendValue(array, value);
    // Turns the appended value into its place: X inserted at 1 takes [A, B, C, X] to [A, X, B, C].
    std::rotate(array->arr + index, array->arr + array->num - 1, array->arr + array->num);
}

void valueArrayRemoveAllValues(ValueArray* array) {
    array->num = 0;
}

void valueArrayRemoveValueAtIndex(ValueArray* array, std::int64_t index) {
    std::copy(array->arr + index + 1, array->arr + array->num, array->arr + index);
    --array->num;
}

void valueArrayRemoveValue(ValueArray* array, const void* value) {
    const std::int64_t index = valueArrayGetIndexOfValue(array, value);
    if (index != -1)
        valueArrayRemoveValueAtIndex(array, index);
}

void valueArrayFastRemoveValueAtIndex(ValueArray* array, std::int64_t index) {
    // The last value fills the gap, so the order changes: removing index 1 from [A, B, C, D]
    // leaves [A, D, C].
    array->arr[index] = array->arr[--array->num];
}

void valueArrayRemoveArray(ValueArray* array, const ValueArray* minusArray) {
    // Each entry removes only the first match: [1, 1, 2] minus [1] leaves [1, 2].
    for (std::int64_t i = 0; i < minusArray->num; ++i)
        valueArrayRemoveValue(array, minusArray->arr[i]);
}

void valueArrayFullRemoveArray(ValueArray* array, const ValueArray* minusArray) {
    // Drops every occurrence instead, so [1, 1, 2] minus [1] leaves [2]; the rest keep their
    // order.
    void** end = std::remove_if(array->arr, array->arr + array->num, [&](const void* value) {
        return valueArrayContainsValue(minusArray, value);
    });
    array->num = end - array->arr;
}

} // namespace engine
