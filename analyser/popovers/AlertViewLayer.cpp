/*
 * Shows a modal alert: a dimming layer with a spotlight, a panel and the content on top, all
 * centred on the visible screen. The static show methods turn localisation keys into texts, create
 * the alert, set its delegate and call show, which measures the texts, lays them out through
 * Content and fades everything in. A button calls dismiss with its index; that tells the delegate
 * once, fades out and removes the alert. The flag _dismissed and the parent decide whether showing
 * or dismissing still has an effect.
 */
#include "analyser/popovers/AlertViewLayer.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/director/Director.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/scrolling/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <functional>

using namespace engine;

namespace {

constexpr int Z_ORDER = 100;
constexpr std::uint8_t DIM_OPACITY = 127;
constexpr float DIM_SECONDS = 0.125f;
constexpr float FADE_SECONDS = 0.35f;
// A panel of 300 by 400 has a diagonal of 500 and so gets a spotlight of 625 by 625.
constexpr float SPOTLIGHT_PER_DIAGONAL = 1.25f;
constexpr float SIDE_MARGIN = 15;
constexpr float TOP_MARGIN = 10;
enum Tag { CONTENT_TAG = 10, SPOTLIGHT_TAG, PANEL_TAG };

struct Metrics {
    float bottomMargin;
    float titleFontSize;
    float messageFontSize;
    float buttonFontSize;
    float titleGap;
    float messageGap;
    float buttonGap;
    float buttonHeight;
};
// One entry is picked by forScreenType, so the order here has to match the one it expects.
constexpr std::array<Metrics, 4> METRICS{{
    {10, 16, 16, 14, 5, 10, 8, 30},
    {10, 14, 14, 11, 10, 10, 5, 32},
    {15, 18, 16, 16, 8, 8, 4, 32},
    {15, 18, 16, 16, 8, 8, 4, 32},
}};

/// Null for an empty text.
Label* createParagraph(const std::string& text, const std::string& fontFile, float fontSize, float width) {
    Label* label = text.empty() ? nullptr : Label::createWithTTF(text, fontFile, fontSize);
    if (label) {
        label->setHorizontalAlignment(TextHAlignment::CENTER);
        // Height 0 leaves the height open: the text wraps at the width, and the label becomes as
        // high as its lines need.
        label->setDimensions(width, 0);
        label->setOverflow(Label::Overflow::RESIZE_HEIGHT);
        label->setCascadeOpacityEnabled(true);
    }
    return label;
}

/// Title, message and buttons, one below the other. Any of them may be missing.
struct Content {
    const Metrics& metrics;
    float width;
    Label* title;
    Label* message;
    std::vector<Node*> buttons;

    // Gaps count only between elements that exist. Three buttons below a message make 2 rows,
    // which with the first entry of METRICS take 10 + 2 * 30 + 1 * 8 = 78, to which a title adds
    // its height and gap.
    float getHeightWithoutMessage() const {
        // The first two buttons share a row.
        const float rows = buttons.size() < 2 ? buttons.size() : buttons.size() - 1;
        float height = 0;
        if (title)
            height += title->getContentSize().height + (message || rows > 0 ? metrics.titleGap : 0);
        if (rows > 0)
            height += (message ? metrics.messageGap : 0) + rows * metrics.buttonHeight +
                      (rows - 1) * metrics.buttonGap;
        return height;
    }

    /// Only the message gives way to the largest height, by scrolling.
    Layer* createLayer(float maxHeight) const {
        const float fixedHeight = getHeightWithoutMessage();
        // With 120 for the fixed parts, a message of 400 and a largest height of 300, the layer is
        // 300 high and 180 of the message are visible. Without a message the limit has no effect.
        const float height =
            message ? std::min(fixedHeight + message->getContentSize().height, maxHeight) : fixedHeight;
        Layer* layer = Layer::create();
        layer->setContentSize(Size(width, height));

        // The upper edge of the next element. It runs downwards from the full height, as the
        // origin of the layer is at the bottom left.
        float y = height;
        if (title) {
            title->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
            title->setPosition(width / 2, y);
            layer->addChild(title);
            y -= title->getContentSize().height + metrics.titleGap;
        }
        if (message) {
            // The difference is negative when the fixed parts alone exceed the largest height; the
            // message then gets no room.
            const float visibleHeight = std::max(0.0f, height - fixedHeight);
            addMessage(layer, Rect(0, y - visibleHeight, width, visibleHeight));
            y -= visibleHeight + metrics.messageGap;
        }
        addButtons(layer, y);
        return layer;
    }

