/*
 * Checks the vertices that drawing calls add to the three buffers of a node, for points, lines and
 * triangles. Nothing is drawn on a screen: the tests read counts, positions and capacities
 * straight from the buffers. They cover the number of vertices for each shape, the course of
 * curves, the growth of a buffer, and calls that have nothing to add or ask for too much.
 */
#include "engine/scene/DrawNode.h"
#include "engine/actions/PointArray.h"
#include "tests/engine/scene/Probe.h"

using namespace engine;

namespace {

// Opens the buffers to the tests. It calls init() itself, since the tests build it directly on the
// stack.
class Shapes : public DrawNode {
public:
    Shapes() : DrawNode(2) { init(); }
    using DrawNode::_lines;
    using DrawNode::_points;
    using DrawNode::_triangles;
};

const Color4F RED = Color4F::RED;
// The corners in order around the square, so that neighbours share an edge. Tests that need fewer
// points use the first ones.
const Vec2 SQUARE[] = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};

using DrawNodeTest = NodeFixture;

TEST_F(DrawNodeTest, TurnsShapesIntoVertices) {
    PointArray* spline = PointArray::create(3);
    spline->setControlPoints({{0, 0}, {5, 5}, {10, 0}});
    PointArray* empty = PointArray::create(0);
    // The numbers are vertices, two for each line and three for each triangle. Three points give
    // three lines when closed and two when open. A square takes two triangles, and a border two
    // more for each of its four edges: 10 triangles or 30 vertices. A border with alpha 0 adds
    // nothing.
    const struct {
        const char* shape;
        std::function<void(DrawNode&)> draw;
        int points;
        int lines;
        int triangles;
    } cases[] = {
        {"point",
         [](DrawNode& n) {
             n.drawPoint({1, 1}, 3, RED);
         },
         1, 0, 0},
        {"points", [](DrawNode& n) { n.drawPoints(SQUARE, 4, RED); }, 4, 0, 0},
        {"line",
         [](DrawNode& n) {
             n.drawLine({0, 0}, {1, 1}, RED);
         },
         0, 2, 0},
        {"rectangle",
         [](DrawNode& n) {
             // Four edges with two vertices each.
             n.drawRect({0, 0}, {10, 5}, RED);
         },
         0, 8, 0},
        {"closed outline", [](DrawNode& n) { n.drawPoly(SQUARE, 3, true, RED); }, 0, 6, 0},
        {"open outline", [](DrawNode& n) { n.drawPoly(SQUARE, 3, false, RED); }, 0, 4, 0},
        {"circle",
         [](DrawNode& n) {
             // Five lines, one more than there are segments.
             n.drawCircle({5, 5}, 5, 0, 4, false, RED);
         },
         0, 10, 0},
        {"circle with spoke",
         [](DrawNode& n) {
             // The spoke to the centre adds a sixth line.
             n.drawCircle({5, 5}, 5, 0, 4, true, RED);
         },
         0, 12, 0},
        {"curve",
         [](DrawNode& n) {
             // One line for each segment.
             n.drawQuadBezier({0, 0}, {5, 5}, {10, 0}, 4, RED);
         },
         0, 8, 0},
        {"spline", [=](DrawNode& n) { n.drawCatmullRom(spline, 6, RED); }, 0, 12, 0},
        {"triangle",
         [](DrawNode& n) {
             n.drawTriangle({0, 0}, {1, 0}, {0, 1}, RED);
         },
         0, 0, 3},
        {"disc",
         [](DrawNode& n) {
             // A disc of four segments is a polygon with four corners, so two triangles.
             n.drawSolidCircle({5, 5}, 5, 0, 4, RED);
         },
         0, 0, 6},
        {"dot",
         [](DrawNode& n) {
             // A dot is a square of two triangles.
             n.drawDot({5, 5}, 5, RED);
         },
         0, 0, 6},
        {"segment",
         [](DrawNode& n) {
             // Six triangles, more than the two that a plain bar would take.
             n.drawSegment({0, 0}, {9, 9}, 1, RED);
         },
         0, 0, 18},
        {"polygon with border", [](DrawNode& n) { n.drawPolygon(SQUARE, 4, RED, 1, RED); }, 0, 0, 30},
        {"invisible border", [](DrawNode& n) { n.drawPolygon(SQUARE, 4, RED, 1, Color4F(1, 1, 1, 0)); }, 0, 0,
         6},

        {"no points", [](DrawNode& n) { n.drawPoints(nullptr, 0, RED); }, 0, 0, 0},
        {"outline of nothing", [](DrawNode& n) { n.drawPoly(nullptr, 0, true, RED); }, 0, 0, 0},
        {"open outline of a point", [](DrawNode& n) { n.drawPoly(SQUARE, 1, false, RED); }, 0, 0, 0},
        {"bordered point", [](DrawNode& n) { n.drawPolygon(SQUARE, 1, RED, 1, RED); }, 0, 0, 0},
        {"circle without segments",
         [](DrawNode& n) {
             // No segments means no vertices at all, not even the spoke.
             n.drawCircle({5, 5}, 5, 0, 0, true, RED);
         },
         0, 0, 0},
        {"disc without segments",
         [](DrawNode& n) {
             n.drawSolidCircle({5, 5}, 5, 0, 0, RED);
         },
         0, 0, 0},
        {"curve without segments",
         [](DrawNode& n) {
             n.drawQuadBezier({}, {5, 5}, {10, 0}, 0, RED);
         },
         0, 0, 0},
        {"spline without points", [=](DrawNode& n) { n.drawCatmullRom(empty, 6, RED); }, 0, 0, 0},
    };
    for (const auto& test : cases) {
        // A new node for each case, so the counts start at zero.
        Shapes node;
        test.draw(node);
        EXPECT_EQ(node._points.count, test.points) << test.shape;
        EXPECT_EQ(node._lines.count, test.lines) << test.shape;
        EXPECT_EQ(node._triangles.count, test.triangles) << test.shape;
    }
}

