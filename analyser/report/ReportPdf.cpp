/*
 * Lays out a site report on one page and saves it. PdfPainter works its way down with _y, the top
 * of the space still free, which the blocks lower as they are drawn; so the order of calls in
 * paint is the layout. Only the frame and the account lines stand at fixed heights. Nothing here
 * tests for drawing errors, since PdfDocument remembers them and its save then returns false.
 */
#include "analyser/report/ReportPdf.h"

#include "analyser/report/PdfDocument.h"
#include "analyser/report/ReportPage.h"
#include "analyser/report/ReportTexts.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace page;

namespace {

constexpr float BASELINE_DROP = 12; // from the top of a line, for the network, the figures and the heading

/// Puts the blocks of a report on the page, each below the one before.
class PdfPainter {
public:
    PdfPainter(PdfDocument& pdf, const ReportTexts& texts) : _pdf(pdf), _texts(texts) {}

    void paint() {
        _pdf.drawFrame(Rect(BORDER_INSET, BORDER_INSET, WIDTH - 2 * BORDER_INSET, HEIGHT - 2 * BORDER_INSET),
                       1);
        paintHead();
        paintGrade();
        paintNetwork();
        paintFigures();
        paintFootnote();
        paintScreenshot();
        paintAccount();
    }

private:
    void paintHead() {
        constexpr float UNDERLINE_DROP = 5;
        constexpr float LEAST_HEIGHT = 30;

        const PdfDocument::Picture logo = _pdf.loadResourcePng(LOGO_FILE);
        const Size size = logo.size / LOGO_DENSITY;
        _pdf.drawPicture(logo, Rect(Vec2(MARGIN, _y - size.height), size));

        _pdf.setFont(TITLE_SIZE, PdfDocument::Weight::BOLD);
        // Centres the title on the logo. For a logo 40 high the baseline lies (40 + 24) / 2 = 32
        // below the top, so the title takes up 8 to 32, whose middle is 20.
        const float baseline = _y - (size.height + TITLE_SIZE) / 2;
        const float left = drawCentred(_texts.title, baseline);
        _pdf.drawLine({left, baseline - UNDERLINE_DROP}, {WIDTH - left, baseline - UNDERLINE_DROP}, 2);
        // The grade's line is much higher than its letter.
        _y -= std::max(size.height, LEAST_HEIGHT) - BLOCK_GAP;
    }

    void paintGrade() {
        _pdf.setFont(GRADE_SIZE);
        _pdf.setTextColor(_texts.gradeColor);
        drawCentred(_texts.grade, _y - GRADE_SIZE);
        // The colour stays in force for all later text, so it has to be set back.
        _pdf.setTextColor(Color3B::BLACK);
        _y -= GRADE_SIZE + BLOCK_GAP;
    }

    void paintNetwork() {
        constexpr float PITCH = 15;
        _pdf.setFont(NETWORK_SIZE);
        // wrap measures with the current font, so the size must be set before it.
        for (const std::string& line : _pdf.wrap(_texts.network, TEXT_WIDTH)) {
            drawCentred(line, _y - BASELINE_DROP);
            _y -= PITCH;
        }
        _y -= BLOCK_GAP;
    }

    void paintFigures() {
        _pdf.setFont(FIGURE_SIZE);
        for (const auto& [left, right] : _texts.figures) {
            // Both columns start at the same height, and the longer one sets the step: values of 1
            // and 3 lines move on by 3 * 17 = 51. An empty value counts no lines, but its label
            // still needs one.
            const float lines = std::max({1.0f, paintFigure(left, MARGIN), paintFigure(right, RIGHT_COLUMN)});
            _y -= lines * FIGURE_PITCH;
        }
    }

    /// Returns the number of lines of its value.
    float paintFigure(const ReportTexts::Figure& figure, float x) {
        // (468 - 10) / 2 = 229, and 72 + 229 + 10 = 311 is where RIGHT_COLUMN begins.
        constexpr float COLUMN_WIDTH = (TEXT_WIDTH - COLUMN_GAP) / 2;
        _pdf.drawText(figure.label, x, _y - BASELINE_DROP);
        // The value starts right behind its label, and its further lines hang below its first. A
        // label 80.6 wide gives 80 and leaves 149 for the value.
        const float indent = std::trunc(_pdf.measure(figure.label));
        return drawWrapped(figure.value, {x + indent, _y - BASELINE_DROP}, COLUMN_WIDTH - indent,
                           FIGURE_PITCH);
    }

    void paintFootnote() {
        constexpr float PITCH = 14;
        if (_texts.footnote.empty())
            return;
        _y -= FOOTNOTE_GAP;
        _pdf.setFont(FOOTNOTE_SIZE);
        const float lines = drawWrapped(_texts.footnote, {MARGIN, _y - FOOTNOTE_SIZE}, TEXT_WIDTH, PITCH);
        _y -= lines * (FOOTNOTE_SIZE + FOOTNOTE_GAP);
    }

    void paintScreenshot() {
        _y -= FIGURE_PITCH;
        _pdf.setFont(FIGURE_SIZE);
        _pdf.drawText(_texts.screenshotHeading, MARGIN, _y - BASELINE_DROP);
        _y -= HEADING_HEIGHT;

        const PdfDocument::Picture screenshot = _pdf.loadOpaquePicture(getScreenshotPath());
        // A picture that cannot be read has already failed the document, and its size may be zero,
        // by which the scale would divide.
        if (!screenshot.image)
            return;
        // At a height of 400, a picture of 936 by 400 could shrink to 0.5 for the width or 0.73
        // for the height; the smaller wins, and it is drawn 468 by 200. Small pictures are not
        // enlarged.
        const Size size = screenshot.size * getScreenshotScale(screenshot.size, _y);
        _pdf.drawPicture(screenshot, Rect(Vec2((WIDTH - size.width) / 2, _y - size.height), size));
    }

    void paintAccount() {
        constexpr float FIRST_BASELINE = 69;
        // Counted from the foot of the page, so these lines do not move with the blocks above; the
        // screenshot ends above them, at SCREENSHOT_FLOOR.
        float baseline = FIRST_BASELINE;
        for (const std::string& line : _texts.accountLines) {
            // Set anew for each line, because the one before may have been shrunk.
            _pdf.setFont(ACCOUNT_SIZE);
            if (const float width = _pdf.measure(line); width > TEXT_WIDTH)
                _pdf.setFont(ACCOUNT_SIZE * TEXT_WIDTH / width);
            _pdf.drawText(line, MARGIN, baseline);
            baseline -= ACCOUNT_PITCH;
        }
    }

    /// Returns where the text begins.
    float drawCentred(const std::string& text, float baseline) {
        const float left = (WIDTH - _pdf.measure(text)) / 2;
        _pdf.drawText(text, left, baseline);
        return left;
    }

    /// Returns the number of lines.
    float drawWrapped(const std::string& text, const Vec2& start, float width, float pitch) {
        float lines = 0;
        // The first line sits on the start itself, and the counter ends as the number of lines
        // drawn.
        for (const std::string& line : _pdf.wrap(text, width))
            _pdf.drawText(line, start.x, start.y - pitch * lines++);
        return lines;
    }

    PdfDocument& _pdf;
    const ReportTexts& _texts;
    float _y = LOGO_TOP;
};

} // namespace

bool writeReportPdf(const SiteInfo& site, const std::string& path) {
    if (path.empty())
        return false;
    PdfDocument pdf;
    // The painter holds only references, and the temporary texts live until the end of this
    // statement, so paint has to be called within it.
    PdfPainter(pdf, ReportTexts(site)).paint();
    return pdf.save(path);
}