    void addMessage(Layer* layer, const Rect& box) const {
        ui::ScrollView* view = createVerticalScrollView();
        view->setContentSize(box.size);
        view->setPosition(box.origin);
        message->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
        view->addChild(message);
        setScrolledContentSize(view, Size(width, message->getContentSize().height));
        layer->addChild(view);
    }

    void addButtons(Layer* layer, float y) const {
        // At a width of 300 and a gap of 8, the first two buttons are 146 wide and the second
        // starts at 154. A single button, and each one from the third on, takes the full width.
        const float halfWidth = (width - metrics.buttonGap) / 2;
        for (std::size_t place = 0; place < buttons.size(); ++place) {
            const bool sharesRow = buttons.size() > 1 && place < 2;
            if (place >= 2)
                y -= metrics.buttonHeight + metrics.buttonGap;
            Node* button = buttons[place];
            button->setContentSize(Size(sharesRow ? halfWidth : width, metrics.buttonHeight));
            button->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
            button->setPosition(Vec2(place == 1 ? width - halfWidth : 0, y));
            layer->addChild(button);
        }
    }
};

} // namespace

AlertViewLayer* AlertViewLayer::create(std::string title, std::string message, std::string cancelButtonTitle,
                                       std::vector<std::string> otherButtonTitles) {
    auto* alert = new AlertViewLayer;
    return finishCreate(alert, alert->init(std::move(title), std::move(message), std::move(cancelButtonTitle),
                                           std::move(otherButtonTitles)));
}

bool AlertViewLayer::init(std::string title, std::string message, std::string cancelButtonTitle,
                          std::vector<std::string> otherButtonTitles) {
    if (!initWithColor(Color4B(0, 0, 0, DIM_OPACITY)))
        return false;
    _title = std::move(title);
    _message = std::move(message);
    _cancelButtonTitle = std::move(cancelButtonTitle);
    _otherButtonTitles = std::move(otherButtonTitles);
    swallowTouches(this, std::bind_front(&AlertViewLayer::touchBegan, this));
    swallowKeys(this);
    return true;
}

AlertViewLayer* AlertViewLayer::showNotice(const std::string& titleKey, const std::string& messageKey,
                                           std::initializer_list<FormatArgument> values) {
    return showQuestion(nullptr, titleKey, messageKey, {"ALERTVIEW_OK"}, "", values);
}

AlertViewLayer* AlertViewLayer::showQuestion(AlertViewDelegate* delegate, const std::string& titleKey,
                                             const std::string& messageKey,
                                             std::vector<std::string> buttonKeys,
                                             const std::string& cancelKey,
                                             std::initializer_list<FormatArgument> values) {
    const auto localize = AppState::getLocalizedString;
    // The vector is this method's own copy, so the keys can be replaced by their texts in place.
    std::ranges::transform(buttonKeys, buttonKeys.begin(), localize);
    AlertViewLayer* alert = create(localize(titleKey), formatText(localize(messageKey), values),
                                   localize(cancelKey), std::move(buttonKeys));
    alert->setDelegate(delegate);
    alert->show();
    return alert;
}

void AlertViewLayer::showRefusal(AlertViewDelegate* delegate, const std::string& titleKey,
                                 const std::string& messageKey,
                                 std::initializer_list<FormatArgument> values) {
    showQuestion(delegate, titleKey, messageKey, {"ALERTVIEW_OK"}, "ALERTVIEW_CANCEL", values);
}

// Claiming every touch, even one beside the panel, is what makes the alert modal.
bool AlertViewLayer::touchBegan(Touch*, Event*) {
    return true;
}

