/*
 * Checks animations made of sprite frames, and the cache that reads them from property lists.
 * Every column of the test texture is one pixel wide, so the x of the sprite's texture rectangle
 * tells which frame is shown. The first group of tests plays animations through finish() or sets
 * times directly with shownAt(). The second builds property lists from small text helpers, writes
 * them to a temporary folder, has the cache read them, and looks at the resulting animations and
 * the collected log lines.
 */
#include "engine/actions/Animation.h"

#include "engine/actions/Animate.h"
#include "engine/actions/AnimationCache.h"
#include "engine/actions/InstantActions.h"
#include "engine/base/Log.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteFrameCache.h"
#include "tests/engine/actions/ActionFixture.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Lets a test write a Vector in place. T is deduced from the pointers, so they must share one
// type.
template <class T>
Vector<T*> list(std::initializer_list<T*> objects) {
    Vector<T*> result;
    for (T* object : objects)
        result.pushBack(object);
    return result;
}

/// A sprite that shows one column of a texture at a time, at first the last.
class AnimationTest : public ActionFixture {
protected:
    // The sprite is ready here, since members are initialised before the body runs. Adopting it
    // replaces the plain node, so finish() plays on the sprite.
    AnimationTest() { adopt(sprite); }

    SpriteFrame* column(float x) { return SpriteFrame::createWithTexture(texture, {x, 0, 1, 1}); }
    // The time shown is units times the animation's delay per unit. User info is what makes a
    // frame announce itself.
    AnimationFrame* frame(float x, float units, const ValueMap& userInfo = {}) {
        return AnimationFrame::create(column(x), units, userInfo);
    }
    // Columns are told apart by x alone, so this also works for frames from another texture.
    int shown() const { return static_cast<int>(sprite->getTextureRect().origin.x); }
    // Works without the manager and takes shares of the whole duration, loops included. Columns
    // are noted before stop(), which may give the old frame back.
    std::vector<int> shownAt(std::initializer_list<float> times, Animate* animate) {
        std::vector<int> columns;
        animate->startWithTarget(sprite);
        for (const float t : times) {
            animate->update(t);
            columns.push_back(shown());
        }
        animate->stop();
        return columns;
    }

    // Must stay declared before the sprite, whose initialiser uses it.
    Texture2D* texture = textureFrom({"RGBCMYWK"});
    // No test has a frame with column 7, so a sprite that was never changed is easy to tell.
    Sprite* sprite = Sprite::createWithTexture(texture, {7, 0, 1, 1});
};

TEST_F(AnimationTest, ShowsEachFrameForItsTime) {
    // Four units of 0.1 make 0.4 seconds, and the frames change at 1/4 and 3/4 of it. So 0.2 still
    // shows column 0, 0.5 shows 1 and 0.8 shows 2. Backwards the same borders hold, as the units
    // are symmetrical.
    Animation* animation = Animation::create(list({frame(0, 1), frame(1, 2), frame(2, 1)}), 0.1f, 1);
    EXPECT_FLOAT_EQ(Animate::create(animation)->getDuration(), 0.4f);
    EXPECT_THAT(shownAt({0, 0.2f, 0.5f, 0.8f, 1}, Animate::create(animation)), ElementsAre(0, 0, 1, 2, 2));
    EXPECT_THAT(shownAt({0, 0.2f, 0.5f, 0.8f, 1}, Animate::create(animation)->reverse()),
                ElementsAre(2, 2, 1, 0, 0));

    // Each loop now takes half of the time: 0.55 is a tenth into the second loop, which is column
    // 0 again, and 0.7 is 0.4 into it, which is column 1. The clone must take the loops over.
    animation->setLoops(2);
    Animate* twice = Animate::create(animation)->clone();
    EXPECT_FLOAT_EQ(twice->getDuration(), 0.8f);
    EXPECT_THAT(shownAt({0.25f, 0.4f, 0.55f, 0.7f, 1}, twice), ElementsAre(1, 2, 0, 1, 2));
}

