#pragma once

namespace engine {

/// The debug console, as far as the director knows it: it is handed every finished log line.
class Console {
public:
    virtual ~Console() = default;

    /// Any thread may call it.
    virtual void log(const char* line) = 0;
};

} // namespace engine
