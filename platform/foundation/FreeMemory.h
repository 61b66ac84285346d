#pragma once

namespace platform {

/// For a program that draws. A software renderer allocates some 30 KB for each draw and frees it all after
/// the frame; were that given back to the system, every frame would spend most of its time in page faults.
void keepFreeMemory();

/// Hands the memory that the program has freed back to the system. Left alone, the heap keeps whatever lies
/// below a block that is still in use. Takes milliseconds.
void returnFreeMemory();

} // namespace platform
