/*
 * Ties a node to one agent of a Detour crowd. Parameter setters, move, pause and resume only
 * record what is wanted; preUpdate hands the node's position, changed parameters and a pending
 * move to the crowd, and postUpdate brings position, state and heading back. _parametersChanged
 * marks values still to be written, and _state follows the crowd agent's state, with the invalid
 * one standing for a pause. Crowd and index are set from addTo to removeFrom; outside that span
 * crowdAgent() is null and both syncs do nothing.
 */
#include "engine/navmesh/NavMeshAgent.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Tolerances.h"
#include "engine/navmesh/CrowdAnimation.h"
#include "engine/navmesh/DetourPoint.h"
#include "engine/navmesh/NavMesh.h"
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

/// Slower than this along every axis, an agent keeps its heading.
constexpr float TURNING_SPEED = 0.3f;

// Of 8 settings, index 7 stays 7 and index 8 becomes 0.
std::uint8_t indexBelow(int count, std::uint8_t index) {
    return index < count ? index : 0;
}

/// Both have the length 1.
Quaternion rotationBetween(const Vec3& from, const Vec3& to) {
    Vec3 axis;
    Vec3::cross(from, to, &axis);
    // Along one line any axis across it serves, and the most upright one keeps the node on its feet.
    if (axis.length() < MATH_SMALL)
        axis = Vec3::UNIT_Y - from * from.y;
    // No length even now means that both directions are vertical, so a level axis serves.
    if (axis.length() < MATH_SMALL)
        axis = Vec3::UNIT_X;
    // Rounding can carry the dot product of two unit vectors just past 1, where acos gives NaN.
    return {axis, std::acos(std::clamp(from.dot(to), -1.0f, 1.0f))};
}

} // namespace

NavMeshAgent* NavMeshAgent::create(const NavMeshAgentParam& param) {
    auto* agent = new NavMeshAgent;
    return finishCreate(agent, agent->initWith(param));
}

const std::string& NavMeshAgent::getNavMeshAgentComponentName() {
    static const std::string name = "___NavMeshAgentComponent___";
    return name;
}

bool NavMeshAgent::initWith(const NavMeshAgentParam& param) {
    _param = param;
    setName(getNavMeshAgentComponentName());
    return true;
}

void NavMeshAgent::convertTodtAgentParam(const NavMeshAgentParam& param, dtCrowdAgentParams& converted) {
    converted = {
        .radius = param.radius,
        .height = param.height,
        .maxAcceleration = param.maxAcceleration,
        .maxSpeed = param.maxSpeed,
        .collisionQueryRange = param.collisionQueryRange,
        .pathOptimizationRange = param.pathOptimizationRange,
        .separationWeight = param.separationWeight,
        .updateFlags = param.updateFlags,
        .obstacleAvoidanceType = indexBelow(DT_CROWD_MAX_OBSTAVOIDANCE_PARAMS, param.obstacleAvoidanceType),
        .queryFilterType = indexBelow(DT_CROWD_MAX_QUERY_FILTER_TYPE, param.queryFilterType),
        .userData = nullptr,
    };
}

// Membership

void NavMeshAgent::join(NavMesh& navMesh) {
    navMesh.addNavMeshAgent(this);
}

void NavMeshAgent::leave(NavMesh& navMesh) {
    navMesh.removeNavMeshAgent(this);
}

void NavMeshAgent::addTo(dtCrowd* crowd) {
    _crowd = crowd;
    dtCrowdAgentParams params;
    convertTodtAgentParam(_param, params);
    // A full crowd answers -1, which is NO_INDEX, so crowdAgent() stays null.
    _index = crowd->addAgent(floats(ownerPositionInWorld()), &params);
}

void NavMeshAgent::removeFrom(dtCrowd* crowd) {
    // The crowd would carry the next agent of this index over the rest of the connection.
    if (dtCrowdAgentAnimation* animation = getEditableAgentAnim(*crowd, _index))
        animation->active = false;
    // This has to come before _crowd is cleared, because crossing() needs it. A _state left on the
    // connection would hold back a later move.
    completeOffMeshLink();
    crowd->removeAgent(_index);
    _crowd = nullptr;
    _index = NO_INDEX;
}

// Walking

Vec3 NavMeshAgent::getVelocity() const {
    const dtCrowdAgent* agent = crowdAgent();
    return agent ? Vec3(agent->vel) : Vec3::ZERO;
}

// A second call before the move begins replaces the destination. One made on a connection waits
// until the agent has left it.
void NavMeshAgent::move(const Vec3& destination, const MoveCallback& callback) {
    _destination = destination;
    _moveCallback = callback;
    _movePending = _parametersChanged = true;
}

void NavMeshAgent::pause() {
    if (_state != STOPPED)
        change(_state, STOPPED);
}

