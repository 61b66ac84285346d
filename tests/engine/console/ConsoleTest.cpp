#include "engine/base/Log.h"
#include "tests/engine/console/ConsoleFixture.h"

#include <poll.h>

using namespace engine;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class ConsoleTest : public ConsoleFixture {
protected:
    static std::string unknown(const std::string& command) {
        return "Unknown command " + command + ". Type 'help' for options\n";
    }

    /// A command that answers with a mark and its arguments.
    static Console::Command echo(const std::string& name, const std::string& help, const std::string& mark) {
        return {name, help, [mark](int fd, const std::string& args) {
                    Console::Utility::mydprintf(fd, "%s[%s]", mark.c_str(), args.c_str());
                }};
    }
};

TEST_F(ConsoleTest, LinesAreCutIntoCommands) {
    const std::string empty = "Unknown command. Type 'help' for options\n";
    const std::pair<std::string, std::string> cases[] = {
        {"version", VERSION},
        {"  version \r", VERSION},
        {"", ""},
        {"\r", empty},
        {"fps|version", std::string("FPS is: off\n") + VERSION},
        {"fps|", "FPS is: off\n"},
        {"|fps", empty},
        {"version | foo bar | fps", VERSION + unknown("foo bar")},
        {"%s%n", unknown("%s%n")},
    };
    for (const auto& [line, reply] : cases)
        EXPECT_EQ(ask(line), reply) << line;

    EXPECT_EQ(ask(std::string(600, 'x')), unknown(std::string(511, 'x')));
    EXPECT_EQ(terminal->reply(), unknown(std::string(89, 'x')));

    terminal->send("fps\nversion");
    terminal->stopSending();
    EXPECT_EQ(terminal->rest(), std::string("FPS is: off\n> ") + VERSION + "> ");
}

TEST_F(ConsoleTest, AProgramAddsCommandsOfItsOwn) {
    const std::string longName(32, 'n');
    console->stop();
    Console::Command original = echo("say", "Says it.", "say");
    original.addSubCommand(echo("loudly", "Louder.", "replaced"));
    console->addCommand(original);
    original.delSubCommand("loudly");
    EXPECT_TRUE(console->getSubCommand("say", "loudly"));
    console->addSubCommand("say", echo("loudly", "Louder.", "LOUD"));
    console->addSubCommand("missing", echo("loudly", "", ""));
    console->addCommand(echo("hidden", "", "hidden"));
    console->addCommand(echo(longName, "Long.", ""));
    console->delCommand("version");
    console->delSubCommand("fps", "on");
    console->setCommandSeparator(';');
    listen();

    EXPECT_EQ(ask("say a  b|c;say loudly d;hidden"), "say[a  b|c]LOUD[loudly d]hidden[]");
    EXPECT_EQ(ask("say -h"), "Says it.\n\tloudly\t\t\tLouder.\n");
    EXPECT_EQ(ask("fps on;version"), "FPS is: off\n" + unknown("version"));
    const std::string help = ask("help");
    EXPECT_THAT(help, StartsWith("\nAvailable commands:\n"));
    EXPECT_THAT(help, HasSubstr("\tscenegraph\t\tPrint the scene graph\n"));
    EXPECT_THAT(help, HasSubstr("\t" + longName + "Long.\n"));
    EXPECT_THAT(help, Not(HasSubstr("hidden")));
}

TEST_F(ConsoleTest, ACommandMayReplaceItself) {
    const std::string words = "longer than a string without memory of its own";
    console->stop();
    console->addCommand({"say", "", [=, this](int fd, const std::string&) {
                             console->addCommand(echo("say", "", "again"));
                             Console::Utility::mydprintf(fd, "%s", words.c_str());
                         }});
    listen();
    EXPECT_EQ(ask("say|say"), words + "again[]");
}

TEST_F(ConsoleTest, ListensOnAPortOnceAtATime) {
    int freePort = 0;
    const int reserved = boundSocket(freePort);
    console->setBindAddress("127.0.0.1");
    EXPECT_FALSE(console->listenOnTCP(freePort));
    EXPECT_FALSE(console->listenOnFileDescriptor(reserved));
    EXPECT_EQ(ask("version"), VERSION);

    console->stop();
    EXPECT_EQ(terminal->rest(), "");
    ASSERT_TRUE(console->listenOnTCP(freePort));
    close(reserved);
    EXPECT_FALSE(console->isIpv6Server());
    EXPECT_EQ(Terminal(freePort).ask("version"), VERSION);

    for (const char* address : {"127.0.0.1", "no address"}) {
        Console second;
        second.setBindAddress(address);
        EXPECT_FALSE(second.listenOnTCP(freePort)) << address;
    }
}

TEST_F(ConsoleTest, LogsThePortThatTheSystemHasChosen) {
    console->stop();
    console->setBindAddress("127.0.0.1");
    testing::internal::CaptureStdout();
    ASSERT_TRUE(console->listenOnTCP(0));
    const std::string line = testing::internal::GetCapturedStdout();
    ASSERT_THAT(line, StartsWith("Console: IPV4 server is listening on 127.0.0.1:"));
    EXPECT_EQ(Terminal(std::stoi(line.substr(line.rfind(':') + 1))).ask("version"), VERSION);
}

