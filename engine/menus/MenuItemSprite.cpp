/*
 * Keeps up to three child nodes and makes at most one of them visible at a time. Every setter goes
 * through replaceImage, which swaps the child and then works out again what is seen from the
 * enabled flag. A press shows the selected image directly, and the release goes back through
 * updateImagesVisibility.
 */
#include "engine/menus/MenuItemSprite.h"

namespace engine {

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, Node* disabled,
                                       const MenuCallback& callback) {
    auto* item = new MenuItemSprite;
    return finishCreate(item, item->initWithNormalSprite(normal, selected, disabled, callback));
}

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, const MenuCallback& callback) {
    return create(normal, selected, nullptr, callback);
}

bool MenuItemSprite::initWithNormalSprite(Node* normal, Node* selected, Node* disabled,
                                          const MenuCallback& callback) {
    initWithCallback(callback);
    // The normal image goes first, because replaceImage compares the other two with it: a node
    // passed as both normal and selected is added once, and the selected slot stays null.
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return true;
}

void MenuItemSprite::setNormalImage(Node* image) {
    // Null takes the old image away but leaves the item the size it had.
    if (replaceImage(_normalImage, image) && image)
        setContentSize(image->getContentSize());
}

bool MenuItemSprite::replaceImage(Node*& slot, Node* image) {
    if (image == slot || image == _normalImage)
        return false;
    if (image) {
        addChild(image);
        image->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    }
    if (slot)
        removeChild(slot, true);
    slot = image;
    updateImagesVisibility();
    return true;
}

void MenuItemSprite::selected() {
    MenuItem::selected();
    if (_normalImage)
        showOnly(_selectedImage ? _selectedImage : _normalImage);
}

void MenuItemSprite::unselected() {
    MenuItem::unselected();
    updateImagesVisibility();
}

void MenuItemSprite::setEnabled(bool enabled) {
    if (enabled == _enabled)
        return;
    // The base class goes first, since updateImagesVisibility reads the flag.
    MenuItem::setEnabled(enabled);
    updateImagesVisibility();
}

void MenuItemSprite::updateImagesVisibility() {
    showOnly(!_enabled && _disabledImage ? _disabledImage : _normalImage);
}

void MenuItemSprite::showOnly(const Node* shown) {
    for (Node* image : {_normalImage, _selectedImage, _disabledImage})
        if (image)
            image->setVisible(image == shown);
}

} // namespace engine
