#pragma once

#include <chrono>
#include <functional>

namespace engine {

/// Measures the time between events on the main thread. Unlike the wall clock it is never set back.
class SteadyClock {
public:
    using Source = std::function<std::chrono::milliseconds()>;

    /// Counted from an arbitrary moment.
    static std::chrono::milliseconds now();
    /// Takes the time from the function; an empty one returns to the system's clock.
    static void setSource(Source source);
};

} // namespace engine