TEST_F(ConsoleTest, ListensOnAnIPv6Address) {
    sockaddr_in6 address{};
    address.sin6_family = AF_INET6;
    address.sin6_addr = in6addr_loopback;
    const int reserved = boundSocket(AF_INET6, address);
    if (reserved < 0)
        GTEST_SKIP() << "this host has no IPv6";

    console->stop();
    console->setBindAddress("::1");
    ASSERT_TRUE(console->listenOnTCP(ntohs(address.sin6_port)));
    close(reserved);
    EXPECT_TRUE(console->isIpv6Server());
    EXPECT_EQ(Terminal(AF_INET6, address).ask("version"), VERSION);
}

TEST_F(ConsoleTest, TheLogGoesToEveryClientWhileThatIsSwitchedOn) {
    Terminal other(port);
    log("before");
    EXPECT_EQ(ask("debugmsg|debugmsg on|debugmsg"), "Debug message is: off\nDebug message is: on\n");
    std::thread([] { log("%d%%", 100); }).join();
    EXPECT_EQ(terminal->readUntil("\n"), "100%");
    EXPECT_EQ(other.readUntil("\n"), "100%");

    console->stop();
    log("while nobody listens");
    listen();
    log("again");
    EXPECT_EQ(terminal->readUntil("\n"), "again");

    ask("debugmsg off");
    log("after");
    EXPECT_EQ(ask("version"), VERSION);
}

TEST_F(ConsoleTest, HalfALineHoldsUpNobody) {
    Terminal slow(port);
    Terminal uploading(port);
    slow.send("vers");
    uploading.send("upload a.txt QU");
    EXPECT_THAT(listing("config"), HasSubstr("engine.version"));
    EXPECT_EQ(slow.ask("ion"), VERSION);

    slow.send("vers");
    console->stop();
    EXPECT_EQ(slow.rest(), "");
    EXPECT_TRUE(std::filesystem::is_empty(folder.path()));
}

TEST_F(ConsoleTest, TheReplyForAClientThatHasGoneReachesNobody) {
    terminal->send("version|config|exit|fps on|version\n");
    EXPECT_EQ(terminal->rest(), VERSION);
    terminal.reset();
    // These take the numbers of the descriptors that have become free.
    Terminal next(port);
    Terminal nextButOne(port);
    director.frame();
    EXPECT_TRUE(director->isDisplayStats());
    EXPECT_EQ(next.ask("version"), VERSION);
    EXPECT_EQ(nextButOne.ask("version"), VERSION);
}

TEST_F(ConsoleTest, AClientMayLeaveWithoutReadingItsAnswers) {
    Terminal(port).send("help\nconfig\nhelp\nscenegraph\nfps on\n");
    for (int pass = 0; pass < 1000 && !director->isDisplayStats(); ++pass) {
        ASSERT_EQ(ask("version"), VERSION);
        director.frame();
    }
    EXPECT_TRUE(director->isDisplayStats());
}

TEST_F(ConsoleTest, AClientThatNeverReadsIsDroppedAndStopsNothingMeanwhile) {
    Terminal deaf(port);
    ask("debugmsg on");
    // More than the sockets hold.
    const std::string line = std::string(1 << 20, '.') + "\n";
    for (int i = 0; i < 12; ++i) {
        console->log(line.c_str());
        EXPECT_EQ(terminal->readUntil("\n").size(), line.size() - 1);
    }
    ask("debugmsg off");

    bool connected = true;
    for (int pass = 0; pass < 3000 && connected; ++pass) {
        ASSERT_THAT(listing("scenegraph"), HasSubstr("Total Nodes"));
        connected = deaf.send("config\n");
        poll(nullptr, 0, 10);
    }
    EXPECT_FALSE(connected);
}

TEST_F(ConsoleTest, AClientCannotPileUpWorkForOneFrame) {
    Terminal other(port);
    terminal->send("touch swipe 0 0 1000 0\nfps on\n");
    terminal->reply();
    // Every answer takes a pass of the network thread, in which the second line could have been read.
    for (int pass = 0; pass < 5; ++pass)
        other.ask("version");
    director.frame();
    EXPECT_FALSE(director->isDisplayStats());

    terminal->reply();
    director.frame();
    EXPECT_TRUE(director->isDisplayStats());
}

TEST(ConsoleUtilityTest, SendsToAnySocketButNeitherThePromptNorTooMuch) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    EXPECT_EQ(Console::Utility::mydprintf(ends[0], "> "), 0);
    EXPECT_EQ(Console::Utility::mydprintf(ends[0], "%20000d", 1), 16385);
    char bytes[20000];
    EXPECT_EQ(recv(ends[1], bytes, sizeof bytes, MSG_DONTWAIT), 16385);

    close(ends[1]);
    EXPECT_EQ(Console::Utility::mydprintf(ends[0], "no signal"), 0);
    close(ends[0]);
}

} // namespace
