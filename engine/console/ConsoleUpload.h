#pragma once

#include <fstream>
#include <string>

namespace engine {

class ConsoleClient;

/// A file on its way from a client: its name, a blank, its content in base64 and a newline. It is written
/// under another name, and takes the place of an older file only when all of it has come.
class ConsoleUpload {
public:
    /// The folder ends in "/".
    explicit ConsoleUpload(std::string folder) : _folder(std::move(folder)) {}
    ~ConsoleUpload();

    /// Takes what has arrived. True once the upload is over; the client has then been told if it failed.
    bool receive(ConsoleClient& client);

private:
    bool receiveName(ConsoleClient& client);
    bool receiveContent(ConsoleClient& client);
    void writeGroup();
    bool commit();

    std::string _folder;
    std::string _name;
    std::string _partialPath; // empty while there is no such file
    std::ofstream _file;
    std::string _group; // characters that are not yet decoded
};

} // namespace engine
