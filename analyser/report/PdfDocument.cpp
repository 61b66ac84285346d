/*
 * Draws a single page with libharu and gathers all failures in one flag. The library reports
 * errors to pdf_error_handler, which sets _failed and returns, so the methods test the flag before
 * they touch the document, and save gives up once it is set. Text depends on the page's current
 * font: setFont has to come before measure, wrap and drawText. Pictures are handles that belong to
 * the document and end with it.
 */
#include "analyser/report/PdfDocument.h"

#include "analyser/report/CharacterCuts.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/images/PixelFormat.h"
#include "engine/images/PixelFormatUtils.h"
#include "platform/foundation/AtomicFile.h"

#include <algorithm>
#include <cstdlib>

using namespace engine;

namespace {

// Returning lets the failed library call come back to its caller, which goes on normally; only the
// flag tells it. The pointer leads into the PdfDocument, which therefore must not be copied or
// moved.
void pdf_error_handler(HPDF_STATUS error, HPDF_STATUS detail, void* failed) {
    log("ERROR: error_no=%04X, detail_no=%d\n", static_cast<unsigned>(error), static_cast<int>(detail));
    *static_cast<bool*>(failed) = true;
}

std::string findResource(const std::string& name) {
    return FileUtils::getInstance()->fullPathForFilename(name);
}

/// Empty when the pixels cannot be converted.
std::vector<unsigned char> getRgbPixels(const Image& image) {
    unsigned char* pixels = nullptr;
    std::int64_t length = 0;
    const backend::PixelFormat format = backend::PixelFormatUtils::convertDataToFormat(
        image.getData(), image.getDataLen(), image.getPixelFormat(), backend::PixelFormat::RGB888, &pixels,
        &length);
    // A conversion to any other format counts as failed and leaves the vector empty, whatever
    // length was reported.
    std::vector<unsigned char> rgb(pixels, pixels + (format == backend::PixelFormat::RGB888 ? length : 0));
    // The converter may hand back the image's own data, which the image still owns. Only a
    // separate buffer is freed.
    if (pixels != image.getData())
        std::free(pixels);
    return rgb;
}

} // namespace

// _failed is declared before _document, so it is already false when the library gets its address.
// In the other order its initialiser would wipe out an error reported by HPDF_New.
PdfDocument::PdfDocument() : _document(HPDF_New(pdf_error_handler, &_failed)) {
    if (!_document) {
        log("ERROR: cannot create pdf object.\n");
        _failed = true;
        return;
    }
    HPDF_SetCompressionMode(_document, HPDF_COMP_ALL);
    HPDF_SetPageMode(_document, HPDF_PAGE_MODE_USE_OUTLINE);
    const char* regular = loadFont(AppState::FONT_REGULAR);
    const char* bold = loadFont(AppState::FONT_BOLD);
    // A font that did not load has a null name, which must not reach the log or HPDF_GetFont.
    if (_failed)
        return;
    // Has to precede HPDF_GetFont, which knows the encoding UTF-8 only after this call.
    HPDF_UseUTFEncodings(_document);
    log("Font Name: %s", regular);
    log("Font Bold Name: %s", bold);
    _regular = HPDF_GetFont(_document, regular, "UTF-8");
    _bold = HPDF_GetFont(_document, bold, "UTF-8");
    _page = HPDF_AddPage(_document);
    HPDF_Page_SetSize(_page, HPDF_PAGE_SIZE_LETTER, HPDF_PAGE_PORTRAIT);
}

PdfDocument::~PdfDocument() {
    if (_document)
        HPDF_Free(_document);
}

const char* PdfDocument::loadFont(const std::string& name) {
    // HPDF_TRUE embeds the font, so the page looks the same where it is not installed.
    return _failed ? nullptr : HPDF_LoadTTFontFromFile(_document, findResource(name).c_str(), HPDF_TRUE);
}

// Text

void PdfDocument::setFont(float size, Weight weight) {
    if (!_failed)
        HPDF_Page_SetFontAndSize(_page, weight == Weight::BOLD ? _bold : _regular, size);
}

void PdfDocument::setTextColor(const Color3B& color) {
    const Color4F fractions(color);
    if (!_failed)
        HPDF_Page_SetRGBFill(_page, fractions.r, fractions.g, fractions.b);
}

float PdfDocument::measure(const std::string& text) {
    return _failed ? 0 : HPDF_Page_TextWidth(_page, text.c_str());
}

