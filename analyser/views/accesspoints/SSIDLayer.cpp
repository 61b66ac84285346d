/*
 * Draws the outlines and names of access points over the spectrum plot and lets the user tap one
 * to measure it. While the layer is visible, visit() rebuilds _accessPointDisplays from the shared
 * access points, and both drawing and touch handling read from it. A touch copies what it hits
 * into _touchedAccessPointDisplays: one hit leads to an alert, several to a picker, and the answer
 * writes the choice to ssidMeasureState in the shared state. That choice in turn colours the
 * outlines at the next visit.
 */
#include "analyser/views/accesspoints/SSIDLayer.h"

#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/state/ColorMap.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"
#include "analyser/views/plot/TouchListening.h"
#include "analyser/views/plot/TouchReach.h"
#include "engine/events/Touch.h"
#include "engine/scene/DrawNode.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <cmath>
#include <functional>

using namespace engine;

namespace {

constexpr std::array<float, 4> FONT_SIZES{10, 12, 15, 13}; // by screen type
constexpr unsigned ELLIPSE_SEGMENTS = 40;
constexpr std::size_t MOST_OUTLINES = 200;
constexpr int ALERT_OK = 0;

Color4B getOutlineColor(const AccessPoint& accessPoint) {
    static const Color4B NOT_MEASURED(96, 96, 96, 255);
    const AppState& state = *AppState::sharedInstance();
    Color4B color = accessPoint.color;
    if (state.spectrumSettings.enableSsidMeasure)
        color = accessPoint.bssid == state.misc.ssidMeasureState.bssid ? Color4B::WHITE : NOT_MEASURED;
    // Fades with the outline: an alpha of 255 at a fadeIn of 0.5 gives 127.
    color.a = static_cast<std::uint8_t>(color.a * accessPoint.fadeIn);
    return color;
}

void measure(const AccessPointDisplay& outline) {
    auto& measured = AppState::sharedInstance()->misc.ssidMeasureState;
    measured.setBssidFromRaw(outline.bssid.data());
    measured.setSSID(outline.ssid);
}

void dropWeakest(std::vector<AccessPoint*>& accessPoints) {
    if (accessPoints.size() <= MOST_OUTLINES)
        return;
    const auto getLevel = [](const AccessPoint* accessPoint) {
        // NaN counts as weakest, since comparing with it would break the ordering that
        // nth_element() relies on.
        return std::isnan(accessPoint->rssi) ? -INFINITY : accessPoint->rssi;
    };
    // Splits the list at the 200th place without sorting either side, which is enough to cut off
    // the rest.
    std::ranges::nth_element(accessPoints, accessPoints.begin() + MOST_OUTLINES, std::greater(), getLevel);
    accessPoints.resize(MOST_OUTLINES);
}

} // namespace

SSIDLayer::SSIDLayer() = default;

SSIDLayer* SSIDLayer::create() {
    auto* layer = new SSIDLayer;
    return finishCreate(layer, layer->init());
}

bool SSIDLayer::init() {
    _drawNode = DrawNode::create(2);
    if (!ClippedLayer::init() || !_drawNode)
        return false;
    addChild(_drawNode);
    scheduleUpdate();
    listenToTouches(*this)->setSwallowTouches(true);
    return true;
}

SSIDLayer::~SSIDLayer() = default;

// Alert and picker hold this layer as their delegate, so they have to let go before it leaves the
// scene.
void SSIDLayer::onExit() {
    closeAlertAndPicker();
    ClippedLayer::onExit();
}

void SSIDLayer::update(float dt) {
    ClippedLayer::update(dt);
    _deltaTime = dt;
}

// Drawing

void SSIDLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    // Colours and _accessPointDisplays are filled in step, so one index serves both. On an
    // unusable plot both are empty, and the old labels are removed below.
    const std::vector<Color4B> colors = animateOutlines();
    _drawNode->clear();
    std::int64_t labels = 0;
    for (std::size_t index = 0; index < colors.size(); ++index) {
        drawOutline(_accessPointDisplays[index], colors[index]);
        // A hidden network gets an outline but no label, so the two counts drift apart: with the
        // second of three hidden, labels 0 and 1 belong to outlines 0 and 2.
        if (!_accessPointDisplays[index].ssid.empty() && placeLabel(labels, index, colors[index]))
            ++labels;
    }
    removeLabelsFrom(labels);
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

