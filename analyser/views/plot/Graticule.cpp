/*
 * Turns the settings of a graticule and the size of a plot into a flat list of gray lines.
 * LineMaker first settles the divisions of both axes, then getLines has it append the minor grid,
 * the major grid, the tics and the frame. The order matters because later lines cover earlier
 * ones: a major line lies over the minor line at the same place, and the frame comes last.
 */
#include "analyser/views/plot/Graticule.h"

#include "analyser/views/plot/LevelAxis.h"

#include <cmath>

using engine::Size;

namespace {

constexpr float INSET = 1; // of the frame
constexpr float FRAME_GRAY = 0.5f;
constexpr float COLUMNS = 10;
constexpr float ROWS = 8;
constexpr float LEAST_SPACING = 0.2f;

/// The major or the minor lines and tics.
struct Rank {
    int perDivision;
    float lineGray;
    float ticLength;
};
constexpr Rank MINOR{5, 0.1f, 2};
constexpr Rank MAJOR{1, 0.15f, 4};

// Rejects NaN, infinity and spacings so small that getPlaces would run endlessly or return a flood
// of lines.
bool isUsable(const Graticule::Division& division) {
    return std::isfinite(division.start) && std::isfinite(division.spacing) &&
           division.spacing > LEAST_SPACING;
}

/// Up to the frame.
std::vector<float> getPlaces(const Graticule::Division& division, const Rank& rank, float end) {
    const double step = static_cast<double>(division.spacing) / rank.perDivision;
    // A negative start moves up by whole steps, to less than one step below 0. With start -130 and
    // spacing 40 the major places are -10, 30, 70 and the minor ones, 8 apart, are -2, 6, 14, 22,
    // 30, so major lines still coincide with minor ones.
    const double start = division.start < 0 ? std::fmod(division.start, step) : division.start;
    std::vector<float> places;
    // Compared as a float, so that a sum a hair short of the frame counts as having reached it: 1
    // + 10 * 39.8f is slightly below 399 as a double but equals it as a float.
    for (double place = start; static_cast<float>(place) < end; place += step)
        places.push_back(static_cast<float>(place));
    return places;
}

class LineMaker {
public:
    LineMaker(const Graticule& graticule, const Size& size)
        : _graticule(graticule),
          _right(size.width - INSET),
          _top(size.height - INSET),
          _middle(size.width / 2),
          _x{INSET, (_right - INSET) / COLUMNS},
          _y{INSET, (_top - INSET) / ROWS},
          _leftY(_y) {
        // Up to here both edges have the even division, which at a height of 322 is a spacing of
        // 40 from 1 upwards. It stays in static mode and for an unusable y; an unusable alternate
        // keeps it on the left edge only.
        if (graticule.staticMode || !isUsable(graticule.y))
            return;
        _y = graticule.y;
        const Graticule::Division alternate{graticule.altY.start, std::abs(graticule.altY.spacing)};
        if (!graticule.hasAltYAxis)
            _leftY = _y;
        else if (isUsable(alternate))
            _leftY = alternate;
    }

    void addGrid(const Rank& rank) {
        if (_graticule.horizontalLines)
            addAcross(_y, rank, INSET, _right, rank.lineGray);
        if (_graticule.verticalLines)
            addUpright(rank, INSET, _top, rank.lineGray);
    }

    void addTics(const Rank& rank) {
        const float length = rank.ticLength;
        addUpright(rank, INSET, INSET + length, FRAME_GRAY);
        addAcross(_leftY, rank, INSET, INSET + length, FRAME_GRAY);
        if (_graticule.crossHairs)
            addAcross(_y, rank, _middle - length, _middle + length, FRAME_GRAY);
        addUpright(rank, _top - length, _top, FRAME_GRAY);
        addAcross(_y, rank, _right - length, _right, FRAME_GRAY);
    }

    void addFrame() {
        if (_graticule.crossHairs)
            lines.push_back({{_middle, INSET}, {_middle, _top}, FRAME_GRAY});
        const engine::Vec2 corners[] = {{INSET, INSET}, {_right, INSET}, {_right, _top}, {INSET, _top}};
        for (std::size_t i = 0; i < std::size(corners); ++i)
            lines.push_back({corners[i], corners[(i + 1) % std::size(corners)], FRAME_GRAY});
    }

    std::vector<Graticule::Line> lines;

private:
    void addAcross(const Graticule::Division& division, const Rank& rank, float from, float to, float gray) {
        for (const float y : getPlaces(division, rank, _top))
            lines.push_back({{from, y}, {to, y}, gray});
    }
    void addUpright(const Rank& rank, float from, float to, float gray) {
        for (const float x : getPlaces(_x, rank, _right))
            lines.push_back({{x, from}, {x, to}, gray});
    }

    const Graticule& _graticule;
    const float _right;
    const float _top;
    const float _middle;
    const Graticule::Division _x;
    Graticule::Division _y;
    Graticule::Division _leftY;
};

} // namespace

std::vector<Graticule::Line> Graticule::getLines(const Size& size) const {
    // At 2 points or less there is no room between opposite sides of the frame.
    if (!isUsableSize(size - Size(2 * INSET, 2 * INSET)))
        return {};
    LineMaker maker(*this, size);
    if (minorGrid)
        maker.addGrid(MINOR);
    if (majorGrid)
        maker.addGrid(MAJOR);
    if (minorTics)
        maker.addTics(MINOR);
    if (majorTics)
        maker.addTics(MAJOR);
    maker.addFrame();
    // A member of a local is not moved implicitly on return; without std::move the list would be
    // copied.
    return std::move(maker.lines);
}
