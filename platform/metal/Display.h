#pragma once

namespace metal {

/// False where there is no display. Should it go away later, the process ends at once with a failure.
bool connectToDisplay();

} // namespace metal
