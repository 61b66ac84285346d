#pragma once

#include "engine/ui/layout/LayoutParameter.h"

#include <string>

namespace engine::ui {

/// The place of a widget within its parent, or beside another widget of the same layout.
class RelativeLayoutParameter : public LayoutParameter {
public:
    enum class RelativeAlign {
        NONE,
        PARENT_TOP_LEFT,
        PARENT_TOP_CENTER,
        PARENT_TOP_RIGHT,
        PARENT_CENTER_LEFT,
        PARENT_CENTER,
        PARENT_CENTER_RIGHT,
        PARENT_BOTTOM_LEFT,
        PARENT_BOTTOM_CENTER,
        PARENT_BOTTOM_RIGHT,
        ABOVE_ALIGN_LEFT,
        ABOVE_ALIGN_CENTER,
        ABOVE_ALIGN_RIGHT,
        LEFT_OF_ALIGN_TOP,
        LEFT_OF_ALIGN_CENTER,
        LEFT_OF_ALIGN_BOTTOM,
        RIGHT_OF_ALIGN_TOP,
        RIGHT_OF_ALIGN_CENTER,
        RIGHT_OF_ALIGN_BOTTOM,
        BELOW_ALIGN_LEFT,
        BELOW_ALIGN_CENTER,
        BELOW_ALIGN_RIGHT,
    };

    static RelativeLayoutParameter* create();

    void setAlign(RelativeAlign align) { _align = align; }
    RelativeAlign getAlign() const { return _align; }

    /// The relative name of the widget that this one stands beside.
    void setRelativeToWidgetName(const std::string& name) { _relativeToWidgetName = name; }
    const std::string& getRelativeToWidgetName() const { return _relativeToWidgetName; }

    /// The name by which the other widgets of the layout refer to this one.
    void setRelativeName(const std::string& name) { _relativeName = name; }
    const std::string& getRelativeName() const { return _relativeName; }

    LayoutParameter* createCloneInstance() override;
    void copyProperties(LayoutParameter* model) override;

protected:
    RelativeLayoutParameter() : LayoutParameter(Type::RELATIVE) {}

private:
    RelativeAlign _align = RelativeAlign::NONE;
    std::string _relativeToWidgetName;
    std::string _relativeName;
};

} // namespace engine::ui
