#include "platform/foundation/FreeMemory.h"

#include <malloc.h>

namespace platform {

void keepFreeMemory() {
    constexpr int MEGABYTE = 1 << 20;
    mallopt(M_TRIM_THRESHOLD, 64 * MEGABYTE);
    // No longer adapts by itself once the other is set. Pictures of a window's size are to stay below it.
    mallopt(M_MMAP_THRESHOLD, 16 * MEGABYTE);
}

void returnFreeMemory() {
    malloc_trim(0);
}

} // namespace platform
