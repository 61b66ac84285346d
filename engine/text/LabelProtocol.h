#pragma once

#include <string>

namespace engine {

/// Implemented by nodes that show a text.
class LabelProtocol {
public:
    virtual ~LabelProtocol() = default;
    virtual void setString(const std::string& text) = 0;
    virtual const std::string& getString() const = 0;
};

} // namespace engine
