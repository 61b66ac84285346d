/*
 * Loads a bitmap font's control file into tables of letters and kernings. initWithFNTfile looks at
 * the first bytes and hands the content to the text or the binary parser, which split it into
 * lines or blocks. Both store through setCommon and addKerning, so the same limits hold for either
 * form. A false result travels up from any step and ends the loading, whereas unknown lines and
 * blocks are passed over.
 */
#include "engine/text/BMFontConfiguration.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Configuration.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>

namespace engine {

namespace {

/// Finds numbers behind their keys, each to the right of the one before.
class NumberReader {
public:
    explicit NumberReader(std::string_view line) : _rest(line) {}

    // The search only moves forward, so keys must be asked for in the order in which the line has
    // them. A missing key leaves the position as it was; a number that can't be read leaves the
    // variable unchanged.
    template <class T>
    bool read(std::string_view key, T& number) {
        const std::size_t found = _rest.find(key);
        if (found == std::string_view::npos)
            return false;
        _rest.remove_prefix(found + key.size());
        // from_chars doesn't skip blanks, as in "width=   8", so they are removed first. If only
        // blanks are left, the search returns npos, which min cuts down to the length.
        _rest.remove_prefix(std::min(_rest.find_first_not_of(' '), _rest.size()));
        return std::from_chars(_rest.data(), _rest.data() + _rest.size(), number).ec == std::errc();
    }

private:
    std::string_view _rest;
};

/// The number at a place that the block has.
template <class T>
T numberAt(std::string_view block, std::size_t offset) {
    // The copy avoids a misaligned read, since a number may start at any byte. The bytes are taken
    // in the machine's own order, and the length is for the caller to check.
    T number;
    std::memcpy(&number, block.data() + offset, sizeof number);
    return number;
}

// The program runs on after the message, so the caller has to act on the result.
bool demand(bool condition, const char* message) {
    if (!condition)
        log("Assert failed: %s", message);
    return condition;
}

// The first character fills the upper half, so the order of a pair matters: 1 and 2 give
// 4294967298, 2 and 1 give 8589934593. Without the widening, the shift by 32 would be undefined.
std::uint64_t kerningKey(std::uint32_t first, std::uint32_t second) {
    return std::uint64_t{first} << 32 | second;
}

} // namespace

BMFontConfiguration* BMFontConfiguration::create(const std::string& fntFile) {
    auto* configuration = new BMFontConfiguration;
    return finishCreate(configuration, configuration->initWithFNTfile(fntFile));
}

std::string BMFontConfiguration::description() const {
    return StringUtils::format("<BMFontConfiguration = %08zX | Glphys:%d Kernings:%d | Image = %s>",
                               reinterpret_cast<std::size_t>(this),
                               static_cast<int>(_fontDefDictionary.size()),
                               static_cast<int>(_kerningDictionary.size()), _atlasName.c_str());
}

std::set<unsigned int> BMFontConfiguration::getCharacterSet() const {
    std::set<unsigned int> characters;
    for (const auto& [charID, letter] : _fontDefDictionary)
        characters.insert(charID);
    return characters;
}

// A pair without an entry has no kerning, hence 0.
int BMFontConfiguration::getKerning(char32_t first, char32_t second) const {
    const auto entry = _kerningDictionary.find(kerningKey(first, second));
    return entry == _kerningDictionary.end() ? 0 : entry->second;
}

// When a pair occurs twice, the later amount wins.
void BMFontConfiguration::addKerning(std::uint32_t first, std::uint32_t second, int amount) {
    _kerningDictionary[kerningKey(first, second)] = amount;
}

bool BMFontConfiguration::initWithFNTfile(const std::string& fntFile) {
    const std::string content = FileUtils::getInstance()->getStringFromFile(fntFile);
    if (content.empty())
        return false;
    // The three letters are cut off, so the binary parser starts at the version byte. The view
    // stays valid because content lives until the parser returns.
    if (content.starts_with("BMF"))
        return parseBinary(std::string_view(content).substr(3), fntFile);
    if (content[0] == 0) {
        log("engine: Error parsing FNTfile %s", fntFile.c_str());
        return false;
    }
    return parseText(content, fntFile);
}

// The line height is stored before the checks, but a refused page still fails the whole file.
// There is room for one picture name, hence the single page.
bool BMFontConfiguration::setCommon(int lineHeight, int pageWidth, int pageHeight, int pages) {
    _commonHeight = lineHeight;
    const int maxSize = Configuration::getInstance()->getMaxTextureSize();
    return demand(pageWidth <= maxSize && pageHeight <= maxSize,
                  "LabelBMFont: page can't be larger than supported") &&
           demand(pages == 1, "BitfontAtlas: only supports 1 page");
}

// Text

bool BMFontConfiguration::parseText(std::string_view text, const std::string& controlFile) {
    // What follows the last line feed doesn't count as a line.
    for (std::size_t end; (end = text.find('\n')) != std::string_view::npos; text.remove_prefix(end + 1))
        if (!parseLine(text.substr(0, end), controlFile))
            return false;
    return true;
}

// The start of the line decides its kind. A letter or kerning line that lacks a number is skipped
// without refusing the file; a bad page or an oversized picture refuses it.
bool BMFontConfiguration::parseLine(std::string_view line, const std::string& controlFile) {
    NumberReader numbers(line);
    if (line.starts_with("info face")) {
        // Below 0 it is the height of the letters, without the room above them.
        if (int size; numbers.read("size=", size))
            _fontSize = std::abs(size);
    } else if (line.starts_with("common lineHeight")) {
        int lineHeight, width, height, pages;
        if (numbers.read("lineHeight=", lineHeight) && numbers.read("scaleW=", width) &&
            numbers.read("scaleH=", height) && numbers.read("pages=", pages))
            return setCommon(lineHeight, width, height, pages);
    } else if (line.starts_with("page id")) {
        // The -1 stays when the id is missing, so the check below fails then too.
        int id = -1;
        numbers.read("id=", id);
        // Without a quote, find returns npos, and adding 1 wraps it round to 0. So 0 means that no
        // name begins here.
        const std::size_t begin = line.find('"') + 1;
        const std::size_t end = line.find('"', begin);
        if (begin > 0 && end != std::string_view::npos)
            _atlasName = FileUtils::getInstance()->fullPathFromRelativeFile(
                std::string(line.substr(begin, end - begin)), controlFile);
        return demand(id == 0, "LabelBMFont file could not be found");
    } else if (line.starts_with("chars c")) {
        // The line with the count must be caught here, because it also starts with "char" and
        // would be taken for a letter below.
        return true;
    } else if (line.starts_with("char")) {
        // The letter is stored only when all its numbers were read; a repeated id replaces the
        // earlier letter.
        _BMFontDef letter;
        if (numbers.read("id=", letter.charID) && numbers.read("x=", letter.rect.origin.x) &&
            numbers.read("y=", letter.rect.origin.y) && numbers.read("width=", letter.rect.size.width) &&
            numbers.read("height=", letter.rect.size.height) && numbers.read("xoffset=", letter.xOffset) &&
            numbers.read("yoffset=", letter.yOffset) && numbers.read("xadvance=", letter.xAdvance))
            _fontDefDictionary[letter.charID] = letter;
    } else if (line.starts_with("kerning first")) {
        std::uint32_t first, second;
        int amount;
        if (numbers.read("first=", first) && numbers.read("second=", second) &&
            numbers.read("amount=", amount))
            addKerning(first, second, amount);
    }
    return true;
}

// Binary: a version and blocks, all numbers little-endian

bool BMFontConfiguration::parseBinary(std::string_view blocks, const std::string& controlFile) {
    constexpr std::size_t HEADER = 5; // of a block: its type and its size
    if (!demand(blocks.starts_with('\3'), "Only version 3 is supported"))
        return false;
    blocks.remove_prefix(1);
    // Fewer than 5 bytes at the end can't hold a header and are ignored.
    while (blocks.size() >= HEADER) {
        const int type = blocks[0];
        const auto size = numberAt<std::uint32_t>(blocks, 1);
        blocks.remove_prefix(HEADER);
        // The size is compared with what is left after the header: a block that claims 100 bytes
        // when 60 remain refuses the file.
        if (size > blocks.size() || !parseBlock(type, blocks.substr(0, size), controlFile))
            return false;
        blocks.remove_prefix(size);
    }
    return true;
}

// The lambdas don't check the block's length, so each case has to do so before it reads.
bool BMFontConfiguration::parseBlock(int type, std::string_view block, const std::string& controlFile) {
    const auto u16 = [&block](std::size_t offset) { return numberAt<std::uint16_t>(block, offset); };
    const auto s16 = [&block](std::size_t offset) { return numberAt<std::int16_t>(block, offset); };
    const auto u32 = [&block](std::size_t offset) { return numberAt<std::uint32_t>(block, offset); };
    constexpr std::size_t COMMON_SIZE = 10;
    constexpr std::size_t LETTER_SIZE = 20;
    constexpr std::size_t KERNING_SIZE = 10;

    switch (type) {
    case 1:
        if (block.size() < sizeof(std::uint16_t))
            return false;
        _fontSize = std::abs(s16(0));
        return true;
    case 2:
        // The last number starts at byte 8 and takes 2, which makes the 10 bytes demanded first.
        return block.size() >= COMMON_SIZE && setCommon(u16(0), u16(4), u16(6), u16(8));
    case 3: {
        // The name ends at the first zero byte, which must lie inside the block; what follows it
        // is ignored.
        const std::size_t end = block.find('\0');
        if (!demand(end != std::string_view::npos, "Block size should be less then string"))
            return false;
        _atlasName = FileUtils::getInstance()->fullPathFromRelativeFile(std::string(block.substr(0, end)),
                                                                        controlFile);
        return true;
    }
    case 4:
        // Each record takes 20 bytes, of which the first 18 are read. An incomplete record at the
        // end is dropped.
        for (; block.size() >= LETTER_SIZE; block.remove_prefix(LETTER_SIZE))
            _fontDefDictionary[u32(0)] = {u32(0), Rect(u16(4), u16(6), u16(8), u16(10)), s16(12), s16(14),
                                          s16(16)};
        return true;
    case 5:
        for (; block.size() >= KERNING_SIZE; block.remove_prefix(KERNING_SIZE))
            addKerning(u32(0), u32(4), s16(8));
        return true;
    // The size in the header lets parseBinary step over unknown blocks.
    default:
        return true;
    }
}

} // namespace engine
