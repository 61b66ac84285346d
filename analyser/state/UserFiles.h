#pragma once

#include <string>
#include <vector>

// The files in the user's folder, known by their bare names.

/// Regular files only, in alphabetical order. None when the folder cannot be read.
std::vector<std::string> listUserFiles();

/// Whether a typed name would lead out of the folder.
bool hasPathSeparator(const std::string& name);
/// Whether anything at all bears the name: a file, a folder or a link; or will, as the picture of a report
/// does.
bool isNameTaken(const std::string& name);
/// Stem and extension, with "_2", "_3" and so on between them where the name is taken.
std::string makeFreeName(const std::string& stem, const std::string& extension);

bool isRecordingName(const std::string& name);
/// The typed label without blanks at its ends and without tabs and line breaks, with the extension of a
/// recording. Empty when nothing is left of the label.
std::string makeRecordingName(std::string label);
