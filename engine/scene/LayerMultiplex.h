#pragma once

#include "engine/scene/Layer.h"

#include <cstdarg>

namespace engine {

/// Holds several layers and shows one of them.
class LayerMultiplex : public Layer {
public:
    static LayerMultiplex* create();
    /// The list ends with a null pointer. The first layer is shown.
    static LayerMultiplex* create(Layer* layer, ...) __attribute__((sentinel));
    static LayerMultiplex* createWithLayer(Layer* layer);
    static LayerMultiplex* createWithArray(const Vector<Layer*>& layers);
    bool init() override;
    bool initWithLayers(Layer* layer, va_list others);
    bool initWithArray(const Vector<Layer*>& layers);
    ~LayerMultiplex() override;

    std::string getDescription() const override;

    void addLayer(Layer* layer);
    void switchTo(int n);
    void switchTo(int n, bool cleanup);
    /// Lets go of the layer shown until now. An empty layer keeps its place, so that the others keep their
    /// numbers.
    void switchToAndReleaseMe(int n);

protected:
    LayerMultiplex() = default;

private:
    unsigned int _enabledLayer = 0;
    Vector<Layer*> _layers;
};

} // namespace engine
