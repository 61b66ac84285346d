/*
 * Builds the preview's window contents and carries out its buttons. Changes to the site only raise
 * a flag; the next update calls layout, which throws away the children and builds the dimming, the
 * panel, the buttons and the scrolled page from the visible area. Saving and mailing both go
 * through saveOrAlert, which writes the PDF to the path held in the site info or shows a notice. A
 * successful save or mail ends in close, as does the cancel button.
 */
#include "analyser/report/SiteEvaluationPreview.h"

#include "analyser/Program.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/report/ReportPage.h"
#include "analyser/report/ReportPdf.h"
#include "analyser/scene/MainScene.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/DrawNode.h"
#include "engine/scene/LayerColor.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/scrolling/ScrollView.h"
#include "engine/window/Application.h"

#include <algorithm>
#include <functional>

using namespace engine;

namespace {

struct Metrics {
    float buttonFontSize;
    float gapBelowButtons;
    Vec2 outerMargin; // left and right; above and below. As the next two
    Vec2 innerMargin;
    Vec2 pageOffset;
};
const std::array<Metrics, 4> METRICS{{
    {16, 5, {10, 10}, {10, 10}, {30, 20}},
    {14, 10, {20, 20}, {15, 10}, {30, 20}},
    {18, 8, {20, 20}, {20, 20}, {40, 30}},
    {16, 15, {20, 20}, {20, 20}, {40, 30}},
}};

constexpr Color4B DIM_COLOR(25, 25, 25, 217);
constexpr float BUTTON_GAP = 5;
// addPageArea adds the scroll view first, yet these orders draw the grey backing beneath it and
// the outline over it.
enum Order { ORDER_BACKING = 1, ORDER_PAGE, ORDER_OUTLINE };

} // namespace

SiteEvaluationPreview* SiteEvaluationPreview::create() {
    auto* preview = new SiteEvaluationPreview;
    return finishCreate(preview, preview->init());
}

// Nothing is built here: the layout waits for the first update, so setSiteInfo can follow create
// without the page being drawn twice.
bool SiteEvaluationPreview::init() {
    if (!Layer::init())
        return false;
    setCascadeOpacityEnabled(true);
    setNeedsLayout();
    scheduleUpdate();
    swallowTouches(this, std::bind_front(&SiteEvaluationPreview::touchBegan, this));
    swallowKeys(this);
    return true;
}

// Claims a touch wherever it lands, so that together with the swallowing listener nothing beneath
// the preview reacts.
bool SiteEvaluationPreview::touchBegan(Touch*, Event*) {
    return true;
}

void SiteEvaluationPreview::setSiteInfo(const SiteInfo& siteInfo) {
    _siteInfo = siteInfo;
    setNeedsLayout();
}

void SiteEvaluationPreview::update(float dt) {
    Layer::update(dt);
    // The flag is lowered before layout runs, so a request made during the layout is kept for the
    // next frame.
    if (std::exchange(_needsLayout, false))
        layout();
}

// Layout

void SiteEvaluationPreview::layout() {
    removeAllChildren();
    const Rect visible(_director->getVisibleOrigin(), _director->getVisibleSize());
    setContentSize(Size(visible.getMaxX(), visible.getMaxY()));

    LayerColor* dim = LayerColor::create(DIM_COLOR);
    dim->setCascadeOpacityEnabled(true);
    addChild(dim);

    const Metrics& metrics = forScreenType(METRICS);
    // The boxes nest: the visible area less the outer margin is the panel, and the panel less the
    // inner margin holds the buttons and the page.
    const Rect panel = getInnerBox(visible, metrics.outerMargin);
    Node* background = createNineSliceImage("MenuBackground.png");
    background->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    background->setContentSize(panel.size);
    background->setPosition(panel.origin);
    addChild(background);

    Rect box = getInnerBox(panel, metrics.innerMargin);
    // With y growing upwards, the box keeps its origin and only loses height from the top. In a
    // window too low for the buttons the height stops at 0 instead of turning negative.
    const float top = addButtons(box, metrics.buttonFontSize) - metrics.gapBelowButtons;
    box.size.height = std::max(top - box.getMinY(), 0.0f);
    addPageArea(box, metrics.pageOffset);
}

