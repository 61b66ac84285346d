#pragma once

#include "engine/math/Size.h"
#include "engine/math/Vec2.h"

#include <vector>

/// What a graticule consists of, and the lines that make it up.
struct Graticule {
    /// Where the major lines of an axis lie, in points.
    struct Division {
        float start = 0;
        float spacing = 400;

        bool operator==(const Division&) const = default;
    };
    struct Line {
        engine::Vec2 from;
        engine::Vec2 to;
        float gray; // 0 to 1
    };

    /// In the order of drawing. None for a size that holds no plot.
    std::vector<Line> getLines(const engine::Size& size) const;

    bool crossHairs = true;
    bool majorTics = true;
    bool minorTics = true;
    bool majorGrid = true;
    bool minorGrid = true;
    bool horizontalLines = true;
    bool verticalLines = true;
    bool hasAltYAxis = false;
    bool staticMode = true;
    Division y;
    Division altY;
};
