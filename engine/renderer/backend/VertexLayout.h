#pragma once

#include "engine/renderer/backend/Types.h"

#include <string>
#include <unordered_map>

namespace engine::backend {

/// How the vertices in a buffer are read.
class VertexLayout {
public:
    struct Attribute {
        std::string name;
        VertexFormat format = VertexFormat::INT3;
        std::uint32_t offset = 0;
        std::uint32_t index = 0;
        bool normalized = false; ///< only of UBYTE4: read as 0 to 1

        bool operator==(const Attribute&) const = default;
    };

    /// Replaces an attribute of the same name. index is the location in the program's active attributes.
    void setAttribute(const std::string& name, std::uint32_t index, VertexFormat format, std::uint32_t offset,
                      bool normalized);
    void setLayout(std::uint32_t stride, VertexStepMode stepMode);

    const std::unordered_map<std::string, Attribute>& getAttributes() const { return _attributes; }
    std::uint32_t getStride() const { return _stride; }
    VertexStepMode getVertexStepMode() const { return _stepMode; }
    bool isValid() const { return _stride != 0; }

private:
    std::unordered_map<std::string, Attribute> _attributes;
    std::uint32_t _stride = 0;
    VertexStepMode _stepMode = VertexStepMode::VERTEX;
};

} // namespace engine::backend
