/*
 * Makes and fills the parameter that places a widget in a relative layout.
 */
#include "engine/ui/layout/RelativeLayoutParameter.h"

namespace engine::ui {

RelativeLayoutParameter* RelativeLayoutParameter::create() {
    return finishCreate(new RelativeLayoutParameter, true);
}

LayoutParameter* RelativeLayoutParameter::createCloneInstance() {
    return create();
}

void RelativeLayoutParameter::copyProperties(LayoutParameter* model) {
    LayoutParameter::copyProperties(model);
    // A model of another type hands over only the base properties; the alignment and both names
    // then stay as they were.
    if (const auto* relative = dynamic_cast<RelativeLayoutParameter*>(model)) {
        _align = relative->_align;
        _relativeName = relative->_relativeName;
        _relativeToWidgetName = relative->_relativeToWidgetName;
    }
}

} // namespace engine::ui
