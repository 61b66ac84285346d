#include "engine/actions/MoveActions.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/Touch.h"
#include "engine/renderer/TextureCache.h"
#include "tests/engine/console/ConsoleFixture.h"
#include "tests/support/PixelArt.h"

#include <sstream>

using namespace engine;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

using ConsoleBuiltInsTest = ConsoleFixture;

TEST_F(ConsoleBuiltInsTest, TheDirectorComesBackFromPauseAndStop) {
    Node* node = Node::create();
    scene->addChild(node);
    node->runAction(MoveBy::create(100, Vec2(100, 0)));
    const auto moves = [&] {
        const float before = node->getPositionX();
        director.frame();
        director.frame();
        return node->getPositionX() != before;
    };
    const std::pair<const char*, bool> steps[] = {{"director", true},        {"director foo", true},
                                                  {"director pause", false}, {"director resume", true},
                                                  {"director stop", false},  {"director start", true}};
    for (const auto& [command, moving] : steps) {
        order(command);
        EXPECT_EQ(moves(), moving) << command;
    }
}

TEST_F(ConsoleBuiltInsTest, TheEndComesEvenToAStoppedDirectorAndClosesTheConnections) {
    order("director stop");
    order("director end");
    ASSERT_TRUE(director->isPurgePending());
    director.frame();
    EXPECT_EQ(terminal->rest(), "");
}

TEST_F(ConsoleBuiltInsTest, OutlivesARestartOfTheDirector) {
    terminal->send("fileutils flush\nupload a.txt QUJD\n");
    director->restart();
    director.frame();
    EXPECT_EQ(terminal->reply() + terminal->reply(), "");
    EXPECT_EQ(folder.read("a.txt"), "ABC");

    order("scenegraph"); // there is no scene now
    EXPECT_EQ(terminal->reply(), "");
}

TEST_F(ConsoleBuiltInsTest, SettingsAreChangedAndReadBack) {
    const auto metrics = [](const std::string& size, const std::string& policy, const std::string& origin,
                            const std::string& visible) {
        return "Window Size:\n\t" + size + " (points)\n\t" + size + " (pixels)\n\t" + size +
               " (design resolution)\nResolution Policy: " + policy + "\nVisible Rect:\n\torigin: " + origin +
               "\n\tsize: " + visible + "\n";
    };
    const std::string square = metrics("480 x 480", "1", "0 x 80", "480 x 320");
    const std::string cases[][3] = {
        {"fps on", "fps", "FPS is: on\n"},
        {"fps off", "fps xyz", "FPS is: off\n"},
        {"fps on|fps on please", "fps", "FPS is: off\n"},
        {"projection 2d", "projection", "Current projection: 2d\n"},
        {"projection 3d", "projection", "Current projection: 3d\n"},
        {"resolution 1024", "resolution", metrics("960 x 640", "2", "0 x 0", "960 x 640")},
        {"resolution 480 480 1", "resolution", square},
        {"resolution 100 100 5", "resolution", square},
        {"resolution 100 100 -1", "resolution", square},
        {"resolution 100 50 x", "resolution", metrics("100 x 50", "0", "0 x 0", "100 x 50")},
    };
    for (const auto& [command, query, answer] : cases) {
        order(command);
        EXPECT_EQ(ask(query), answer) << command;
    }
    EXPECT_THAT(ask("allocator"), StartsWith("allocator diagnostics not available."));
}

TEST_F(ConsoleBuiltInsTest, ListsTheSceneGraph) {
    Node* parent = Node::create();
    parent->addChild(Node::create(), 0, 2);
    scene->addChild(parent, 0, 1);
    EXPECT_THAT(listing("scenegraph"),
                AllOf(StartsWith("\n " + scene->getDescription() + "\n"),
                      EndsWith("\n- <Node | Tag = 1\n-- <Node | Tag = 2\nTotal Nodes: 4\n")));
}

TEST_F(ConsoleBuiltInsTest, ListsAndFlushesTheCaches) {
    const std::string path = folder.path("red.png");
    savePicture({"R"}, path);
    FileUtils::getInstance()->setSearchPaths({folder.path()});
    ASSERT_TRUE(director->getTextureCache()->addImage("red.png"));

    EXPECT_THAT(listing("texture"), HasSubstr(path));
    order("texture flush");
    EXPECT_THAT(listing("texture"), Not(HasSubstr(path)));

    EXPECT_THAT(listing("fileutils"), AllOf(StartsWith("\nSearch Paths:\n" + folder.path() + "/\n"),
                                            HasSubstr("\nResolution Order:\n"),
                                            HasSubstr("\nWritable Path:\n" + folder.path() + "/\n"),
                                            HasSubstr("\nred.png -> " + path + "\n")));
    order("fileutils flush");
    EXPECT_THAT(listing("fileutils"), EndsWith("\nFull Path Cache:\n"));
}

TEST_F(ConsoleBuiltInsTest, TouchesGoThroughTheView) {
    std::ostringstream heard;
    const auto note = [&heard](const char* what) {
        return [&heard, what](Touch* touch, Event*) {
            heard << what << touch->getLocationInView().x << ',' << touch->getLocationInView().y;
            return true;
        };
    };
    auto* listener = EventListenerTouchOneByOne::create();
    listener->onTouchBegan = note("down ");
    listener->onTouchMoved = note(" ");
    listener->onTouchEnded = note(" up ");
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, scene);

    const std::pair<const char*, const char*> cases[] = {
        {"touch tap 100 2.5e1", "down 100,25 up 100,25"},
        {"touch swipe 0 0 4 2", "down 0,0 1,0.5 2,1 3,1.5 up 4,2"},
        {"touch swipe 5 7.5 5 5", "down 5,7.5 5,6.5 5,5.5 up 5,5"},
        {"touch swipe 5 5 5 5", "down 5,5 up 5,5"},
        {"touch", ""},
    };
    for (const auto& [command, touches] : cases) {
        order(command);
        EXPECT_EQ(heard.str(), touches);
        heard.str("");
    }

    for (const char* command : {"touch tap 100", "touch tap a b", "touch tap 10px 2", "touch tap 100  200",
                                "touch swipe 1 2 3", "touch swipe 0 0 1e30 0", "touch swipe 0 -3e38 0 3e38"})
        EXPECT_EQ(ask(command), "touch: invalid arguments.\n") << command;
    director.frame();
    EXPECT_EQ(heard.str(), "");
}

TEST(ConsoleWithoutAViewTest, AnswersWithThePromptOnly) {
    Director* director = Director::getInstance();
    int port = 0;
    const int fd = boundSocket(port);
    ASSERT_EQ(listen(fd, 1), 0);
    ASSERT_TRUE(director->getConsole()->listenOnFileDescriptor(fd));
    director->stopAnimation();

    Terminal terminal(port);
    EXPECT_EQ(terminal.ask("resolution|resolution 10 10 0|touch tap 1 1|touch swipe 1 1 5 5"), "");
    director->mainLoop();
    director->end();
    director->mainLoop();
    EXPECT_EQ(terminal.rest(), "");
}

} // namespace
