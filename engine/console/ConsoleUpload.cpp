#include "engine/console/ConsoleUpload.h"

#include "engine/base/Base64.h"
#include "engine/base/StringUtils.h"
#include "engine/console/ConsoleClient.h"

#include <cstdio>
#include <cstdlib>
#include <unistd.h>

namespace engine {

namespace {

constexpr std::string_view invalid_filename_char = ":/\\?%*<>\"|\r\n\t";
constexpr std::size_t LONGEST_NAME = 511;
constexpr std::size_t BYTES_AT_A_TIME = 16384;
constexpr std::size_t GROUP_CHARACTERS = 4;
constexpr int GROUP_BYTES = 3;

constexpr std::string_view CANNOT_CREATE = "can't create file!\n";

} // namespace

ConsoleUpload::~ConsoleUpload() {
    if (!_partialPath.empty())
        std::remove(_partialPath.c_str());
}

bool ConsoleUpload::receive(ConsoleClient& client) {
    const bool over = _file.is_open() ? receiveContent(client) : receiveName(client);
    if (!over && client.hasEnded())
        client.send(CANNOT_CREATE);
    return over || client.hasEnded();
}

bool ConsoleUpload::receiveName(ConsoleClient& client) {
    _name += client.readBytes(std::string(invalid_filename_char) + ' ', LONGEST_NAME - _name.size());
    if (_name.find_first_of(invalid_filename_char) != std::string::npos) {
        client.send("upload: invalid file name!\n");
        return true;
    }
    if (_name.ends_with(' '))
        _name.pop_back();
    else if (_name.size() < LONGEST_NAME)
        return false;

    // No upload can have this name, for its percent sign.
    _partialPath = _folder + StringUtils::format(".upload%%%d-%d", getpid(), client.getDescriptor());
    _file.open(_partialPath, std::ios::binary);
    if (!_file)
        client.send(CANNOT_CREATE);
    return !_file;
}

bool ConsoleUpload::receiveContent(ConsoleClient& client) {
    for (const char c : client.readBytes("\n", BYTES_AT_A_TIME)) {
        if (c == '\n') {
            if (!commit())
                client.send(CANNOT_CREATE);
            return true;
        }
        _group += c;
        if (_group.size() == GROUP_CHARACTERS) {
            // After a failure the rest is still read, or it would be taken for commands.
            if (_file)
                writeGroup();
            _group.clear();
        }
    }
    return false;
}

void ConsoleUpload::writeGroup() {
    unsigned char* bytes = nullptr;
    const int count =
        base64Decode(reinterpret_cast<const unsigned char*>(_group.data()), GROUP_CHARACTERS, &bytes);
    // The decoder skips what it does not know, which shows as too few bytes.
    const int padding = _group.ends_with("==") ? 2 : _group.ends_with('=') ? 1 : 0;
    if (count == GROUP_BYTES - padding)
        _file.write(reinterpret_cast<const char*>(bytes), count);
    else
        _file.setstate(std::ios::failbit);
    std::free(bytes);
}

bool ConsoleUpload::commit() {
    _file.close();
    const bool whole = _file && (_group.empty() || _group == "\r");
    if (!whole || std::rename(_partialPath.c_str(), (_folder + _name).c_str()) != 0)
        return false;
    _partialPath.clear();
    return true;
}

} // namespace engine
