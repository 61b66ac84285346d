#pragma once

#include "engine/math/Color.h"

#include <string>
#include <vector>

namespace engine {

class Node;
class Texture2D;

/// A picture written as text: a letter for each pixel, the top row first. "." is transparent, "R", "G", "B",
/// "C", "M", "Y", "W" and "K" are the full colours, "?" is any other.
using PixelArt = std::vector<std::string>;

char letterOf(const Color4B& color);

/// Autoreleased, and not smoothed when it is drawn larger.
Texture2D* textureFrom(const PixelArt& art);
void savePicture(const PixelArt& art, const std::string& path);
/// What the node draws into an empty picture of that size.
PixelArt paint(Node& node, int width, int height);

} // namespace engine
