/*
 * Checks the measures, points and limits of each kind of shape, mostly on shapes without a body,
 * and then how a shape passes from one body to another. Most materials have density 1, so a mass
 * equals an area and can be worked out by hand. Values that cannot be simulated must leave a shape
 * as it was. Shapes are reference counted: the pool, a body or a test can each keep one alive.
 */
#include "tests/engine/physics/PhysicsFixture.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using PhysicsShapeTest = PhysicsFixture;

constexpr float PI = std::numbers::pi_v<float>;
constexpr PhysicsMaterial UNIT{1, 0, 0};
const Vec2 SQUARE[] = {{0, 0}, {2, 0}, {2, 2}, {0, 2}};
// Three points on one line enclose no area, so a centre weighted by area would divide by zero.
const Vec2 SLOPE[] = {{0.1f, 0.3f}, {1.1f, 3.3f}, {2.1f, 6.3f}};

template <class Shape>
std::vector<Vec2> pointsOf(const Shape* shape) {
    // The count sizes the buffer that the shape then fills without knowing its length, so the two
    // calls must agree.
    std::vector<Vec2> points(shape->getPointsCount());
    shape->getPoints(points.data());
    return points;
}

TEST_F(PhysicsShapeTest, EachKindKnowsItsMeasuresAtEveryScale) {
    const float INF = PHYSICS_INFINITY;
    const struct {
        PhysicsShape* shape;
        float area;
        float moment;
        Vec2 center;
        std::size_t parts;
    } cases[] = {
        {PhysicsShapeCircle::create(2, UNIT, {1, 0}), 4 * PI, 12 * PI, {1, 0}, 1},
        {PhysicsShapeBox::create(Size(4, 2), UNIT, {1, 1}), 8, 8 * (20 / 12.0f + 2), {1, 1}, 1},
        {PhysicsShapePolygon::create(SQUARE, 4, UNIT, {-1, -1}), 4, 4 * 8 / 12.0f, {0, 0}, 1},
        {PhysicsShapeEdgeSegment::create({0, 0}, {4, 2}, UNIT), 0, INF, {2, 1}, 1},
        {PhysicsShapeEdgeBox::create(Size(4, 2), UNIT, 1, {3, 3}), 0, INF, {3, 3}, 4},
        {PhysicsShapeEdgePolygon::create(SQUARE, 4, UNIT), 0, INF, {1, 1}, 4},
        {PhysicsShapeEdgeChain::create(SQUARE, 4, UNIT), 0, INF, {1, 1}, 3},
        {PhysicsShapeEdgeChain::create(SLOPE, 3, UNIT), 0, INF, {1.1f, 3.3f}, 2},
        {PhysicsShapeEdgeChain::create(SLOPE, 1, UNIT), 0, INF, {0, 0}, 0},
    };
    for (const auto& [shape, area, moment, center, parts] : cases) {
        SCOPED_TRACE(static_cast<int>(shape->getType()));
        EXPECT_EQ(shape->getCPShapes().size(), parts);
        for (const float scale : {1.0f, 2.0f}) {
            shape->setScale(scale, scale);
            // A scale of 0 is refused and must not disturb the one just set.
            shape->setScale(0, 0);
            const float squared = scale * scale;
            EXPECT_FLOAT_EQ(shape->getArea(), area * squared);
            EXPECT_FLOAT_EQ(shape->getMass(), area > 0 ? area * squared : INF);
            // Mass grows with the square of the scale and so does the squared distance, which
            // gives the fourth power. Edges have no area and count as infinite.
            EXPECT_FLOAT_EQ(shape->getMoment(), area > 0 ? moment * squared * squared : INF);
            EXPECT_THAT(shape->getCenter(), IsAt(center.x * scale, center.y * scale));
        }
    }
    EXPECT_EQ(PhysicsShapePolygon::create(SQUARE, 0), nullptr);
}

