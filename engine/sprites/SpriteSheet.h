#pragma once

#include "engine/base/Value.h"
#include "engine/math/Size.h"

#include <string>
#include <vector>

namespace engine {

class SpriteFrame;
class Texture2D;

/// Reads the property list of a sprite sheet: a dictionary that cuts a texture into named pictures, in one of
/// four formats. The first thing of the wrong kind is logged and ends the reading.
class SpriteSheet {
public:
    /// The dictionary lives as long as the sheet. The warnings name the operation.
    SpriteSheet(const ValueMap& dictionary, const char* operation);

    bool isGood() const { return _good; }
    const ValueMap& getFrames() const { return _good ? _frames : ValueMapNull; }

    /// These take the value of a frame.
    SpriteFrame* readFrame(const Value& frame, Texture2D* texture);
    std::vector<std::string> readAliases(const Value& frame);

private:
    struct Placement;

    void fail(const char* message);
    const ValueMap& asMap(const Value& value);
    const Value& scalar(const Value& value);
    const Value& scalar(const ValueMap& values, const char* key);
    std::string text(const ValueMap& values, const char* key) { return scalar(values, key).asString(); }
    float number(const ValueMap& values, const char* key) { return scalar(values, key).asFloat(); }

    Placement readPlacement(const ValueMap& frame);
    void readPolygon(const ValueMap& values, SpriteFrame* frame);

    const ValueMap& _frames;
    const char* _operation;
    int _format = 0;
    Size _textureSize;
    bool _good = true;
};

} // namespace engine
