#pragma once

#include <string>

/// Moves a recording out of the way of the next one. What an accessory has measured goes to the user's
/// recordings, named by the time of its beginning, and stays there. False when it cannot be moved. A file
/// with nothing to keep is left where it is.
bool putAside(const std::string& path);

/// Removes what SQLite has left beside a file that is gone, and would apply to the next one of that name.
void removeJournals(const std::string& path);
