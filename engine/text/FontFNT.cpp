/*
 * Builds an atlas from a control file that describes the letters on a finished picture. Control
 * files are shared through s_configurations, but each font retains its own, so emptying the table
 * doesn't disturb fonts in use. Creating a font makes sure that both file and picture load;
 * createFontAtlas then copies the places, offsets and advances of the letters, with the picture as
 * the only page.
 */
#include "engine/text/FontFNT.h"

#include "engine/base/Log.h"
#include "engine/base/Map.h"
#include "engine/director/Director.h"
#include "engine/renderer/TextureCache.h"
#include "engine/text/BMFontConfiguration.h"
#include "engine/text/FontAtlas.h"

namespace engine {

namespace {

Map<std::string, BMFontConfiguration*> s_configurations;

// A file that fails to load is not entered, so the next call tries it again.
BMFontConfiguration* FNTConfigLoadFile(const std::string& fntFile) {
    if (BMFontConfiguration* known = s_configurations.at(fntFile))
        return known;
    BMFontConfiguration* configuration = BMFontConfiguration::create(fntFile);
    if (configuration)
        s_configurations.insert(fntFile, configuration);
    return configuration;
}

} // namespace

FontFNT* FontFNT::create(const std::string& fntFilePath, const Vec2& imageOffset) {
    BMFontConfiguration* configuration = FNTConfigLoadFile(fntFilePath);
    if (!configuration ||
        !Director::getInstance()->getTextureCache()->addImage(configuration->getAtlasName()))
        return nullptr;
    return finishCreate(new FontFNT(configuration, imageOffset), true);
}

// The offset comes in pixels and is kept in points: (10, 4) at a scale factor of 2 becomes (5, 2).
// The size starts as that of the control file, so lines are unscaled until setFontSize is called.
FontFNT::FontFNT(BMFontConfiguration* configuration, const Vec2& imageOffset)
    : _configuration(configuration),
      _imageOffset(imageOffset * (1 / Director::getInstance()->getContentScaleFactor())),
      _fontSize(static_cast<float>(configuration->getFontSize())) {
    _configuration->retain();
}

FontFNT::~FontFNT() {
    _configuration->release();
}

void FontFNT::purgeCachedData() {
    s_configurations.clear();
}

void FontFNT::reloadBMFontResource(const std::string& fntFilePath) {
    // Without this, FNTConfigLoadFile would return the configuration read before.
    s_configurations.erase(fntFilePath);
    if (const BMFontConfiguration* configuration = FNTConfigLoadFile(fntFilePath))
        Director::getInstance()->getTextureCache()->reloadTexture(configuration->getAtlasName());
}

int FontFNT::getOriginalFontSize() const {
    return _configuration->getFontSize();
}

int FontFNT::getHorizontalKerningForChars(char32_t first, char32_t second) const {
    return _configuration->getKerning(first, second);
}

std::vector<int> FontFNT::getHorizontalKerningForTextUTF32(const std::u32string& text) const {
    std::vector<int> kernings(text.size());
    // Each entry belongs to the second letter of a pair, so the first letter keeps 0, and a text
    // of one letter or none skips the loop.
    for (std::size_t i = 1; i < text.size(); ++i)
        kernings[i] = getHorizontalKerningForChars(text[i - 1], text[i]);
    return kernings;
}

FontAtlas* FontFNT::createFontAtlas() {
    const Director* director = Director::getInstance();
    Texture2D* texture = director->getTextureCache()->addImage(_configuration->getAtlasName());
    // Checked before the atlas is made, so that nothing has to be released on failure.
    if (_configuration->getFontDefinitions().empty() || _configuration->getCommonHeight() == 0 || !texture)
        return nullptr;

    auto* atlas = new FontAtlas(*this);
    atlas->addTexture(texture, 0);
    const int originalSize = _configuration->getFontSize();
    // Only the line height follows setFontSize; the letters keep their size. With an original size
    // of 32, a font size of 48 turns a common height of 40 into 60.
    const float lineScale = originalSize > 0 ? _fontSize / originalSize : 1;
    atlas->setLineHeight(_configuration->getCommonHeight() * lineScale);

    const float scale = director->getContentScaleFactor();
    for (const auto& [charID, letter] : _configuration->getFontDefinitions()) {
        if (charID > 65535) {
            log("createFontAtlas : Warning: 65535 < fontDef.charID (%u), ignored", charID);
            continue;
        }
        FontLetterDefinition definition;
        // Place and size are turned into points, while offsets and advance stay in pixels, as
        // FontLetterDefinition expects.
        definition.U = letter.rect.origin.x / scale + _imageOffset.x;
        definition.V = letter.rect.origin.y / scale + _imageOffset.y;
        definition.width = letter.rect.size.width / scale;
        definition.height = letter.rect.size.height / scale;
        definition.offsetX = letter.xOffset;
        definition.offsetY = letter.yOffset;
        definition.validDefinition = true;
        definition.xAdvance = letter.xAdvance;
        atlas->addLetterDefinition(charID, definition);
    }
    return atlas;
}

} // namespace engine
