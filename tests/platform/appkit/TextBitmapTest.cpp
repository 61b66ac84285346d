/*
 * Draws text into bitmaps in memory and judges them by size, by the box around the ink and by
 * single pixels. Exact glyph shapes depend on the fonts installed, so most checks are bounds or
 * compare two drawings with each other.
 */
#include "platform/appkit/TextBitmap.h"

#include <algorithm>

#include <fontconfig/fontconfig.h>
#include <gtest/gtest.h>

using namespace platform;

namespace {

/// The smallest box around everything drawn.
struct Ink {
    int left;
    int top;
    int right = -1;
    int bottom = -1;

    // The box starts inside out, with left at the width and right at -1, so the first inked pixel
    // sets every side. A bitmap without ink keeps right smaller than left.
    explicit Ink(const TextBitmap& bitmap) : left(bitmap.width), top(bitmap.height) {
        for (int y = 0; y < bitmap.height; ++y) {
            for (int x = 0; x < bitmap.width; ++x) {
                // The fourth byte of a pixel is its alpha. Anything above zero counts, so soft
                // edges belong to the ink.
                if (bitmap.pixels[4 * (y * bitmap.width + x) + 3] == 0)
                    continue;
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                // Rows are visited from top to bottom, so the latest one with ink is the lowest
                // and needs no comparison.
                bottom = y;
            }
        }
    }
};

TextStyle sized(int size) {
    TextStyle style;
    style.font = "Helvetica";
    style.size = size;
    return style;
}

} // namespace

TEST(TextBitmap, isAsLargeAsTheTextOrItsBox) {
    const TextBitmap natural = drawText("Spectrum", sized(20));
    EXPECT_GT(natural.width, 40);
    EXPECT_GE(natural.height, 20);
    EXPECT_EQ(natural.pixels.size(), 4u * natural.width * natural.height);
    EXPECT_GE(Ink(natural).right, 40);

    TextStyle boxed = sized(20);
    // Odd sizes would reveal any rounding of the box.
    boxed.width = 301;
    boxed.height = 57;
    const TextBitmap bitmap = drawText("Spectrum", boxed);
    EXPECT_EQ(bitmap.width, 301);
    EXPECT_EQ(bitmap.height, 57);

    // An empty bitmap is the answer when there is nothing to draw or no way to draw it: no text,
    // no font size, or a box 1048576 pixels wide.
    EXPECT_TRUE(drawText("", sized(20)).pixels.empty());
    EXPECT_TRUE(drawText("a", sized(0)).pixels.empty());
    boxed.width = 1 << 20;
    EXPECT_TRUE(drawText("a", boxed).pixels.empty()) << "no such bitmap can be made";
}

TEST(TextBitmap, placesTheTextInItsBox) {
    TextStyle style = sized(20);
    style.width = 200;
    style.height = 100;
    style.horizontal = TextStyle::Horizontal::LEFT;
    style.vertical = TextStyle::Vertical::TOP;
    const Ink first(drawText("Peak", style));
    EXPECT_LT(first.left, 10);
    EXPECT_LT(first.bottom, 30);

    style.horizontal = TextStyle::Horizontal::RIGHT;
    style.vertical = TextStyle::Vertical::BOTTOM;
    const Ink last(drawText("Peak", style));
    EXPECT_GT(last.right, 190);
    EXPECT_GT(last.top, 70);

    style.horizontal = TextStyle::Horizontal::CENTRE;
    style.vertical = TextStyle::Vertical::CENTRE;
    const Ink middle(drawText("Peak", style));
    // The sum of two opposite edges is twice the centre, so a difference of 6 allows the text to
    // be 3 pixels off. The vertical bound is wider, because "Peak" has nothing below the baseline
    // and its ink sits above the middle of the line.
    EXPECT_NEAR(middle.left + middle.right, 200, 6);
    EXPECT_NEAR(middle.top + middle.bottom, 100, 12);
}

TEST(TextBitmap, wrapsOrShrinksWhatIsTooLong) {
    const std::string text = "a channel that many access points share";
    // No width is set, so the text stays on one line and its height is that of a line.
    const int lineHeight = drawText(text, sized(20)).height;

    TextStyle style = sized(20);
    style.width = 120;
    EXPECT_GE(drawText(text, style).height, 3 * lineHeight);
    // Without wrapping the text keeps its single line, even though it is far longer than the 120
    // pixels.
    style.wrap = false;
    EXPECT_EQ(drawText(text, style).height, lineHeight);

    style.shrink = true;
    style.height = lineHeight;
    // The bar at the end marks where the text stops. With shrinking, the whole line has to fit
    // into 120 pixels, so the ink gets less than half as high as a line but still spans most of
    // the width.
    const Ink shrunken(drawText(text + "|", style));
    EXPECT_LT(shrunken.bottom - shrunken.top, lineHeight / 2);
    EXPECT_LT(shrunken.right, 120);
    EXPECT_GT(shrunken.right - shrunken.left, 90);
}

TEST(TextBitmap, hasThePremultipliedColourOfTheText) {
    TextStyle style = sized(60);
    style.red = 200;
    style.green = 100;
    style.blue = 0;
    style.alpha = 128;
    // The full block fills its cell, so the pixel in the middle is completely covered and shows
    // the plain colour. Premultiplied by the alpha, red is 200 * 128 / 255 = 100 and green 100 *
    // 128 / 255 = 50.
    const TextBitmap bitmap = drawText("\u2588", style);
    const unsigned char* middle = &bitmap.pixels[4 * (bitmap.height / 2 * bitmap.width + bitmap.width / 2)];
    EXPECT_NEAR(middle[0], 100, 1);
    EXPECT_NEAR(middle[1], 50, 1);
    EXPECT_EQ(middle[2], 0);
    EXPECT_EQ(middle[3], 128);
}

TEST(TextBitmap, drawsAnyTextInSomeFont) {
    // Covers scripts that one font may lack, bytes that are not UTF-8, and texts without visible
    // ink. Each must still give a bitmap, even under an unknown font name.
    for (const char* text : {"日本語", "Ελλάδα", "\xFF\xFE broken", " ", "\n"}) {
        TextStyle style = sized(20);
        style.font = "No Such Font";
        EXPECT_FALSE(drawText(text, style).pixels.empty()) << text;
    }
}

TEST(TextBitmap, takesTheFontFromAFile) {
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("monospace"));
    // Fontconfig expects these two substitutions before a match. They fill in the configured rules
    // and defaults for whatever the pattern leaves open.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* path = nullptr;
    // The path belongs to the pattern found, so it is not freed here, and the pattern is destroyed
    // only after the path was used.
    FcPatternGetString(found, FC_FILE, 0, &path);

    TextStyle style = sized(20);
    EXPECT_NE(drawText("iiii", style).width, drawText("mmmm", style).width);
    style.font = reinterpret_cast<const char*>(path);
    // Four narrow and four wide letters are equally wide only in a monospaced font. As they
    // differed under the name before, this shows that the file was used.
    EXPECT_EQ(drawText("iiii", style).width, drawText("mmmm", style).width);
    style.font = "/no/such/file.ttf";
    EXPECT_FALSE(drawText("iiii", style).pixels.empty());

    FcPatternDestroy(found);
    FcPatternDestroy(wanted);
}
