#pragma once

namespace platform {

/// Hands the memory that the program has freed back to the system. Left alone, the heap keeps whatever lies
/// below a block that is still in use. Takes milliseconds.
void returnFreeMemory();

} // namespace platform
