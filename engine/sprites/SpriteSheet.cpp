/*
 * Turns the values of a property list into sprite frames and alias names. The constructor takes
 * the format from the metadata, and the later reads branch on it. Values are fetched through asMap
 * and scalar, which check their type; a mismatch goes to fail, which clears the shared good flag,
 * and reading carries on with a fallback value. A result therefore counts only if isGood still
 * holds after the read. A damaged polygon is milder: it costs the frame its mesh but leaves the
 * sheet good.
 */
#include "engine/sprites/SpriteSheet.h"

#include "engine/base/Log.h"
#include "engine/base/ValueLookup.h"
#include "engine/director/Director.h"
#include "engine/math/GeometryFromString.h"
#include "engine/sprites/SpriteFrame.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>
#include <utility>

namespace engine {

namespace {

constexpr int NEWEST_FORMAT = 3;
constexpr std::size_t MAX_VERTICES = 65536; // that 16-bit indices reach

// Reading stops at the first piece that is no int, so "1 2 x 3" gives 1 and 2, and an empty text
// gives an empty list.
std::vector<int> parseIntegerList(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<int>(stream), {}};
}

} // namespace

/// In pixels.
struct SpriteSheet::Placement {
    Rect rect;
    bool rotated;
    Vec2 offset;
    Size originalSize;
};

SpriteSheet::SpriteSheet(const ValueMap& dictionary, const char* operation)
    : _frames(mapAt(dictionary, "frames")), _operation(operation) {
    const auto entry = dictionary.find("metadata");
    // Without metadata the format stays 0, the oldest layout, and this is no failure.
    if (entry == dictionary.end())
        return;
    const ValueMap& metadata = asMap(entry->second);
    _format = scalar(metadata, "format").asInt();
    _textureSize = SizeFromString(text(metadata, "size"));
    if (_format < 0 || _format > NEWEST_FORMAT)
        fail("format is not supported for SpriteFrameCache addSpriteFramesWithDictionary:textureFilename:");
}

// The exchange lets only the first failure reach the log; later ones may merely follow from the
// fallback values.
void SpriteSheet::fail(const char* message) {
    if (std::exchange(_good, false))
        log("%s", message);
}

const ValueMap& SpriteSheet::asMap(const Value& value) {
    if (value.getType() == Value::Type::MAP)
        return value.asValueMap();
    fail("The value type isn't Type::MAP");
    return ValueMapNull;
}

// A missing key is no failure: it yields the null value, which the callers then convert. Only a
// value of the wrong type ends the reading.
const Value& SpriteSheet::scalar(const ValueMap& values, const char* key) {
    const auto entry = values.find(key);
    return entry == values.end() ? Value::Null : scalar(entry->second);
}

const Value& SpriteSheet::scalar(const Value& value) {
    // This relies on the order of the enumerators: the plain types must stand before VECTOR, the
    // containers from there on.
    if (value.getType() < Value::Type::VECTOR)
        return value;
    fail("Only base type (bool, string, float, double, int) could be converted");
    return Value::Null;
}

// A frame is made even when one of its values has failed, so the caller has to ask isGood
// afterwards.
SpriteFrame* SpriteSheet::readFrame(const Value& frame, Texture2D* texture) {
    const ValueMap& values = asMap(frame);
    const auto [rect, rotated, offset, originalSize] = readPlacement(values);
    SpriteFrame* result = SpriteFrame::createWithTexture(texture, rect, rotated, offset, originalSize);
    if (_format == 3) {
        // The polygon comes after the frame's creation because readPolygon takes the original size
        // from the frame.
        if (values.contains("vertices"))
            readPolygon(values, result);
        if (values.contains("anchor"))
            result->setAnchorPoint(PointFromString(text(values, "anchor")));
    }
    return result;
}

