/*
 * Holds agents and obstacles in slots and moves them along with the crowd and the tile cache.
 * Adding a component takes a free slot, sets its back pointer and registers it; removing undoes
 * this, with the slot last. An update runs each component's step before the simulation and another
 * one after it.
 */
#include "engine/navmesh/NavMesh.h"

#include "engine/base/Held.h"
#include "engine/navmesh/NavMeshAgent.h"
#include "engine/navmesh/NavMeshObstacle.h"

#include <algorithm>

namespace engine {

namespace {

/// Whether the component has got a slot.
template <class T>
bool takeSlot(std::vector<T*>& slots, T* component) {
    // Null entries are the free slots, and the list never grows here. A full list or a component
    // that already has a mesh is refused without a message.
    const auto slot = std::ranges::find(slots, nullptr);
    if (slot == slots.end() || component->getNavMesh())
        return false;
    replaceHeld(*slot, component);
    return true;
}

/// That may be the end of the component.
template <class T>
void freeSlot(std::vector<T*>& slots, T* component) {
    // The component must be in the list; the callers make sure by testing its back pointer first.
    replaceHeld<T>(*std::ranges::find(slots, component), nullptr);
}

/// The slots stay where they are, whatever a step adds or removes.
template <class T>
void updateEach(const std::vector<T*>& slots, void (T::*step)(float), float dt) {
    for (T* component : slots) {
        if (component) {
            // The step may remove the component, which would otherwise be destroyed while its own
            // method runs.
            const Held<T> held(component);
            (component->*step)(dt);
        }
    }
}

} // namespace

NavMesh::~NavMesh() {
    // Free slots are null, which the remove method passes over, and removing leaves the list at
    // its length, so the loop stays valid.
    for (NavMeshAgent* agent : _agents)
        removeNavMeshAgent(agent);
    for (NavMeshObstacle* obstacle : _obstacles)
        removeNavMeshObstacle(obstacle);
}

void NavMesh::addNavMeshAgent(NavMeshAgent* agent) {
    if (!takeSlot(_agents, agent))
        return;
    agent->_navMesh = this;
    agent->addTo(&_crowd);
    agent->setNavMeshQuery(&_query);
}

void NavMesh::removeNavMeshAgent(NavMeshAgent* agent) {
    if (!agent || agent->_navMesh != this)
        return;
    agent->removeFrom(&_crowd);
    agent->setNavMeshQuery(nullptr);
    agent->_navMesh = nullptr;
    // Last, because the agent may be gone afterwards.
    freeSlot(_agents, agent);
}

void NavMesh::addNavMeshObstacle(NavMeshObstacle* obstacle) {
    if (!takeSlot(_obstacles, obstacle))
        return;
    obstacle->_navMesh = this;
    obstacle->addTo(&_tileCache);
}

void NavMesh::removeNavMeshObstacle(NavMeshObstacle* obstacle) {
    if (!obstacle || obstacle->_navMesh != this)
        return;
    obstacle->removeFrom(&_tileCache);
    obstacle->_navMesh = nullptr;
    freeSlot(_obstacles, obstacle);
}

void NavMesh::update(float dt) {
    const Held<NavMesh> held(this); // a move callback may take it from its scene
    updateEach(_agents, &NavMeshAgent::preUpdate, dt);
    updateEach(_obstacles, &NavMeshObstacle::preUpdate, dt);
    _crowd.update(dt, nullptr);
    _tileCache.advance(dt, _mesh);
    updateEach(_agents, &NavMeshAgent::postUpdate, dt);
    updateEach(_obstacles, &NavMeshObstacle::postUpdate, dt);
}

} // namespace engine