// Lays the buttons along the upper edge of the box. The save button comes first, because the email
// button is placed from its left edge, which depends on the width of the translated title.
float SiteEvaluationPreview::addButtons(const Rect& box, float fontSize) {
    const auto add = [&](const char* key, const Vec2& anchor, float x,
                         void (SiteEvaluationPreview::*handler)()) {
        ui::Button* button = MenuLayer::createButton(AppState::getLocalizedString(key), fontSize);
        MenuLayer::updateButtonTitleFontSize(button, fontSize, true);
        button->setAnchorPoint(anchor);
        button->setPosition(Vec2(x, box.getMaxY()));
        // The handler is a member function pointer, so the three buttons share this one wrapper
        // and its counting of user actions.
        onRelease(button, [this, handler] {
            const Held<SiteEvaluationPreview> held(this); // closing lets go of it
            (this->*handler)();
            AppState::sharedInstance()->analyticsState.uiActionCount++;
        });
        addChild(button);
        return button;
    };
    const Rect save = add("SITE_EVALUATION_SAVE_BUTTON", Vec2::ANCHOR_TOP_RIGHT, box.getMaxX(),
                          &SiteEvaluationPreview::save)
                          ->getBoundingBox();
    // The desktop has no way to hand a file to a mail program.
    MenuLayer::setButtonDisabled(add("SITE_EVALUATION_EMAIL_BUTTON", Vec2::ANCHOR_TOP_RIGHT,
                                     save.getMinX() - BUTTON_GAP, &SiteEvaluationPreview::email));
    add("SITE_EVALUATION_CANCEL_BUTTON", Vec2::ANCHOR_TOP_LEFT, box.getMinX(), &SiteEvaluationPreview::close);
    return save.getMinY();
}

// The sheet takes the box's width less the offset on both sides and keeps the paper's proportions:
// a box 660 wide with an offset of 30 gives a sheet 600 wide. The scale is screen points per paper
// point. If the offsets use up the width, the scale is 0 and createPage draws nothing.
void SiteEvaluationPreview::addPageArea(const Rect& box, const Vec2& pageOffset) {
    constexpr float SCROLL_BAR_WIDTH = 4;

    const float width = std::max(box.size.width - 2 * pageOffset.x, 0.0f);
    const double scale = static_cast<double>(width) / page::WIDTH;
    LayerColor* sheet = LayerColor::create(Color4B::WHITE, width, width * page::HEIGHT / page::WIDTH);
    sheet->setPosition(pageOffset);
    createPage(sheet, scale);

    ui::ScrollView* view = createVerticalScrollView();
    view->setContentSize(box.size);
    view->setPosition(box.origin);
    view->addChild(sheet);
    // The offset counts twice, since the sheet starts one offset in and needs the same margin at
    // its far edges.
    setScrolledContentSize(view, sheet->getContentSize() + Size(pageOffset * 2));
    setScrollingEnabled(view, true);
    view->setScrollBarWidth(SCROLL_BAR_WIDTH);
    view->setScrollBarColor(Color3B::WHITE);
    addChild(view, ORDER_PAGE);

    LayerColor* backing = LayerColor::create(Color4B::GRAY, box.size.width, box.size.height);
    backing->setPosition(box.origin);
    addChild(backing, ORDER_BACKING);

    DrawNode* outline = DrawNode::create(2);
    outline->drawRect(box.origin, Vec2(box.getMaxX(), box.getMaxY()), Color4F::GRAY);
    addChild(outline, ORDER_OUTLINE);
}

// Buttons

bool SiteEvaluationPreview::_saveToPdf(std::string path) {
    return writeReportPdf(_siteInfo, path);
}

// Shared by save and email. On failure the user has already been told, so the callers just return
// and the preview stays open.
bool SiteEvaluationPreview::saveOrAlert() {
    const bool saved = _saveToPdf(_siteInfo.pdfPath);
    if (!saved)
        AlertViewLayer::showNotice("SITE_EVALUATION_FAIL_ALERT_TITLE", "SITE_EVALUATION_FAIL_ALERT_MSG");
    return saved;
}

void SiteEvaluationPreview::save() {
    if (!saveOrAlert())
        return;
    log("%s", _siteInfo.pdfPath.c_str());
    // The file name is put into the message's text; it brings its own leading blank.
    AlertViewLayer::showNotice("SITE_EVALUATION_SUCCESS_ALERT_TITLE", "SITE_EVALUATION_SUCCESS_ALERT_MSG",
                               {_siteInfo.fileName});
    close();
}

// Writes the PDF to its usual path, then reads it back whole, as sendEmail takes bytes. The data
// must live until that call returns. If sending fails, the preview stays open and the written file
// is left where it is.
void SiteEvaluationPreview::email() {
    if (!saveOrAlert())
        return;
    const Data pdf = FileUtils::getInstance()->getDataFromFile(_siteInfo.pdfPath);
    if (Application::getInstance()->sendEmail("", "Skarvo", "", pdf.getBytes(),
                                              static_cast<unsigned>(pdf.getSize()), "application/pdf",
                                              _siteInfo.fileName))
        close();
    else
        AlertViewLayer::showNotice("EMAIL_FAIL_ALERT_TITLE", "EMAIL_FAIL_ALERT_MSG");
}

// Leaves the parent before telling the main scene, and still passes itself on. The caller must
// therefore hold a reference, as the button wrapper in addButtons does; without it the object
// could be gone after the first line. There may be no main scene to tell.
void SiteEvaluationPreview::close() {
    removeFromParent();
    if (MainScene* scene = program::getMainScene())
        scene->siteEvalPreviewDidExit(this);
}
