#pragma once

#include <array>
#include <csignal>

namespace platform {

/// While it exists, the signals by which a user or a session ends a program are noted instead of ending it.
/// One that the program was started to ignore stays ignored, and so is that a reader of its output has gone.
class QuitSignals {
public:
    QuitSignals();
    ~QuitSignals();
    QuitSignals(const QuitSignals&) = delete;
    QuitSignals& operator=(const QuitSignals&) = delete;

    bool hasArrived() const;

private:
    static constexpr std::array SIGNALS{SIGTERM, SIGINT, SIGHUP};

    std::array<struct sigaction, SIGNALS.size()> _actionsBefore{};
    struct sigaction _pipeActionBefore {};
};

} // namespace platform
