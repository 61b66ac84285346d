/*
 * Keeps a list of layers and makes at most one of them, the one at _enabledLayer, its child, so
 * that the others are neither drawn nor told to enter. Switching removes the current child and
 * adds another, while the rest wait in _layers.
 */
#include "engine/scene/LayerMultiplex.h"

namespace engine {

LayerMultiplex* LayerMultiplex::create() {
    auto* multiplex = new LayerMultiplex;
    return finishCreate(multiplex, multiplex->init());
}

LayerMultiplex* LayerMultiplex::create(Layer* layer, ...) {
    va_list others;
    va_start(others, layer);
    auto* multiplex = new LayerMultiplex;
    const bool initialised = multiplex->initWithLayers(layer, others);
    va_end(others);
    return finishCreate(multiplex, initialised);
}

LayerMultiplex* LayerMultiplex::createWithLayer(Layer* layer) {
    return create(layer, nullptr);
}

LayerMultiplex* LayerMultiplex::createWithArray(const Vector<Layer*>& layers) {
    auto* multiplex = new LayerMultiplex;
    return finishCreate(multiplex, multiplex->initWithArray(layers));
}

bool LayerMultiplex::init() {
    return initWithArray({});
}

bool LayerMultiplex::initWithLayers(Layer* layer, va_list others) {
    Vector<Layer*> layers;
    // A null first argument ends the loop at once and gives an empty multiplex.
    for (; layer; layer = va_arg(others, Layer*))
        layers.pushBack(layer);
    return initWithArray(layers);
}

bool LayerMultiplex::initWithArray(const Vector<Layer*>& layers) {
    if (!Layer::init())
        return false;
    _layers = layers;
    _enabledLayer = 0;
    if (!_layers.empty())
        addChild(_layers.front());
    return true;
}

LayerMultiplex::~LayerMultiplex() {
    // Hidden layers are not children, so a cleanup that walks _children does not reach them.
    for (Layer* layer : _layers)
        layer->cleanup();
}

std::string LayerMultiplex::getDescription() const {
    return "<LayerMultiplex | Tag = " + std::to_string(_tag) +
           ", Layers = " + std::to_string(_children.size());
}

void LayerMultiplex::addLayer(Layer* layer) {
    // This shows nothing, not even a first layer. On an empty multiplex switchTo(0) has to follow;
    // its removal step then finds no such child and does nothing.
    _layers.pushBack(layer);
}

void LayerMultiplex::switchTo(int n) {
    switchTo(n, true);
}

void LayerMultiplex::switchTo(int n, bool cleanup) {
    ENGINE_ASSERT(n >= 0 && n < _layers.size(), "Invalid index in MultiplexLayer switchTo message");
    removeChild(_layers.at(_enabledLayer), cleanup);
    _enabledLayer = n;
    addChild(_layers.at(n));
}

void LayerMultiplex::switchToAndReleaseMe(int n) {
    // switchTo overwrites _enabledLayer, so the old index is saved first. With layer 0 shown,
    // going to 2 leaves an empty layer at 0, while going to 0 keeps the layer.
    const int released = _enabledLayer;
    switchTo(n);
    if (n != released)
        _layers.replace(released, Layer::create());
}

} // namespace engine
