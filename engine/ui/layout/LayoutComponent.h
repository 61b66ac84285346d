#pragma once

#include "engine/math/Size.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Component.h"

namespace engine::ui {

/// Ties the position and size of its owner to the size of the owner's parent: pinned to an edge, at a share
/// of the parent, or stretched between two margins. A "percent" is a fraction: 1 is the whole parent.
class LayoutComponent : public Component {
public:
    enum class HorizontalEdge { NONE, LEFT, RIGHT, CENTER };
    enum class VerticalEdge { NONE, BOTTOM, TOP, CENTER };

    static LayoutComponent* create();
    /// The node's component; it gets one when it has none.
    static LayoutComponent* bindLayoutComponent(Node* node);

    /// Places and sizes the owner, and then those of its children that have a component.
    void refreshLayout();
    void setActiveEnabled(bool enabled) { _active = enabled; }
    /// While this is on, an axis that has an edge stays as it is.
    void setPercentOnlyEnabled(bool enabled) { _percentOnly = enabled; }

    const Vec2& getPosition() const;
    void setPosition(const Vec2& position);
    const Vec2& getAnchorPosition() const;
    /// The owner stays where it is on the screen.
    void setAnchorPosition(const Vec2& point);

    /// A position percent and an edge exclude each other.
    bool isPositionPercentXEnabled() const { return _x.positionPercentEnabled; }
    void setPositionPercentXEnabled(bool enabled) { _x.enablePositionPercent(enabled); }
    bool isPositionPercentYEnabled() const { return _y.positionPercentEnabled; }
    void setPositionPercentYEnabled(bool enabled) { _y.enablePositionPercent(enabled); }
    float getPositionPercentX() const { return _x.positionPercent; }
    void setPositionPercentX(float percent) { setPositionPercent(_x, percent); }
    float getPositionPercentY() const { return _y.positionPercent; }
    void setPositionPercentY(float percent) { setPositionPercent(_y, percent); }

    HorizontalEdge getHorizontalEdge() const { return static_cast<HorizontalEdge>(_x.edge); }
    void setHorizontalEdge(HorizontalEdge edge) { _x.setEdge(static_cast<Edge>(edge)); }
    VerticalEdge getVerticalEdge() const { return static_cast<VerticalEdge>(_y.edge); }
    void setVerticalEdge(VerticalEdge edge) { _y.setEdge(static_cast<Edge>(edge)); }

    /// From the owner's unscaled rectangle to the parent's edges. A new margin shows at the next refresh.
    float getLeftMargin() const { return _x.lowMargin; }
    void setLeftMargin(float margin) { _x.lowMargin = margin; }
    float getRightMargin() const { return _x.highMargin; }
    void setRightMargin(float margin) { _x.highMargin = margin; }
    float getBottomMargin() const { return _y.lowMargin; }
    void setBottomMargin(float margin) { _y.lowMargin = margin; }
    float getTopMargin() const { return _y.highMargin; }
    void setTopMargin(float margin) { _y.highMargin = margin; }

    const Size& getSize() const;
    void setSize(const Size& size);
    float getSizeWidth() const { return getSize().width; }
    void setSizeWidth(float width) { setLength(_x, width); }
    float getSizeHeight() const { return getSize().height; }
    void setSizeHeight(float height) { setLength(_y, height); }

    /// A percent size and stretching exclude each other.
    bool isPercentWidthEnabled() const { return _x.percentLengthEnabled; }
    void setPercentWidthEnabled(bool enabled) { _x.enablePercentLength(enabled); }
    bool isPercentHeightEnabled() const { return _y.percentLengthEnabled; }
    void setPercentHeightEnabled(bool enabled) { _y.enablePercentLength(enabled); }
    float getPercentWidth() const { return _x.percentLength; }
    void setPercentWidth(float percent) { setPercentLength(_x, percent); }
    float getPercentHeight() const { return _y.percentLength; }
    void setPercentHeight(float percent) { setPercentLength(_y, percent); }

    bool isStretchWidthEnabled() const { return _x.stretchEnabled; }
    void setStretchWidthEnabled(bool enabled) { _x.enableStretch(enabled); }
    bool isStretchHeightEnabled() const { return _y.stretchEnabled; }
    void setStretchHeightEnabled(bool enabled) { _y.enableStretch(enabled); }

    /// Width and height at once.
    void setUsingPercentContentSize(bool enabled);
    bool getUsingPercentContentSize() const { return _x.percentLengthEnabled && _y.percentLengthEnabled; }
    void setPercentContentSize(const Vec2& percent);
    Vec2 getPercentContentSize() const { return {_x.percentLength, _y.percentLength}; }

protected:
    LayoutComponent();

    Node* getOwnerParent() const;
    void refreshHorizontalMargin() { refreshMargins(_x); }
    void refreshVerticalMargin() { refreshMargins(_y); }

private:
    /// Low is left or bottom, high is right or top. The values are those of the two public kinds of edge.
    enum class Edge { NONE, LOW, HIGH, CENTER };

    /// The rules for one direction.
    struct Axis {
        explicit Axis(float Vec2::*coordinate) : coordinate(coordinate) {}

        float of(const Vec2& vector) const { return vector.*coordinate; }
        Vec2 with(Vec2 vector, float value) const;

        void setEdge(Edge newEdge);
        void enablePositionPercent(bool enabled);
        void enablePercentLength(bool enabled);
        void enableStretch(bool enabled);

        bool followsPositionPercent() const { return positionPercentEnabled || edge == Edge::CENTER; }
        void fit(float parentLength, float anchor, bool percentOnly, float& position, float& length) const;

        float Vec2::*coordinate;
        Edge edge = Edge::NONE;
        float lowMargin = 0;
        float highMargin = 0;
        float positionPercent = 0;
        float percentLength = 0;
        bool positionPercentEnabled = false;
        bool percentLengthEnabled = false;
        bool stretchEnabled = false;
    };

    void setPositionPercent(Axis& axis, float percent);
    void setLength(Axis& axis, float length);
    void setPercentLength(Axis& axis, float percent);
    void refreshMargins(Axis& axis);
    float noteShare(const Axis& axis, float value, float& share, bool boundToShare) const;

    Axis _x{&Vec2::x};
    Axis _y{&Vec2::y};
    bool _active = true;
    bool _percentOnly = false;
};

} // namespace engine::ui
