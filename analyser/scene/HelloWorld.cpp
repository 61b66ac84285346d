/*
 * Fills a scene with a close button, a title and a picture, placed by the visible part of the
 * window. What fails to load is logged, and init still succeeds without it. Choosing the button
 * ends the director.
 */
#include "analyser/scene/HelloWorld.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/menus/Menu.h"
#include "engine/menus/MenuItemImage.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/window/GLView.h"

using namespace engine;

namespace {

void problemLoading(const char* what) {
    log("Error while loading: %s", what);
    log("The names of resource files may need the prefix \"Resources/\".");
}

} // namespace

HelloWorld* HelloWorld::create() {
    auto* scene = new HelloWorld;
    return finishCreate(scene, scene->init());
}

bool HelloWorld::init() {
    if (!Scene::init())
        return false;
    const Rect window = _director->getOpenGLView()->getVisibleRect();

    MenuItem* close = MenuItemImage::create("CloseNormal.png", "CloseSelected.png",
                                            [this](Ref* sender) { menuCloseCallback(sender); });
    // A missing item and one with an empty image both count as a failure to load.
    const Size button = close ? close->getContentSize() : Size::ZERO;
    if (button.width > 0 && button.height > 0)
        close->setPosition(window.getMaxX() - button.width / 2, window.getMinY() + button.height / 2);
    else
        problemLoading("'CloseNormal.png' and 'CloseSelected.png'");
    Menu* menu = Menu::create(close, nullptr);
    // With the menu at the origin, the button's position can be given in the scene's coordinates.
    menu->setPosition(Vec2::ZERO);
    addChild(menu, 1);

    if (Label* title = Label::createWithTTF("Hello World", "fonts/Marker Felt.ttf", 24)) {
        // The middle of the title lies one title height below the upper edge: at a height of 30,
        // 15 remain free above it.
        title->setPosition(window.getMidX(), window.getMaxY() - title->getContentSize().height);
        addChild(title, 1);
    } else {
        problemLoading("'fonts/Marker Felt.ttf'");
    }

    if (Sprite* picture = Sprite::create("HelloWorld.png")) {
        picture->setPosition(window.getMidX(), window.getMidY());
        addChild(picture, 0);
    } else {
        problemLoading("'HelloWorld.png'");
    }
    return true;
}

void HelloWorld::menuCloseCallback(Ref*) {
    _director->end();
}