TEST_F(AnimationTest, GivesBackTheOldFrameAndKeepsTheBlending) {
    sprite->setBlendFunc(BlendFunc::ADDITIVE);
    Animation* animation = Animation::createWithSpriteFrames(list({column(0), column(1)}), 0.1f);
    finish(Animate::create(animation));
    // Without restoring, the last frame stays on the sprite.
    EXPECT_EQ(shown(), 1);

    animation->setRestoreOriginalFrame(true);
    // This is the frame shown when the second run starts, so it is the one to come back instead of
    // column 1.
    sprite->setSpriteFrame(column(5));
    sprite->setBlendFunc(BlendFunc::ADDITIVE);
    finish(Animate::create(animation));
    EXPECT_EQ(shown(), 5);
    EXPECT_EQ(sprite->getBlendFunc(), BlendFunc::ADDITIVE);
}

TEST_F(AnimationTest, AnnouncesFramesWithUserInfo) {
    // The listener writes here by reference, so the animation has to end within the test.
    Events announced;
    director->getEventDispatcher()->addCustomEventListener(
        Animate::FRAME_DISPLAYED_EVENT, [&](EventCustom* event) {
            const auto* info = static_cast<Animate::FrameDisplayedInfo*>(event->getUserData());
            EXPECT_EQ(info->target, sprite);
            // Reading the sprite inside the listener proves that the frame is already on show when
            // its event arrives.
            announced.push_back(info->userInfo->at("name").asString() + std::to_string(shown()));
            event->stopPropagation();
        });
    const auto named = [](const char* name) { return ValueMap{{"name", Value(name)}}; };
    Animation* animation = Animation::create(
        list({frame(0, 1, named("first")), frame(1, 1), frame(2, 1, named("third"))}), 0.1f, 2);
    // Steps of half a frame's time pass over none of the frames. Column 1 has no user info and so
    // stays silent in both loops.
    finish(Animate::create(animation), 0.05f);
    EXPECT_THAT(announced, ElementsAre("first0", "third2", "first0", "third2"));
}

TEST_F(AnimationTest, ShowsPicturesOfFilesBackwardsToo) {
    const TemporaryFolder folder;
    const std::string file = folder.path("pair.png");
    savePicture({"RG"}, file);
    // These frames name a file instead of holding the test texture, so the sprite has to change
    // its texture while it plays.
    Animation* animation = Animation::createWithSpriteFrames(
        list({SpriteFrame::create(file, {0, 0, 1, 1}), SpriteFrame::create(file, {1, 0, 1, 1})}), 0.1f);
    finish(Animate::create(animation)->reverse());
    EXPECT_EQ(shown(), 0);
    // The cache returns the texture it already has for this file, so the pointers can be compared.
    EXPECT_EQ(sprite->getTexture(), director->getTextureCache()->addImage(file));
}

TEST_F(AnimationTest, LeavesOutMissingPictures) {
    Animation* animation = Animation::create();
    // A picture that cannot be loaded adds no frame at all, not an empty one.
    animation->addSpriteFrameWithFile("nowhere.png");
    EXPECT_THAT(animation->getFrames(), IsEmpty());
    animation->addSpriteFrameWithTexture(texture, {3, 0, 1, 1});
    animation->addSpriteFrame(nullptr);
    animation->setDelayPerUnit(0.1f);
    // Copying and reversing must both cope with what was left out. Column 3 is the one real frame,
    // so it is shown in the end.
    finish(Animate::create(animation->clone())->reverse());
    EXPECT_EQ(shown(), 3);
}

TEST_F(AnimationTest, FlipsSprites) {
    FlipX* flip = FlipX::create(true);
    finish(flip);
    // Reversing a flip negates its value, so false becomes true and the sprite is flipped on Y.
    finish(FlipY::create(false)->reverse());
    EXPECT_TRUE(sprite->isFlippedX() && sprite->isFlippedY());
    // Undoes X alone. The two directions do not touch each other.
    finish(flip->reverse());
    EXPECT_TRUE(!sprite->isFlippedX() && sprite->isFlippedY());
}

