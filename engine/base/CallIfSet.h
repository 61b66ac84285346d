#pragma once

#include <utility>

namespace engine {

/// Calls a copy, for the callback may replace itself. So what a mutable one changes in itself does not last.
template <class Callback, class... Arguments>
void callIfSet(Callback callback, Arguments&&... arguments) {
    if (callback)
        callback(std::forward<Arguments>(arguments)...);
}

} // namespace engine
