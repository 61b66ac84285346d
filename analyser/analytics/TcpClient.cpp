/*
 * A TCP client whose waits end at a deadline or when another thread cancels them. Connecting looks
 * the host up on a separate thread, then tries its addresses in turn on non-blocking sockets. A
 * failure closes the socket, so an open descriptor stands for a usable connection. Only the cancel
 * flag is atomic; the socket belongs to the thread that connects and sends.
 */
#include "analyser/analytics/TcpClient.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <future>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;
using Addresses = std::shared_ptr<addrinfo>;

// Connecting has this long for the look-up and all addresses together; sending has it anew for
// each write.
constexpr std::chrono::seconds PATIENCE(5);
constexpr std::chrono::milliseconds SLICE(50); // a wait looks this often whether it was cancelled

/// The system's look-up cannot be stopped, so a thread of its own sees it through.
std::future<Addresses> resolve(const std::string& host, int port) {
    std::promise<Addresses> promise;
    std::future<Addresses> addresses = promise.get_future();
    // The thread owns copies of host and port and the promise itself, so it can outlast a caller
    // that has given up.
    std::thread([host, port, promise = std::move(promise)]() mutable {
        addrinfo hints{};
        hints.ai_socktype = SOCK_STREAM;
        addrinfo* first = nullptr;
        const bool found = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &first) == 0;
        // The shared pointer frees the list even if nobody collects the result.
        promise.set_value(found ? Addresses(first, freeaddrinfo) : nullptr);
    }).detach();
    return addresses;
}

} // namespace

class TcpClient_Pimpl {
public:
    // Nothing resets the flag: after a cancel every later wait ends at once.
    bool isOver(Clock::time_point deadline) const { return cancelled || Clock::now() >= deadline; }

    bool waitUntilWritable(Clock::time_point deadline) const {
        pollfd state{socket, POLLOUT, 0};
        while (!isOver(deadline)) {
            const int ready = poll(&state, 1, SLICE.count());
            // Errors and hang-ups also make poll return above 0, so callers still have to check
            // the outcome.
            if (ready > 0)
                return true;
            if (ready < 0 && errno != EINTR)
                return false;
        }
        return false;
    }

    bool connect(const addrinfo& address, Clock::time_point deadline) {
        socket = ::socket(address.ai_family, address.ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC,
                          address.ai_protocol);
        if (socket < 0)
            return false;
        if (::connect(socket, address.ai_addr, address.ai_addrlen) == 0)
            return true;
        int error = errno;
        socklen_t size = sizeof error;
        // Writable only means that the attempt is finished; SO_ERROR tells whether it succeeded.
        return error == EINPROGRESS && waitUntilWritable(deadline) &&
               getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
    }

    bool isClosedByPeer() const {
        char byte;
        // Reading 0 bytes means the peer has closed its side. Peeking leaves any data in place,
        // and -1 with nothing to read counts as open.
        return recv(socket, &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 0;
    }

    int socket = -1;
    std::atomic<bool> cancelled = false;
};

TcpClient::TcpClient() : _pimpl(new TcpClient_Pimpl) {}

TcpClient::~TcpClient() {
    disconnect();
}

bool TcpClient::connect(const std::string& host, int port) {
    disconnect();
    const Clock::time_point deadline = Clock::now() + PATIENCE;
    std::future<Addresses> resolution = resolve(host, port);
    while (resolution.wait_for(SLICE) != std::future_status::ready) {
        if (_pimpl->isOver(deadline))
            return false;
    }
    const Addresses addresses = resolution.get();
    for (const addrinfo* address = addresses.get(); address; address = address->ai_next) {
        if (_pimpl->connect(*address, deadline))
            return true;
        // Closes the failed attempt's socket before the next address gets a new one.
        disconnect();
    }
    return false;
}

bool TcpClient::send(const unsigned char* bytes, std::size_t length) {
    while (isConnected() && length > 0) {
        // A write after the peer has closed can still succeed locally and would pass for sent,
        // hence the check before each one.
        const bool writable = _pimpl->waitUntilWritable(Clock::now() + PATIENCE) && !_pimpl->isClosedByPeer();
        // MSG_NOSIGNAL makes a broken connection an error instead of a SIGPIPE, which by default
        // ends the process.
        const ssize_t sent = writable ? ::send(_pimpl->socket, bytes, length, MSG_NOSIGNAL) : -1;
        if (sent < 0) {
            disconnect();
            break;
        }
        // A write may take only part of the bytes; the loop goes on with the rest.
        bytes += sent;
        length -= static_cast<std::size_t>(sent);
    }
    return isConnected();
}

bool TcpClient::isConnected() const {
    return _pimpl->socket >= 0;
}

void TcpClient::disconnect() {
    if (isConnected())
        close(_pimpl->socket);
    _pimpl->socket = -1;
}

void TcpClient::cancel() {
    // Only sets the flag, which a running wait notices within one slice of 50 ms.
    _pimpl->cancelled = true;
}
