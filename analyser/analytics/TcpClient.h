#pragma once

#include <cstddef>
#include <memory>
#include <string>

class TcpClient_Pimpl;

/// An outgoing connection. One thread uses it; cancel may come from another.
class TcpClient {
public:
    TcpClient();
    ~TcpClient();
    TcpClient(const TcpClient&) = delete;
    TcpClient& operator=(const TcpClient&) = delete;

    /// Gives up after 5 seconds.
    bool connect(const std::string& host, int port);
    /// Everything or false, which also disconnects; gives up after 5 seconds without progress.
    bool send(const unsigned char* bytes, std::size_t length);
    bool isConnected() const;
    void disconnect();

    /// Ends a running connect or send soon, and every later one at once.
    void cancel();

private:
    std::unique_ptr<TcpClient_Pimpl> _pimpl;
};
