/*
 * Turns pictures into polygons and checks them on three levels: the finished polygon by its area
 * and the pixels it draws, the stages one by one on a small square, and triangulate() alone on
 * awkward outlines. Pictures are saved as PNG files in a temporary folder, because AutoPolygon
 * takes a path. Areas are counted in pixels, so an expected value can be found by counting letters
 * in the picture.
 */
#include "engine/sprites/AutoPolygon.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/Triangulation.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(AutoPolygonTest, CoversWhatCanBeSeen) {
    const struct {
        const char* name;
        PixelArt picture;
        // An empty rectangle stands for the whole picture, and one that reaches beyond is cut to
        // it: {3, -5, 9, 9} on 4 by 2 pixels leaves the last column, 2 pixels.
        Rect rect;
        // With 0 the outline follows the pixels exactly. With more it may be simplified and take
        // in empty ones: the two touching corners have 2 pixels but an area of 4.
        float epsilon;
        // A closed hole counts as covered. The ring has 6 pixels around 2 empty ones, which makes
        // 8, while the open ring counts just its own 5.
        float area;
        PixelArt drawn;
    } cases[] = {
        {"a rectangle",
         {"......", ".RRR..", ".RRR..", "......"},
         {},
         0,
         6,
         {"......", ".RRR..", ".RRR..", "......"}},
        {"up to the edges", {"...R", "RRRR"}, {}, 0, 5, {"...R", "RRRR"}},
        {"an arch", {"RRRR", "R..R"}, {}, 0, 6, {"RRRR", "R..R"}},
        {"touching corners", {".R", "R."}, {}, 1, 4, {".R", "R."}},
        {"a slant", {"..R", ".R.", "R.."}, {}, 0, 3, {"..R", ".R.", "R.."}},
        {"a ring", {".RR.", "R..R", ".RR."}, {}, 0, 8, {".RR.", "R..R", ".RR."}},
        {"an open ring", {".RR.", "R..R", ".R.."}, {}, 0, 5, {".RR.", "R..R", ".R.."}},
        {"flatter than epsilon", {"RRRRR", ".R.R."}, {}, 2, 10, {"RRRRR", ".R.R."}},
        {"a part", {"RRGG", "RRGG"}, {2, 0, 2, 1}, 0, 2, {"....", "GG.."}},
        {"a part beyond the picture", {"RRGG", "RRGG"}, {3, -5, 9, 9}, 0, 2, {"G...", "G..."}},
        {"nothing", {"....", "...."}, {}, 0, 0, {}},
    };
    const TemporaryFolder folder;
    for (const auto& [name, picture, rect, epsilon, area, drawn] : cases) {
        const std::string path = folder.path(std::string(name) + ".png");
        savePicture(picture, path);
        const PolygonInfo polygon = AutoPolygon::generatePolygon(path, rect, epsilon, 0);
        EXPECT_NEAR(polygon.getArea(), area, 0.01f) << name;
        // An empty polygon has no expected drawing either, and front() below needs at least one
        // row.
        if (area == 0)
            continue;
        Sprite* sprite = Sprite::create(polygon);
        sprite->setAnchorPoint(Vec2::ZERO);
        EXPECT_EQ(paint(*sprite, static_cast<int>(drawn.front().size()), static_cast<int>(drawn.size())),
                  drawn)
            << name;
    }
    PoolManager::getInstance()->getCurrentPool()->clear();
}

TEST(AutoPolygonTest, SimplifiesWithoutLosingMuch) {
    // A triangle with steps.
    PixelArt picture;
    for (int y = 0; y < 40; ++y)
        picture.push_back(std::string(y + 1, 'R') + std::string(60 - y - 1, '.'));
    const TemporaryFolder folder;
    savePicture(picture, folder.path("steps.png"));
    const PolygonInfo exact = AutoPolygon::generatePolygon(folder.path("steps.png"), {}, 0, 0);
    const PolygonInfo simple = AutoPolygon::generatePolygon(folder.path("steps.png"), {}, 2, 0);
    // The rows hold 1 to 40 pixels, and 40 * 41 / 2 is 820.
    EXPECT_FLOAT_EQ(exact.getArea(), 820);
    EXPECT_LT(simple.getVertCount(), exact.getVertCount() / 4);
    // Simplifying may add empty pixels but must not make the polygon smaller than the picture, and
    // 30 percent more is the limit.
    EXPECT_GE(simple.getArea(), exact.getArea());
    EXPECT_LE(simple.getArea(), exact.getArea() * 1.3f);
    EXPECT_EQ(AutoPolygon::generatePolygon(folder.path("missing.png"), {}, 2, 0).getVertCount(), 0u);
}

