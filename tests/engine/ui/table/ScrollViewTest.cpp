/*
 * Touches and frames drive a table-style scroll view, and its content offset, zoom reports and
 * clipping are checked. The fixture is also the view's delegate: it keeps the last reported offset
 * and notes each zoom. Offsets are those of the content's lower left corner, so with 1000 points
 * in a view of 200 they run from -800 to 0. Most tests grab the content first, move it by known
 * steps, and then let frames pass until it rests. A second fixture paints small scenes to compare
 * pixels.
 */
#include "engine/ui/table/ScrollView.h"

#include "engine/scene/LayerColor.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using extension::ScrollView;

namespace {

constexpr float TOLERANCE = 0.01f; // touches are rounded on their way through the projection

/// A view of 200 by 200 points at (100, 100), onto content of 1000 by 1000 whose lower left corner it shows.
class ExtensionScrollViewTest : public ui::StageTest, public extension::ScrollViewDelegate {
protected:
    ExtensionScrollViewTest() {
        view->setPosition(100, 100);
        view->setContentSize({1000, 1000});
        view->setDelegate(this);
        scene->addChild(view);
    }

    /// Presses and passes the threshold, so that the content follows from (200, 200) on.
    static void grab() {
        touches::press({200, 230});
        touches::move({200, 200});
    }
    /// The lowest and the highest that the content gets until it rests.
    std::pair<float, float> settle() {
        // Starts with the offset at the call, so content that never moves yields two equal values.
        // The 200 frames make about 3.3 seconds.
        std::pair range(offset().y, offset().y);
        for (int frame = 0; frame < 200; ++frame) {
            director.frame(1.0f / 60);
            range = std::minmax({range.first, range.second, offset().y});
        }
        return range;
    }
    Vec2 offset() const { return view->getContentOffset(); }

    void scrollViewDidScroll(ScrollView*) override { lastReported = offset(); }
    void scrollViewDidZoom(ScrollView*) override { note("zoom"); }

