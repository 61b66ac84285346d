/*
 * Lists, names and cleans up the files in the writable folder. Drafts are told from finished files
 * by their name prefix alone, so makeDraftName, removeDrafts and the listing depend on the same
 * constant. Paths are built by plain concatenation, so the writable path has to end in a
 * separator.
 */
#include "analyser/state/UserFiles.h"

#include "analyser/state/AppState.h"
#include "engine/files/FileUtils.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {

constexpr const char* RECORDING_EXTENSION = ".db";
constexpr const char* DRAFT_PREFIX = ".saving-";

std::vector<std::string> listFiles(bool areDrafts) {
    std::vector<std::string> names;
    std::error_code error, ignored;
    for (fs::directory_iterator entry(AppState::getWritablePath(), error), end; entry != end;
         entry.increment(error)) {
        const std::string name = entry->path().filename();
        // symlink_status does not follow links, so a link to a regular file is left out.
        if (name.starts_with(DRAFT_PREFIX) == areDrafts &&
            fs::is_regular_file(entry->symlink_status(ignored)))
            names.push_back(name);
    }
    if (error)
        std::fprintf(stderr, "%s\n", error.message().c_str());
    return names;
}

} // namespace

std::string makeDraftName() {
    return DRAFT_PREFIX + std::to_string(getpid());
}

void removeDrafts() {
    std::error_code ignored;
    // The names are collected before the first removal, so the folder does not change while it is
    // being iterated.
    for (const std::string& name : listFiles(true)) // and their journals
        fs::remove(AppState::getWritablePath() + name, ignored);
}

std::vector<std::string> listUserFiles() {
    std::vector<std::string> names = listFiles(false);
    // The exact name breaks ties between names that differ in case alone, so the order is the same
    // every time.
    std::ranges::sort(names, {},
                      [](const std::string& name) { return std::pair(boost::to_lower_copy(name), name); });
    return names;
}

bool hasPathSeparator(const std::string& name) {
    return name.find_first_of("/\\") != std::string::npos;
}

bool isNameTaken(const std::string& name) {
    std::error_code ignored;
    return name == AppState::SITE_EVAL_SCREENSHOT_NAME ||
           fs::exists(fs::symlink_status(AppState::getWritablePath() + name, ignored));
}

std::string makeFreeName(const std::string& stem, const std::string& extension) {
    std::string name = stem + extension;
    // With "scan.db" and "scan_2.db" taken, the result is "scan_3.db". Nothing reserves it until
    // the caller creates the file.
    for (int number = 2; isNameTaken(name); ++number)
        name = stem + "_" + std::to_string(number) + extension;
    return name;
}

bool isRecordingName(const std::string& name) {
    return engine::FileUtils::getInstance()->getFileExtension(name) == RECORDING_EXTENSION;
}

std::string makeRecordingName(std::string label) {
    // Goes before the trimming, since a line break at the end would shield the blanks in front of
    // it: " run 1 \n" becomes "run 1.db".
    std::erase_if(label, [](char c) { return c == '\t' || c == '\n' || c == '\r'; });
    label.erase(label.find_last_not_of(' ') + 1);
    label.erase(0, label.find_first_not_of(' '));
    return label.empty() || isRecordingName(label) ? label : label + RECORDING_EXTENSION;
}

std::string keepEnding(const std::string& oldName, const std::string& newName) {
    const fs::path oldPath(oldName), newPath(newName);
    // Renaming "a.db" to "b.txt" gives "b.txt.db", while "a.png" renamed to "b.txt" stays "b.txt"
    // and renamed to "b" becomes "b.png".
    const bool keeps = isRecordingName(oldName) ? !isRecordingName(newName) : !newPath.has_extension();
    return newName.empty() || !keeps ? newName : newName + oldPath.extension().string();
}
