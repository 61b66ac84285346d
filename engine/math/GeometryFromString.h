#pragma once

#include <string>

namespace engine {

class Rect;
class Size;
class Vec2;

// Text in another form gives the zero point, size or rectangle.

/// Reads "{x,y}".
Vec2 PointFromString(const std::string& text);
/// Reads "{width,height}".
Size SizeFromString(const std::string& text);
/// Reads "{{x,y},{width,height}}".
Rect RectFromString(const std::string& text);

} // namespace engine
