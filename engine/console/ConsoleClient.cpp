/*
 * Wraps the socket of one connection, with output that does not block and a register that finds a
 * client by descriptor. send() tries at once and keeps the rest as a backlog, which flush() works
 * off later and gives up on if the peer stops reading. A muted client takes no more output, while
 * an ended one is finished as a whole.
 */
#include "engine/console/ConsoleClient.h"

#include <algorithm>
#include <cerrno>
#include <sys/socket.h>
#include <unistd.h>
#include <unordered_map>

namespace engine {

namespace {

constexpr std::size_t LARGEST_PIECE = 512;
constexpr std::size_t LARGEST_BACKLOG = 16 << 20;
constexpr std::chrono::seconds PATIENCE(2);

/// Commands name a client by its descriptor alone.
struct Register {
    std::mutex mutex;
    // Weak, so that the register does not keep a connection open.
    std::unordered_map<int, std::weak_ptr<ConsoleClient>> clients;
};

// Never destroyed: a network thread may still run when the process ends.
Register& theRegister() {
    static Register& instance = *new Register;
    return instance;
}

bool isWorthAnotherTry(int error) {
    return error == EAGAIN || error == EINTR;
}

} // namespace

std::shared_ptr<ConsoleClient> ConsoleClient::adopt(int fd) {
    std::shared_ptr<ConsoleClient> client(new ConsoleClient(fd));
    std::lock_guard lock(theRegister().mutex);
    theRegister().clients[fd] = client;
    return client;
}

std::shared_ptr<ConsoleClient> ConsoleClient::find(int fd) {
    std::lock_guard lock(theRegister().mutex);
    const auto entry = theRegister().clients.find(fd);
    return entry == theRegister().clients.end() ? nullptr : entry->second.lock();
}

ConsoleClient::~ConsoleClient() {
    std::lock_guard lock(theRegister().mutex);
    // The entry goes before the descriptor is closed, both under the lock. Once closed, the number
    // can be given to a new connection, whose entry would otherwise be erased here.
    theRegister().clients.erase(_fd);
    close(_fd);
}

std::size_t ConsoleClient::sendPieces(int fd, std::string_view bytes, int flags) {
    std::size_t done = 0;
    while (done < bytes.size()) {
        const std::string_view piece = bytes.substr(done, LARGEST_PIECE);
        // MSG_NOSIGNAL turns a write to a closed connection into an error; without it, SIGPIPE
        // would by default end the process.
        const ssize_t sent = ::send(fd, piece.data(), piece.size(), flags | MSG_NOSIGNAL);
        if (sent < 0)
            break;
        done += static_cast<std::size_t>(sent);
    }
    return done;
}

bool ConsoleClient::send(std::string_view bytes) {
    std::lock_guard lock(_outputMutex);
    if (_muted)
        return false;
    // If older bytes are waiting, new ones only queue behind them, which keeps the order.
    const bool waiting = !_backlog.empty();
    _backlog += bytes;
    if (!waiting) {
        // The patience counts from now, not from the last output, which may be long past.
        _lastProgress = Clock::now();
        sendBacklog();
    }
    return !_muted;
}

void ConsoleClient::sendBacklog() {
    // Needs _outputMutex held, as does mute().
    const std::size_t sent = sendPieces(_fd, _backlog, MSG_DONTWAIT);
    // A peer that has left without waiting for answers may have sent commands that are yet to be read.
    if (sent < _backlog.size() && !isWorthAnotherTry(errno))
        return mute();
    if (sent > 0)
        _lastProgress = Clock::now();
    _backlog.erase(0, sent);
}

void ConsoleClient::mute() {
    _muted = true;
    _backlog = {};
}

bool ConsoleClient::hasBacklog() const {
    std::lock_guard lock(_outputMutex);
    return !_backlog.empty();
}

void ConsoleClient::flush() {
    std::lock_guard lock(_outputMutex);
    sendBacklog();
    if (!_backlog.empty() && (Clock::now() - _lastProgress > PATIENCE || _backlog.size() > LARGEST_BACKLOG)) {
        mute();
        _ended = true;
    }
}

std::string ConsoleClient::readBytes(std::string_view stops, std::size_t maximum) {
    // A look first, so that what follows the stop stays in the socket.
    std::string bytes(maximum, '\0');
    ssize_t count = recv(_fd, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_PEEK);
    if (count > 0) {
        bytes.resize(static_cast<std::size_t>(count));
        // With the stop "\n", "ab\ncd" gives last = 2, so three bytes are read and "cd" stays.
        // Without a stop everything seen is read.
        const std::size_t last = std::min(bytes.find_first_of(stops), bytes.size() - 1);
        count = recv(_fd, bytes.data(), last + 1, MSG_DONTWAIT);
    }
    // Zero means that the peer has closed its side, so the maximum must be above zero.
    if (count == 0 || (count < 0 && !isWorthAnotherTry(errno)))
        _ended = true;
    bytes.resize(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    return bytes;
}

void ConsoleClient::end() {
    _ended = true;
    std::lock_guard lock(_outputMutex);
    _muted = true;
}

void ConsoleClient::disconnect() {
    std::lock_guard lock(_outputMutex);
    mute();
    // The descriptor stays open until the last owner lets go.
    shutdown(_fd, SHUT_RDWR);
}

} // namespace engine
