#include "engine/console/Console.h"

#include "engine/base/Log.h"
#include "engine/console/ConsoleSession.h"

#include <algorithm>
#include <cerrno>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>

namespace engine {

namespace {

// How long a stop request, a log line or the rest of a reply may go unnoticed.
constexpr int PASS_MILLISECONDS = 50;
constexpr int MOST_WAITING_TASKS = 256;
constexpr std::size_t LONGEST_LINE = 511;
constexpr std::string_view UPLOAD = "upload";
constexpr int NOT_WATCHED = -1;

/// A client is not heard while it is behind with reading, or the main thread with its commands: it can fill
/// neither the memory nor a frame.
pollfd watch(const ConsoleClient& client) {
    if (client.hasBacklog())
        return {client.getDescriptor(), POLLOUT, 0};
    return {client.waitingTasks < MOST_WAITING_TASKS ? client.getDescriptor() : NOT_WATCHED, POLLIN, 0};
}

} // namespace

void Console::loop() {
    std::vector<pollfd> watched;
    while (!_stopRequested) {
        watched.clear();
        for (const auto& session : _sessions)
            watched.push_back(watch(*session->client));
        // Without a free descriptor the socket stays ready, and the loop would spin.
        watched.push_back({std::exchange(_acceptFailed, false) ? NOT_WATCHED : _listenFd, POLLIN, 0});

        if (poll(watched.data(), watched.size(), PASS_MILLISECONDS) < 0 && errno != EINTR)
            engine::log("Abnormal error in select()\n");

        for (std::size_t i = 0; i < _sessions.size(); ++i)
            if (watched[i].events == POLLIN && watched[i].revents != 0)
                serve(*_sessions[i]);
        if (watched.back().revents != 0)
            addClient();
        forwardDebugStrings();
        removeEndedClients();
    }

    for (const auto& session : _sessions)
        session->client->disconnect();
    _sessions.clear();
}

void Console::addClient() {
    const int fd = accept4(_listenFd, nullptr, nullptr, SOCK_CLOEXEC);
    _acceptFailed = fd < 0;
    if (_acceptFailed)
        return;
    _sessions.push_back(std::make_unique<Session>());
    _sessions.back()->client = ConsoleClient::adopt(fd);
    Utility::sendPrompt(fd);
}

void Console::removeEndedClients() {
    std::erase_if(_sessions, [](const auto& session) {
        ConsoleClient& client = *session->client;
        client.flush();
        if (!client.hasEnded() || client.hasBacklog())
            return false;
        client.disconnect();
        return true;
    });
}

void Console::serve(Session& session) {
    if (session.client->hasEnded())
        return;
    if (!session.upload)
        return parseCommand(session);
    if (session.upload->receive(*session.client)) {
        session.upload.reset();
        performCommands(session);
    }
}

void Console::parseCommand(Session& session) {
    ConsoleClient& client = *session.client;
    std::string& line = session.line;

    // An upload is longer than any line, so it is told by its first word, before more is read.
    const std::size_t wanted = line.size() <= UPLOAD.size() ? UPLOAD.size() + 1 : LONGEST_LINE;
    line += client.readBytes("\n", wanted - line.size());

    if (line.size() > UPLOAD.size() && line.starts_with(UPLOAD)) {
        if (line.back() == ' ')
            session.upload.emplace(_writablePath);
        else
            client.send("upload: invalid args! Type 'help' for options\n");
    } else if (line.ends_with('\n') || line.size() == LONGEST_LINE || (client.hasEnded() && !line.empty())) {
        // A longer line keeps its newline, which behind a last separator counts as an empty command.
        if (line.ends_with('\n') && line.size() <= UPLOAD.size())
            line.pop_back();
        for (std::string& command : Utility::split(line, _commandSeparator))
            session.commands.push_back(Utility::trim(command));
    } else {
        return;
    }
    line.clear();
    performCommands(session);
}

/// Runs to the end of the line, or to an upload, which has to wait for its bytes.
void Console::performCommands(Session& session) {
    const int fd = session.client->getDescriptor();
    try {
        for (; !session.commands.empty() && !session.upload; session.commands.pop_front())
            performCommand(fd, session.commands.front());
    } catch (const std::runtime_error& error) {
        session.client->send(error.what());
        session.commands.clear();
    }

    // In one step: the prompt comes before what the tasks print, and the first pass after it runs them.
    std::lock_guard lock(_exchangeMutex);
    if (!session.upload)
        Utility::sendPrompt(fd);
    std::ranges::move(_tasksOfLine, std::back_inserter(_tasks));
    _tasksOfLine.clear();
}

void Console::performCommand(int fd, const std::string& command) {
    std::vector<std::string> words = Utility::split(command, ' ');
    if (words.empty())
        throw std::runtime_error("Unknown command. Type 'help' for options\n");
    const Command* found = getCommand(Utility::trim(words.front()));
    if (!found)
        throw std::runtime_error("Unknown command " + command + ". Type 'help' for options\n");

    std::string args;
    for (std::size_t i = 1; i < words.size(); ++i)
        args += (i > 1 ? " " : "") + Utility::trim(words[i]);
    found->commandGeneric(fd, args);
}

} // namespace engine
