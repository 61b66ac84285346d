/*
 * Measures two costs of a scene on the processor: walking a tree of nodes, and drawing the content
 * of a DrawNode. Each has a variant in which things stay as they are and one in which they change
 * for every repetition, so the gap between the two shows what keeping results is worth.
 */
#include "benchmarks/Allocations.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/DrawNode.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <cmath>

using namespace engine;

namespace {

/// Visits nodes that draw nothing, fifty below each parent. With a moving root, all their matrices change.
void visitNodes(benchmark::State& state, bool moving) {
    const HeadlessDirector director;
    Node* root = Node::create();
    Node* parent = root;
    for (int i = 0; i < state.range(0); ++i) {
        Node* node = Node::create();
        // Node 0 goes below the root and becomes the parent of nodes 1 to 49, then node 50 starts
        // the next group. With 10,000 nodes the root has 200 children.
        if (i % 50 == 0)
            root->addChild(parent = node);
        else
            parent->addChild(node);
    }
    measureRepeated(state, [&] {
        if (moving)
            root->setPositionX(root->getPositionX() + 1);
        // These nodes draw nothing, so the walk gets by without a renderer.
        root->visit(nullptr, Mat4::IDENTITY, 0);
    });
}

void visitStillNodes(benchmark::State& state) {
    visitNodes(state, false);
}
void visitMovingNodes(benchmark::State& state) {
    visitNodes(state, true);
}

std::vector<Vec2> trace(std::int64_t count) {
    std::vector<Vec2> points;
    for (std::int64_t i = 0; i < count; ++i)
        points.emplace_back(static_cast<float>(i), std::sin(static_cast<float>(i)));
    return points;
}

void redraw(DrawNode* node) {
    Renderer* renderer = Director::getInstance()->getRenderer();
    node->visit(renderer, Mat4::IDENTITY, 0);
    renderer->render();
}

/// Draws points that stay.
void drawKeptPoints(benchmark::State& state) {
    const HeadlessDirector director;
    DrawNode* node = DrawNode::create(2);
    const std::vector<Vec2> points = trace(state.range(0));
    // Drawn once, outside the measured part; the repetitions only visit and render what the node
    // already holds.
    node->drawPoints(points.data(), points.size(), Color4F::RED);
    measureRepeated(state, [&] { redraw(node); });
}

/// Plots a trace anew, line by line.
void drawNewLines(benchmark::State& state) {
    const HeadlessDirector director;
    DrawNode* node = DrawNode::create(2);
    const std::vector<Vec2> points = trace(state.range(0));
    measureRepeated(state, [&] {
        // Without this, the lines of earlier repetitions would stay and each one would draw more
        // than the last. A trace of 100,000 points makes 99,999 lines.
        node->clear();
        for (std::size_t i = 1; i < points.size(); ++i)
            node->drawLine(points[i - 1], points[i], Color4F::RED);
        redraw(node);
    });
}

} // namespace

BENCHMARK(visitStillNodes)->Arg(10000)->Arg(20000)->Arg(40000)->Unit(benchmark::kMillisecond);
BENCHMARK(visitMovingNodes)->Arg(10000)->Arg(20000)->Arg(40000)->Unit(benchmark::kMillisecond);
BENCHMARK(drawKeptPoints)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);
BENCHMARK(drawNewLines)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
