#pragma once

#include "engine/sprites/AtlasNode.h"
#include "engine/text/LabelProtocol.h"

namespace engine {

/// A line of text from a picture that is a grid of equal tiles, one for each byte from the first character
/// on. Quick to change, and made without any font.
class LabelAtlas : public AtlasNode, public LabelProtocol {
public:
    /// To be initialised by the caller.
    static LabelAtlas* create();
    static LabelAtlas* create(const std::string& string, const std::string& charMapFile, int itemWidth,
                              int itemHeight, int startCharMap);
    static LabelAtlas* create(const std::string& string, const std::string& fntFile);
    bool initWithString(const std::string& string, const std::string& charMapFile, int itemWidth,
                        int itemHeight, int startCharMap);
    bool initWithString(const std::string& string, Texture2D* texture, int itemWidth, int itemHeight,
                        int startCharMap);
    /// The property list names the picture, which lies beside it, and the tiles, in pixels.
    bool initWithString(const std::string& string, const std::string& fntFile);

    std::string getDescription() const override;

    void setString(const std::string& label) override;
    const std::string& getString() const override { return _string; }

    void updateAtlasValues() override;

protected:
    LabelAtlas() = default;

    void updateColor() override;

    std::string _string;
    int _firstChar = 0;
};

} // namespace engine
