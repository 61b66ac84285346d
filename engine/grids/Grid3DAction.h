#pragma once

#include "engine/grids/GridAction.h"
#include "engine/math/Rect.h"
#include "engine/math/Vec3.h"

namespace engine {

class Grid3D;

/// The base of effects that bend a continuous mesh. Where no grid could be made, everything reads as zero and
/// nothing is written.
class Grid3DAction : public GridAction {
public:
    GridBase* getGrid() override;

    Vec3 getVertex(const Vec2& position) const;
    Vec3 getOriginalVertex(const Vec2& position) const;
    void setVertex(const Vec2& position, const Vec3& vertex);
    Rect getGridRect() const;

private:
    bool canDeform(const GridBase* grid) const override;
    Grid3D* mesh() const;
};

} // namespace engine