// Property lists

std::string text(const std::string& value) {
    // Gives a value without a key, for use inside an array or after a key written by hand. Nothing
    // is escaped, so characters special to XML must not be passed.
    return "<string>" + value + "</string>";
}

std::string number(const std::string& key, double value) {
    // to_string writes six decimals, so 0.5 becomes 0.500000.
    return "<key>" + key + "</key><real>" + std::to_string(value) + "</real>";
}

// The values are finished elements, joined by plain concatenation, and the result is a key with
// its value that fits into a dictionary.
std::string array(const std::string& key, const std::string& values) {
    return "<key>" + key + "</key><array>" + values + "</array>";
}

// Nested calls build the tree from the inside out: an entry's values are the results of number(),
// array() or entry().
std::string entry(const std::string& key, const std::string& values) {
    return "<key>" + key + "</key><dict>" + values + "</dict>";
}

// Collects the log, because the cache reports bad input there and the tests have no return value
// to look at.
class AnimationCacheTest : public AnimationTest {
protected:
    // "red" is column 0 and "green" is column 1. "blue" is left unregistered on purpose, so that
    // tests can refer to a frame that does not exist.
    AnimationCacheTest() {
        SpriteFrameCache::getInstance()->addSpriteFrame(column(0), "red");
        SpriteFrameCache::getInstance()->addSpriteFrame(column(1), "green");
        setLogListener([this](const char* line) { lines += line; });
    }
    // The listener holds a pointer to this fixture, so it must be taken away before the members it
    // writes to are destroyed.
    ~AnimationCacheTest() override { setLogListener(nullptr); }

    // Supplies the root dictionary, so content is a row of keys and values. Each call writes the
    // same file name anew.
    void read(const std::string& content) {
        cache->addAnimationsWithFile(
            folder.write("list.plist", "<plist version=\"1.0\"><dict>" + content + "</dict></plist>"));
    }

    const TemporaryFolder folder;
    AnimationCache* cache = AnimationCache::getInstance();
    std::string lines;
};

TEST_F(AnimationCacheTest, ReadsSimpleAnimations) {
    // Without a "properties" entry the simple format applies: a list of frame names and one delay
    // for each. "part" loses its unknown frame but is still added, while "none" has no known frame
    // left and is not. An animation without a delay, or one that is no dictionary, is left out
    // too.
    read(entry(
        "animations",
        entry("whole", array("frames", text("red") + text("green")) + number("delay", 0.5)) +
            entry("part", array("frames", text("red") + text("blue") + text("green")) + number("delay", 1)) +
            entry("none", array("frames", text("blue")) + number("delay", 1)) +
            entry("empty", array("frames", "") + number("delay", 1)) +
            entry("without delay", array("frames", text("red"))) + "<key>no entry</key>" + text("red")));
    Animation* whole = cache->getAnimation("whole");
    ASSERT_NE(whole, nullptr);
    // Two frames of 0.5 seconds, played once, as the simple format here gives no loops.
    EXPECT_EQ(whole->getDuration(), 1);
    EXPECT_EQ(whole->getLoops(), 1U);
    ASSERT_NE(cache->getAnimation("part"), nullptr);
    EXPECT_EQ(cache->getAnimation("part")->getFrames().size(), 2);
    for (const char* name : {"none", "empty", "without delay", "no entry"})
        EXPECT_EQ(cache->getAnimation(name), nullptr) << name;
    EXPECT_THAT(lines, HasSubstr("'part' refers to frame 'blue'"));
    EXPECT_THAT(lines, HasSubstr("Some or all of the frames for the animation 'part'"));
    EXPECT_THAT(lines, HasSubstr("None of the frames for animation 'none'"));

    // The index counts frames from 0, so 1 is "green" in column 1.
    sprite->setDisplayFrameWithAnimationName("whole", 1);
    EXPECT_EQ(shown(), 1);
    cache->removeAnimation("");
    cache->removeAnimation("whole");
    EXPECT_EQ(cache->getAnimation("whole"), nullptr);
}