void SSIDLayer::clearDrawings() {
    _drawNode->clear();
    removeLabelsFrom(0);
}

void SSIDLayer::removeLabelsFrom(std::int64_t index) {
    for (; _ssidLabels.size() > index; _ssidLabels.popBack())
        _ssidLabels.back()->removeFromParentAndCleanup(true);
}

std::vector<Color4B> SSIDLayer::animateOutlines() {
    AppState& state = *AppState::sharedInstance();
    const LevelAxis axis{state.misc.rssiLimitLow, state.misc.rssiLimitHigh, _contentSize.height};
    _accessPointDisplays.clear();
    std::vector<Color4B> colors;
    if (!axis.isUsable() || !isUsableSize(_contentSize))
        return colors;

    // Held for the whole loop, which reads and animates the shared access points through plain
    // pointers.
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    std::vector<AccessPoint*> shown;
    std::ranges::copy_if(
        state.accessPoints, std::back_inserter(shown), [this](const AccessPoint* accessPoint) {
            return (accessPoint->band == AccessPointBand::Band2p4GHz && _shouldRender2_4GHz) ||
                   (accessPoint->band == AccessPointBand::Band5GHz && _shouldRender5GHz);
        });
    dropWeakest(shown);
    for (AccessPoint* accessPoint : shown) {
        animateOutline(*accessPoint, _deltaTime);
        // An access point without an outline adds to neither list, which keeps their indices
        // equal.
        if (auto outline = AccessPointDisplay::of(*accessPoint, _contentSize.width, axis)) {
            _accessPointDisplays.push_back(std::move(*outline));
            colors.push_back(getOutlineColor(*accessPoint));
        }
    }
    return colors;
}

void SSIDLayer::drawOutline(const AccessPointDisplay& outline, const Color4B& color) {
    const float base = outline.baseWidth / 2, top = outline.topWidth / 2, x = outline.center.x;
    if (outline.isEllipse) { // its lower half is clipped
        // A circle of radius base, scaled in height: with a base of 100 and a height of 60 the
        // factor is 0.6.
        _drawNode->drawCircle(outline.center, base, 0, ELLIPSE_SEGMENTS, false, 1, outline.height / base,
                              Color4F(color));
        return;
    }
    const Vec2 corners[] = {
        {x - base, 0}, {x - top, outline.height}, {x + top, outline.height}, {x + base, 0}};
    // Left open, so that no line is drawn along the base.
    _drawNode->drawPoly(corners, std::size(corners), false, Color4F(color));
}

bool SSIDLayer::placeLabel(std::int64_t labelIndex, std::size_t outlineIndex, const Color4B& color) {
    // The caller raises labelIndex by one at most, so it never passes the size and one new label
    // is enough. If that cannot be made, the same index is tried again for the next named outline.
    if (labelIndex == _ssidLabels.size()) {
        Label* label = Label::createWithTTF("", AppState::FONT_REGULAR, forScreenType(FONT_SIZES));
        if (!label)
            return false;
        addChild(label);
        _ssidLabels.pushBack(label);
    }
    const AccessPointDisplay& outline = _accessPointDisplays[outlineIndex];
    Label* label = _ssidLabels.at(labelIndex);
    // Leads findOutlinesAt() from the label back to its outline.
    label->setTag(static_cast<int>(outlineIndex));
    label->setString(getOneLineText(outline.ssid));
    label->setTextColor(Color4B(lightenForText(Color3B(color)), color.a));
    const float height = label->getContentSize().height;
    // The name stands on top of its outline but stays inside the plot. In a plot 300 high, a label
    // of 14 over an outline of 120 is centred at 127; over one of 295 it is held at 286 + 7 = 293.
    label->setPosition(outline.center.x, std::min(outline.height, _contentSize.height - height) + height / 2);
    return true;
}

// Choosing

bool SSIDLayer::touchBegan(Touch* touch, Event*) {
    const AppState& state = *AppState::sharedInstance();
    const Vec2 point = convertToNodeSpace(touch->getLocation());
    // Only a touch that is accepted here is swallowed; a refused one goes on to other listeners.
    if (getNumberOfRunningActions() > 0 || state.misc.touchOwnedByView ||
        !state.spectrumSettings.enableSsidMeasure || !isWithinReach(point, _contentSize))
        return false;
    // A picker that fades out lets touches through, and has yet to report its row of the touched outlines.
    if (_picker)
        return true;

    // Copied, because _accessPointDisplays is rebuilt at the next visit() while the alert or
    // picker may wait much longer for an answer.
    _touchedAccessPointDisplays = findOutlinesAt(point);
    if (_touchedAccessPointDisplays.size() > 1)
        openPicker();
    else if (_touchedAccessPointDisplays.size() == 1)
        askForConfirmation(_touchedAccessPointDisplays.front());
    return true;
}

