#pragma once

#include <functional>
#include <string>
#include <unordered_map>

namespace engine {

class Ref;

/// Makes objects from the name of their class. A class registers itself by a static TInfo.
class ObjectFactory {
public:
    using CreateFunction = Ref* (*)();
    using CreateCallback = std::function<Ref*()>;

    struct TInfo {
        TInfo() = default;
        /// Both register the new record.
        TInfo(const std::string& className, CreateFunction createFunction);
        TInfo(const std::string& className, CreateCallback createCallback);

        std::string _className;
        CreateFunction _createFunction = nullptr;
        CreateCallback _createCallback;
    };

    static ObjectFactory* getInstance();
    static void destroyInstance();
    virtual ~ObjectFactory() = default;

    /// The first record of a name stays in force.
    void registerType(const TInfo& info);
    /// Null for a name that nobody registered.
    Ref* createObject(const std::string& className) const;

private:
    static ObjectFactory* _sharedFactory;
    std::unordered_map<std::string, TInfo> _registry;
};

} // namespace engine
