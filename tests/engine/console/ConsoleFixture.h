#pragma once

#include "engine/console/Console.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {

inline sockaddr_in loopback(int port) {
    return {AF_INET, htons(static_cast<std::uint16_t>(port)), {htonl(INADDR_LOOPBACK)}, {}};
}

/// A socket on a free port, which is written into the address; -1 when the host has no such address.
template <class Address>
int boundSocket(int family, Address& address) {
    const int fd = socket(family, SOCK_STREAM, 0);
    const int on = 1;
    setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    socklen_t size = sizeof address;
    if (bind(fd, reinterpret_cast<sockaddr*>(&address), size) != 0) {
        close(fd);
        return -1;
    }
    getsockname(fd, reinterpret_cast<sockaddr*>(&address), &size);
    return fd;
}

/// A socket on a free port of the loopback address.
inline int boundSocket(int& port) {
    sockaddr_in address = loopback(0);
    const int fd = boundSocket(AF_INET, address);
    EXPECT_GE(fd, 0);
    port = ntohs(address.sin_port);
    return fd;
}

/// The far end of a connection to the console. What it waits for in vain fails the test.
class Terminal {
public:
    explicit Terminal(int port) : Terminal(AF_INET, loopback(port)) {}
    template <class Address>
    Terminal(int family, const Address& address) : _fd(socket(family, SOCK_STREAM, 0)) {
        const timeval patience{20, 0};
        const int on = 1;
        setsockopt(_fd, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        setsockopt(_fd, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
        setsockopt(_fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        EXPECT_EQ(connect(_fd, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        EXPECT_EQ(reply(), "");
    }
    ~Terminal() { close(_fd); }
    Terminal(const Terminal&) = delete;

    bool send(const std::string& bytes) const {
        return ::send(_fd, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
    }
    void stopSending() const { shutdown(_fd, SHUT_WR); }

    /// What comes before the next such end.
    std::string readUntil(const std::string& end) {
        while (_received.find(end) == std::string::npos)
            if (receive() <= 0) {
                ADD_FAILURE() << "waited for \"" << end << "\" after \"" << _received << '"';
                return {};
            }
        const std::string text = _received.substr(0, _received.find(end));
        _received.erase(0, text.size() + end.size());
        return text;
    }
    std::string reply() { return readUntil(Console::Utility::getPrompt()); }
    std::string ask(const std::string& line) {
        EXPECT_TRUE(send(line + "\n"));
        return reply();
    }
    /// All that comes until the console ends the connection.
    std::string rest() {
        ssize_t count = 0;
        while ((count = receive()) > 0) {
        }
        EXPECT_TRUE(count == 0 || errno == ECONNRESET) << "the connection stays open";
        return std::exchange(_received, {});
    }

private:
    ssize_t receive() {
        char bytes[65536];
        const ssize_t count = recv(_fd, bytes, sizeof bytes, 0);
        _received.append(bytes, static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
        return count;
    }

    int _fd;
    std::string _received;
};

/// The director's own console, listening, with one terminal connected.
class ConsoleFixture : public testing::Test {
protected:
    static constexpr const char* VERSION = "engine-4.0beta\n";

    ConsoleFixture() {
        FileUtils::getInstance()->setWritablePath(folder.path() + "/");
        director->runWithScene(scene);
        director.frame();
        listen();
    }

    void listen() {
        const int fd = boundSocket(port);
        EXPECT_EQ(::listen(fd, 8), 0);
        EXPECT_TRUE(console->listenOnFileDescriptor(fd));
        terminal.emplace(port);
    }

    std::string ask(const std::string& line) { return terminal->ask(line); }
    /// A command that the main thread carries out in silence.
    void order(const std::string& line) {
        EXPECT_EQ(ask(line), "") << line;
        director.frame();
    }
    /// A command that the main thread answers, behind the prompt of the line.
    std::string listing(const std::string& line) {
        order(line);
        return terminal->readUntil("\n> ") + "\n"; // a line of it may hold what looks like a prompt
    }

    TemporaryFolder folder;
    HeadlessDirector director;
    Scene* scene = Scene::create();
    Console* console = director->getConsole();
    int port = 0;
    std::optional<Terminal> terminal;
};

} // namespace engine
