/*
 * Adds the gravity to what a layout parameter copies; from a model of another class only the
 * margin is taken, and the gravity stays as it was.
 */
#include "engine/ui/layout/LinearLayoutParameter.h"

namespace engine::ui {

LinearLayoutParameter* LinearLayoutParameter::create() {
    return finishCreate(new LinearLayoutParameter, true);
}

LayoutParameter* LinearLayoutParameter::createCloneInstance() {
    return create();
}

void LinearLayoutParameter::copyProperties(LayoutParameter* model) {
    LayoutParameter::copyProperties(model);
    if (const auto* linear = dynamic_cast<LinearLayoutParameter*>(model))
        _gravity = linear->_gravity;
}

} // namespace engine::ui
