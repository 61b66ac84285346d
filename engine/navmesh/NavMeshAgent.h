#pragma once

#include "engine/navmesh/NavMeshComponent.h"

#include <recastnavigation/DetourCrowd.h>

#include <cstdint>
#include <functional>

namespace engine {

struct NavMeshAgentParam {
    float radius = 0.6f;
    float height = 2;
    float maxAcceleration = 8;
    float maxSpeed = 3.5f;
    /// The two ranges do not follow a radius that is set later.
    float collisionQueryRange = radius * 12;
    float pathOptimizationRange = radius * 30;
    float separationWeight = 2;
    std::uint8_t updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE |
                               DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
    /// These two choose among the crowd's settings; a number that the crowd does not have counts as 0.
    std::uint8_t obstacleAvoidanceType = 3;
    std::uint8_t queryFilterType = 0;
};

/// The ends of an off-mesh connection, in the space of the node's parent.
struct OffMeshLinkData {
    Vec3 startPosition;
    Vec3 endPosition;
};

/// Walks its node over the scene's mesh, round obstacles and other agents. What is set here reaches the crowd
/// at the next update, and only while the node drives the agent.
class NavMeshAgent : public NavMeshComponent {
public:
    using MoveCallback = std::function<void(NavMeshAgent* agent, float secondsSinceMoveBegan)>;

    static NavMeshAgent* create(const NavMeshAgentParam& param);
    static const std::string& getNavMeshAgentComponentName();
    static void convertTodtAgentParam(const NavMeshAgentParam& param, dtCrowdAgentParams& converted);
    bool initWith(const NavMeshAgentParam& param);

    float getRadius() const { return _param.radius; }
    void setRadius(float radius) { change(_param.radius, radius); }
    float getHeight() const { return _param.height; }
    void setHeight(float height) { change(_param.height, height); }
    float getMaxAcceleration() const { return _param.maxAcceleration; }
    void setMaxAcceleration(float acceleration) { change(_param.maxAcceleration, acceleration); }
    float getMaxSpeed() const { return _param.maxSpeed; }
    void setMaxSpeed(float speed) { change(_param.maxSpeed, speed); }
    float getSeparationWeight() const { return _param.separationWeight; }
    void setSeparationWeight(float weight) { change(_param.separationWeight, weight); }
    std::uint8_t getObstacleAvoidanceType() const { return _param.obstacleAvoidanceType; }
    void setObstacleAvoidanceType(std::uint8_t type) { change(_param.obstacleAvoidanceType, type); }

    /// In the world's space.
    Vec3 getVelocity() const;
    Vec3 getCurrentVelocity() const { return getVelocity(); }

    /// The callback runs before every update in which the agent is not stopped, also after it has arrived.
    void move(const Vec3& destination, const MoveCallback& callback = nullptr);
    void pause();
    void resume();
    void stop() { pause(); }

    /// Whether the node is turned so that its reference axis points where it goes.
    void setAutoOrientation(bool automatic) { _autoOrientation = automatic; }
    void setOrientationRefAxes(const Vec3& axis) { _orientationAxis = axis; }

    bool isOnOffMeshLink() const { return _state == DT_CROWDAGENT_STATE_OFFMESH; }
    OffMeshLinkData getCurrentOffMeshLinkData() const;
    /// For the connection that the agent is on: false holds it there, for the caller to carry the node across
    /// and then to call completeOffMeshLink.
    void setAutoTraverseOffMeshLink(bool automatic);
    void completeOffMeshLink();

    void syncToAgent();
    void syncToNode();

protected:
    NavMeshAgent() = default;

private:
    friend class NavMesh;

    /// The crowd passes over an agent that it takes for invalid.
    static constexpr CrowdAgentState STOPPED = DT_CROWDAGENT_STATE_INVALID;
    static constexpr int NO_INDEX = -1;

    void join(NavMesh& navMesh) override;
    void leave(NavMesh& navMesh) override;
    void addTo(dtCrowd* crowd);
    void removeFrom(dtCrowd* crowd);
    void setNavMeshQuery(dtNavMeshQuery* query) { _query = query; }

    void preUpdate(float dt);
    void postUpdate(float dt);
    void beginMove();

    dtCrowdAgent* crowdAgent() const { return _crowd ? _crowd->getEditableAgent(_index) : nullptr; }
    /// Null unless the agent is on a connection.
    dtCrowdAgentAnimation* crossing() const;

    template <class T>
    void change(T& field, T value) {
        field = value;
        _parametersChanged = true;
    }

    NavMeshAgentParam _param;
    CrowdAgentState _state = DT_CROWDAGENT_STATE_WALKING;
    bool _parametersChanged = true;

    MoveCallback _moveCallback;
    Vec3 _destination;
    bool _movePending = false;
    float _secondsSinceMoveBegan = 0;

    Vec3 _orientationAxis = Vec3::UNIT_Z;
    bool _autoOrientation = true;

    dtCrowd* _crowd = nullptr;
    int _index = NO_INDEX;
    dtNavMeshQuery* _query = nullptr;
};

} // namespace engine
