/*
 * Translates the backend's depth and stencil descriptor into Metal's terms, once, when the state
 * is constructed. Enumerators are turned into Metal values through tables indexed by their number,
 * so the order of a table has to follow the order of its enumeration. The result sits in an
 * optional that stays empty when there is nothing to enable.
 */
#include "engine/renderer/backend/metal/DepthStencilStateMTL.h"

#include "engine/base/Assert.h"

namespace engine::backend {

namespace {

// By the numbers of the backend's enumerations.

constexpr metal::CompareFunction compareFunctions[] = {
    metal::CompareFunction::Never,    metal::CompareFunction::Less,         metal::CompareFunction::LessEqual,
    metal::CompareFunction::Greater,  metal::CompareFunction::GreaterEqual, metal::CompareFunction::Equal,
    metal::CompareFunction::NotEqual, metal::CompareFunction::Always,
};

constexpr metal::StencilOperation stencilOperations[] = {
    metal::StencilOperation::Keep,          metal::StencilOperation::Zero,
    metal::StencilOperation::Replace,       metal::StencilOperation::Invert,
    metal::StencilOperation::IncrementWrap, metal::StencilOperation::DecrementWrap,
};

// The array comes by reference so that its length is deduced and the check follows the table. With
// the six stencil operations, number 5 gives DecrementWrap and 6 trips the assertion; a negative
// number becomes huge as a size_t and trips it too.
template <class Value, std::size_t count, class Number>
Value lookUp(const Value (&table)[count], Number number) {
    const auto index = static_cast<std::size_t>(number);
    ENGINE_ASSERT(index < count, "");
    return table[index];
}

metal::StencilFace toMTLStencilFace(const StencilDescriptor& descriptor) {
    // These are matched to the members of StencilFace by position, so their order matters.
    return {
        lookUp(stencilOperations, descriptor.stencilFailureOperation),
        lookUp(stencilOperations, descriptor.depthFailureOperation),
        lookUp(stencilOperations, descriptor.depthStencilPassOperation),
        lookUp(compareFunctions, descriptor.stencilCompareFunction),
        descriptor.readMask,
        descriptor.writeMask,
    };
}

} // namespace

DepthStencilStateMTL::DepthStencilStateMTL(const DepthStencilDescriptor& descriptor)
    : DepthStencilState(descriptor) {
    // Depth writing counts by itself: with both tests off and writing on, a state is still made.
    if (!descriptor.depthTestEnabled && !descriptor.stencilTestEnabled && !descriptor.depthWriteEnabled)
        return;
    metal::DepthStencilState& state = _mtlDepthStencilState.emplace();
    // Without the depth test, the comparison keeps the default of metal::DepthStencilState.
    if (descriptor.depthTestEnabled)
        state.depthCompareFunction = lookUp(compareFunctions, descriptor.depthCompareFunction);
    state.isDepthWriteEnabled = descriptor.depthWriteEnabled;
    if (descriptor.stencilTestEnabled) {
        state.frontFace = toMTLStencilFace(descriptor.frontFaceStencil);
        state.backFace = toMTLStencilFace(descriptor.backFaceStencil);
    }
}

} // namespace engine::backend