TEST_F(AnimationCacheTest, ReadsDetailedAnimations) {
    // One of the three elements is usable. The bare string is no dictionary, and "blue" is not
    // registered. The notification of the first becomes the user info of its frame.
    const std::string frames =
        array("frames", "<dict><key>spriteframe</key>" + text("green") + number("delayUnits", 3) +
                            entry("notification", "<key>name</key>" + text("step")) + "</dict>" +
                            text("red") + "<dict><key>spriteframe</key>" + text("blue") + "</dict>");
    // Format 2 selects the detailed reading. The list of sheets has to be there even if it names
    // none, or the file counts as malformed.
    const std::string properties = entry("properties", number("format", 2) + array("spritesheets", ""));
    read(properties + entry("animations", entry("plain", frames + number("delayPerUnit", 0.5)) +
                                              entry("full", frames + number("loops", 4) +
                                                                "<key>restoreOriginalFrame</key><true/>")));
    Animation* plain = cache->getAnimation("plain");
    ASSERT_NE(plain, nullptr);
    ASSERT_EQ(plain->getFrames().size(), 1);
    EXPECT_EQ(plain->getFrames().at(0)->getUserInfo().at("name").asString(), "step");
    // One frame of 3 units at 0.5 seconds each.
    EXPECT_EQ(plain->getDuration(), 1.5f);
    // "plain" leaves out loops and restoring, so this line and the next check the defaults, and
    // "full" below checks the values that were read.
    EXPECT_EQ(plain->getLoops(), 1U);
    EXPECT_FALSE(plain->getRestoreOriginalFrame());
    Animation* full = cache->getAnimation("full");
    ASSERT_NE(full, nullptr);
    EXPECT_EQ(full->getLoops(), 4U);
    EXPECT_TRUE(full->getRestoreOriginalFrame());
}

TEST_F(AnimationCacheTest, LoadsTheSheetsBesideTheFile) {
    // The sheet names no picture, so the name is made from its own, with the ending png.
    folder.write("sheet.plist", "<plist version=\"1.0\"><dict/></plist>");
    read(entry("properties", number("format", 1) + array("spritesheets", text("sheet.plist"))) +
         entry("animations", ""));
    // No such picture exists, and the complaint about it carries the full path. That shows that
    // the sheet was looked for in the folder of the list and not elsewhere.
    EXPECT_THAT(lines, HasSubstr(folder.path("sheet.png")));
}

TEST_F(AnimationCacheTest, AddsNothingFromMalformedFiles) {
    // This animation is sound and "red" is registered, so where it is used, the rest of the file
    // is what keeps it out.
    const std::string animations =
        entry("animations", entry("a", array("frames", text("red")) + number("delay", 1)));
    // The wrong files have an array in the place of a dictionary, lack either the sheets or the
    // format, or name the unknown format 3.
    const struct {
        std::string content;
        const char* line;
    } cases[] = {
        {"", "No animations were found"},
        {array("animations", text("red")), "malformed"},
        {array("properties", "") + animations, "malformed"},
        {entry("properties", number("format", 1)) + animations, "malformed"},
        {entry("properties", array("spritesheets", "")) + animations, "malformed"},
        {entry("properties", number("format", 3) + array("spritesheets", "")) + animations,
         "Invalid animation format"},
    };
    for (const auto& [content, line] : cases) {
        // Otherwise a line from the case before could satisfy the check.
        lines.clear();
        read(content);
        EXPECT_THAT(lines, HasSubstr(line));
        // The cache is shared by the cases, so an animation let in by one of them would also fail
        // those after it.
        EXPECT_EQ(cache->getAnimation("a"), nullptr) << content;
    }
    lines.clear();
    // A missing file has a message of its own, different from the one for a file without
    // animations.
    cache->addAnimationsWithFile("nowhere.plist");
    EXPECT_THAT(lines, HasSubstr("addAnimationsWithFile error:nowhere.plist not exist!"));
}

} // namespace