    ScrollView* view = ScrollView::create();
    Vec2 lastReported;
};

TEST_F(ExtensionScrollViewTest, FollowsAFingerThatHasPassedTheThreshold) {
    const struct {
        ScrollView::Direction direction;
        Vec2 expected;
    } cases[] = {{ScrollView::Direction::BOTH, {-10, -20}},
                 {ScrollView::Direction::VERTICAL, {0, -20}},
                 {ScrollView::Direction::HORIZONTAL, {-10, 0}}};
    for (const auto& [direction, expected] : cases) {
        view->setDirection(direction);
        view->setContentOffset(Vec2::ZERO);
        touches::press({230, 230});
        // A single point each way is below the threshold. The next move passes it without shifting
        // the content, and only the last one, by (-10, -20), counts.
        touches::move({229, 229});
        EXPECT_FALSE(view->isTouchMoved());
        touches::move({200, 200});
        touches::move({190, 180});
        // A cancel is used since a release would start a fling and change the offset.
        touches::cancel({190, 180});
        settle();
        EXPECT_LT((offset() - expected).length(), TOLERANCE);
    }
}

TEST_F(ExtensionScrollViewTest, ResistsBeyondItsLimitsAndSpringsBack) {
    view->setDirection(ScrollView::Direction::VERTICAL);
    grab();
    touches::move({200, 210});
    touches::move({200, 230});
    // The step of 10 starts at the limit and counts in full. The step of 20 starts beyond it and
    // counts 0.35 of its length, so the offset is 17.
    EXPECT_NEAR(offset().y, 10 + 20 * 0.35f, TOLERANCE);
    touches::release({200, 230});
    EXPECT_NEAR(settle().second, 40 + 3, 3) << "a fifth of the view, and less than one more step";
    EXPECT_NEAR(offset().y, 0, TOLERANCE);
    EXPECT_TRUE(lastReported.equals(offset()));
}

TEST_F(ExtensionScrollViewTest, AFlingSlowsDownUnlessAFingerStopsIt) {
    grab();
    touches::move({200, 190});
    touches::release({200, 190});
    settle();
    // The last step was 10 long. Steps that shrink by a twentieth each time until they are about 1
    // add up to (10 - 1) / 0.05 = 180, so the content rests near -190.
    EXPECT_NEAR(offset().y, -10 - (10 - 1) / 0.05f, 1);

    grab();
    touches::move({200, 190});
    touches::release({200, 190});
    // No frame passes between release and press, so the fling is stopped before its first step.
    touches::press({200, 200});
    const auto [lowest, highest] = settle();
    EXPECT_EQ(lowest, highest);
}

TEST_F(ExtensionScrollViewTest, KeepsWithinItsLimitsWithoutBounce) {
    view->setBounceable(false);
    view->setContentOffset({50, -5000});
    // The lowest offset is the view less the content, 200 - 1000 = -800, and the highest is 0.
    EXPECT_TRUE(offset().equals({0, -800}));
    view->setContentSize({50, 120});
    view->setContentOffset(Vec2::ZERO);
    // Content smaller than the view is held at its upper right: 200 - 50 = 150 and 200 - 120 = 80.
    EXPECT_TRUE(offset().equals({150, 80}));
}

TEST_F(ExtensionScrollViewTest, APinchNeitherScrollsNorChangesTheScale) {
    touches::press({150, 200}, 0);
    touches::press({250, 200}, 1);
    touches::move({290, 200}, 1);
    EXPECT_EQ(heard(), "zoom");
    EXPECT_EQ(view->getZoomScale(), 1);
    EXPECT_NEAR(offset().length(), 0, TOLERANCE);
}

TEST_F(ExtensionScrollViewTest, ForgetsATouchThatEndedUnseen) {
    // In each case the touch ends while the view is hidden or has left the scene. If it were still
    // counted, the next grab would look like a second finger and not scroll.
    const std::function<void()> interruptions[] = {
        [&] {
            view->setVisible(false), touches::release({200, 200}), view->setVisible(true);
        },
        [&] {
            view->setVisible(false), touches::cancel({200, 200}), view->setVisible(true);
        },
        [&] {
            view->onExit(), touches::release({200, 200}), view->onEnter();
        },
    };
    for (const auto& interrupt : interruptions) {
        view->setContentOffset(Vec2::ZERO);
        grab();
        interrupt();
        grab();
        touches::move({200, 190});
        touches::cancel({200, 190});
        EXPECT_NEAR(offset().y, -10, TOLERANCE);
    }
}

using ExtensionScrollViewLookTest = ui::PictureTest;

TEST_F(ExtensionScrollViewLookTest, ClipsToItselfAndToTheViewAroundIt) {
    Node* root = Node::create();
    ScrollView* outer = ScrollView::create({3, 2});
    ScrollView* inner = ScrollView::create({3, 1});
    inner->addChild(LayerColor::create(Color4B::RED, 9, 9));
    outer->addChild(LayerColor::create(Color4B::GREEN, 9, 9));
    outer->addChild(inner);
    root->addChild(outer);
    // Drawn after the views and outside them, so it shows whether their clipping has been undone.
    Node* later = LayerColor::create(Color4B::BLUE, 1, 3);
    later->setPosition(4, 0);
    root->addChild(later);

    inner->setPosition(1, 0);
    // The inner view reaches from 1 to 4, but the outer one ends at 3, so two red pixels are left.
    EXPECT_EQ(paint(*root, 5, 3), (PixelArt{"....B", "GGG.B", "GRR.B"}));
    inner->setPosition(4, 0);
    // Moves the red layer back under the outer view while the inner one lies wholly outside. The
    // two areas share nothing, so no red may appear.
    inner->setContentOffset({-4, 0});
    EXPECT_EQ(paint(*root, 5, 3), (PixelArt{"....B", "GGG.B", "GGG.B"}));
}

} // namespace
