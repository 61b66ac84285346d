#pragma once

#include <functional>
#include <string>

namespace engine {

class Image;
class Node;

namespace utils {

/// Saves the current frame as a ".png" or ".jpg" file: a file name means a file in the writable folder. The
/// callback receives whether it was written, and its path. Only one can be asked for in a frame.
void captureScreen(const std::function<void(bool succeeded, const std::string& outputFile)>& callback,
                   const std::string& fileName);

/// Draws the node alone into an image at the start of the next frame. The callback receives the image, or
/// null when there can be none.
void captureNode(Node* node, const std::function<void(Image*)>& callback, float scale = 1);

/// Forgets the captures that wait for a frame.
void cancelCaptures();

} // namespace utils
} // namespace engine
