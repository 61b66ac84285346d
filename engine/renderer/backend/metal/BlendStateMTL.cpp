/*
 * Translates a blend description into Metal's terms once, at construction, so that readers just
 * fetch the result. Operations and factors go through tables indexed by enumeration number, and
 * the write mask becomes four channel flags.
 */
#include "engine/renderer/backend/metal/BlendStateMTL.h"

namespace engine::backend {

namespace {

// By the numbers of the backend's enumerations. Numbers without a counterpart act as the first entry.

constexpr metal::BlendOperation blendOperations[] = {
    metal::BlendOperation::Add,
    metal::BlendOperation::Subtract,
    metal::BlendOperation::ReverseSubtract,
};

// The order must follow BlendFactor. Entries 10 and 12 stand for the two constant alpha factors,
// which act as zero, and BLEND_COLOR is 13.
constexpr metal::BlendFactor blendFactors[] = {
    metal::BlendFactor::Zero,
    metal::BlendFactor::One,
    metal::BlendFactor::SourceColor,
    metal::BlendFactor::OneMinusSourceColor,
    metal::BlendFactor::SourceAlpha,
    metal::BlendFactor::OneMinusSourceAlpha,
    metal::BlendFactor::DestinationColor,
    metal::BlendFactor::OneMinusDestinationColor,
    metal::BlendFactor::DestinationAlpha,
    metal::BlendFactor::OneMinusDestinationAlpha,
    metal::BlendFactor::Zero,
    metal::BlendFactor::SourceAlphaSaturated,
    metal::BlendFactor::Zero,
    metal::BlendFactor::BlendColor,
};

template <class Value, std::size_t count, class Number>
Value lookUp(const Value (&table)[count], Number number) {
    // The unsigned conversion turns a negative number into a huge one, so one comparison covers
    // both ends. For the three operations, 3 and -1 both give entry 0, Add.
    const auto index = static_cast<std::size_t>(number);
    return table[index < count ? index : 0];
}

// Compares the whole mask, not its bits: RED and GREEN together make 3, which matches nothing, so
// all four flags are false.
std::array<bool, 4> writtenChannels(ColorWriteMask mask) {
    const bool isAll = mask == ColorWriteMask::ALL;
    return {isAll || mask == ColorWriteMask::RED, isAll || mask == ColorWriteMask::GREEN,
            isAll || mask == ColorWriteMask::BLUE, isAll || mask == ColorWriteMask::ALPHA};
}

} // namespace

BlendStateMTL::BlendStateMTL(const BlendDescriptor& descriptor)
    : _blendDescriptorMTL{
          writtenChannels(descriptor.writeMask),
          descriptor.blendEnabled,
          lookUp(blendOperations, descriptor.rgbBlendOperation),
          lookUp(blendOperations, descriptor.alphaBlendOperation),
          lookUp(blendFactors, descriptor.sourceRGBBlendFactor),
          lookUp(blendFactors, descriptor.destinationRGBBlendFactor),
          lookUp(blendFactors, descriptor.sourceAlphaBlendFactor),
          lookUp(blendFactors, descriptor.destinationAlphaBlendFactor),
      } {}

} // namespace engine::backend
