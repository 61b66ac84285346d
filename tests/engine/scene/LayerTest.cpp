/*
 * Checks that a new layer is as large as the window, and that a multiplex has just the chosen
 * layer as its child: the first one at the start, then whichever index is switched to. An index
 * outside its list ends in an assertion.
 */
#include "engine/scene/LayerMultiplex.h"
#include "tests/engine/scene/Probe.h"

using namespace engine;

namespace {

using LayerTest = NodeFixture;

TEST_F(LayerTest, CoversTheWindow) {
    const Layer* layer = Layer::create();
    const Rect box = layer->getBoundingBox();
    EXPECT_TRUE(box.equals({0, 0, HeadlessDirector::WIDTH, HeadlessDirector::HEIGHT}));
}

TEST_F(LayerTest, MultiplexShowsOneOfItsLayers) {
    Layer* layers[] = {Layer::create(), Layer::create(), Layer::create()};
    LayerMultiplex* multiplex = LayerMultiplex::create(layers[0], layers[1], nullptr);
    multiplex->addLayer(layers[2]);
    const auto shown = [multiplex] {
        return multiplex->getChildrenCount() == 1 ? multiplex->getChildren().front() : nullptr;
    };
    EXPECT_EQ(shown(), layers[0]);
    multiplex->switchTo(2);
    EXPECT_EQ(shown(), layers[2]);

    // This reference keeps the layer alive once the multiplex has given it up. After the pool is
    // cleared, a count of 1 means that the test is its last holder.
    layers[2]->retain();
    multiplex->switchToAndReleaseMe(1);
    EXPECT_EQ(shown(), layers[1]);
    PoolManager::getInstance()->getCurrentPool()->clear();
    EXPECT_EQ(layers[2]->getReferenceCount(), 1u);
    layers[2]->release();
}

using LayerDeathTest = LayerTest;

TEST_F(LayerDeathTest, MultiplexRefusesLayersThatItLacks) {
    LayerMultiplex* multiplex = LayerMultiplex::createWithLayer(Layer::create());
    EXPECT_DEATH(multiplex->switchTo(1), "Assertion");
    EXPECT_DEATH(multiplex->switchTo(-1), "Assertion");
}

} // namespace