std::vector<std::string> PdfDocument::wrap(const std::string& text, float width) {
    std::vector<std::string> lines;
    // The lines joined together give the text again, unless a failure ends the loop early. Each
    // round removes at least one byte, so it cannot run forever.
    for (std::string rest = text; !rest.empty() && !_failed;) {
        // The library counts bytes, and may stop inside a character.
        const auto fit = [&](HPDF_BOOL wholeWords) {
            return moveBeforeCharacter(
                rest, HPDF_Page_MeasureText(_page, rest.c_str(), width, wholeWords, nullptr));
        };
        std::size_t length = fit(HPDF_TRUE);
        // The first word alone is wider than the line, so it is cut between characters. If not
        // even one fits, the first is taken whole: place 1 in a character of three bytes moves on
        // to 3.
        if (length == 0)
            length = std::max(fit(HPDF_FALSE), moveBehindCharacter(rest, 1));
        lines.push_back(rest.substr(0, length));
        rest.erase(0, length);
    }
    return lines;
}

void PdfDocument::drawText(const std::string& text, float x, float y) {
    if (_failed)
        return;
    // The library accepts text only between these two calls and paths only outside them, so each
    // text is closed at once.
    HPDF_Page_BeginText(_page);
    HPDF_Page_TextOut(_page, x, y, text.c_str());
    HPDF_Page_EndText(_page);
}

// Lines

void PdfDocument::drawLine(const Vec2& from, const Vec2& to, float thickness) {
    if (_failed)
        return;
    // Must come before MoveTo, which opens a path; the library refuses a new line width inside
    // one.
    HPDF_Page_SetLineWidth(_page, thickness);
    HPDF_Page_MoveTo(_page, from.x, from.y);
    HPDF_Page_LineTo(_page, to.x, to.y);
    HPDF_Page_Stroke(_page);
}

void PdfDocument::drawFrame(const Rect& box, float thickness) {
    if (_failed)
        return;
    HPDF_Page_SetLineWidth(_page, thickness);
    HPDF_Page_Rectangle(_page, box.origin.x, box.origin.y, box.size.width, box.size.height);
    HPDF_Page_Stroke(_page);
}

// Pictures

PdfDocument::Picture PdfDocument::loadResourcePng(const std::string& name) {
    HPDF_Image image = _failed ? nullptr : HPDF_LoadPngImageFromFile(_document, findResource(name).c_str());
    if (!image)
        return {};
    return {image, Size(HPDF_Image_GetWidth(image), HPDF_Image_GetHeight(image))};
}

PdfDocument::Picture PdfDocument::loadOpaquePicture(const std::string& path) {
    if (_failed)
        return {};
    Image image;
    // The engine decodes the file, not the PDF library, so a damaged one ends in an empty vector
    // and a failed document.
    const std::vector<unsigned char> rgb =
        image.initWithImageFile(path) ? getRgbPixels(image) : std::vector<unsigned char>();
    if (rgb.empty()) {
        log("ERROR: cannot read the picture %s", path.c_str());
        _failed = true;
        return {};
    }
    // Matches RGB888: three components of 8 bits are 3 bytes a pixel, so 100 by 50 pixels take
    // 15000 bytes.
    constexpr HPDF_UINT BITS_PER_COMPONENT = 8;
    return {HPDF_LoadRawImageFromMem(_document, rgb.data(), image.getWidth(), image.getHeight(),
                                     HPDF_CS_DEVICE_RGB, BITS_PER_COMPONENT),
            Size(image.getWidth(), image.getHeight())};
}

void PdfDocument::drawPicture(const Picture& picture, const Rect& box) {
    // The picture is stretched to the box, whose origin is its lower left corner, as heights on a
    // PDF page count upwards.
    if (!_failed)
        HPDF_Page_DrawImage(_page, picture.image, box.origin.x, box.origin.y, box.size.width,
                            box.size.height);
}

// Saving

bool PdfDocument::save(const std::string& path) {
    // The library's own saving leaves half a file on a full disk, and does not always notice.
    if (_failed || HPDF_SaveToStream(_document) != HPDF_OK)
        return false;
    HPDF_UINT32 size = HPDF_GetStreamSize(_document);
    std::vector<HPDF_BYTE> bytes(size);
    // size goes in as the room in the buffer and comes out as the number of bytes read, which
    // replaceFile then takes. The flag is asked again, as the callback may have set it during
    // these calls.
    return HPDF_ReadFromStream(_document, bytes.data(), &size) == HPDF_OK && !_failed &&
           platform::replaceFile(path, reinterpret_cast<const char*>(bytes.data()), size);
}
