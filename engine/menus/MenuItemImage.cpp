/*
 * Turns file names and sprite frames into the sprites that MenuItemSprite shows for the normal,
 * selected and disabled states. The create() functions lead to initWithNormalImage(), which loads
 * the files and hands the results to the base class. The frame setters each replace one image
 * afterwards.
 */
#include "engine/menus/MenuItemImage.h"

#include "engine/sprites/Sprite.h"

namespace engine {

MenuItemImage* MenuItemImage::create() {
    auto* item = new MenuItemImage;
    return finishCreate(item, item->init());
}

MenuItemImage* MenuItemImage::create(const std::string& normal, const std::string& selected,
                                     const MenuCallback& callback) {
    // The empty name means no disabled image; as a fourth argument it also picks the longer
    // overload, not this one again.
    return create(normal, selected, "", callback);
}

MenuItemImage* MenuItemImage::create(const std::string& normal, const std::string& selected,
                                     const std::string& disabled, const MenuCallback& callback) {
    auto* item = new MenuItemImage;
    return finishCreate(item, item->initWithNormalImage(normal, selected, disabled, callback));
}

// Starts with no images and no callback, so both have to be set afterwards.
bool MenuItemImage::init() {
    return initWithNormalImage("", "", "", nullptr);
}

bool MenuItemImage::initWithNormalImage(const std::string& normal, const std::string& selected,
                                        const std::string& disabled, const MenuCallback& callback) {
    // An empty name skips Sprite::create() and passes null on, as a failed load does.
    const auto load = [](const std::string& file) { return file.empty() ? nullptr : Sprite::create(file); };
    return initWithNormalSprite(load(normal), load(selected), load(disabled), callback);
}

// Wraps the frame in a new sprite and leaves the other two images as they are.
void MenuItemImage::setNormalSpriteFrame(SpriteFrame* frame) {
    setNormalImage(Sprite::createWithSpriteFrame(frame));
}

void MenuItemImage::setSelectedSpriteFrame(SpriteFrame* frame) {
    setSelectedImage(Sprite::createWithSpriteFrame(frame));
}

void MenuItemImage::setDisabledSpriteFrame(SpriteFrame* frame) {
    setDisabledImage(Sprite::createWithSpriteFrame(frame));
}

} // namespace engine
