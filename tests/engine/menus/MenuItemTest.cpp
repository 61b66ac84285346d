/*
 * Drives menu items in two ways. MenuItemTest puts an item into a running scene, sends touches at
 * it and lets time pass, to check zoom, colour, enabling and toggling. MenuItemLookTest needs no
 * scene: it writes small pictures to a temporary folder, builds items from them and compares the
 * pixels they paint, one letter for each. Both lean on the autorelease pool for items that no
 * parent holds.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/menus/Menu.h"
#include "engine/menus/MenuItemAtlasFont.h"
#include "engine/menus/MenuItemFont.h"
#include "engine/menus/MenuItemImage.h"
#include "engine/menus/MenuItemToggle.h"
#include "engine/scene/Scene.h"
#include "engine/sprites/SpriteFrame.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

/// Items under the finger, in a running scene.
class MenuItemTest : public testing::Test {
protected:
    const Vec2 ON_ITEM{480, 320};
    const Vec2 BESIDE{10, 10};

    // Wraps the item in a menu and a scene of its own. The frame lets the scene start, so that the
    // touches that follow can reach the item.
    template <class Item>
    Item* shown(Item* item) {
        Scene* scene = Scene::create();
        scene->addChild(Menu::createWithItem(item));
        director->runWithScene(scene);
        director.frame();
        return item;
    }

    /// An action takes its first step at the time 0.
    void letPass(float seconds) {
        director.frame(0);
        director.frame(seconds);
    }

    // A bare node with a size serves as the label, so these tests depend on no font.
    static MenuItemLabel* labelItem(const Size& size) {
        Node* label = Node::create();
        label->setContentSize(size);
        return MenuItemLabel::create(label);
    }

    HeadlessDirector director;
};

TEST_F(MenuItemTest, ALabelZoomsWhilePressedAndNeverGathersScale) {
    MenuItemLabel* item = shown(labelItem({100, 40}));
    item->setScale(2);
    touches::press(ON_ITEM);
    letPass(0.15f);
    // The zoom is 1.2 times the scale set before the press, so 2 becomes 2.4.
    EXPECT_FLOAT_EQ(item->getScale(), 2.4f);

    touches::move(BESIDE);
    letPass(0.05f);
    // The way back from 2.4 to 2 is half done after 0.05 seconds.
    EXPECT_FLOAT_EQ(item->getScale(), 2.2f);
    touches::move(ON_ITEM);
    letPass(0.15f);
    // The second press starts in mid-zoom but still aims at 2.4. Taking the current 2.2 as the
    // base would give 2.64, and the scale would creep up with every touch.
    EXPECT_FLOAT_EQ(item->getScale(), 2.4f);

    touches::release(ON_ITEM);
    // Release puts the scale back at once, with no action left to finish it.
    EXPECT_EQ(item->getScale(), 2);
    EXPECT_EQ(item->getNumberOfRunningActions(), 0);
}

TEST_F(MenuItemTest, ADisabledLabelIsGreyAndDeaf) {
    MenuItemLabel* item = shown(labelItem({100, 40}));
    item->setCallback([](Ref*) { ADD_FAILURE(); });
    item->setColor({10, 20, 30});
    item->setEnabled(false);
    // The repeated call must not store the grey as the colour to go back to; enabling below has to
    // bring back (10, 20, 30).
    item->setEnabled(false);
    EXPECT_EQ(item->getLabel()->getDisplayedColor(), Color3B(126, 126, 126));
    // Called directly, these bypass the menu's own check, so the item itself has to refuse them.
    item->selected();
    item->activate();
    EXPECT_EQ(item->getNumberOfRunningActions(), 0);

    item->setEnabled(true);
    EXPECT_EQ(item->getLabel()->getDisplayedColor(), Color3B(10, 20, 30));
}

TEST_F(MenuItemTest, ANewLabelTakesThePlaceOfTheOld) {
    MenuItemLabel* item = labelItem({100, 40});
    Node* label = Node::create();
    label->setContentSize({30, 20});
    item->setLabel(label);
    // Setting the current label again must neither remove it nor add it twice.
    item->setLabel(label);
    item->setPosition(100, 50);
    EXPECT_EQ(item->getChildrenCount(), 1);
    EXPECT_EQ(label->getParent(), item);
    // The size follows the label and the anchor is the centre: 100 - 15 = 85 and 50 - 10 = 40.
    EXPECT_TRUE(item->rect().equals({85, 40, 30, 20}));
}

TEST_F(MenuItemTest, AToggleGoesRoundAndItsCallbackSeesTheNewItem) {
    MenuItem* items[] = {labelItem({100, 40}), labelItem({60, 20}), labelItem({80, 30})};
    std::vector<Node*> seen;
    const auto note = [&](Ref* toggle) {
        seen.push_back(static_cast<MenuItemToggle*>(toggle)->getSelectedItem());
    };
    auto* toggle = shown(MenuItemToggle::createWithCallback(note, items[0], items[1], items[2], nullptr));

    touches::press(ON_ITEM);
    EXPECT_TRUE(items[0]->isSelected());
    touches::release(ON_ITEM);
    EXPECT_FALSE(items[0]->isSelected());
    // Only the chosen sub-item is a child of the toggle; the others are kept outside the scene.
    EXPECT_EQ(toggle->getChildrenCount(), 1);
    EXPECT_TRUE(items[1]->isRunning());
    // The new sub-item fills the toggle exactly, so its rectangle starts at the toggle's origin.
    EXPECT_TRUE(items[1]->rect().equals({Vec2::ZERO, toggle->getContentSize()}));

    touches::click(ON_ITEM);
    touches::click(ON_ITEM);
    toggle->setEnabled(false);
    toggle->activate();
    // The index moves before the callback runs, so the first click reports items[1] and the third
    // wraps round to items[0]. The disabled toggle adds no fourth entry.
    EXPECT_THAT(seen, ElementsAre(items[1], items[2], items[0]));
    // Disabling reaches the hidden sub-items as well as the one on show.
    EXPECT_FALSE(items[2]->isEnabled());

    // A sub-item that is hidden keeps the zoom that it was left with, until the toggle is cleaned up.
    toggle->cleanup();
    EXPECT_EQ(items[2]->getNumberOfRunningActions(), 0);
}

TEST_F(MenuItemTest, AToggleThatShowsNothingStillCallsBack) {
    int clicks = 0;
    MenuItemToggle* toggle = shown(MenuItemToggle::create());
    toggle->setCallback([&](Ref*) { ++clicks; });
    // With no sub-item to take a size from, the toggle needs one by hand or the click would miss
    // it.
    toggle->setContentSize({50, 50});
    touches::click(ON_ITEM);
    EXPECT_EQ(toggle->getSelectedIndex(), MenuItemToggle::NO_INDEX);

    toggle->addSubItem(labelItem({100, 40}));
    toggle->addSubItem(labelItem({100, 40}));
    // Adding sub-items selects none of them; the first click after that goes to index 0.
    touches::click(ON_ITEM);
    EXPECT_EQ(toggle->getSelectedIndex(), 0u);
    EXPECT_EQ(clicks, 2);
}

/// Items by what they draw.
class MenuItemLookTest : public testing::Test {
protected:
    // Autoreleased items go first, while the director still exists. end() takes effect in the
    // mainLoop() call after it.
    ~MenuItemLookTest() override {
        PoolManager::getInstance()->getCurrentPool()->clear();
        Director::getInstance()->end();
        Director::getInstance()->mainLoop();
    }

    std::string picture(const std::string& name, const PixelArt& art) {
        savePicture(art, folder.path(name));
        return folder.path(name);
    }

    // Anchoring at the corner makes the item paint from the left edge of the 3 by 1 canvas; a dot
    // is a pixel left empty.
    static PixelArt look(MenuItem* item) {
        item->setAnchorPoint(Vec2::ZERO);
        return paint(*item, 3, 1);
    }

    TemporaryFolder folder;
};

TEST_F(MenuItemLookTest, AnImageItemShowsThePictureOfItsStateOrElseTheNormalOne) {
    const std::string normal = picture("normal.png", {"RR"});
    struct Case {
        MenuItem* item;
        std::string pressed, disabled;
    };
    // The three pictures differ in width, so a leftover from another state would show up as an
    // extra pixel. The size stays that of the normal picture. The second item has a pressed
    // picture that cannot be loaded and no disabled one, and falls back to the normal picture for
    // both.
    const Case cases[] = {
        {MenuItemImage::create(normal, picture("pressed.png", {"G"}), picture("off.png", {"BBB"})), "G..",
         "BBB"},
        {MenuItemImage::create(normal, folder.path("missing.png")), "RR.", "RR."},
    };
    for (const auto& [item, pressed, disabled] : cases) {
        EXPECT_TRUE(item->getContentSize().equals({2, 1}));
        EXPECT_THAT(look(item), ElementsAre("RR."));
        item->selected();
        EXPECT_THAT(look(item), ElementsAre(pressed));
        item->unselected();
        EXPECT_THAT(look(item), ElementsAre("RR."));
        item->setEnabled(false);
        EXPECT_THAT(look(item), ElementsAre(disabled));
        item->setEnabled(true);
        EXPECT_THAT(look(item), ElementsAre("RR."));
    }
}

TEST_F(MenuItemLookTest, ImagesAreReplacedButNeverAddedTwice) {
    Texture2D* texture = textureFrom({"CMY"});
    const auto frame = [&](float x) { return SpriteFrame::createWithTexture(texture, {x, 0, 1, 1}); };
    MenuItemImage* item = MenuItemImage::create(picture("old.png", {"RRR"}), "");
    item->setNormalSpriteFrame(frame(0));
    item->setSelectedSpriteFrame(frame(1));
    item->setDisabledSpriteFrame(frame(2));
    item->setSelectedImage(item->getSelectedImage());
    // The normal image already belongs to the item, so it is not taken as the selected one too:
    // the pressed look below is still M.
    item->setSelectedImage(item->getNormalImage());
    item->setDisabledImage(item->getDisabledImage());

    EXPECT_THAT(look(item), ElementsAre("C.."));
    item->selected();
    EXPECT_THAT(look(item), ElementsAre("M.."));
    // Disabling while selected must hide the selected picture, or M would remain.
    item->setEnabled(false);
    EXPECT_THAT(look(item), ElementsAre("Y.."));
}

TEST_F(MenuItemLookTest, AnAtlasItemSpellsItsTextAndIsEmptyWithoutItsPicture) {
    // The map starts at '0' with glyphs one pixel wide, so '0' is R, '1' is G and '2' is B; "20"
    // reads BR.
    MenuItemAtlasFont* item = MenuItemAtlasFont::create("20", picture("digits.png", {"RGB"}), 1, 1, '0');
    EXPECT_THAT(look(item), ElementsAre("BR."));
    item->setString("112");
    EXPECT_EQ(item->getString(), "112");
    EXPECT_TRUE(item->getContentSize().equals({3, 1}));
    EXPECT_THAT(look(item), ElementsAre("GGB"));

    // A missing picture still yields an item, but one that draws nothing.
    MenuItemAtlasFont* empty = MenuItemAtlasFont::create("20", folder.path("missing.png"), 1, 1, '0');
    EXPECT_THAT(look(empty), ElementsAre("..."));
}

TEST_F(MenuItemLookTest, AFontItemKeepsTheFontThatItWasMadeWith) {
    MenuItemFont* early = MenuItemFont::create("Start");
    MenuItemFont::setFontName("Monospace");
    MenuItemFont::setFontSize(20);
    MenuItemFont* late = MenuItemFont::create("Start");
    // The name and size are shared defaults for items made later, so they are put back for the
    // tests that follow.
    MenuItemFont::setFontName(early->getFontNameObj());
    MenuItemFont::setFontSize(early->getFontSizeObj());

    EXPECT_EQ(early->getFontNameObj(), "Marker Felt");
    EXPECT_EQ(early->getFontSizeObj(), 32);
    EXPECT_GT(early->getContentSize().height, late->getContentSize().height);

    early->setFontSizeObj(20);
    early->setFontNameObj("Monospace");
    // Changing an item's own font measures its text again, so equal settings give equal sizes.
    EXPECT_TRUE(early->getContentSize().equals(late->getContentSize()));
}

} // namespace
