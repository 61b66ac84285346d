// Draws the characters of the frame statistics and prints them as a C++ source file that holds a PNG.

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <png.h>
#include <string>
#include <vector>
#include <zlib.h>

namespace {

// Has to reach past the last glyph: 'v' is 72 codes after '.', so it takes columns 865 to 874.
constexpr int WIDTH = 999;
constexpr int HEIGHT = 54;
// The printed array has exactly this many bytes: it is the room that the encoder gets and the size
// that pad() fills the file up to.
constexpr std::size_t FILE_SIZE = 28127;

// A character stands in the lower part of its cell, since the lines of the statistics are 22 pixels apart.
// Below the row of cells the image stays empty: blanks are taken from there.
constexpr int CELL_WIDTH = 12;
// A glyph is 5 dots, or 10 pixels, wide, which leaves one free column on either side in its cell.
constexpr int GLYPH_LEFT = 1;
constexpr int GLYPH_TOP = 14;
constexpr int DOT = 2;
// Cells follow the character codes, so characters without a glyph keep an empty cell. A glyph with
// a lower code than this would land left of its row's start.
constexpr char FIRST_CHARACTER = '.';

constexpr int GLYPH_ROWS = 7;
constexpr struct {
    char character;
    const char* rows[GLYPH_ROWS];
} GLYPHS[] = {
    {'.', {"     ", "     ", "     ", "     ", "     ", " ##  ", " ##  "}},
    {'/', {"    #", "    #", "   # ", "  #  ", " #   ", "#    ", "#    "}},
    {'0', {" ### ", "#   #", "#   #", "#   #", "#   #", "#   #", " ### "}},
    {'1', {"  #  ", " ##  ", "  #  ", "  #  ", "  #  ", "  #  ", " ### "}},
    {'2', {" ### ", "#   #", "    #", "   # ", "  #  ", " #   ", "#####"}},
    {'3', {" ### ", "#   #", "    #", "  ## ", "    #", "#   #", " ### "}},
    {'4', {"   # ", "  ## ", " # # ", "#  # ", "#####", "   # ", "   # "}},
    {'5', {"#####", "#    ", "#### ", "    #", "    #", "#   #", " ### "}},
    {'6', {" ### ", "#    ", "#    ", "#### ", "#   #", "#   #", " ### "}},
    {'7', {"#####", "    #", "    #", "   # ", "  #  ", "  #  ", "  #  "}},
    {'8', {" ### ", "#   #", "#   #", " ### ", "#   #", "#   #", " ### "}},
    {'9', {" ### ", "#   #", "#   #", " ####", "    #", "    #", " ### "}},
    {':', {"     ", " ##  ", " ##  ", "     ", " ##  ", " ##  ", "     "}},
    {'G', {" ### ", "#   #", "#    ", "# ###", "#   #", "#   #", " ### "}},
    {'L', {"#    ", "#    ", "#    ", "#    ", "#    ", "#    ", "#####"}},
    {'a', {"     ", "     ", " ### ", "    #", " ####", "#   #", " ####"}},
    {'c', {"     ", "     ", " ### ", "#    ", "#    ", "#    ", " ### "}},
    {'e', {"     ", "     ", " ### ", "#   #", "#####", "#    ", " ### "}},
    {'l', {" ##  ", "  #  ", "  #  ", "  #  ", "  #  ", "  #  ", " ### "}},
    {'r', {"     ", "     ", "# ## ", "##  #", "#    ", "#    ", "#    "}},
    {'s', {"     ", "     ", " ####", "#    ", " ### ", "    #", "#### "}},
    {'t', {" #   ", " #   ", "###  ", " #   ", " #   ", " #  #", "  ## "}},
    {'v', {"     ", "     ", "#   #", "#   #", "#   #", " # # ", "  #  "}},
};

// A pixel is all zero bits, which is transparent, or all one bits, which is opaque white. The byte
// order of the machine therefore makes no difference to the RGBA encoder.
std::vector<png_uint_32> drawGlyphs() {
    std::vector<png_uint_32> pixels(WIDTH * HEIGHT);
    for (const auto& [character, rows] : GLYPHS) {
        const int left = (character - FIRST_CHARACTER) * CELL_WIDTH + GLYPH_LEFT;
        for (int y = 0; y < GLYPH_ROWS * DOT; ++y) {
            for (int x = 0; x < static_cast<int>(std::strlen(rows[0])) * DOT; ++x) {
                // Each '#' becomes 2 by 2 pixels. The cell of '1' is the fourth, so left is 37 and
                // the '#' at the top of the glyph fills columns 41 and 42 of rows 14 and 15.
                if (rows[y / DOT][x / DOT] == '#')
                    pixels[(GLYPH_TOP + y) * WIDTH + left + x] = 0xFFFFFFFF;
            }
        }
    }
    return pixels;
}

std::string encode(const std::vector<png_uint_32>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = WIDTH;
    image.height = HEIGHT;
    image.format = PNG_FORMAT_RGBA;
    // Goes in as the room in the buffer and comes back as the bytes used. If the picture needs
    // more, the program ends before it has printed anything.
    png_alloc_size_t size = FILE_SIZE;
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), 0, nullptr))
        std::exit(EXIT_FAILURE);
    file.resize(size);
    return file;
}

// Gives the low 32 bits, highest byte first, as PNG stores its numbers: 258 becomes 0, 0, 1, 2.
std::string bigEndian(std::size_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += static_cast<char>(number >> shift);
    return bytes;
}

/// Fills the file up with a chunk that readers skip, before the chunk that ends it.
void pad(std::string& file) {
    constexpr std::size_t endChunkSize = 12;
    constexpr std::size_t chunkFrameSize = 12;
    // An encoded file of 1127 bytes gets 26988 bytes of filling, which with the 12 around them
    // makes 28127. The encoded file has to leave room for those 12.
    const std::size_t length = FILE_SIZE - file.size() - chunkFrameSize;
    // The small first letter tells readers that they may ignore the chunk.
    const std::string chunk = "paDd" + std::string(length, '\0');
    // A PNG checksum covers the type and the data, but not the length.
    const auto checksum =
        crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), static_cast<uInt>(chunk.size()));
    file.insert(file.size() - endChunkSize, bigEndian(length) + chunk + bigEndian(checksum));
}

} // namespace

int main() {
    std::string file = encode(drawGlyphs());
    pad(file);
    std::puts("#include \"engine/director/StatisticsDigits.h\"\n\n"
              "namespace engine {\n\n"
              "const unsigned char engine_fps_images_png[] = {");
    // Without the cast, bytes above 127 would print as negative numbers where char is signed, and
    // the array could not be initialized with them.
    for (std::size_t i = 0; i < file.size(); ++i)
        std::printf("%d,%s", static_cast<unsigned char>(file[i]), i % 32 == 31 ? "\n" : "");
    std::puts("};\n\n"
              "int engine_fps_images_len() { return sizeof engine_fps_images_png; }\n\n"
              "} // namespace engine");
}
