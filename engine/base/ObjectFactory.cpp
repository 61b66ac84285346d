/*
 * Keeps a registry from class names to creators. Constructing a named TInfo stores a copy of it in
 * the shared factory, and createObject later looks up the name and runs its creator.
 */
#include "engine/base/ObjectFactory.h"

namespace engine {

ObjectFactory::TInfo::TInfo(const std::string& className, CreateFunction createFunction)
    : _className(className), _createFunction(createFunction) {
    getInstance()->registerType(*this);
}

ObjectFactory::TInfo::TInfo(const std::string& className, CreateCallback createCallback)
    : _className(className), _createCallback(std::move(createCallback)) {
    getInstance()->registerType(*this);
}

// Null before any constructor runs, so static TInfo objects can register in whatever order they
// are initialized.
ObjectFactory* ObjectFactory::_sharedFactory = nullptr;

ObjectFactory* ObjectFactory::getInstance() {
    if (!_sharedFactory)
        _sharedFactory = new ObjectFactory;
    return _sharedFactory;
}

void ObjectFactory::destroyInstance() {
    delete _sharedFactory;
    // Resetting the pointer lets getInstance() build a new factory, which starts with an empty
    // registry.
    _sharedFactory = nullptr;
}

void ObjectFactory::registerType(const TInfo& info) {
    _registry.try_emplace(info._className, info);
}

Ref* ObjectFactory::createObject(const std::string& className) const {
    const auto entry = _registry.find(className);
    if (entry == _registry.end())
        return nullptr;
    const TInfo info = entry->second; // the creator may register types of its own
    // A plain function takes precedence over a callback; a record with neither yields null.
    if (info._createFunction)
        return info._createFunction();
    return info._createCallback ? info._createCallback() : nullptr;
}

} // namespace engine
