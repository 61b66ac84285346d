/*
 * Links the network thread of the console with the main thread. Commands collect tasks for their
 * line; update() takes the tasks handed over in _tasks, runs them on the main thread and then
 * publishes a fresh copy of the engine state for the network thread to read. Log lines travel the
 * other way, from any thread into a buffer that is sent on to the clients.
 */
#include "engine/console/Console.h"

#include "engine/console/ConsoleSession.h"

namespace engine {

Console::Console() {
    createCommands();
}

Console::~Console() {
    stop();
}

void Console::addSubCommand(const std::string& commandName, const Command& subCommand) {
    if (Command* command = getCommand(commandName))
        command->addSubCommand(subCommand);
}

const Console::Command* Console::getSubCommand(const std::string& commandName, const std::string& name) {
    const Command* command = getCommand(commandName);
    return command ? command->getSubCommand(name) : nullptr;
}

void Console::delSubCommand(const std::string& commandName, const std::string& name) {
    if (Command* command = getCommand(commandName))
        command->delSubCommand(name);
}

void Console::performInMainThread(int fd, std::function<void()> function) {
    if (auto client = ConsoleClient::find(fd)) {
        ++client->waitingTasks;
        // The task shares ownership of the client, which keeps the descriptor open, so its number
        // cannot pass to another connection before the function has run.
        _tasksOfLine.push_back({std::move(client), std::move(function)});
    }
}

void Console::update() {
    std::vector<Task> tasks;
    {
        std::lock_guard lock(_exchangeMutex);
        // Swapping keeps the lock short and lets the tasks run without it, so the network thread
        // need not wait for them.
        tasks.swap(_tasks);
    }
    for (const Task& task : tasks) {
        task.function();
        --task.client->waitingTasks;
    }
    if (_running)
        publishEngineState();
}

void Console::publishEngineState() {
    const EngineState state = readEngineState();
    std::lock_guard lock(_exchangeMutex);
    _engineState = state;
}

Console::EngineState Console::getEngineState() const {
    std::lock_guard lock(_exchangeMutex);
    return _engineState;
}

void Console::log(const char* line) {
    if (!_forwardDebugStrings || !_running)
        return;
    std::lock_guard lock(_debugStringsMutex);
    _debugStrings.emplace_back(line);
}

void Console::forwardDebugStrings() {
    std::vector<std::string> lines;
    {
        std::lock_guard lock(_debugStringsMutex);
        lines.swap(_debugStrings);
    }
    // Lines collected while nobody is connected are dropped here.
    for (const auto& session : _sessions)
        for (const std::string& line : lines)
            session->client->send(line);
}

} // namespace engine
