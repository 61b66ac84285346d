/*
 * Makes plain layout parameters and clones them: the virtual createCloneInstance() decides the
 * class of the copy, and the virtual copyProperties() then fills in its values.
 */
#include "engine/ui/layout/LayoutParameter.h"

namespace engine::ui {

LayoutParameter* LayoutParameter::create() {
    return finishCreate(new LayoutParameter(Type::NONE), true);
}

LayoutParameter* LayoutParameter::clone() {
    LayoutParameter* copy = createCloneInstance();
    copy->copyProperties(this);
    return copy;
}

LayoutParameter* LayoutParameter::createCloneInstance() {
    return create();
}

void LayoutParameter::copyProperties(LayoutParameter* model) {
    _margin = model->_margin;
}

} // namespace engine::ui
