/*
 * Checks what the device reports about the GPU, that it returns null for buffers and textures too
 * large to allocate, and that buffers stop updates that reach past their end.
 */
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/DeviceInfo.h"
#include "tests/engine/renderer/backend/Painter.h"

#include <gtest/gtest.h>

using namespace engine::backend;

namespace {

TEST(DeviceTest, TellsWhatTheGPUCanDo) {
    DeviceInfo* info = Device::getInstance()->getDeviceInfo();
    EXPECT_STRNE(info->getRenderer(), "");
    EXPECT_EQ(info->getMaxTextureSize(), 16384);
    EXPECT_TRUE(info->checkForFeatureSupported(FeatureType::S3TC));
    EXPECT_TRUE(info->checkForFeatureSupported(FeatureType::PACKED_DEPTH_STENCIL));
    EXPECT_FALSE(info->checkForFeatureSupported(FeatureType::ETC1));
}

TEST(DeviceTest, ReturnsNullWhenTheGPURunsOutOfMemory) {
    // Asks for 2 to the power of 60 bytes, far more than any memory holds.
    EXPECT_EQ(Device::getInstance()->newBuffer(std::size_t{1} << 60, BufferType::VERTEX, BufferUsage::STATIC),
              nullptr);
    EXPECT_EQ(newTexture(PixelFormat::RGBA8888, 1u << 20, 1u << 20), nullptr);
}

TEST(DeviceTest, RefusesUpdatesThatLeaveTheBuffer) {
    const Owned<Buffer> buffer(
        Device::getInstance()->newBuffer(64, BufferType::VERTEX, BufferUsage::DYNAMIC));
    const char data[64] = {};
    // Ends exactly at the limit, as 60 + 4 = 64.
    buffer->updateSubData(data, 60, 4);
    EXPECT_DEATH(buffer->updateSubData(data, 61, 4), "Assertion");
    // The sum of offset and size wraps round to 3, so comparing that sum with 64 would not be
    // enough.
    EXPECT_DEATH(buffer->updateSubData(data, SIZE_MAX, 4), "Assertion");
}

} // namespace
