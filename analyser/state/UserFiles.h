#pragma once

#include <string>
#include <vector>

// The files in the user's folder, known by their bare names.

/// Regular files only, in alphabetical order. None when the folder cannot be read.
std::vector<std::string> listUserFiles();

/// What a recording is called until it is complete. The list leaves it out.
std::string makeDraftName();
/// Removes the drafts that a killed program has left. None may be in the making.
void removeDrafts();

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
/// A new name typed for a file, with the old ending when it has none. A recording is always one.
std::string keepEnding(const std::string& oldName, const std::string& newName);
