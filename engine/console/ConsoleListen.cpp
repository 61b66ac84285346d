#include "engine/console/Console.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <arpa/inet.h>
#include <cstdio>
#include <fcntl.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr int BACKLOG = 50;

/// The field of the candidate that holds the address of the host.
void* hostOf(const addrinfo& candidate) {
    if (candidate.ai_family == AF_INET6)
        return &reinterpret_cast<sockaddr_in6*>(candidate.ai_addr)->sin6_addr;
    return &reinterpret_cast<sockaddr_in*>(candidate.ai_addr)->sin_addr;
}

int portOf(const addrinfo& candidate) {
    if (candidate.ai_family == AF_INET6)
        return ntohs(reinterpret_cast<sockaddr_in6*>(candidate.ai_addr)->sin6_port);
    return ntohs(reinterpret_cast<sockaddr_in*>(candidate.ai_addr)->sin_port);
}

/// A listening socket, or -1. Where it listens is written into the candidate.
int openListener(const addrinfo& candidate, const std::string& bindAddress) {
    if (!bindAddress.empty() && inet_pton(candidate.ai_family, bindAddress.c_str(), hostOf(candidate)) != 1)
        return -1;
    const int fd = socket(candidate.ai_family, candidate.ai_socktype | SOCK_CLOEXEC, candidate.ai_protocol);
    if (fd < 0)
        return -1;
    const int on = 1;
    setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    socklen_t length = candidate.ai_addrlen;
    if (bind(fd, candidate.ai_addr, length) == 0 && listen(fd, BACKLOG) == 0 &&
        getsockname(fd, candidate.ai_addr, &length) == 0)
        return fd;
    close(fd);
    return -1;
}

void logListening(const addrinfo& candidate) {
    const int port = portOf(candidate);
    char host[INET6_ADDRSTRLEN];
    if (!inet_ntop(candidate.ai_family, hostOf(candidate), host, sizeof host))
        std::perror("inet_ntop");
    else if (candidate.ai_family == AF_INET6)
        log("Console: IPV6 server is listening on [%s]:%d", host, port);
    else
        log("Console: IPV4 server is listening on %s:%d", host, port);
}

bool refuseSecondStart() {
    log("Console already started. 'stop' it before calling 'listen' again");
    return false;
}

} // namespace

bool Console::listenOnTCP(int port) {
    if (_running)
        return refuseSecondStart();

    const std::string service = std::to_string(port);
    addrinfo hints{};
    hints.ai_flags = AI_PASSIVE;
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* first = nullptr;
    if (const int error = getaddrinfo(nullptr, service.c_str(), &hints, &first)) {
        std::fprintf(stderr, "net_listen error for %s: %s", service.c_str(), gai_strerror(error));
        return false;
    }
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> candidates(first, freeaddrinfo);

    for (const addrinfo* candidate = first; candidate; candidate = candidate->ai_next) {
        const int fd = openListener(*candidate, _bindAddress);
        if (fd < 0)
            continue;
        _ipv6Server = candidate->ai_family == AF_INET6;
        logListening(*candidate);
        return listenOnFileDescriptor(fd);
    }
    std::perror("net_listen:");
    return false;
}

bool Console::listenOnFileDescriptor(int fd) {
    if (_running)
        return refuseSecondStart();

    // A client that leaves between poll and accept must not leave the thread waiting for the next.
    fcntl(fd, F_SETFL, fcntl(fd, F_GETFL) | O_NONBLOCK);
    _listenFd = fd;
    // Asked here: a restart of the director replaces the file utilities under the network thread.
    const FileUtils* files = FileUtils::getInstance();
    _writablePath = files->getSuitableFOpen(files->getWritablePath());
    publishEngineState();

    _stopRequested = false;
    _running = true;
    _thread = std::thread(&Console::loop, this);
    return true;
}

void Console::stop() {
    if (!_running)
        return;
    _stopRequested = true;
    _thread.join();
    close(std::exchange(_listenFd, -1));
    _running = false;
    forwardDebugStrings(); // to nobody, so that the next clients do not get them
}

} // namespace engine
