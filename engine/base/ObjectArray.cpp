/*
 * Implements a growable array of counted object pointers as free functions on a plain struct.
 * Slots below num are in use, and max says how many are allocated. Appending retains an object,
 * and the removals release it unless told otherwise. Insertion builds on appending with growth,
 * and the removals by object look up an index first.
 */
#include "engine/base/ObjectArray.h"

#include "engine/base/Assert.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

namespace {

void reallocate(ObjectArray* array, std::int64_t capacity, const char* failure) {
    // The block may move, so pointers into arr taken before this call are no longer valid.
    void* slots = std::realloc(array->arr, static_cast<std::size_t>(capacity) * sizeof(Ref*));
    ENGINE_ASSERT(slots, failure);
    array->arr = static_cast<Ref**>(slots);
    array->max = capacity;
}

/// Closes the gap, so that what the object's end brings about sees the array whole.
Ref* takeOut(ObjectArray* array, std::int64_t index) {
    Ref* object = array->arr[index];
    // Later objects move down one slot in order: taking index 1 from A, B, C leaves A, C. Copying
    // forward is correct for this overlap because the target starts before the source.
    std::copy(array->arr + index + 1, array->arr + array->num, array->arr + index);
    --array->num;
    return object;
}

void releaseObject(Ref* object) {
    if (object)
        object->release();
}

} // namespace

ObjectArray* objectArrayNew(std::int64_t capacity) {
    // Zeroed memory gives num its starting value of 0.
    auto* array = static_cast<ObjectArray*>(std::calloc(1, sizeof(ObjectArray)));
    ENGINE_ASSERT(array, "Not enough memory");
    array->max = capacity == 0 ? 7 : capacity;
    array->arr = static_cast<Ref**>(std::calloc(static_cast<std::size_t>(array->max), sizeof(Ref*)));
    ENGINE_ASSERT(array->arr, "Not enough memory");
    return array;
}

void objectArrayFree(ObjectArray*& array) {
    if (!array)
        return;
    objectArrayRemoveAllObjects(array);
    std::free(array->arr);
    std::free(array);
    array = nullptr;
}

void objectArrayDoubleCapacity(ObjectArray* array) {
    reallocate(array, array->max * 2, "objectArrayDoubleCapacity failed. Not enough memory");
}

void objectArrayEnsureExtraCapacity(ObjectArray* array, std::int64_t extra) {
    // Capacity doubles until the extra fits: with 7 used of 7 and 10 more wanted, it goes 7, 14,
    // 28. This needs a max above 0, since doubling 0 would loop forever.
    while (array->max < array->num + extra)
        objectArrayDoubleCapacity(array);
}

void objectArrayShrink(ObjectArray* array) {
    // One slot stays even in an empty array, so that doubling can still grow it and realloc is
    // never asked for 0 bytes.
    const std::int64_t needed = std::max<std::int64_t>(array->num, 1);
    if (array->max != needed)
        reallocate(array, needed, "could not reallocate the memory");
}

std::int64_t objectArrayGetIndexOfObject(const ObjectArray* array, const Ref* object) {
    Ref** end = array->arr + array->num;
    // Objects are compared by address, not by content.
    Ref** place = std::find(array->arr, end, object);
    return place == end ? -1 : place - array->arr;
}

bool objectArrayContainsObject(const ObjectArray* array, const Ref* object) {
    return objectArrayGetIndexOfObject(array, object) != -1;
}

void objectArrayAppendObject(ObjectArray* array, Ref* object) {
    ENGINE_ASSERT(object, "Invalid parameter!");
    object->retain();
    // There must be a free slot here, since num is not checked against max.
    array->arr[array->num++] = object;
}

void objectArrayAppendObjectWithResize(ObjectArray* array, Ref* object) {
    objectArrayEnsureExtraCapacity(array, 1);
    objectArrayAppendObject(array, object);
}

void objectArrayAppendArray(ObjectArray* array, const ObjectArray* plusArray) {
    const std::int64_t count = plusArray->num; // the two may be the same array
    for (std::int64_t i = 0; i < count; ++i)
        objectArrayAppendObject(array, plusArray->arr[i]);
}

void objectArrayAppendArrayWithResize(ObjectArray* array, const ObjectArray* plusArray) {
    // Growing once up front makes room for all objects. When both arguments are the same array,
    // the copy loop reads the slots through the updated pointer.
    objectArrayEnsureExtraCapacity(array, plusArray->num);
    objectArrayAppendArray(array, plusArray);
}

void objectArrayInsertObjectAtIndex(ObjectArray* array, Ref* object, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index <= array->num, "Invalid index. Out of bounds");
    objectArrayAppendObjectWithResize(array, object);
    // The object was appended at the end and is now rotated into place: X inserted at 1 into A, B,
    // C goes from A, B, C, X to A, X, B, C.
    std::rotate(array->arr + index, array->arr + array->num - 1, array->arr + array->num);
}

void objectArraySwapObjectsAtIndexes(ObjectArray* array, std::int64_t index1, std::int64_t index2) {
    ENGINE_ASSERT(index1 >= 0 && index1 < array->num, "(1) Invalid index. Out of bounds");
    ENGINE_ASSERT(index2 >= 0 && index2 < array->num, "(2) Invalid index. Out of bounds");
    // Both objects stay in the array, so no reference count changes.
    std::swap(array->arr[index1], array->arr[index2]);
}

void objectArrayRemoveAllObjects(ObjectArray* array) {
    // The count drops before each release, so an object's end never sees its own slot as in use.
    // Objects go from last to first.
    while (array->num > 0)
        releaseObject(array->arr[--array->num]);
}

void objectArrayRemoveObjectAtIndex(ObjectArray* array, std::int64_t index, bool release) {
    ENGINE_ASSERT(array && index >= 0 && index < array->num, "Invalid index. Out of bounds");
    // With release set to false the slot goes but the reference stays, and the caller becomes
    // responsible for it.
    Ref* object = takeOut(array, index);
    if (release)
        releaseObject(object);
}

void objectArrayRemoveObject(ObjectArray* array, Ref* object, bool release) {
    const std::int64_t index = objectArrayGetIndexOfObject(array, object);
    if (index != -1)
        objectArrayRemoveObjectAtIndex(array, index, release);
}

void objectArrayFastRemoveObjectAtIndex(ObjectArray* array, std::int64_t index) {
    // Takes constant time but does not keep the order: removing index 0 from A, B, C leaves C, B.
    // The index must be valid, and for the last object the swap changes nothing.
    std::swap(array->arr[index], array->arr[array->num - 1]);
    releaseObject(array->arr[--array->num]);
}

void objectArrayFastRemoveObject(ObjectArray* array, Ref* object) {
    const std::int64_t index = objectArrayGetIndexOfObject(array, object);
    if (index != -1)
        objectArrayFastRemoveObjectAtIndex(array, index);
}

void objectArrayRemoveArray(ObjectArray* array, const ObjectArray* minusArray) {
    // Each entry removes one occurrence: A, A, B minus A leaves A, B. Listing A twice would remove
    // both.
    for (std::int64_t i = 0; i < minusArray->num; ++i)
        objectArrayRemoveObject(array, minusArray->arr[i]);
}

void objectArrayFullRemoveArray(ObjectArray* array, const ObjectArray* minusArray) {
    // Going backwards means that closing a gap only shifts objects already examined, so none is
    // skipped.
    for (std::int64_t i = array->num - 1; i >= 0; --i) {
        if (objectArrayContainsObject(minusArray, array->arr[i]))
            objectArrayRemoveObjectAtIndex(array, i);
    }
}

} // namespace engine