TEST_F(DrawNodeTest, CurvesRunThroughTheirPoints) {
    PointArray* points = PointArray::create(3);
    points->setControlPoints({{0, 0}, {50, 100}, {100, 0}});
    const auto middle = [](const Shapes& node) {
        // Each line stores both its ends. Four segments make 8 vertices, and number 4 begins the
        // third line, which is the middle of the curve.
        return node._lines.vertices[node._lines.count / 2].position;
    };
    const auto end = [](const Shapes& node) { return node._lines.vertices[node._lines.count - 1].position; };

    Shapes quadratic;
    quadratic.drawQuadBezier({0, 0}, {50, 100}, {100, 0}, 4, RED);
    // At the middle, a quarter of each end and half of the control point: x = 25 + 25 and y = 50.
    EXPECT_TRUE(middle(quadratic).fuzzyEquals({50, 50}, 1e-3f));
    EXPECT_EQ(end(quadratic), Vec2(100, 0));

    Shapes cubic;
    cubic.drawCubicBezier({0, 0}, {0, 100}, {100, 100}, {100, 0}, 4, RED);
    // The weights are 1/8, 3/8, 3/8 and 1/8, so y = 3/8 * (100 + 100) = 75.
    EXPECT_TRUE(middle(cubic).fuzzyEquals({50, 75}, 1e-3f));

    // A third of the way belongs to each control point, the last third holds the end.
    Shapes spline;
    spline.drawCardinalSpline(points, 0.5f, 3, RED);
    // Vertex 1 is the far end of the first of three lines, so a third of the way.
    EXPECT_TRUE(spline._lines.vertices[1].position.fuzzyEquals({50, 100}, 1e-3f));
    EXPECT_TRUE(end(spline).fuzzyEquals({100, 0}, 1e-3f));
}

TEST_F(DrawNodeTest, GrowsAndKeepsWhatItHolds) {
    Shapes node;
    EXPECT_EQ(node._triangles.capacity, 512);
    for (int i = 0; i < 200; ++i)
        node.drawTriangle({static_cast<float>(i), 0}, {0, 1}, {1, 1}, RED);
    // 200 triangles are 600 vertices, more than 512, so the capacity has doubled once.
    EXPECT_EQ(node._triangles.capacity, 1024);

    // The first corner of triangle 150 is vertex 450. It was written before the buffer grew, so
    // this shows that the old content was carried over.
    EXPECT_EQ(node._triangles.vertices[3 * 150].position.x, 150);

    node.clear();
    EXPECT_EQ(node._triangles.count, 0);
    // Clearing empties the buffer but keeps its memory for the next shapes. It also sets the line
    // width to 0, from the 2 that Shapes starts with.
    EXPECT_EQ(node._triangles.capacity, 1024);
    EXPECT_EQ(node.getLineWidth(), 0);
}

TEST_F(DrawNodeTest, LeavesOutWhatDoesNotFit) {
    Shapes node;
    node.drawLine({0, 0}, {1, 1}, RED);
    // Would need about 8 billion vertices, more than 32 bits can count. The circle is left out
    // whole, and the line before it stays.
    node.drawCircle({0, 0}, 1, 0, 4000000000u, false, RED);
    EXPECT_EQ(node._lines.count, 2);
    // The refused circle must not keep later shapes out.
    node.drawLine({0, 0}, {1, 1}, RED);
    EXPECT_EQ(node._lines.count, 4);
}

} // namespace
