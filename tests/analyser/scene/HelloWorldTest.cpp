/*
 * Builds the HelloWorld scene once without and once with its resources, then runs it and clicks
 * its button to see the program end.
 */
#include "analyser/scene/HelloWorld.h"

#include "engine/files/FileUtils.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/Touches.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace {

TEST(HelloWorld, IsBuiltFromWhatCanBeLoadedAndEndsTheProgramByItsButton) {
    const HeadlessDirector director;
    FileUtils::getInstance()->setSearchPaths({"/nowhere"});
    const std::int64_t bare = HelloWorld::createScene()->getChildrenCount();

    const std::filesystem::path resources = std::filesystem::absolute("resources");
    FileUtils::getInstance()->setSearchPaths({resources, resources / "res/desktop/sd"});
    Scene* scene = HelloWorld::createScene();
    // The scene must also come up when nothing can be loaded; the resources then add exactly two
    // children.
    EXPECT_EQ(scene->getChildrenCount(), bare + 2);

    director->runWithScene(scene);
    director.frame();
    // The button is reached 10 points in from the lower right corner.
    touches::click({HeadlessDirector::WIDTH - 10, 10});
    EXPECT_TRUE(director->isPurgePending());
}

} // namespace
