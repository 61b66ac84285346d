#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Rect.h"

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

/// A letter of a bitmap font. Everything is in pixels; the rectangle counts from the picture's upper left
/// corner.
struct _BMFontDef {
    unsigned int charID = 0;
    Rect rect;
    short xOffset = 0;
    short yOffset = 0;
    short xAdvance = 0;
};

/// The control file of a bitmap font, as text or binary: where each letter lies in the font's picture.
class BMFontConfiguration : public Ref {
public:
    /// Null when the file cannot be read or breaks its format.
    static BMFontConfiguration* create(const std::string& fntFile);

    std::string description() const;

    const std::unordered_map<unsigned int, _BMFontDef>& getFontDefinitions() const {
        return _fontDefDictionary;
    }
    std::set<unsigned int> getCharacterSet() const;
    int getKerning(char32_t first, char32_t second) const;
    int getCommonHeight() const { return _commonHeight; }
    int getFontSize() const { return _fontSize; }
    const std::string& getAtlasName() const { return _atlasName; }

private:
    BMFontConfiguration() = default;
    bool initWithFNTfile(const std::string& fntFile);

    // Each returns false when the whole file is to be refused.
    bool parseText(std::string_view text, const std::string& controlFile);
    bool parseLine(std::string_view line, const std::string& controlFile);
    bool parseBinary(std::string_view blocks, const std::string& controlFile);
    bool parseBlock(int type, std::string_view block, const std::string& controlFile);
    bool setCommon(int lineHeight, int pageWidth, int pageHeight, int pages);

    void addKerning(std::uint32_t first, std::uint32_t second, int amount);

    std::unordered_map<unsigned int, _BMFontDef> _fontDefDictionary;
    int _commonHeight = 0;
    std::string _atlasName;
    std::unordered_map<std::uint64_t, int> _kerningDictionary; // by both characters
    int _fontSize = 0;
};

} // namespace engine
