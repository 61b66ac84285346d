/*
 * Stores how vertices are read: attributes keyed by name, plus one stride and step mode for the
 * whole layout.
 */
#include "engine/renderer/backend/VertexLayout.h"

namespace engine::backend {

void VertexLayout::setAttribute(const std::string& name, std::uint32_t index, VertexFormat format,
                                std::uint32_t offset, bool normalized) {
    _attributes[name] = {name, format, offset, index, normalized};
}

// With a stride of 0, isValid reports false.
void VertexLayout::setLayout(std::uint32_t stride, VertexStepMode stepMode) {
    _stride = stride;
    _stepMode = stepMode;
}

} // namespace engine::backend
