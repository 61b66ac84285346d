#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace engine {

class Node;

/// Something that a node carries under a name, and that is told what happens to the node.
class Component : public Ref {
public:
    static Component* create();
    virtual bool init() { return true; }

    bool isEnabled() const { return _enabled; }
    virtual void setEnabled(bool enabled) { _enabled = enabled; }

    /// The name counts when the component is added; a later one does not move it.
    const std::string& getName() const { return _name; }
    virtual void setName(const std::string& name) { _name = name; }

    Node* getOwner() const { return _owner; }
    virtual void setOwner(Node* owner) { _owner = owner; }

    /// Called every frame while the owner runs, whether the component is enabled or not.
    virtual void update(float) {}
    virtual bool serialize(void*) { return true; }

    virtual void onEnter() {}
    virtual void onExit() {}
    virtual void onAdd() {}
    virtual void onRemove() {}

protected:
    Component() = default;

    Node* _owner = nullptr;
    std::string _name;
    bool _enabled = true;
};

} // namespace engine
