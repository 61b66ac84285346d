#pragma once

#include "engine/base/Data.h"

#include <string>

namespace engine {

/// The user's settings: typed values under text keys that outlive the program. Any thread may use it.
///
/// What is set is there at once for every reader, and on disk after flush(), destroyInstance() or the end of
/// the program. Settings of the older UserDefault.xml are taken over one by one, as they are asked for.
class UserDefault {
public:
    static UserDefault* getInstance();
    static void destroyInstance();

    /// Each answers the default when the key is absent or holds a value of another kind.
    bool getBoolForKey(const char* key, bool defaultValue = false);
    int getIntegerForKey(const char* key, int defaultValue = 0);
    float getFloatForKey(const char* key, float defaultValue = 0);
    double getDoubleForKey(const char* key, double defaultValue = 0);
    std::string getStringForKey(const char* key, const std::string& defaultValue = "");
    Data getDataForKey(const char* key, const Data& defaultValue = Data::Null);

    /// Each replaces a value of any kind.
    void setBoolForKey(const char* key, bool value);
    void setIntegerForKey(const char* key, int value);
    void setFloatForKey(const char* key, float value);
    void setDoubleForKey(const char* key, double value);
    void setStringForKey(const char* key, const std::string& value);
    void setDataForKey(const char* key, const Data& value);

    void flush();
    void deleteValueForKey(const char* key);

    /// The settings file of older versions.
    static bool isXMLFileExist();
    static const std::string& getXMLFilePath();
    /// That file is only ever emptied: always false.
    static bool createXMLFile() { return false; }

private:
    UserDefault() = default;

    static UserDefault* _userDefault;
};

} // namespace engine
