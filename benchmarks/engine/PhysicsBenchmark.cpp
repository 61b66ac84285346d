/*
 * Compares what one physics step costs through scene nodes with the cost of the same pile in plain
 * Chipmunk. Both piles get the same tub, ball positions, material and gravity, so the difference
 * lies in the layers above the solver. They first run unmeasured until the balls have had time to
 * fall, then step in turn while the processor time of each is summed. The counters report the two
 * averages and their quotient.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

extern "C" {
#include <chipmunk/cpHastySpace.h>
}

#include <ctime>

using namespace engine;

namespace {

constexpr float FRAME = 1 / 60.0f;
constexpr int BALLS = 1000;
constexpr int BALLS_IN_ROW = 40;
constexpr float RADIUS = 10;
constexpr PhysicsMaterial MATERIAL = PHYSICSBODY_MATERIAL_DEFAULT;
constexpr float BORDER = 10;
constexpr Vec2 TUB[] = {{-30, 2000}, {-30, -30}, {900, -30}, {900, 2000}};
constexpr int FRAMES_TO_PILE_UP = 300;
constexpr int FRAMES_MEASURED = 1000;

// Odd rows are shifted by half a step, so balls don't stand exactly on top of each other. The step
// is 2.2 radii, or 22, which leaves a gap of 2 between balls of diameter 20. Ball 41 is in row 1,
// column 1, and starts at (33, 22). The rightmost centre is at 39.5 * 22 = 869, inside the tub
// wall at 900.
Vec2 startOf(int ball) {
    const int row = ball / BALLS_IN_ROW;
    return Vec2(ball % BALLS_IN_ROW + row % 2 * 0.5f, row) * 2.2f * RADIUS;
}

class PileOfNodes : public Scene {
public:
    PileOfNodes() {
        createPhysicsWorld();
        const AutoreleasePool pool;
        add(PhysicsBody::createEdgeChain(TUB, std::size(TUB), MATERIAL, BORDER), Vec2::ZERO);
        for (int i = 0; i < BALLS; ++i)
            add(PhysicsBody::createCircle(RADIUS, MATERIAL), startOf(i));
        // No director runs this scene, so it enters by itself once its children are in place, and
        // the destructor leaves it again.
        onEnter();
    }
    ~PileOfNodes() override { onExit(); }

    void step() { stepPhysicsAndNavigation(FRAME); }

private:
    void add(PhysicsBody* body, const Vec2& position) {
        Node* node = Node::create();
        node->setPosition(position);
        node->addComponent(body);
        addChild(node);
    }
};

class BarePile {
public:
    explicit BarePile(const Vec2& gravity) {
        cpSpaceSetGravity(_space, PhysicsHelper::point2cpv(gravity));
        cpBody* tub = add(cpBodyNewKinematic());
        // Four corners give three segments, and the tub stays open at the top.
        for (std::size_t i = 1; i < std::size(TUB); ++i)
            add(cpSegmentShapeNew(tub, PhysicsHelper::point2cpv(TUB[i - 1]), PhysicsHelper::point2cpv(TUB[i]),
                                  BORDER));
        const cpFloat mass = MATERIAL.density * cpAreaForCircle(0, RADIUS);
        for (int i = 0; i < BALLS; ++i) {
            cpBody* ball = add(cpBodyNew(mass, cpMomentForCircle(mass, 0, RADIUS, cpvzero)));
            cpBodySetPosition(ball, PhysicsHelper::point2cpv(startOf(i)));
            add(cpCircleShapeNew(ball, RADIUS, cpvzero));
        }
    }
    // Freeing a Chipmunk space doesn't free what was added to it, hence the two lists. Shapes
    // refer to their bodies and go before them.
    ~BarePile() {
        cpHastySpaceFree(_space);
        std::ranges::for_each(_shapes, cpShapeFree);
        std::ranges::for_each(_bodies, cpBodyFree);
    }

    void step() { cpHastySpaceStep(_space, FRAME); }

private:
    cpBody* add(cpBody* body) { return _bodies.emplace_back(cpSpaceAddBody(_space, body)); }
    void add(cpShape* shape) {
        cpShapeSetElasticity(shape, MATERIAL.restitution);
        cpShapeSetFriction(shape, MATERIAL.friction);
        _shapes.push_back(cpSpaceAddShape(_space, shape));
    }

    // Stepping and freeing with the cpHastySpace functions requires a space made by
    // cpHastySpaceNew.
    cpSpace* _space = cpHastySpaceNew();
    std::vector<cpBody*> _bodies;
    std::vector<cpShape*> _shapes;
};

template <class Pile>
double millisecondsOfStep(Pile& pile) {
    // clock() counts processor time, so time spent waiting for other programs is left out.
    const std::clock_t start = std::clock();
    pile.step();
    return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

/// The two piles step in turn, so that whatever else the machine does slows both alike.
void stepOfAPile(benchmark::State& state) {
    const HeadlessDirector director;
    PileOfNodes nodes;
    BarePile bare(nodes.getPhysicsWorld()->getGravity());
    for (int i = 0; i < FRAMES_TO_PILE_UP; ++i) {
        nodes.step();
        bare.step();
    }

    double withNodes = 0;
    double bareChipmunk = 0;
    for (auto _ : state) {
        withNodes += millisecondsOfStep(nodes);
        bareChipmunk += millisecondsOfStep(bare);
    }
    state.counters["ms with nodes"] = benchmark::Counter(withNodes, benchmark::Counter::kAvgIterations);
    state.counters["ms bare"] = benchmark::Counter(bareChipmunk, benchmark::Counter::kAvgIterations);
    state.counters["ratio"] = withNodes / bareChipmunk;
}

// With a fixed number of iterations the library calls the function once, rather than repeating the
// costly set-up while it searches for a count.
BENCHMARK(stepOfAPile)->Iterations(FRAMES_MEASURED)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
