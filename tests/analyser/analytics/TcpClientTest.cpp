#include "analyser/analytics/TcpClient.h"

#include "tests/analyser/analytics/LoopbackServer.h"

#include <gtest/gtest.h>

#include <future>

namespace {

constexpr const char* HOST = "127.0.0.1";

TEST(TcpClient, SendsEverything) {
    LoopbackServer server;
    auto received = std::async(std::launch::async, [&server] { return server.receive(); });
    const std::vector<unsigned char> sent(5000000, 'x'); // more than the system buffers
    TcpClient client;
    ASSERT_TRUE(client.connect(HOST, server.port));
    EXPECT_TRUE(client.send(sent.data(), sent.size()));
    client.disconnect();
    EXPECT_FALSE(client.isConnected());
    EXPECT_TRUE(received.get() == sent);
}

TEST(TcpClient, NoticesThatNobodyListens) {
    LoopbackServer server;
    TcpClient client;
    const unsigned char byte = 0;
    EXPECT_FALSE(client.send(&byte, 1));
    ASSERT_TRUE(client.connect(HOST, server.port));
    close(server.acceptClient());
    EXPECT_FALSE(client.send(&byte, 1));
    EXPECT_FALSE(client.isConnected());

    server.stop();
    EXPECT_FALSE(client.connect(HOST, server.port));
    EXPECT_FALSE(client.connect("no such host.invalid", server.port));
}

TEST(TcpClient, CanBeCancelled) {
    LoopbackServer server;
    TcpClient client;
    ASSERT_TRUE(client.connect(HOST, server.port));
    auto sending = std::async(std::launch::async, [&client] {
        const std::vector<unsigned char> endless(100000000);
        return client.send(endless.data(), endless.size()); // the server never reads
    });
    client.cancel();
    EXPECT_FALSE(sending.get());
    EXPECT_FALSE(client.connect(HOST, server.port));
}

} // namespace
