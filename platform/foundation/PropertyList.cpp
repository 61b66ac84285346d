#include "platform/foundation/PropertyList.h"

#include "platform/foundation/AtomicFile.h"

#include <cstdint>
#include <cstring>
#include <limits>
#include <tinyxml2.h>

namespace platform {

/// Nothing when there is no list.
static std::string toXml(const PropertyList& list) {
    char* text = nullptr;
    std::uint32_t length = 0;
    plist_to_xml(list.get(), &text, &length);
    const std::string xml(text ? text : "", length);
    plist_to_xml_free(text);
    return xml;
}

/// Deeper than a list can sensibly be. The library goes down by recursion, and would use up the stack.
static bool isTooDeep(const char* xml, std::size_t size) {
    return tinyxml2::XMLDocument().Parse(xml, size) == tinyxml2::XML_ELEMENT_DEPTH_EXCEEDED;
}

PropertyList parsePropertyList(const char* bytes, std::size_t size) {
    if (size > std::numeric_limits<std::uint32_t>::max())
        return nullptr;
    plist_t root = nullptr;
    // Asked for a key that holds a NUL byte, the library ends the process. XML text has none.
    if (!std::memchr(bytes, '\0', size) && !isTooDeep(bytes, size))
        plist_from_xml(bytes, static_cast<std::uint32_t>(size), &root);
    return PropertyList(root);
}

bool writePropertyList(const PropertyList& list, const std::string& path) {
    const std::string xml = toXml(list);
    return !xml.empty() && replaceFile(path, xml.data(), xml.size());
}

} // namespace platform
