#pragma once

namespace engine {

/// Logs "Assert failed: <message>" (nothing for an empty message) and stops the process, naming the place.
[[noreturn]] void assertionFailed(const char* expression, const char* message, const char* function,
                                  const char* file, int line);

} // namespace engine

/// Guards a caller's contract, in every build. Input from outside is tested and refused instead.
#define ENGINE_ASSERT(condition, message)                                                                    \
    ((condition) ? void(0) : ::engine::assertionFailed(#condition, message, __func__, __FILE__, __LINE__))
