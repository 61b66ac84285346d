/*
 * Keeps a node's components by name and passes the node's updates, entries and exits on to them. A
 * component's owner pointer is set on adding, cleared on removal and checked before each call in a
 * walk, which lets callbacks change the container.
 */
#include "engine/scene/ComponentContainer.h"

#include "engine/scene/Node.h"
#include "engine/scene/Snapshot.h"

#include <ranges>

namespace engine {

bool ComponentContainer::add(Component* component) {
    ENGINE_ASSERT(component != nullptr, "Component must be non-nil");
    ENGINE_ASSERT(component->getOwner() == nullptr, "Component already added. It can't be added again");
    ENGINE_ASSERT(!get(component->getName()), "ComponentContainer already have this kind of component");
    _components.insert(component->getName(), component);
    component->setOwner(_owner);
    component->onAdd();
    return true;
}

bool ComponentContainer::remove(const std::string& name) {
    Component* component = get(name);
    if (!component)
        return false;
    // Erasing may drop the last other reference, and the calls below still need the object.
    component->retain();
    _components.erase(name);
    component->onRemove();
    component->setOwner(nullptr);
    component->release();
    return true;
}

bool ComponentContainer::remove(Component* component) {
    return remove(component->getName());
}

void ComponentContainer::removeAll() {
    if (isEmpty())
        return;
    // Moved out first, so that onRemove can change the container without disturbing this loop.
    const Map<std::string, Component*> removed = std::move(_components);
    for (const auto& [name, component] : removed) {
        component->onRemove();
        component->setOwner(nullptr);
    }
    // If onRemove has added a component, the owner keeps its updates.
    if (isEmpty())
        _owner->unscheduleUpdate();
}

void ComponentContainer::visit(float dt) {
    forEach([dt](Component* component) { component->update(dt); });
}

void ComponentContainer::onEnter() {
    forEach([](Component* component) { component->onEnter(); });
}

void ComponentContainer::onExit() {
    forEach([](Component* component) { component->onExit(); });
}

template <class Function>
void ComponentContainer::forEach(Function function) {
    // The copy keeps the walk valid when a callback adds or removes components, and the owner
    // check skips those removed meanwhile.
    const Snapshot<Component> components(std::views::values(_components));
    for (Component* component : components)
        if (component->getOwner() == _owner)
            function(component);
}

} // namespace engine
