/*
 * Turns pictures written as letters into images, textures and files, and turns what a node draws
 * back into letters, so that pictures can be compared as text. One palette serves both directions:
 * fill looks letters up in it for textureFrom and savePicture, and paint looks colours up in it
 * through letterOf.
 */
#include "tests/support/PixelArt.h"

#include "engine/images/Image.h"
#include "engine/renderer/Texture2D.h"
#include "tests/support/Canvas.h"

#include <utility>

namespace engine {

namespace {

const std::pair<char, Color4B> PALETTE[] = {
    {'.', {0, 0, 0, 0}},       {'R', {255, 0, 0, 255}},     {'G', {0, 255, 0, 255}},
    {'B', {0, 0, 255, 255}},   {'C', {0, 255, 255, 255}},   {'M', {255, 0, 255, 255}},
    {'Y', {255, 255, 0, 255}}, {'W', {255, 255, 255, 255}}, {'K', {0, 0, 0, 255}},
};

Color4B colorOf(char wanted) {
    for (const auto& [letter, color] : PALETTE)
        if (letter == wanted)
            return color;
    return {};
}

// The width comes from the first row alone, so the rows must be equally long, and there must be at
// least one pixel because front() is read.
void fill(Image& image, const PixelArt& art) {
    std::vector<Color4B> pixels;
    for (const std::string& row : art)
        for (char letter : row)
            pixels.push_back(colorOf(letter));
    image.initWithRawData(&pixels.front().r, static_cast<std::int64_t>(pixels.size() * sizeof(Color4B)),
                          static_cast<int>(art.front().size()), static_cast<int>(art.size()), 8);
}

} // namespace

char letterOf(const Color4B& color) {
    for (const auto& [letter, entry] : PALETTE)
        if (entry == color)
            return letter;
    return '?';
}

Texture2D* textureFrom(const PixelArt& art) {
    Image image;
    fill(image, art);
    auto* texture = new Texture2D;
    texture->autorelease();
    texture->initWithImage(&image);
    texture->setAliasTexParameters();
    return texture;
}

void savePicture(const PixelArt& art, const std::string& path) {
    Image image;
    fill(image, art);
    image.saveToFile(path, false);
}

PixelArt paint(Node& node, int width, int height) {
    Canvas canvas(width, height);
    canvas.draw(node);
    canvas.render();
    PixelArt art;
    // The canvas counts y from the bottom, the text starts at the top: with a height of 3, y runs
    // 2, 1, 0.
    for (int y = height - 1; y >= 0; --y) {
        std::string& row = art.emplace_back();
        for (int x = 0; x < width; ++x)
            row += letterOf(canvas.pixel(x, y));
    }
    return art;
}

} // namespace engine
