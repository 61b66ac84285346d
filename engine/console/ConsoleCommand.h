#pragma once

#include <functional>
#include <list>
#include <string>

namespace engine {

/// A word that the console understands, with the words that may follow it. A copy has sub-commands of its
/// own.
class ConsoleCommand {
public:
    /// Runs on the network thread. The arguments of a sub-command begin with its own name.
    using Callback = std::function<void(int fd, const std::string& args)>;

    ConsoleCommand() = default;
    /// Without a help text the command is left out of listings.
    ConsoleCommand(std::string name, std::string help, Callback callback = nullptr);

    const std::string& getName() const { return _name; }
    const std::string& getHelp() const { return _help; }
    void addCallback(const Callback& callback) { _callback = callback; }

    /// Takes the place of a sub-command of the same name.
    void addSubCommand(ConsoleCommand subCommand);
    const ConsoleCommand* getSubCommand(const std::string& name) const;
    ConsoleCommand* getSubCommand(const std::string& name);
    void delSubCommand(const std::string& name);

    /// Answers with the help, or calls the sub-command that the first word names, or else this command.
    void commandGeneric(int fd, const std::string& args) const;
    void commandHelp(int fd, const std::string& args) const;
    /// Lists the sub-commands under a title.
    void sendHelp(int fd, const char* title) const;

private:
    std::string _name;
    std::string _help;
    mutable Callback _callback;             // may change itself while it runs
    std::list<ConsoleCommand> _subCommands; // a list, so that pointers to them last
};

} // namespace engine