void NavMeshAgent::resume() {
    if (_state == STOPPED)
        change(_state, DT_CROWDAGENT_STATE_WALKING);
}

// The callback runs before the sync, so a pause made in it can still reach the crowd in this
// update.
void NavMeshAgent::preUpdate(float dt) {
    if (_state != STOPPED) {
        _secondsSinceMoveBegan += dt;
        callIfSet(_moveCallback, this, _secondsSinceMoveBegan);
    }
    if (getSyncFlag() & SYNC_NODE_TO_MESH)
        syncToAgent();
    if (_movePending && crowdAgent() && _query && !isOnOffMeshLink())
        beginMove();
}

void NavMeshAgent::beginMove() {
    // Both states are written together, as syncToNode takes a difference in being stopped for the
    // crowd's doing. This also ends a pause.
    crowdAgent()->state = _state = DT_CROWDAGENT_STATE_WALKING;
    _secondsSinceMoveBegan = 0;
    _movePending = false;

    dtPolyRef polygon = 0;
    Vec3 target;
    _query->findNearestPoly(floats(_destination), _crowd->getQueryExtents(), _crowd->getFilter(0), &polygon,
                            floats(target));
    // With no ground near the destination the polygon is still 0, which the crowd refuses, and an
    // earlier target remains.
    _crowd->requestMoveTarget(_index, polygon, floats(target));
}

void NavMeshAgent::postUpdate(float) {
    if (getSyncFlag() & SYNC_MESH_TO_NODE)
        syncToNode();
}

void NavMeshAgent::syncToAgent() {
    dtCrowdAgent* agent = crowdAgent();
    if (!agent)
        return;
    const Vec3 position = ownerPositionInWorld();
    // The position is written at every sync, the rest only after a change. With SYNC_NODE_TO_MESH
    // alone, each update therefore puts the agent back on its node.
    std::copy_n(floats(position), 3, agent->npos);
    if (std::exchange(_parametersChanged, false)) {
        convertTodtAgentParam(_param, agent->params);
        agent->state = _state;
        if (_state == STOPPED) // the crowd would leave it the speed that it had
            std::fill_n(agent->vel, 3, 0.0f);
    }
}

void NavMeshAgent::syncToNode() {
    const dtCrowdAgent* agent = crowdAgent();
    if (!agent)
        return;
    const Held<Node> owner(_owner);
    Vec3 velocity(agent->vel);
    // The crowd stops an agent that has lost the ground, and lets one that was stopped on a connection walk
    // on at its end. Only the caller stops and resumes, so the crowd is told once more.
    const bool isStopped = agent->state == STOPPED;
    // If _state is WALKING and the crowd says invalid, the flag makes the next syncToAgent write
    // WALKING again. A change from WALKING to OFFMESH stops nothing and is taken over.
    if (isStopped != (_state == STOPPED) && (getSyncFlag() & SYNC_NODE_TO_MESH))
        _parametersChanged = true;
    else
        _state = static_cast<CrowdAgentState>(agent->state);
    placeOwner(Vec3(agent->npos));

    if (!_autoOrientation ||
        std::max({std::abs(velocity.x), std::abs(velocity.y), std::abs(velocity.z)}) <= TURNING_SPEED)
        return;
    // The node's rotation is relative to its parent, whose scale may alter the length, hence the
    // normalizing afterwards. With the axis +Z and a velocity along +X, the node gets a quarter
    // turn about +Y.
    worldToParent().transformVector(&velocity);
    owner->setRotationQuat(rotationBetween(_orientationAxis.getNormalized(), velocity.getNormalized()));
}

// Off-mesh connections

dtCrowdAgentAnimation* NavMeshAgent::crossing() const {
    return _crowd && isOnOffMeshLink() ? getEditableAgentAnim(*_crowd, _index) : nullptr;
}

OffMeshLinkData NavMeshAgent::getCurrentOffMeshLinkData() const {
    OffMeshLinkData link;
    if (const dtCrowdAgentAnimation* animation = crossing()) {
        const Mat4 toParent = worldToParent();
        toParent.transformPoint(Vec3(animation->startPos), &link.startPosition);
        toParent.transformPoint(Vec3(animation->endPos), &link.endPosition);
    }
    return link;
}

void NavMeshAgent::setAutoTraverseOffMeshLink(bool automatic) {
    // The crowd advances only active animations and sets the agent walking at their end. An
    // inactive one therefore needs completeOffMeshLink.
    if (dtCrowdAgentAnimation* animation = crossing())
        animation->active = automatic;
}

void NavMeshAgent::completeOffMeshLink() {
    if (crossing())
        change(_state, DT_CROWDAGENT_STATE_WALKING);
}

} // namespace engine
