#pragma once

#include "engine/base/Ref.h"
#include "engine/ui/layout/Margin.h"

namespace engine::ui {

/// What a widget asks of the layout that places it. A change shows at the layout's next pass, and causes
/// none.
class LayoutParameter : public Ref {
public:
    enum class Type { NONE, LINEAR, RELATIVE };

    static LayoutParameter* create();
    LayoutParameter* clone();

    void setMargin(const Margin& margin) { _margin = margin; }
    const Margin& getMargin() const { return _margin; }
    Type getLayoutType() const { return _type; }

    virtual LayoutParameter* createCloneInstance();
    virtual void copyProperties(LayoutParameter* model);

protected:
    explicit LayoutParameter(Type type) : _type(type) {}

private:
    Margin _margin;
    Type _type;
};

} // namespace engine::ui
