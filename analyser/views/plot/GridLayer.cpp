/*
 * Passes the lines of the graticule to a draw node, opaque and in the order of their list.
 */
#include "analyser/views/plot/GridLayer.h"

#include "engine/scene/DrawNode.h"

using namespace engine;

GridLayer* GridLayer::create() {
    auto* layer = new GridLayer;
    return finishCreate(layer, layer->init());
}

bool GridLayer::init() {
    _drawNode = DrawNode::create(2);
    if (!Layer::init() || !_drawNode)
        return false;
    addChild(_drawNode);
    renderGrid();
    return true;
}

void GridLayer::renderGrid() {
    // The node keeps what it was given, so the previous lines must go first.
    _drawNode->clear();
    for (const Graticule::Line& line : _graticule.getLines(getContentSize()))
        _drawNode->drawLine(line.from, line.to, {line.gray, line.gray, line.gray, 1});
}
