/*
 * Checks how the focus moves between widgets that stand in rows inside one column. Rows are built
 * from short strings, and a walk then sends direction keys to whichever widget has the focus and
 * joins the names it lands on, so that a whole route is compared as one string. The rows of a test
 * share the fixture's column, so the order in which they are added decides what lies above and
 * below.
 */
#include "engine/ui/layout/Layout.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

class LayoutFocusTest : public StageTest {
protected:
    static Layout* addLine(Node* parent, Layout::Type type, const Size& size) {
        Layout* line = place(Layout::create(), {Vec2::ZERO, size}, parent);
        line->setLayoutType(type);
        return line;
    }

    /// A widget for each letter, named by it; "-" takes no focus and "." is no widget.
    Layout* addRow(const std::string& letters) {
        Layout* row = addLine(column, Layout::Type::HORIZONTAL, {300, 50});
        for (char letter : letters) {
            if (letter == '.') {
                row->addChild(Node::create());
                continue;
            }
            Widget* widget = place(Widget::create(), {0, 0, 100, 50}, row);
            widget->setName({letter});
            widget->setFocusEnabled(letter != '-');
        }
        return row;
    }

    /// Which widgets have the focus after each of the keys "<", ">", "^" and "v".
    std::string walk(Node* start, const std::string& keys) {
        // The frame lays the rows out first, because stepping between rows compares positions. The
        // start must be a Widget, as the cast below is unchecked.
        director.frame();
        static_cast<Widget*>(start)->requestFocus();
        std::string visited;
        for (char key : keys) {
            Widget* focused = Widget::getCurrentFocusedWidget();
            // The index of the key in the string becomes the enum value, so the string has to keep
            // the order of FocusDirection: "<" gives 0 and "v" gives 3.
            focused->findNextFocusedWidget(static_cast<Widget::FocusDirection>(std::string("<>^v").find(key)),
                                           focused);
            visited += Widget::getCurrentFocusedWidget()->getName();
        }
        return visited;
    }

    Layout* column = addLine(scene, Layout::Type::VERTICAL, {300, 300});
};

TEST_F(LayoutFocusTest, StepsAlongARow) {
    const struct {
        const char* row;
        bool loops;
        const char* keys;
        const char* visited;
    } cases[] = {
        {"abc", false, ">>>^v<<<", "bccccbaa"},
        {"abc", true, ">>><", "bcac"},
        {"a-.b-", false, ">><<", "bbaa"},
        {"a-b-", true, ">><", "bab"},
        {"a--", true, "><", "aa"},
    };
    for (const auto& c : cases) {
        // A row left over from an earlier case would give "^" and "v" somewhere to go.
        column->removeAllChildren();
        Layout* row = addRow(c.row);
        row->setLoopFocus(c.loops);
        EXPECT_EQ(walk(row->getChildByName("a"), c.keys), c.visited) << c.row;
    }
}

TEST_F(LayoutFocusTest, EntersTheNextRowAtTheNearestWidgetAndLoopsToTheFarthest) {
    Layout* first = addRow("abc");
    addRow("def");
    addRow("gh");
    // h stands in the middle, so the way back up passes e and b instead of f and c.
    EXPECT_EQ(walk(first->getChildByName("c"), "vvv^^^"), "fhhebb");
    column->setLoopFocus(true);
    // Looping up from a passes over the nearer g for h. Looping down from h, a and c are equally
    // far and the first of them is taken.
    EXPECT_EQ(walk(first->getChildByName("a"), "^v"), "ha");
}

TEST_F(LayoutFocusTest, StaysWhereASearchWouldGoRoundInARing) {
    Layout* first = addRow("a");
    Layout* second = addRow("");
    EXPECT_EQ(walk(first->getChildByName("a"), "v"), "a");

    Layout* inner = addLine(second, Layout::Type::HORIZONTAL, {100, 50});
    place(Widget::create(), {0, 0, 100, 50}, inner)->setName("b");
    // With this off the search does not descend to b, so the second row still offers nothing to
    // land on.
    inner->setPassFocusToChild(false);
    EXPECT_EQ(walk(first->getChildByName("a"), "v"), "a");
    inner->setPassFocusToChild(true);
    EXPECT_EQ(walk(first->getChildByName("a"), "v^"), "ba");

    Layout* unfocusable = addRow("--.");
    EXPECT_EQ(walk(unfocusable->getChildren().front(), ">"), "-");
}

TEST_F(LayoutFocusTest, NeedsARowOrAColumn) {
    Layout* row = addRow("ab");
    row->setLayoutType(Layout::Type::ABSOLUTE);
    EXPECT_DEATH(walk(row->getChildByName("a"), ">"), "isLine");
}

} // namespace
