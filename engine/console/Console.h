#pragma once

#include "engine/base/Ref.h"
#include "engine/console/ConsoleCommand.h"
#include "engine/console/ConsoleUtility.h"
#include "engine/math/Rect.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

namespace engine {

class ConsoleClient;
class Node;

/// A shell into the running program for its developers, reached with any TCP terminal. It listens only when
/// asked to, and then asks for no password: whoever connects may end the program and replace files in the
/// writable folder.
///
/// Commands, the separator and the bind address are changed only by a command, or while it does not listen.
class Console : public Ref {
public:
    using Command = ConsoleCommand;
    using Utility = ConsoleUtility;

    Console();
    ~Console() override;

    /// On all interfaces, unless there is a bind address.
    bool listenOnTCP(int port);
    /// Takes ownership of a socket that listens already, unless it answers false.
    bool listenOnFileDescriptor(int fd);
    /// Ends every connection and waits for the network thread.
    void stop();
    /// A numeric IPv4 or IPv6 address.
    void setBindAddress(const std::string& address) { _bindAddress = address; }
    bool isIpv6Server() const { return _ipv6Server; }

    /// Parts the commands of one line.
    virtual char getCommandSeparator() const { return _commandSeparator; }
    virtual void setCommandSeparator(char separator) { _commandSeparator = separator; }

    /// A command takes the place of one of the same name. What is not there is null, or left alone.
    void addCommand(const Command& command) { _commands.addSubCommand(command); }
    Command* getCommand(const std::string& name) { return _commands.getSubCommand(name); }
    void delCommand(const std::string& name) { _commands.delSubCommand(name); }
    void addSubCommand(const std::string& commandName, const Command& subCommand);
    void addSubCommand(Command& command, const Command& subCommand) { command.addSubCommand(subCommand); }
    const Command* getSubCommand(const std::string& commandName, const std::string& name);
    const Command* getSubCommand(const Command& command, const std::string& name) {
        return command.getSubCommand(name);
    }
    void delSubCommand(const std::string& commandName, const std::string& name);
    void delSubCommand(Command& command, const std::string& name) { command.delSubCommand(name); }

    /// For the callback of a command: runs the function on the main thread, after the prompt of the line.
    /// What it sends to the descriptor reaches that client or, if it has gone, nobody.
    void performInMainThread(int fd, std::function<void()> function);
    /// The main thread's share of the work. The director calls it on every pass, also while it is paused or
    /// stopped, when the scheduler would not.
    void update();

    /// Passes a line on to the clients, if they have asked for that. Any thread may call it.
    virtual void log(const char* line);

private:
    struct Session;

    struct Task {
        std::shared_ptr<ConsoleClient> client;
        std::function<void()> function;
    };

    /// A copy for the network thread of what only the main thread may read.
    struct EngineState {
        struct View {
            Size points;
            Size pixels;
            Size designResolution;
            int resolutionPolicy = 0;
            Rect visibleRect;
        };

        bool displayStats = false;
        const char* projection = "";
        std::optional<View> view;
    };

    static EngineState readEngineState();
    void publishEngineState();
    EngineState getEngineState() const;

    // The network thread
    void loop();
    void addClient();
    void serve(Session& session);
    void parseCommand(Session& session);
    void performCommands(Session& session);
    void performCommand(int fd, const std::string& command);
    void forwardDebugStrings();
    void removeEndedClients();

    // The built-in commands
    using Args = const std::string&;
    void createCommands();
    void commandAllocator(int fd, Args args);
    void commandConfig(int fd, Args args);
    void commandDebugMsg(int fd, Args args);
    void commandDebugMsgSubCommandOnOff(int fd, Args args);
    void commandDirectorSubCommandPause(int fd, Args args);
    void commandDirectorSubCommandResume(int fd, Args args);
    void commandDirectorSubCommandStop(int fd, Args args);
    void commandDirectorSubCommandStart(int fd, Args args);
    void commandDirectorSubCommandEnd(int fd, Args args);
    void commandExit(int fd, Args args);
    void commandFileUtils(int fd, Args args);
    void commandFileUtilsSubCommandFlush(int fd, Args args);
    void commandFps(int fd, Args args);
    void commandFpsSubCommandOnOff(int fd, Args args);
    void commandHelp(int fd, Args args);
    void commandProjection(int fd, Args args);
    void commandProjectionSubCommand2d(int fd, Args args);
    void commandProjectionSubCommand3d(int fd, Args args);
    void commandResolution(int fd, Args args);
    void commandResolutionSubCommandEmpty(int fd, Args args);
    void commandSceneGraph(int fd, Args args);
    void commandTextures(int fd, Args args);
    void commandTexturesSubCommandFlush(int fd, Args args);
    void commandTouchSubCommandTap(int fd, Args args);
    void commandTouchSubCommandSwipe(int fd, Args args);
    void commandUpload(int fd, Args args);
    void commandVersion(int fd, Args args);

    Command _commands; // has no name: the commands are its sub-commands
    char _commandSeparator = '|';
    std::string _bindAddress;
    bool _ipv6Server = false;

    std::thread _thread;
    std::atomic<bool> _running = false;
    std::atomic<bool> _stopRequested = false;

    // While the network thread runs, these are its own.
    int _listenFd = -1;
    bool _acceptFailed = false;
    std::string _writablePath;
    std::vector<std::unique_ptr<Session>> _sessions;
    std::vector<Task> _tasksOfLine;

    std::atomic<bool> _forwardDebugStrings = false;
    std::mutex _debugStringsMutex;
    std::vector<std::string> _debugStrings;

    mutable std::mutex _exchangeMutex; // guards the two that follow
    std::vector<Task> _tasks;
    EngineState _engineState;
};

} // namespace engine
