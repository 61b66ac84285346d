#pragma once

#include "engine/base/Map.h"
#include "engine/scene/Component.h"

#include <string>

namespace engine {

class Node;

/// The components of one node, by name.
class ComponentContainer {
public:
    explicit ComponentContainer(Node* owner) : _owner(owner) {}

    Component* get(const std::string& name) const { return _components.at(name); }
    bool isEmpty() const { return _components.empty(); }
    bool add(Component* component);
    bool remove(const std::string& name);
    bool remove(Component* component);
    void removeAll();

    /// Pass on what happens to the node.
    void visit(float dt);
    void onEnter();
    void onExit();

private:
    template <class Function>
    void forEach(Function function);

    Map<std::string, Component*> _components;
    Node* _owner;
};

} // namespace engine
