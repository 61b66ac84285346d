#pragma once

#include <string>

namespace engine {

/// The letters that a new atlas begins with; it draws all others when a text needs them.
enum class GlyphCollection { DYNAMIC, NEHE, ASCII, CUSTOM };

/// Describes the TrueType font of a label. Sizes are in points. Glyphs with an outline are never distance
/// fields.
struct _ttfConfig {
    explicit _ttfConfig(const std::string& filePath = "", float size = 12,
                        GlyphCollection glyphCollection = GlyphCollection::DYNAMIC,
                        const char* customGlyphCollection = nullptr, bool useDistanceField = false,
                        int outline = 0, bool useItalics = false, bool useBold = false,
                        bool useUnderline = false, bool useStrikethrough = false)
        : fontFilePath(filePath),
          fontSize(size),
          glyphs(glyphCollection),
          customGlyphs(customGlyphCollection ? customGlyphCollection : ""),
          distanceFieldEnabled(useDistanceField && outline <= 0),
          outlineSize(outline),
          italics(useItalics),
          bold(useBold),
          underline(useUnderline),
          strikethrough(useStrikethrough) {}

    std::string fontFilePath;
    float fontSize;
    GlyphCollection glyphs;
    std::string customGlyphs;
    bool distanceFieldEnabled;
    int outlineSize;
    bool italics;
    bool bold;
    bool underline;
    bool strikethrough;
};

} // namespace engine
