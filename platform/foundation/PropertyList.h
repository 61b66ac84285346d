#pragma once

#include <cstddef>
#include <memory>
#include <plist/plist.h>
#include <string>

namespace platform {

struct FreePropertyList {
    void operator()(void* root) const { plist_free(root); }
};

/// The root object of a property list, with all that hangs on it.
using PropertyList = std::unique_ptr<void, FreePropertyList>;

/// Reads the XML form; null for malformed bytes, and for lists nested too deep. The binary form is not read:
/// the library follows its references without an end.
PropertyList parsePropertyList(const char* bytes, std::size_t size);

/// Writes the XML form; a failure leaves the file as it was.
bool writePropertyList(const PropertyList& list, const std::string& path);

} // namespace platform
