#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

#include <hpdf.h>

#include <string>
#include <vector>

/// A PDF of one US Letter page in the program's fonts. After a failure all further drawing does nothing, and
/// the document is not saved. Texts are well-formed UTF-8, and are placed by the start of their baseline.
class PdfDocument {
public:
    enum class Weight { REGULAR, BOLD };

    struct Picture {
        HPDF_Image image = nullptr;
        engine::Size size; // pixels
    };

    PdfDocument();
    ~PdfDocument();
    PdfDocument(const PdfDocument&) = delete;
    PdfDocument& operator=(const PdfDocument&) = delete;

    void setFont(float size, Weight weight = Weight::REGULAR);
    void setTextColor(const engine::Color3B& color);
    float measure(const std::string& text);
    /// Cuts between words, or else between characters. Every line has one character at least.
    std::vector<std::string> wrap(const std::string& text, float width);
    void drawText(const std::string& text, float x, float y);

    void drawLine(const engine::Vec2& from, const engine::Vec2& to, float thickness);
    void drawFrame(const engine::Rect& box, float thickness);

    /// Keeps what is transparent, but only for our own files: a damaged one would end the program.
    Picture loadResourcePng(const std::string& name);
    /// Any file; one that is no picture fails the document.
    Picture loadOpaquePicture(const std::string& path);
    void drawPicture(const Picture& picture, const engine::Rect& box);

    /// The file is written whole or not at all.
    [[nodiscard]] bool save(const std::string& path);

private:
    const char* loadFont(const std::string& name);

    bool _failed = false; // set by the library's callback too
    HPDF_Doc _document = nullptr;
    HPDF_Page _page = nullptr;
    HPDF_Font _regular = nullptr;
    HPDF_Font _bold = nullptr;
};
