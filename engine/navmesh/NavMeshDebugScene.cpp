/*
 * Draws the navigation data for debugging. Each call of debugDraw starts an empty picture, appends
 * obstacles, mesh, agents and off-mesh connections to _debugDraw in that order, and then queues
 * the result. The helpers emit vertices only through Recast's drawing interface, so they depend on
 * its rules for batches and on the depth mask that is set when a batch begins.
 */
#include "engine/navmesh/NavMesh.h"

#include "engine/navmesh/DetourPoint.h"
#include "engine/navmesh/NavMeshAgent.h"
#include "engine/navmesh/NavMeshObstacle.h"

#include <recastnavigation/DetourDebugDraw.h>

namespace engine {

namespace {

constexpr float LINE_WIDTH = 2;

unsigned int obstacleColor(const dtTileCacheObstacle& obstacle) {
    switch (obstacle.state) {
    case DT_OBSTACLE_PROCESSING:
        return duRGBA(255, 255, 0, 128);
    case DT_OBSTACLE_PROCESSED:
        return duRGBA(255, 192, 0, 192);
    case DT_OBSTACLE_REMOVING:
        return duRGBA(220, 0, 0, 128);
    default:
        // An empty record would get this fully transparent black, but drawObstacles skips it
        // before asking for a colour.
        return 0;
    }
}

/// Grey, tinted by how its request for a path stands.
unsigned int agentColor(const dtCrowdAgent& agent, int alpha) {
    const unsigned int grey = duRGBA(220, 220, 220, alpha);
    const unsigned int violet = duRGBA(128, 0, 255, alpha);
    switch (agent.targetState) {
    case DT_CROWDAGENT_TARGET_REQUESTING:
    case DT_CROWDAGENT_TARGET_WAITING_FOR_QUEUE:
        // The weight runs from 0 to 255, so 32 is about an eighth of the way and 128 about half:
        // red falls from 220 to 208 and to 173.
        return duLerpCol(grey, violet, 32);
    case DT_CROWDAGENT_TARGET_WAITING_FOR_PATH:
        return duLerpCol(grey, violet, 128);
    case DT_CROWDAGENT_TARGET_FAILED:
        return duRGBA(255, 32, 16, alpha);
    case DT_CROWDAGENT_TARGET_VELOCITY:
        return duLerpCol(grey, duRGBA(64, 255, 0, alpha), 128);
    default:
        return grey;
    }
}

void drawBody(duDebugDraw& pen, const dtCrowdAgent& agent, float radius, float height) {
    constexpr int ALPHA = 128;
    constexpr float CLEARANCE_PER_RADIUS = 0.1f;
    const auto [x, y, z] = agent.npos;
    duDebugDrawCircle(&pen, x, y, z, radius, duRGBA(0, 0, 0, 32), LINE_WIDTH);
    // The cylinder is given by the corners of its box. Its base is lifted by a tenth of the
    // radius, 0.06 for 0.6, to stay clear of the circle on the ground.
    duDebugDrawCylinder(&pen, x - radius, y + radius * CLEARANCE_PER_RADIUS, z - radius, x + radius,
                        y + height, z + radius, agentColor(agent, ALPHA));
}

void drawVelocity(duDebugDraw& pen, const dtCrowdAgent& agent) {
    constexpr int ALPHA = 192;
    constexpr float ARROW_HEAD = 0.4f;
    const Vec3 top = Vec3(agent.npos) + Vec3(0, agent.params.height, 0);
    // The arrow spans one second of travel: at a velocity of (3, 0, 0) it is 3 units long. Height
    // and radius are the crowd's here, while drawBody gets the component's, which may differ until
    // the next sync.
    const Vec3 tip = top + Vec3(agent.vel);
    duDebugDrawCircle(&pen, top.x, top.y, top.z, agent.params.radius, agentColor(agent, ALPHA), LINE_WIDTH);
    duDebugDrawArrow(&pen, top.x, top.y, top.z, tip.x, tip.y, tip.z, 0, ARROW_HEAD, duRGBA(0, 0, 0, 160),
                     LINE_WIDTH);
}

// Needs an open batch of lines, because the append functions emit bare vertices, two for each
// line.
void appendConnection(duDebugDraw& pen, const Vec3& start, const Vec3& end, float radius, bool bothWays) {
    constexpr float POST_HEIGHT = 0.2f;
    constexpr float ARC_HEIGHT = 0.25f;
    constexpr float ARROW_HEAD = 0.6f;
    const unsigned int footColor = duRGBA(0, 0, 0, 64);
    for (const Vec3& foot : {start, end}) {
        pen.vertex(floats(foot), footColor);
        pen.vertex(foot.x, foot.y + POST_HEIGHT, foot.z, footColor);
    }
    for (const Vec3& foot : {start, end})
        duAppendCircle(&pen, foot.x, foot.y + POST_HEIGHT / 2, foot.z, radius, footColor);
    // The arc's height is a share of its length, so a connection 4 units long rises 1 unit above
    // the straight line. A head size of 0 leaves out the arrow at the start.
    duAppendArc(&pen, start.x, start.y, start.z, end.x, end.y, end.z, ARC_HEIGHT, bothWays ? ARROW_HEAD : 0,
                ARROW_HEAD, duRGBA(192, 0, 128, 192));
}

} // namespace

void NavMesh::debugDraw(Renderer* renderer) {
    if (!_debugDrawEnabled)
        return;
    _debugDraw.clear();
    dtDraw();
    _debugDraw.draw(renderer);
}

void NavMesh::dtDraw() {
    drawObstacles();
    _debugDraw.depthMask(false);
    // The closed list marks the polygons that the last path search of _query has finished with.
    duDebugDrawNavMeshWithClosedList(&_debugDraw, _mesh, _query,
                                     DU_DRAWNAVMESH_OFFMESHCONS | DU_DRAWNAVMESH_CLOSEDLIST);
    drawAgents();
    drawOffMeshConnections();
    // The mask outlives clear(), so it is set back for the obstacles of the next picture.
    _debugDraw.depthMask(true);
}

void NavMesh::drawObstacles() {
    for (const NavMeshObstacle* component : _obstacles) {
        // A slot may be free, and a component in a slot has no record while the tile cache has not
        // accepted it.
        const dtTileCacheObstacle* obstacle = component ? component->record() : nullptr;
        if (!obstacle || obstacle->state == DT_OBSTACLE_EMPTY)
            continue;
        Vec3 min, max;
        _tileCache.getObstacleBounds(obstacle, floats(min), floats(max));
        const unsigned int color = obstacleColor(*obstacle);
        duDebugDrawCylinder(&_debugDraw, min.x, min.y, min.z, max.x, max.y, max.z, color);
        duDebugDrawCylinderWire(&_debugDraw, min.x, min.y, min.z, max.x, max.y, max.z, duDarkenCol(color),
                                LINE_WIDTH);
    }
}

void NavMesh::drawAgents() {
    for (const NavMeshAgent* agent : _agents)
        if (agent && agent->crowdAgent())
            drawBody(_debugDraw, *agent->crowdAgent(), agent->getRadius(), agent->getHeight());
    // A second pass puts the arrows after all the bodies, and the commands are drawn in the order
    // of their batches.
    for (const NavMeshAgent* agent : _agents)
        if (agent && agent->crowdAgent())
            drawVelocity(_debugDraw, *agent->crowdAgent());
}

void NavMesh::drawOffMeshConnections() {
    _debugDraw.begin(DU_DRAW_LINES, LINE_WIDTH);
    for (int i = 0; i < _geomData.offMeshConCount; ++i) {
        // The start's three coordinates come first, then the end's.
        const float* ends = &_geomData.offMeshConVerts[i * GeomData::FLOATS_PER_CONNECTION];
        appendConnection(_debugDraw, Vec3(ends), Vec3(ends + 3), _geomData.offMeshConRads[i],
                         _geomData.offMeshConDirs[i] & DT_OFFMESH_CON_BIDIR);
    }
    _debugDraw.end();
}

} // namespace engine