void AlertViewLayer::show() {
    Scene* scene = _director->getRunningScene();
    // An alert is shown only once: not while it has a parent, and not again after its dismissal.
    // Without a running scene nothing is shown, and the delegate is not told.
    if (_parent || _dismissed || !scene)
        return;

    const Metrics& metrics = forScreenType(METRICS);
    const Size margins(2 * SIDE_MARGIN, TOP_MARGIN + metrics.bottomMargin);
    // The width for the screen type is that of the whole panel, so the margins are taken off for
    // the texts and added again in panelSize.
    const float width = widthForScreenType(0.5f, 0.4f, 0.3f, 384) - margins.width;
    const Content content{metrics, width,
                          createParagraph(_title, AppState::FONT_BOLD, metrics.titleFontSize, width),
                          createParagraph(_message, AppState::FONT_REGULAR, metrics.messageFontSize, width),
                          createButtons(metrics.buttonFontSize)};
    Layer* contentLayer =
        content.createLayer(std::max(0.0f, _director->getVisibleSize().height - margins.height));
    const Size panelSize = contentLayer->getContentSize() + margins;

    auto* spotlight = ui::ImageView::create("AlertViewSpotlight.png");
    // Lets the image take the size it is given below instead of that of its texture.
    spotlight->ignoreContentAdaptWithSize(false);
    const float spotlightSide = SPOTLIGHT_PER_DIAGONAL * std::hypot(panelSize.width, panelSize.height);
    fadeInCentered(spotlight, Size(spotlightSide, spotlightSide), SPOTLIGHT_TAG);
    fadeInCentered(createNineSliceImage("AlertViewBackground.png"), panelSize, PANEL_TAG);
    // All three children have z order 0 and are drawn in the order they were added, so the content
    // has to come last.
    fadeInCentered(contentLayer, contentLayer->getContentSize(), CONTENT_TAG);

    setOpacity(0);
    scene->addChild(this, Z_ORDER);
    // FadeTo stops at DIM_OPACITY, where FadeIn would go on to full black.
    runAction(FadeTo::create(DIM_SECONDS, DIM_OPACITY));
}

std::vector<Node*> AlertViewLayer::createButtons(float fontSize) {
    std::vector<Node*> buttons;
    const auto add = [&](const std::string& imageStem, const std::string& title, int index) {
        ui::Button* button = createNineSliceButton(imageStem, title, AppState::FONT_REGULAR, fontSize);
        button->setTitleColor(Color3B::WHITE);
        button->setTag(index);
        onRelease(button, [this, index] { dismiss(index); });
        buttons.push_back(button);
    };
    // The cancel button comes first but answers CANCEL_INDEX, while the others count from 0. Place
    // and answer therefore differ: next to a cancel button, answer 0 belongs to the button at
    // place 1.
    if (!_cancelButtonTitle.empty())
        add("Button", _cancelButtonTitle, CANCEL_INDEX);
    int index = 0;
    for (const std::string& title : _otherButtonTitles)
        add("AlertButton", title, index++);
    return buttons;
}

void AlertViewLayer::fadeInCentered(Node* node, Size size, int tag) {
    const Size visible = _director->getVisibleSize();
    node->setContentSize(size);
    // A layer ignores its anchor point by default, so the content would otherwise be placed by its
    // lower left corner.
    node->setIgnoreAnchorPointForPosition(false);
    node->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    node->setPosition(_director->getVisibleOrigin() + Vec2(visible.width / 2, visible.height / 2));
    node->setCascadeOpacityEnabled(true);
    node->setOpacity(0);
    addChild(node, 0, tag);
    node->runAction(FadeIn::create(FADE_SECONDS));
}

void AlertViewLayer::dismiss(int index) {
    // The flag is set before the delegate is told, so a second press during the fade, or a call
    // from the delegate itself, does nothing.
    if (std::exchange(_dismissed, true))
        return;

    const Held<AlertViewLayer> held(this); // the delegate may let go of it
    if (_delegate)
        _delegate->alertViewLayerDidDismiss(this, index);
    _delegate = nullptr;

    // The delegate may have taken the alert off the scene already. If not, the children fade in
    // the same time as the dimming layer, which then removes itself.
    if (_parent) {
        for (Node* child : _children)
            child->runAction(FadeOut::create(FADE_SECONDS));
        runAction(Sequence::create(FadeOut::create(FADE_SECONDS), RemoveSelf::create(), nullptr));
    }
}

// An alert that is removed without dismiss ends here as well, and its delegate then gets no
// answer.
void AlertViewLayer::cleanup() {
    LayerColor::cleanup();
    // The scene, which holds the alert, may be its delegate.
    _delegate = nullptr;
}
