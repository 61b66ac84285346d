#pragma once

#include <cstdint>

namespace engine {

class Ref;

/// A growable array that holds one reference of each object in it.
struct ObjectArray {
    std::int64_t num;
    std::int64_t max;
    Ref** arr;
};

/// A capacity of 0 means 7.
ObjectArray* objectArrayNew(std::int64_t capacity);
/// Releases all objects and clears the caller's pointer.
void objectArrayFree(ObjectArray*& array);

void objectArrayDoubleCapacity(ObjectArray* array);
void objectArrayEnsureExtraCapacity(ObjectArray* array, std::int64_t extra);
void objectArrayShrink(ObjectArray* array);

/// The first place of the object, or -1.
std::int64_t objectArrayGetIndexOfObject(const ObjectArray* array, const Ref* object);
bool objectArrayContainsObject(const ObjectArray* array, const Ref* object);

/// The forms without "WithResize" rely on room that the caller has made.
void objectArrayAppendObject(ObjectArray* array, Ref* object);
void objectArrayAppendObjectWithResize(ObjectArray* array, Ref* object);
void objectArrayAppendArray(ObjectArray* array, const ObjectArray* plusArray);
void objectArrayAppendArrayWithResize(ObjectArray* array, const ObjectArray* plusArray);
void objectArrayInsertObjectAtIndex(ObjectArray* array, Ref* object, std::int64_t index);
void objectArraySwapObjectsAtIndexes(ObjectArray* array, std::int64_t index1, std::int64_t index2);

void objectArrayRemoveAllObjects(ObjectArray* array);
void objectArrayRemoveObjectAtIndex(ObjectArray* array, std::int64_t index, bool release = true);
void objectArrayRemoveObject(ObjectArray* array, Ref* object, bool release = true);
/// The last object takes the free place.
void objectArrayFastRemoveObjectAtIndex(ObjectArray* array, std::int64_t index);
void objectArrayFastRemoveObject(ObjectArray* array, Ref* object);
/// Removes the first occurrence of each object of the second array.
void objectArrayRemoveArray(ObjectArray* array, const ObjectArray* minusArray);
/// Removes every occurrence of each object of the second array.
void objectArrayFullRemoveArray(ObjectArray* array, const ObjectArray* minusArray);

} // namespace engine
