/*
 * Shows alerts on the popover stage, clicks at computed points of their button rows and collects
 * the answers given to the delegate, which is the fixture itself. The tests cover the layout of
 * the buttons, the single answer and the limit on the height.
 */
#include "analyser/popovers/AlertViewLayer.h"
#include "tests/analyser/popovers/PopoverStage.h"

using namespace engine;

namespace {

class AlertViewLayerTest : public PopoverStage, public AlertViewDelegate {
protected:
    AlertViewLayer* show(const std::string& message, const std::string& cancel,
                         const std::vector<std::string>& others) {
        AlertViewLayer* alert = AlertViewLayer::create("Title", message, cancel, others);
        alert->setDelegate(this);
        alert->show();
        // Gives the alert time to come up before a test touches it.
        pass(0.5f);
        return alert;
    }

    static Rect getContentBox(AlertViewLayer* alert) { return alert->getChildByTag(10)->getBoundingBox(); }

    /// A point on the buttons; the rows are counted from the bottom.
    static Vec2 onButton(AlertViewLayer* alert, float across, int row) {
        // The box is measured anew for each click, since its size depends on the text and the
        // buttons. Row 0 is touched 16 above the bottom edge, row 1 at 52.
        const Rect box = getContentBox(alert);
        return box.origin + Vec2(across * box.size.width, 16 + row * 36);
    }

    void alertViewLayerDidDismiss(AlertViewLayer*, int index) override { answers.push_back(index); }

    std::vector<int> answers;
};

TEST_F(AlertViewLayerTest, TheFirstTwoButtonsShareARowAndEachAnswersWithItsIndex) {
    const struct {
        std::string cancel;
        std::vector<std::string> others;
        float across;
        int row;
        int answer;
    } cases[] = {
        {"", {"OK"}, 0.95f, 0, 0},
        {"Cancel", {}, 0.95f, 0, -1},
        {"Cancel", {"OK"}, 0.05f, 0, -1},
        {"Cancel", {"OK"}, 0.95f, 0, 0},
        {"", {"A", "B", "C"}, 0.95f, 1, 1},
        {"", {"A", "B", "C"}, 0.95f, 0, 2},
        {"Cancel", {"A", "B", "C"}, 0.05f, 1, 1},
    };
    // The cancel button counts as one of the first two and answers -1. With Cancel, A, B and C,
    // the first two share row 2, B fills row 1 even at its left edge, and C is row 0.
    for (const auto& [cancel, others, across, row, answer] : cases) {
        answers.clear();
        touches::click(onButton(show("Message", cancel, others), across, row));
        pass(0.75f);
        EXPECT_EQ(answers, std::vector{answer});
    }
}

TEST_F(AlertViewLayerTest, AnswersOnceAndKeepsAllTouchesUntilItHasGone) {
    ButtonMenu* menu = open(new ButtonMenu);
    menu->pressed = [](int) { ADD_FAILURE(); };
    AlertViewLayer* alert = show("Message", "", {"OK"});
    // Showing it again must not lead to a second answer.
    alert->show();
    touches::click(menu->buttons[0]);
    tapBackground();

    touches::click(onButton(alert, 0.5f, 0));
    // The first click has been answered, but the alert is still going: another click, a dismissal
    // and a tap beside must neither answer again nor reach the menu below.
    window.frame();
    touches::click(onButton(alert, 0.5f, 0));
    alert->dismiss(AlertViewLayer::CANCEL_INDEX);
    tapBackground();
    EXPECT_EQ(answers, std::vector{0});
    EXPECT_EQ(menus.getTopMenu(), menu);

    // Now that the alert has gone, the same tap closes the menu.
    tapBackground();
    EXPECT_EQ(menus.getTopMenu(), nullptr);
}

TEST_F(AlertViewLayerTest, ALongMessageLeavesTheButtonsInTheWindow) {
    std::string message;
    for (int line = 0; line < 50; ++line)
        message += "Line\n";
    AlertViewLayer* alert = show(message, "", {"OK"});
    // Fifty lines would not fit, so the box stops at 615 of the 640.
    EXPECT_EQ(getContentBox(alert).size.height, 640 - 10 - 15);
    touches::click(onButton(alert, 0.5f, 0));
    EXPECT_EQ(answers, std::vector{0});
}

} // namespace
