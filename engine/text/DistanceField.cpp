/*
 * Turns a picture of coverage values into a map of distances to the edge of its shape. The picture
 * gets an empty margin, and then two transforms run, one on the coverage and one on its reverse,
 * giving the distances outside and inside the shape. Each transform finds the edge direction in
 * partly covered pixels, sets first distances from it and then sweeps until nothing changes. The
 * difference of the two results is scaled into one byte per pixel.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

namespace engine {

namespace {

// Larger than real distances, so the first edge found replaces it. In an empty picture it stays,
// and the clamp of the map turns it into 0.
constexpr double FAR_AWAY = 1000000;

/// The distance from the middle of a pixel to an edge that runs through it and leaves so much of it covered.
/// The gradient leads across the edge.
double edgedf(double gx, double gy, double coverage) {
    // An upright or level edge, or one of unknown direction, moves evenly with the coverage: 0.75
    // gives -0.25, so the middle lies inside.
    if (gx == 0 || gy == 0)
        return 0.5 - coverage;
    const double length = std::hypot(gx, gy);
    const double longer = std::max(std::abs(gx), std::abs(gy)) / length;
    const double shorter = std::min(std::abs(gx), std::abs(gy)) / length;
    // The share that is covered when a slanted edge has cut off just one corner of the pixel. At
    // 45 degrees it is 0.5, and a coverage of 0.125 then gives a distance of about 0.354.
    const double corner = 0.5 * shorter / longer;
    if (coverage < corner)
        return 0.5 * (longer + shorter) - std::sqrt(2 * longer * shorter * coverage);
    if (coverage < 1 - corner)
        return (0.5 - coverage) * longer;
    // The mirror image of the first case, for when just one corner is uncovered: at 45 degrees,
    // 0.875 gives about -0.354.
    return -0.5 * (longer + shorter) + std::sqrt(2 * longer * shorter * (1 - coverage));
}

/// An anti-aliased Euclidean distance transform: every cell learns from its neighbours which edge pixel is
/// the nearest, and partly covered pixels tell where in them the edge runs.
class DistanceTransform {
public:
    DistanceTransform(const std::vector<double>& coverage, int width, int height)
        : _coverage(coverage), _width(width), _height(height), _cells(coverage.size()) {
        // The gradient must come first, because edgedf needs it for the first distances. Fully
        // covered cells keep their 0.
        computeGradient();
        for (std::size_t i = 0; i < _cells.size(); ++i) {
            Cell& cell = _cells[i];
            if (coverage[i] <= 0)
                cell.distance = FAR_AWAY;
            else if (coverage[i] < 1)
                cell.distance = edgedf(cell.gx, cell.gy, coverage[i]);
        }
        // This ends because each change shortens a distance by more than 0.001, and distances
        // can't fall without limit.
        while (sweep())
            continue;
    }

    /// From the covered area, 0 inside.
    double distance(std::size_t cell) const { return std::max(0.0, _cells[cell].distance); }

private:
    struct Cell {
        double gx = 0;
        double gy = 0;
        double distance = 0;
        int dx = 0; // from the nearest edge pixel
        int dy = 0;
    };
    struct Step {
        int x;
        int y;
    };

    void computeGradient() {
        constexpr double DIAGONAL = 1.4142136;
        // The outermost pixels are left out because they lack some of the eight neighbours; their
        // gradient stays 0.
        for (int y = 1; y < _height - 1; ++y) {
            for (int x = 1; x < _width - 1; ++x) {
                const double* c = &_coverage[y * _width + x];
                if (*c <= 0 || *c >= 1)
                    continue;
                const double *up = c - _width, *down = c + _width;
                const double gx = up[1] + DIAGONAL * c[1] + down[1] - up[-1] - DIAGONAL * c[-1] - down[-1];
                const double gy = down[-1] + DIAGONAL * *down + down[1] - up[-1] - DIAGONAL * *up - up[1];
                const double length = std::hypot(gx, gy);
                if (length > 0) {
                    _cells[y * _width + x].gx = gx / length;
                    _cells[y * _width + x].gy = gy / length;
                }
            }
        }
    }

    /// Takes over the edge pixel of a neighbour that makes the distance shorter.
    bool learn(int x, int y, std::initializer_list<Step> neighbours) {
        Cell& cell = _cells[y * _width + x];
        // Such a cell already lies on or within the edge and can't come nearer.
        if (cell.distance <= 0)
            return false;
        bool changed = false;
        for (const Step& step : neighbours) {
            // Only columns are checked here; the row ranges in sweep keep y + step.y inside the
            // picture.
            if (x + step.x < 0 || x + step.x >= _width)
                continue;
            const Cell& neighbour = _cells[(y + step.y) * _width + x + step.x];
            // The neighbour's offset leads back to its edge pixel: a neighbour at x = 5 with dx =
            // 2 means column 3.
            const int edge = (y + step.y - neighbour.dy) * _width + x + step.x - neighbour.dx;
            // A neighbour that has learned nothing yet points to itself, and being uncovered it
            // has no edge to offer.
            if (_coverage[edge] <= 0)
                continue;
            const int dx = neighbour.dx - step.x;
            const int dy = neighbour.dy - step.y;
            // If the edge pixel is this very cell, there is no direction between the two, so its
            // gradient is used. Otherwise a fully covered pixel 3 columns away gives 3 - 0.5 =
            // 2.5.
            const double inPixel = dx == 0 && dy == 0
                                       ? edgedf(_cells[edge].gx, _cells[edge].gy, _coverage[edge])
                                       : edgedf(dx, dy, _coverage[edge]);
            const double distance = std::hypot(dx, dy) + inPixel;
            if (distance < cell.distance - 0.001) {
                cell.distance = distance;
                cell.dx = dx;
                cell.dy = dy;
                changed = true;
            }
        }
        return changed;
    }

    /// Down and up again, each row in both directions.
    bool sweep() {
        bool changed = false;
        for (int y = 1; y < _height; ++y) {
            for (int x = 0; x < _width; ++x)
                changed |= learn(x, y, {{-1, 0}, {-1, -1}, {0, -1}, {1, -1}});
            // The way back starts one column in, as the last one has no neighbour to its right.
            for (int x = _width - 2; x >= 0; --x)
                changed |= learn(x, y, {{1, 0}});
        }
        for (int y = _height - 2; y >= 0; --y) {
            for (int x = _width - 1; x >= 0; --x)
                changed |= learn(x, y, {{1, 0}, {1, 1}, {0, 1}, {-1, 1}});
            for (int x = 1; x < _width; ++x)
                changed |= learn(x, y, {{-1, 0}});
        }
        return changed;
    }

    const std::vector<double>& _coverage;
    const int _width;
    const int _height;
    std::vector<Cell> _cells;
};

} // namespace

std::vector<unsigned char> makeDistanceMap(const unsigned char* img, int width, int height) {
    // The margin on each side leaves room for the distances outside the shape; its coverage stays
    // 0.
    const int mapWidth = width + 2 * DistanceMapSpread;
    const int mapHeight = height + 2 * DistanceMapSpread;
    std::vector<double> coverage(static_cast<std::size_t>(mapWidth) * mapHeight);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            coverage[(y + DistanceMapSpread) * mapWidth + x + DistanceMapSpread] = img[y * width + x] / 255.0;
    std::vector<double> background;
    for (const double value : coverage)
        background.push_back(1 - value);

    const DistanceTransform outside(coverage, mapWidth, mapHeight);
    const DistanceTransform inside(background, mapWidth, mapHeight);
    std::vector<unsigned char> map;
    // The edge lies at 128 and each pixel counts 16: 3 pixels outside give 80, 2 inside give 160.
    // From 8 pixels on, the values stay at 0 or 255.
    for (std::size_t i = 0; i < coverage.size(); ++i)
        map.push_back(static_cast<unsigned char>(
            std::clamp(128 - 16 * (outside.distance(i) - inside.distance(i)), 0.0, 255.0)));
    return map;
}

} // namespace engine
