/*
 * Shows a message on a panel in the middle of the window, over a dark, translucent backdrop, and
 * swallows touches and keys. The size set from outside goes to the backdrop alone, while panel and
 * message follow the visible window; layOut does both, on entering and on later changes of size.
 */
#include "analyser/scene/ConnectionPopoverLayer.h"

#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/ImageView.h"

using engine::Size;

ConnectionPopoverLayer* ConnectionPopoverLayer::create() {
    auto* layer = new ConnectionPopoverLayer;
    return engine::finishCreate(layer, layer->init());
}

bool ConnectionPopoverLayer::init() {
    const float fontSize =
        AppState::sharedInstance()->misc.screenType == MiscellaneousSettingsAndInfo::SCREEN_0 ? 20 : 24;
    _message = engine::Label::createWithTTF(AppState::getLocalizedString("CONNECTING_TO_ACCESSORY_MSG"),
                                            AppState::FONT_REGULAR, fontSize, Size::ZERO,
                                            engine::TextHAlignment::CENTER);
    if (!_message || !Layer::init())
        return false;
    // Without this, fading the layer would leave its children fully visible.
    setCascadeOpacityEnabled(true);

    auto* panel = engine::ui::ImageView::create("ConnectionPopoverBackground.png");
    panel->setScale9Enabled(true);
    // The margin is half a font size on each side: a text of 200 by 24 in size 24 gets a panel of
    // 224 by 48.
    panel->setContentSize(_message->getContentSize() + Size(fontSize, fontSize));
    _panel = panel;
    _backdrop = engine::LayerColor::create({25, 25, 25, 217});
    addChild(_backdrop, -1);
    addChild(_panel, 1);
    addChild(_message, 10);

    // It listens only while it stands in the scene.
    swallowTouches(this, std::bind_front(&ConnectionPopoverLayer::touchBegan, this));
    swallowKeys(this);
    return true;
}

void ConnectionPopoverLayer::setContentSize(const Size& size) {
    Layer::setContentSize(size);
    // The size may be set before init has made the children that layOut uses.
    if (_backdrop)
        layOut();
}

void ConnectionPopoverLayer::onEnter() {
    Layer::onEnter();
    // The window may have changed while the layer was out of the scene.
    layOut();
}

void ConnectionPopoverLayer::layOut() {
    const Size window = _director->getVisibleSize();
    const engine::Vec2 centre = _director->getVisibleOrigin() + engine::Vec2(window.width, window.height) / 2;
    _backdrop->setContentSize(getContentSize());
    _panel->setPosition(centre);
    _message->setPosition(centre);
}
