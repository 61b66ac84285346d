#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

/// A control whose images can be stretched in nine slices. While they are, it keeps the size it is given;
/// afterwards it ignores that size again if it did before.
class SliceableWidget : public Widget {
public:
    virtual void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _scale9Enabled; }
    /// True is refused while the images are sliced.
    void ignoreContentAdaptWithSize(bool ignore) override;

protected:
    SliceableWidget() = default;

    /// Brings the renderers in step with isScale9Enabled().
    virtual void onScale9Changed() = 0;
    void copySlicing(const SliceableWidget& model);

private:
    bool _scale9Enabled = false;
    bool _ignoredSizeUnsliced = true;
};

} // namespace engine::ui
