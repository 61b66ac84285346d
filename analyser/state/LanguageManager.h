#pragma once

#include <string>
#include <unordered_map>

/// The texts of the interface in the user's language.
class LanguageManager {
public:
    static LanguageManager* getInstance();

    /// Reads the table, once, before other threads run; from then on every thread may ask.
    void load();
    void load(const std::string& file);
    /// A key without text shows itself.
    std::string getStringForKey(const std::string& key) const;

private:
    std::unordered_map<std::string, std::string> _texts;
};
