#include "analyser/state/UserFiles.h"

#include "analyser/state/AppState.h"
#include "engine/files/FileUtils.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <utility>

namespace fs = std::filesystem;

namespace {

constexpr const char* RECORDING_EXTENSION = ".db";

} // namespace

std::vector<std::string> listUserFiles() {
    std::vector<std::string> names;
    std::error_code error, ignored;
    for (fs::directory_iterator entry(AppState::getWritablePath(), error), end; entry != end;
         entry.increment(error)) {
        if (fs::is_regular_file(entry->symlink_status(ignored)))
            names.push_back(entry->path().filename());
    }
    if (error)
        std::fprintf(stderr, "%s\n", error.message().c_str());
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
    for (int number = 2; isNameTaken(name); ++number)
        name = stem + "_" + std::to_string(number) + extension;
    return name;
}

bool isRecordingName(const std::string& name) {
    return engine::FileUtils::getInstance()->getFileExtension(name) == RECORDING_EXTENSION;
}

std::string makeRecordingName(std::string label) {
    std::erase_if(label, [](char c) { return c == '\t' || c == '\n' || c == '\r'; });
    label.erase(label.find_last_not_of(' ') + 1);
    label.erase(0, label.find_first_not_of(' '));
    return label.empty() || isRecordingName(label) ? label : label + RECORDING_EXTENSION;
}
