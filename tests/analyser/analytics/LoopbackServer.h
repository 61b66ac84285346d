#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>
#include <vector>

/// Listens on a free port of this machine.
class LoopbackServer {
public:
    LoopbackServer() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(_listener, 4);
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    ~LoopbackServer() { stop(); }

    void stop() {
        if (_listener >= 0)
            close(_listener);
        _listener = -1;
    }

    /// Waits for a client; the caller closes it.
    int acceptClient() { return accept(_listener, nullptr, nullptr); }

    /// Waits for a client and takes in all that it sends.
    std::vector<std::uint8_t> receive() {
        const int client = acceptClient();
        std::vector<std::uint8_t> bytes;
        std::uint8_t buffer[4096];
        for (ssize_t count; (count = read(client, buffer, sizeof buffer)) > 0;)
            bytes.insert(bytes.end(), buffer, buffer + count);
        close(client);
        return bytes;
    }

    int port = 0;

private:
    int _listener = socket(AF_INET, SOCK_STREAM, 0);
};
