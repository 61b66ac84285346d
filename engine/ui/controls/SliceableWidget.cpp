#include "engine/ui/controls/SliceableWidget.h"

namespace engine::ui {

void SliceableWidget::setScale9Enabled(bool enabled) {
    if (_scale9Enabled == enabled)
        return;
    _scale9Enabled = enabled;
    onScale9Changed();
    if (enabled) {
        const bool ignored = _ignoreSize;
        ignoreContentAdaptWithSize(false);
        _ignoredSizeUnsliced = ignored;
    } else {
        ignoreContentAdaptWithSize(_ignoredSizeUnsliced);
    }
}

void SliceableWidget::ignoreContentAdaptWithSize(bool ignore) {
    if (_scale9Enabled && ignore)
        return;
    Widget::ignoreContentAdaptWithSize(ignore);
    _ignoredSizeUnsliced = ignore;
}

void SliceableWidget::copySlicing(const SliceableWidget& model) {
    setScale9Enabled(model._scale9Enabled);
    _ignoredSizeUnsliced = model._ignoredSizeUnsliced;
}

} // namespace engine::ui
