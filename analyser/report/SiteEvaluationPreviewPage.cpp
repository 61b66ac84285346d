/*
 * Draws the report as child nodes of the sheet. ScreenPainter keeps a cursor, _y, in paper points
 * that starts at the logo's top and falls as blocks are placed, so the order of the calls in paint
 * is the order on the page. The border and the account lines stand outside this flow and are
 * placed from the paper's edges. Positions are multiplied by the scale in add, font sizes where
 * the texts are made, and getBottom divides measured edges back into paper points.
 */
#include "analyser/report/SiteEvaluationPreview.h"

#include "analyser/report/ReportPage.h"
#include "analyser/report/ReportTexts.h"
#include "engine/director/Director.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/DrawNode.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/richtext/RichElementText.h"
#include "engine/ui/richtext/RichText.h"

#include <algorithm>

using namespace engine;
using namespace page;

namespace {

/// Puts the blocks of a report into a layer, each below the one before. It reckons in points of the paper.
class ScreenPainter {
public:
    ScreenPainter(Layer& sheet, float scale, const ReportTexts& texts)
        : _sheet(sheet), _scale(scale), _texts(texts) {}

    void paint() {
        paintBorder();
        paintHead();
        paintGrade();
        paintNetwork();
        paintFigures();
        paintFootnote();
        paintScreenshot();
        paintAccount();
    }

private:
    void paintBorder() {
        // The thickness is in screen points and does not grow with the scale; paintAccount allows
        // for that.
        DrawNode* border = DrawNode::create(2);
        border->drawRect(Vec2(BORDER_INSET, BORDER_INSET) * _scale,
                         Vec2(WIDTH - BORDER_INSET, HEIGHT - BORDER_INSET) * _scale, Color4F::BLACK);
        add(border, Vec2::ZERO, Vec2::ZERO);
    }

    void paintHead() {
        constexpr float GAP_BELOW_TITLE = 6;
        Node* logo = add(ui::ImageView::create(SCREEN_LOGO_FILE), Vec2::ANCHOR_TOP_LEFT, {MARGIN, _y});
        // The content scale factor cancels the engine's conversion from pixels to points. What
        // remains is pixels divided by the density: at a density of 4, an image 300 pixels wide
        // takes 75 paper points, times the scale.
        logo->setScale(_scale * Director::getInstance()->getContentScaleFactor() / SCREEN_LOGO_DENSITY);
        // The title is centred on the logo's height, halfway between its upper and lower edge.
        const Node* title = addRichText(_texts.title, TITLE_SIZE, Color3B::BLACK, (_y + getBottom(logo)) / 2,
                                        ui::RichElementText::BOLD_FLAG | ui::RichElementText::UNDERLINE_FLAG);
        // The smaller y is the lower edge, so the next block clears both the logo and the title.
        _y = std::min(getBottom(title) - GAP_BELOW_TITLE, getBottom(logo));
    }

    void paintGrade() {
        // The text is anchored at its middle, hence half its size below the cursor. The step down
        // uses the font size, not a measured height.
        addRichText(_texts.grade, GRADE_SIZE, _texts.gradeColor, _y - GRADE_SIZE / 2);
        _y -= GRADE_SIZE + BLOCK_GAP;
    }

    void paintNetwork() {
        Label* label = addLabel(_texts.network, NETWORK_SIZE, Vec2::ANCHOR_MIDDLE_TOP, {WIDTH / 2, _y});
        label->setHorizontalAlignment(TextHAlignment::CENTER);
        // A height of 0 lets a long name wrap onto more lines. This must precede getBottom, which
        // would otherwise measure a single unwrapped line.
        label->setDimensions(TEXT_WIDTH * _scale, 0);
        _y = getBottom(label) - BLOCK_GAP;
    }

    void paintFigures() {
        for (const auto& [left, right] : _texts.figures) {
            addLabel(left.label + left.value, FIGURE_SIZE, Vec2::ANCHOR_TOP_LEFT, {MARGIN, _y});
            addLabel(right.label + right.value, FIGURE_SIZE, Vec2::ANCHOR_TOP_LEFT, {RIGHT_COLUMN, _y});
            // The pitch is fixed, whatever the height of the two labels.
            _y -= FIGURE_PITCH;
        }
    }