/// A name counts before the outlines that it lies in.
std::vector<AccessPointDisplay> SSIDLayer::findOutlinesAt(const Vec2& point) const {
    std::vector<AccessPointDisplay> found;
    for (const Label* label : _ssidLabels) {
        if (label->getBoundingBox().containsPoint(point))
            found.push_back(_accessPointDisplays[label->getTag()]);
    }
    // Only a touch that misses the names gets as far as the outlines, so a tap on a name need not
    // end in the picker.
    if (found.empty())
        std::ranges::copy_if(_accessPointDisplays, std::back_inserter(found),
                             [&point](const AccessPointDisplay& outline) { return outline.contains(point); });
    return found;
}

void SSIDLayer::askForConfirmation(const AccessPointDisplay& outline) {
    if (outline.bssid == AppState::sharedInstance()->misc.ssidMeasureState.bssid)
        return;
    const std::string name = getOneLineText(outline.ssid);
    _alert = AlertViewLayer::showQuestion(
        this, "SSID_LAYER_SELECT_AP_CONFIRM_ALERT_TITLE", "SSID_LAYER_SELECT_AP_CONFIRM_ALERT_MSG",
        {"ALERTVIEW_OK"}, "ALERTVIEW_CANCEL",
        {name.empty() ? AppState::getLocalizedString("SSID_LAYER_HIDDEN_SSID") : name});
}

void SSIDLayer::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    // The alert is opened for a single hit, so the front one is meant. With no outline left on the
    // plot the answer is dropped.
    if (index == ALERT_OK && !_accessPointDisplays.empty() && !_touchedAccessPointDisplays.empty())
        measure(_touchedAccessPointDisplays.front());
    _alert = nullptr;
}

void SSIDLayer::openPicker() {
    _picker = PickerViewMenu::create();
    if (!_picker)
        return;
    _picker->setDataSource(this);
    _picker->setDelegate(this);
    _picker->setIgnoreAnchorPointForPosition(false);
    _picker->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    const Rect plot = getBoundingBox();
    MenuController::getInstance()->addMenuAtPoint(_picker, {plot.getMidX(), plot.getMidY()});
}

unsigned SSIDLayer::getNumberOfRowsPerColumn(unsigned) {
    // Row 0 is a heading, so row n stands for outline n - 1.
    return static_cast<unsigned>(_touchedAccessPointDisplays.size()) + 1;
}

std::string SSIDLayer::getStringForElement(unsigned, unsigned row) {
    if (row == 0)
        return AppState::getLocalizedString("SSID_LAYER_SELECT_AP_SECTION");
    if (row > _touchedAccessPointDisplays.size())
        return "UNKNOWN";
    const AccessPointDisplay& outline = _touchedAccessPointDisplays[row - 1];
    return getShortAccessPointName(outline.ssid, outline.bssid);
}

void SSIDLayer::pickerViewWillExit(PickerViewMenu* picker) {
    const std::vector<unsigned> rows = picker->getSelectedRows();
    // Row 2 picks the second outline, at index 1; the heading picks nothing.
    if (!rows.empty() && rows.front() > 0 && rows.front() <= _touchedAccessPointDisplays.size())
        measure(_touchedAccessPointDisplays[rows.front() - 1]);
    // From here on touchBegan() looks for outlines again.
    _picker = nullptr;
}

void SSIDLayer::closeAlertAndPicker() {
    if (_alert) {
        // Delegates are cleared before closing, here and for the picker, so that the closing does
        // not come back to alertViewLayerDidDismiss() or pickerViewWillExit().
        _alert->setDelegate(nullptr);
        _alert->dismiss(AlertViewLayer::CANCEL_INDEX);
        _alert = nullptr;
    }
    if (_picker) {
        _picker->setDataSource(nullptr);
        _picker->setDelegate(nullptr);
        _picker = nullptr;
        MenuController::getInstance()->hideAllMenus(true);
    }
}
