#include "platform/foundation/PropertyList.h"

#include "platform/foundation/AtomicFile.h"

#include <cstdint>
#include <limits>

namespace platform {

PropertyList parsePropertyList(const char* bytes, std::size_t size) {
    plist_t root = nullptr;
    if (size <= std::numeric_limits<std::uint32_t>::max()) {
        const auto length = static_cast<std::uint32_t>(size);
        if (plist_is_binary(bytes, length))
            plist_from_bin(bytes, length, &root);
        else
            plist_from_xml(bytes, length, &root);
    }
    return PropertyList(root);
}

bool writePropertyList(const PropertyList& list, const std::string& path) {
    char* text = nullptr;
    std::uint32_t length = 0;
    plist_to_xml(list.get(), &text, &length);
    const bool written = text && replaceFile(path, text, length);
    plist_to_xml_free(text);
    return written;
}

} // namespace platform
