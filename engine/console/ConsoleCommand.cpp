#include "engine/console/ConsoleCommand.h"

#include "engine/base/CallIfSet.h"
#include "engine/console/ConsoleUtility.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

constexpr std::size_t TAB_WIDTH = 8;
constexpr std::size_t TABS_BEFORE_HELP = 3;

} // namespace

ConsoleCommand::ConsoleCommand(std::string name, std::string help, Callback callback)
    : _name(std::move(name)), _help(std::move(help)), _callback(std::move(callback)) {}

void ConsoleCommand::addSubCommand(ConsoleCommand subCommand) {
    delSubCommand(subCommand._name);
    _subCommands.push_back(std::move(subCommand));
}

const ConsoleCommand* ConsoleCommand::getSubCommand(const std::string& name) const {
    const auto found = std::ranges::find(_subCommands, name, &ConsoleCommand::_name);
    return found == _subCommands.end() ? nullptr : &*found;
}

ConsoleCommand* ConsoleCommand::getSubCommand(const std::string& name) {
    return const_cast<ConsoleCommand*>(std::as_const(*this).getSubCommand(name));
}

void ConsoleCommand::delSubCommand(const std::string& name) {
    const auto found = std::ranges::find(_subCommands, name, &ConsoleCommand::_name);
    if (found != _subCommands.end())
        _subCommands.erase(found);
}

void ConsoleCommand::commandGeneric(int fd, const std::string& args) const {
    const std::string key = args.starts_with(' ') ? args : args.substr(0, args.find(' '));
    if (key == "help" || key == "-h")
        return commandHelp(fd, args);
    const ConsoleCommand* subCommand = getSubCommand(key);
    callIfSet(subCommand ? subCommand->_callback : _callback, fd, args);
}

void ConsoleCommand::commandHelp(int fd, const std::string&) const {
    if (!_help.empty())
        ConsoleUtility::mydprintf(fd, "%s\n", _help.c_str());
    sendHelp(fd, "");
}

void ConsoleCommand::sendHelp(int fd, const char* title) const {
    if (*title)
        ConsoleUtility::mydprintf(fd, "%s", title);
    for (const ConsoleCommand& command : _subCommands) {
        if (command._help.empty())
            continue;
        const std::size_t filled = std::min(command._name.size() / TAB_WIDTH, TABS_BEFORE_HELP);
        const std::string tabs(TABS_BEFORE_HELP - filled, '\t');
        ConsoleUtility::mydprintf(fd, "\t%s%s%s\n", command._name.c_str(), tabs.c_str(),
                                  command._help.c_str());
    }
}

} // namespace engine