    void paintFootnote() {
        if (_texts.footnote.empty())
            return;
        _y -= FOOTNOTE_GAP;
        addLabel(_texts.footnote, FOOTNOTE_SIZE, Vec2::ANCHOR_TOP_LEFT, {MARGIN, _y})
            ->setDimensions(TEXT_WIDTH * _scale, 0);
        _y -= FOOTNOTE_SIZE + FOOTNOTE_GAP;
    }

    void paintScreenshot() {
        _y -= FIGURE_PITCH;
        addLabel(_texts.screenshotHeading, FIGURE_SIZE, Vec2::ANCHOR_TOP_LEFT, {MARGIN, _y});
        _y -= HEADING_HEIGHT;

        // Every screenshot has the same name.
        Director::getInstance()->getTextureCache()->removeTextureForKey(getScreenshotPath());
        auto* screenshot = ui::ImageView::create(getScreenshotPath());
        const Size size = screenshot->getVirtualRendererSize();
        // An image without a size is left out, and the rest of the page is still drawn.
        if (size.width > 0 && size.height > 0) {
            // getScreenshotScale gets the image's size and the height left at the cursor, and
            // answers for the paper; _scale then takes it to the screen.
            screenshot->setScale(_scale * getScreenshotScale(size, _y));
            add(screenshot, Vec2::ANCHOR_MIDDLE_TOP, {WIDTH / 2, _y});
        }
    }

    void paintAccount() {
        // The lines are placed from the first one down, so the start allows two pitches for the
        // two lines below it. Another account line would need a larger factor here, or the last
        // one would sink into the border.
        constexpr float FIRST_BOTTOM = BORDER_INSET + 3 + 2 * ACCOUNT_PITCH;
        constexpr float BORDER_CLEARANCE = 2; // points of the screen, as the border's thickness
        // Divided by the scale because the clearance is in screen points: at a scale of 2 it is 1
        // paper point.
        float bottom = FIRST_BOTTOM + BORDER_CLEARANCE / _scale;
        for (const std::string& line : _texts.accountLines) {
            Label* label = addLabel(line, ACCOUNT_SIZE, Vec2::ANCHOR_BOTTOM_LEFT, {MARGIN, bottom});
            // With wrapping off and the width fixed, a long line gets smaller type instead of a
            // second row that would run into its neighbour.
            label->setOverflow(Label::Overflow::SHRINK);
            label->enableWrap(false);
            label->setDimensions(TEXT_WIDTH * _scale, 0);
            bottom -= ACCOUNT_PITCH;
        }
    }

    // Takes the position in paper points. Opacity cascades so that fading the sheet also fades
    // what lies on it.
    Node* add(Node* node, const Vec2& anchor, const Vec2& position) {
        node->setAnchorPoint(anchor);
        node->setPosition(position * _scale);
        node->setCascadeOpacityEnabled(true);
        _sheet.addChild(node);
        return node;
    }

    Label* addLabel(const std::string& text, float fontSize, const Vec2& anchor, const Vec2& position) {
        Label* label = Label::createWithTTF(text, AppState::FONT_REGULAR, fontSize * _scale);
        label->setTextColor(Color4B::BLACK);
        add(label, anchor, position);
        return label;
    }

    /// In the middle of the page's width.
    Node* addRichText(const std::string& text, float fontSize, const Color3B& color, float y,
                      std::uint32_t flags = 0) {
        auto* richText = ui::RichText::create();
        richText->pushBackElement(ui::RichElementText::create(0, color, 255, text, AppState::FONT_REGULAR,
                                                              fontSize * _scale, flags));
        // Laid out at once, since paintHead measures the title right after it is added.
        richText->formatText();
        return add(richText, Vec2::ANCHOR_MIDDLE, {WIDTH / 2, y});
    }

    float getBottom(const Node* node) const { return node->getBoundingBox().getMinY() / _scale; }

    Layer& _sheet;
    const float _scale;
    // Only a reference: the texts must outlive the painter. In createPage they are a temporary
    // that lasts until paint has returned.
    const ReportTexts& _texts;
    float _y = LOGO_TOP;
};

} // namespace

void SiteEvaluationPreview::createPage(Layer* sheet, double scale) {
    // The scale must be above 0, since getBottom and paintAccount divide by it.
    if (sheet && scale > 0)
        ScreenPainter(*sheet, static_cast<float>(scale), ReportTexts(_siteInfo)).paint();
}
