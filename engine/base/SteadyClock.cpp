/*
 * Gives the main thread its time in milliseconds, from the installed source function or, while
 * none is set, from the system's steady clock.
 */
#include "engine/base/SteadyClock.h"

#include <utility>

namespace engine {

namespace {

SteadyClock::Source currentSource;

} // namespace

std::chrono::milliseconds SteadyClock::now() {
    if (currentSource)
        return currentSource();
    return std::chrono::duration_cast<std::chrono::milliseconds>(
        std::chrono::steady_clock::now().time_since_epoch());
}

void SteadyClock::setSource(Source source) {
    currentSource = std::move(source);
}

} // namespace engine
