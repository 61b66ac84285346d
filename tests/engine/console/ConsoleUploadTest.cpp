#include "engine/base/Base64.h"
#include "tests/engine/console/ConsoleFixture.h"

#include <csignal>
#include <random>
#include <sys/resource.h>

using namespace engine;

namespace {

class ConsoleUploadTest : public ConsoleFixture {
protected:
    static constexpr const char* CANNOT_CREATE = "can't create file!\n";

    ConsoleUploadTest() { folder.write("a.txt", "old"); }

    void expectNothingChanged() const {
        EXPECT_EQ(folder.read("a.txt"), "old");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
    }
};

TEST_F(ConsoleUploadTest, AMegabyteArrivesUnchanged) {
    std::mt19937 random(1);
    for (const auto& [size, lineEnd] : {std::pair(1 << 20, ""), {(1 << 20) + 1, "\r"}, {3, "\r"}, {0, ""}}) {
        std::string content(static_cast<std::size_t>(size), '\0');
        std::ranges::generate(content, [&] { return static_cast<char>(random()); });
        char* text = nullptr;
        base64Encode(reinterpret_cast<const unsigned char*>(content.data()), size, &text);
        EXPECT_EQ(ask(std::string("upload a.txt ") + text + lineEnd), "");
        std::free(text);
        EXPECT_TRUE(folder.read("a.txt") == content) << size;
    }
}

TEST_F(ConsoleUploadTest, BehindASeparatorItTakesTheBytesAfterTheLine) {
    EXPECT_EQ(ask("fps|upload|version\na.txt QUJD"), std::string("FPS is: off\n") + VERSION);
    EXPECT_EQ(folder.read("a.txt"), "ABC");
}

TEST_F(ConsoleUploadTest, WhatCannotBeDecodedOrNamedLeavesTheOldFile) {
    for (const char* rest : {"a.txt QUJD!!!!QUJD", "a.txt QU!D", "a.txt QQ=A", "a.txt ====", "a.txt QUJDQQ",
                             ".. QUJD", " QUJD"}) {
        EXPECT_EQ(ask(std::string("upload ") + rest), CANNOT_CREATE) << rest;
        expectNothingChanged();
    }
}

TEST_F(ConsoleUploadTest, ABrokenConnectionLeavesTheOldFile) {
    terminal->send("upload a.txt QUJD");
    terminal->stopSending();
    EXPECT_EQ(terminal->rest(), std::string(CANNOT_CREATE) + "> ");
    expectNothingChanged();
}

TEST_F(ConsoleUploadTest, AFullDiskLeavesTheOldFile) {
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small{2, usual.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    const std::string reply = ask("upload a.txt QUJD");
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);

    EXPECT_EQ(reply, CANNOT_CREATE);
    expectNothingChanged();
}

TEST_F(ConsoleUploadTest, TheRestOfARefusedUploadIsReadAsCommands) {
    EXPECT_EQ(ask("upload ../version"), "upload: invalid file name!\n");
    EXPECT_EQ(terminal->reply(), VERSION);
    EXPECT_EQ(ask("uploadsversion"), "upload: invalid args! Type 'help' for options\n");
    EXPECT_EQ(terminal->reply(), VERSION);
    EXPECT_EQ(ask("upload help"), "upload: invalid file name!\n");
    expectNothingChanged();

    std::filesystem::remove_all(folder.path());
    EXPECT_EQ(ask("upload a.txt version"), CANNOT_CREATE);
    EXPECT_EQ(terminal->reply(), VERSION);
}

} // namespace