TEST_F(PhysicsShapeTest, ReportsItsPoints) {
    EXPECT_THAT(pointsOf(PhysicsShapeEdgeBox::create(Size(4, 2))),
                ElementsAre(Vec2(-2, -1), Vec2(2, -1), Vec2(2, 1), Vec2(-2, 1)));
    EXPECT_THAT(pointsOf(PhysicsShapeEdgeChain::create(SQUARE, 4)), testing::ElementsAreArray(SQUARE));
    // A polygon may hold its corners in another order, so only the set of them is compared.
    EXPECT_THAT(pointsOf(PhysicsShapePolygon::create(SQUARE, 4)), testing::UnorderedElementsAreArray(SQUARE));

    std::vector<Vec2> square(std::begin(SQUARE), std::end(SQUARE));
    // The square's centre moves from (1, 1) to (5, 5), which shifts each corner by 4.
    PhysicsShape::recenterPoints(square.data(), 4, {5, 5});
    EXPECT_THAT(square, ElementsAre(Vec2(4, 4), Vec2(6, 4), Vec2(6, 6), Vec2(4, 6)));
}

TEST_F(PhysicsShapeTest, AMirroredBoxKeepsItsSizeAndItsInside) {
    auto* box = PhysicsShapeBox::create(Size(4, 2), UNIT, {10, 0});
    EXPECT_TRUE(box->getSize().equals(Size(4, 2)));
    EXPECT_TRUE(box->containsPoint({10, 0}));
    EXPECT_FALSE(box->containsPoint({0, 0}));
    // The box reaches from x = 8 to 12, and a point exactly on its edge does not count as inside.
    EXPECT_FALSE(box->containsPoint({12, 0}));

    // Mirroring moves the centre to x = -10 and reverses the order of the corners, but size and
    // area stay positive. The height becomes 6, so y = 2 is now inside.
    box->setScale(-1, 3);
    EXPECT_TRUE(box->getSize().equals(Size(4, 6)));
    EXPECT_FLOAT_EQ(box->getArea(), 24);
    EXPECT_TRUE(box->containsPoint({-10, 2}));
}

TEST_F(PhysicsShapeTest, RefusesWhatCannotBeSimulated) {
    auto* circle = PhysicsShapeCircle::create(2, {1, 0.25f, 0.5f});
    circle->setMaterial({-1, -1, -1});
    circle->setMass(-1);
    // A circle cannot become an ellipse, so an unequal scale is refused and the radius stays 2.
    circle->setScale(2, 3);
    EXPECT_FLOAT_EQ(circle->getMass(), 4 * PI);
    EXPECT_EQ(circle->getRadius(), 2);
    EXPECT_EQ(cpShapeGetElasticity(circle->getCPShapes().front()), 0.25);
    EXPECT_EQ(cpShapeGetFriction(circle->getCPShapes().front()), 0.5);

    circle->setDensity(PHYSICS_INFINITY);
    // Scaling must not turn an infinite mass or moment into some other number.
    circle->setScale(2, 2);
    EXPECT_EQ(circle->getMass(), PHYSICS_INFINITY);
    EXPECT_EQ(circle->getMoment(), PHYSICS_INFINITY);
}

TEST_F(PhysicsShapeTest, MovesBetweenBodiesAndOutlivesThem) {
    PhysicsBody* from = addBall({0, 0});
    PhysicsBody* to = add(PhysicsBody::create(), {100, 0});
    PhysicsShape* shape = from->getShapes().front();
    // From here on only the scene and the bodies keep things alive, so the move must not drop the
    // shape when its old body lets go of it.
    clearPool();
    world->update(0);

    to->addShape(shape);
    EXPECT_TRUE(from->getShapes().empty());
    EXPECT_EQ(from->getMass(), 1);
    EXPECT_EQ(to->getMass(), shape->getMass());
    EXPECT_EQ(world->getShape({100, 0}), shape);

    // Holds a reference of its own, so the shape survives the end of the scene and of the body,
    // and remains usable without one.
    const Held<PhysicsShape> survivor(shape);
    end();
    EXPECT_EQ(shape->getBody(), nullptr);
    shape->setFriction(1);
    EXPECT_TRUE(shape->containsPoint({0, 0}));
}

} // namespace
