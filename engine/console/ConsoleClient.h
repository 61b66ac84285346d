#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

namespace engine {

/// One connection to the console. Nothing here waits for the peer: what it does not take at once is kept as a
/// backlog. The descriptor stays open as long as the object lives, so that whoever holds a client cannot
/// reach another one through its number.
class ConsoleClient {
public:
    /// Takes ownership of a connected socket.
    static std::shared_ptr<ConsoleClient> adopt(int fd);
    /// Null for a descriptor that is no client's. Any thread may ask.
    static std::shared_ptr<ConsoleClient> find(int fd);
    /// Sends in pieces until the socket takes no more, and returns how much went out.
    static std::size_t sendPieces(int fd, std::string_view bytes, int flags);

    ~ConsoleClient();

    int getDescriptor() const { return _fd; }

    /// Any thread may send. False when the peer will never see the bytes.
    bool send(std::string_view bytes);

    /// The commands of this client that wait for the main thread.
    std::atomic<int> waitingTasks = 0;

    // The rest belongs to the network thread.

    /// Takes what has arrived, up to and including the first of the stop characters, and at most `maximum`.
    std::string readBytes(std::string_view stops, std::size_t maximum);
    /// No more is going to be read.
    bool hasEnded() const { return _ended; }

    bool hasBacklog() const;
    /// Sends on, and gives up a peer that has taken nothing for too long or has fallen too far behind.
    void flush();

    /// Reads no more and accepts no more; the backlog still goes out.
    void end();
    /// Tells the peer that the connection is over.
    void disconnect();

private:
    using Clock = std::chrono::steady_clock;

    explicit ConsoleClient(int fd) : _fd(fd) {}

    void sendBacklog();
    void mute();

    const int _fd;
    bool _ended = false;

    mutable std::mutex _outputMutex; // guards all that follows
    std::string _backlog;
    Clock::time_point _lastProgress;
    bool _muted = false;
};

} // namespace engine
