#pragma once

#include "engine/console/Console.h"
#include "engine/console/ConsoleClient.h"
#include "engine/console/ConsoleUpload.h"

#include <deque>

namespace engine {

/// How far the network thread has got with one client. Between two passes it may be anywhere in a line.
struct Console::Session {
    std::shared_ptr<ConsoleClient> client;
    std::string line;                    // as far as it has come
    std::deque<std::string> commands;    // of a whole line, not yet run
    std::optional<ConsoleUpload> upload; // takes the client's bytes while it lasts
};

} // namespace engine
