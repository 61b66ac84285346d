/*
 * Turns signals into a flag that the program polls with hasArrived(). The constructor saves the
 * former actions and the destructor puts them back. The flag belongs to the whole process, since a
 * handler is given no object.
 */
#include "platform/foundation/QuitSignals.h"

#include <atomic>

namespace platform {

namespace {

std::atomic<bool> arrived = false;

} // namespace

QuitSignals::QuitSignals() {
    arrived = false;
    struct sigaction note {};
    note.sa_handler = [](int) { arrived = true; };
    // System calls that can be restarted go on after the handler instead of failing with EINTR.
    note.sa_flags = SA_RESTART;
    for (std::size_t i = 0; i < SIGNALS.size(); ++i) {
        sigaction(SIGNALS[i], nullptr, &_actionsBefore[i]);
        if (_actionsBefore[i].sa_handler != SIG_IGN)
            sigaction(SIGNALS[i], &note, nullptr);
    }
    struct sigaction ignore {};
    ignore.sa_handler = SIG_IGN;
    sigaction(SIGPIPE, &ignore, &_pipeActionBefore);
}

QuitSignals::~QuitSignals() {
    for (std::size_t i = 0; i < SIGNALS.size(); ++i)
        sigaction(SIGNALS[i], &_actionsBefore[i], nullptr);
    sigaction(SIGPIPE, &_pipeActionBefore, nullptr);
}

bool QuitSignals::hasArrived() const {
    return arrived;
}

} // namespace platform