TEST(AutoPolygonTest, ItsStagesCanBeRunAlone) {
    using Outline = AutoPolygon::Outline;
    const TemporaryFolder folder;
    savePicture({"....", ".RR.", ".RR.", "...."}, folder.path("square.png"));
    const AutoPolygon picture(folder.path("square.png"));
    const Rect whole = picture.getRealRect(Rect::ZERO);

    const Outline square = picture.trace(whole, 0);
    // Points lie on the borders between pixels, so pixels 1 and 2 span from 1 to 3. The last point
    // lies in the middle of an edge: an outline may hold more points than corners.
    EXPECT_EQ(square, (Outline{{1, 1}, {3, 1}, {3, 3}, {1, 3}, {1, 2}}));
    EXPECT_EQ(picture.trace({-9, -9, 99, 99}, 0), square);
    EXPECT_EQ(picture.reduce(square, whole, 2), square);
    // Half a pixel is added on every side, so the square grows from 2 by 2 to 3 by 3.
    EXPECT_FLOAT_EQ(picture.triangulate(picture.expand(square, whole, 0.5f)).getArea(), 9);

    // Two points enclose nothing, and each stage answers with an empty result instead of failing.
    const Outline line{{0, 0}, {1, 1}};
    EXPECT_TRUE(picture.reduce(line, whole, 1).empty());
    EXPECT_TRUE(picture.expand(line, whole, 1).empty());
    EXPECT_EQ(picture.triangulate(line).getVertCount(), 0u);
}

TEST(AutoPolygonTest, TriangulatesEveryPolygon) {
    using ClipperLib::Path;
    const struct {
        const char* name;
        Path polygon;
        // This is the most that is allowed. A simple polygon needs no more than its number of
        // points minus 2, so the comb with 9 points gets 7, while a line has no area to fill.
        std::size_t triangles;
    } cases[] = {
        {"convex", {{0, 0}, {4, 0}, {4, 4}, {0, 4}}, 2},
        {"clockwise", {{0, 4}, {4, 4}, {4, 0}, {0, 0}}, 2},
        {"points on an edge", {{0, 0}, {2, 0}, {4, 0}, {4, 4}, {0, 4}}, 3},
        {"comb", {{0, 0}, {9, 0}, {9, 5}, {7, 1}, {6, 5}, {4, 1}, {3, 5}, {1, 1}, {0, 5}}, 7},
        {"spiral",
         {{0, 0}, {9, 0}, {9, 9}, {2, 9}, {2, 4}, {5, 4}, {5, 6}, {4, 6}, {4, 7}, {7, 7}, {7, 2}, {0, 2}},
         10},
        {"hole that touches the edge", {{0, 0}, {9, 0}, {9, 9}, {0, 9}, {0, 0}, {1, 5}, {5, 5}, {5, 1}}, 6},
        {"line", {{0, 0}, {4, 0}, {8, 0}}, 0},
        {"nothing", {}, 0},
    };
    for (const auto& [name, polygon, count] : cases) {
        const std::vector<unsigned short> triangles = triangulate(polygon);
        double area = 0;
        // Adding to i instead of subtracting from size() keeps the unsigned comparison right for
        // an empty list.
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const double triangle = ClipperLib::Area(
                {polygon[triangles[i]], polygon[triangles[i + 1]], polygon[triangles[i + 2]]});
            // The sign tells the winding, so the triangles must all turn the same way, even for
            // the polygon listed clockwise.
            EXPECT_GT(triangle, 0) << name;
            area += triangle;
        }
        // The corners are whole numbers, so each area is a multiple of one half and the sum is
        // exact without a tolerance. The polygon itself may wind either way, hence abs().
        EXPECT_EQ(area, std::abs(ClipperLib::Area(polygon))) << name;
        EXPECT_LE(triangles.size(), count * 3) << name;
    }
}

} // namespace
