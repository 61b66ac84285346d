#pragma once

#include "engine/text/Font.h"

namespace engine {

class Texture2D;

/// A picture that is a grid of equal cells, one for each character from the first one on, row by row. Cells
/// are measured in pixels.
class FontCharMap : public Font {
public:
    /// A property list names the picture, which lies beside it, and the cells.
    static FontCharMap* create(const std::string& plistFile);
    static FontCharMap* create(const std::string& charMapFile, int itemWidth, int itemHeight,
                               int startCharMap);
    static FontCharMap* create(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    ~FontCharMap() override;

    FontAtlas* createFontAtlas() override;
    std::vector<int> getHorizontalKerningForTextUTF32(const std::u32string&) const override { return {}; }

private:
    FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);

    Texture2D* _texture;
    int _mapStartChar;
    int _itemWidth;
    int _itemHeight;
};

} // namespace engine
