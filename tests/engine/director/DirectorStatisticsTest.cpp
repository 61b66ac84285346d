/*
 * Checks the statistics display by its pixels: it runs frames until a screenshot is saved, then
 * reports which horizontal strips of the window hold something bright. The tests compare these
 * strips with the display off, on, and on at a doubled content scale.
 */
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/scene/Capture.h"
#include "engine/scene/Scene.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/WindowedDirector.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace engine;
using testing::Each;

namespace {

/// A black window.
class DirectorStatisticsTest : public testing::Test {
protected:
    static constexpr int WIDTH = 320;
    static constexpr int HEIGHT = 100;

    DirectorStatisticsTest() { director->runWithScene(Scene::create()); }

    /// Whether there is anything to see in each strip of so many rows, from the bottom up.
    std::vector<bool> written(int rows) {
        const std::string file = folder.path("shot.png");
        bool saved = false;
        utils::captureScreen([&saved](bool success, const std::string&) { saved = success; }, file);
        for (int frame = 0; frame < 10000 && !saved; ++frame)
            director->mainLoop(0.1f);
        Image image;
        EXPECT_TRUE(image.initWithImageFile(file));

        std::vector<bool> strips(HEIGHT / rows);
        const std::int64_t rowLength = image.getDataLen() / HEIGHT;
        for (std::int64_t i = 0; i < image.getDataLen(); ++i) {
            // The image starts with its top row, so the index is flipped to count from the bottom:
            // byte 0 belongs to row 99.
            const std::int64_t row = HEIGHT - 1 - i / rowLength;
            // Rows above the last whole strip are ignored. With 22 rows a strip there are four
            // strips, and row 95 would fall into a fifth.
            if (image.getData()[i] > 128 && row / rows < HEIGHT / rows)
                strips[row / rows] = true;
        }
        return strips;
    }

    TemporaryFolder folder;
    WindowedDirector director{WIDTH, HEIGHT};
};

TEST_F(DirectorStatisticsTest, ShowsThreeLinesInTheCorner) {
    EXPECT_THAT(written(22), Each(false));
    director->setDisplayStats(true);
    EXPECT_THAT(written(22), testing::ElementsAre(true, true, true, false));
    // Three lines of 22 rows take 66, but at half size 33, which fits into the lowest strip of 34.
    director->setContentScaleFactor(2);
    EXPECT_THAT(written(34), testing::ElementsAre(true, false)) << "half as large";
    director->setDisplayStats(false);
    EXPECT_THAT(written(22), Each(false));
}

} // namespace
