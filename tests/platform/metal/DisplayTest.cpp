#include "platform/metal/Device.h"

#include <gtest/gtest.h>

#include <epoxy/glx.h>
#include <sys/socket.h>

namespace {

void loseTheDisplay() {
    metal::Device::systemDefault();
    std::atexit(std::abort); // stands for a handler that would wait for ever
    shutdown(ConnectionNumber(glXGetCurrentDisplay()), SHUT_RDWR);
    XSync(glXGetCurrentDisplay(), False);
}

TEST(DisplayDeathTest, ItsLossEndsTheProcessAtOnce) {
    EXPECT_EXIT(loseTheDisplay(), testing::ExitedWithCode(EXIT_FAILURE), "display is lost");
}

} // namespace
