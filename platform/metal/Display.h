#pragma once

namespace metal {

/// False where there is no display. Should it go away later, the process ends at once with a failure: only
/// the handlers of std::at_quick_exit still run.
bool connectToDisplay();

} // namespace metal
