/*
 * Reads the list from its resolved path, checks the version and puts the list's folder before the
 * picture's name.
 */
#include "engine/text/CharMapList.h"

#include "engine/base/ValueLookup.h"
#include "engine/files/FileUtils.h"

namespace engine {

std::optional<CharMapList> CharMapList::read(const std::string& plistFile) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(plistFile);
    const ValueMap list = files->getValueMapFromFile(path);
    if (integerAt(list, "version", 0) != 1)
        return std::nullopt;
    // The slash stays in the folder. Without one, npos + 1 wraps to 0 and the folder is empty.
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    return CharMapList{folder + stringAt(list, "textureFilename", ""), integerAt(list, "itemWidth", 0),
                       integerAt(list, "itemHeight", 0), integerAt(list, "firstChar", 0)};
}

} // namespace engine