SpriteSheet::Placement SpriteSheet::readPlacement(const ValueMap& frame) {
    switch (_format) {
    case 0: {
        const int width = scalar(frame, "originalWidth").asInt();
        const int height = scalar(frame, "originalHeight").asInt();
        // A missing size is only warned about; the frame is still made, with 0 for that side.
        if (width == 0 || height == 0)
            log("%s : %s", _operation,
                "engine: WARNING: originalWidth/Height not found on the SpriteFrame. AnchorPoint won't work "
                "as expected. Regenerate the .plist");
        // Format 0 keeps each number under its own key and knows no rotation. A negative original
        // size such as -64 counts as 64.
        return {{number(frame, "x"), number(frame, "y"), number(frame, "width"), number(frame, "height")},
                false,
                {number(frame, "offsetX"), number(frame, "offsetY")},
                {std::abs(static_cast<float>(width)), std::abs(static_cast<float>(height))}};
    }
    case 3:
        // Only the origin of textureRect is used; the size comes from spriteSize.
        return {
            {RectFromString(text(frame, "textureRect")).origin, SizeFromString(text(frame, "spriteSize"))},
            scalar(frame, "textureRotated").asBool(),
            PointFromString(text(frame, "spriteOffset")),
            SizeFromString(text(frame, "spriteSourceSize"))};
    default:
        // Formats 1 and 2 differ only in the rotation, which is not looked up for format 1.
        return {RectFromString(text(frame, "frame")), _format == 2 && scalar(frame, "rotated").asBool(),
                PointFromString(text(frame, "offset")), SizeFromString(text(frame, "sourceSize"))};
    }
}

void SpriteSheet::readPolygon(const ValueMap& values, SpriteFrame* frame) {
    const std::vector<int> places = parseIntegerList(text(values, "vertices"));
    const std::vector<int> textureCoords = parseIntegerList(text(values, "verticesUV"));
    const std::vector<int> corners = parseIntegerList(text(values, "triangles"));
    // Two numbers make a vertex, and an odd one at the end is dropped: 7 numbers give 3 vertices.
    const std::size_t count = places.size() / 2;
    const bool reachable = std::all_of(corners.begin(), corners.end(), [count](int corner) {
        return corner >= 0 && static_cast<std::size_t>(corner) < count;
    });
    // All checks come before the loop, which indexes both lists and divides by the texture size
    // unchecked. With 4 vertices, corner 3 passes and corner 4 is refused.
    if (!reachable || corners.size() % 3 != 0 || count > MAX_VERTICES || textureCoords.size() < 2 * count ||
        _textureSize.width <= 0 || _textureSize.height <= 0) {
        log("engine: SpriteFrameCache: a frame is drawn whole, because its polygon is damaged");
        return;
    }

    const float scale = Director::getInstance()->getContentScaleFactor();
    const Size& size = frame->getOriginalSizeInPixels();
    std::vector<V3F_C4B_T2F> vertices(count);
    for (std::size_t i = 0; i < count; ++i) {
        const auto x = static_cast<float>(places[2 * i]);
        const auto y = static_cast<float>(places[2 * i + 1]);
        // The list counts y downwards from the top, the mesh upwards from the bottom. With a
        // height of 100, y = 30 and a scale of 2, the vertex lies at 35.
        vertices[i].position = Vec3(x, size.height - y, 0) / scale;
        vertices[i].color = Color4B::WHITE;
        vertices[i].texCoord = {static_cast<float>(textureCoords[2 * i]) / _textureSize.width,
                                static_cast<float>(textureCoords[2 * i + 1]) / _textureSize.height};
    }
    PolygonInfo polygon;
    polygon.setMesh(std::move(vertices), {corners.begin(), corners.end()});
    polygon.setRect({Vec2::ZERO, size});
    frame->setPolygonInfo(polygon);
}

std::vector<std::string> SpriteSheet::readAliases(const Value& frame) {
    // Older formats have no aliases, which is no failure. In format 3 the list must be there,
    // though it may be empty.
    if (_format < 3)
        return {};
    const ValueMap& values = asMap(frame);
    const auto aliases = values.find("aliases");
    if (aliases == values.end() || aliases->second.getType() != Value::Type::VECTOR) {
        fail("The value type isn't Type::VECTOR");
        return {};
    }
    std::vector<std::string> names;
    for (const Value& alias : aliases->second.asValueVector())
        names.push_back(scalar(alias).asString());
    return names;
}

} // namespace engine
