/*
 * Creates a plain component and hands it to finishCreate with init's result.
 */
#include "engine/scene/Component.h"

namespace engine {

Component* Component::create() {
    auto* component = new Component;
    return finishCreate(component, component->init());
}

} // namespace engine
