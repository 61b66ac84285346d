/*
 * Finds the widget that gets the focus next when it moves in a direction through nested rows and
 * columns. findNextFocusedWidget() takes the focus into the layout, steps from child to child
 * along the line, or passes the question outwards. On entry the child is chosen by its distance
 * from the widget that had the focus. A layout as an answer means that no widget was found yet, so
 * the layout around it is asked in turn. `_focusPassing` marks a question as an entry and is used
 * up by it, and `_focusSearch` has to be set before a child is searched for.
 */
#include "engine/base/Held.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/LayoutParameter.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_set>
#include <utility>

namespace engine::ui {

namespace {

using FocusDirection = Widget::FocusDirection;

Layout* asLayout(Node* node) {
    return dynamic_cast<Layout*>(node);
}

Widget* asFocusable(Node* node) {
    auto* widget = dynamic_cast<Widget*>(node);
    return widget && widget->isFocusEnabled() ? widget : nullptr;
}

bool isValid(FocusDirection direction) {
    return direction >= FocusDirection::LEFT && direction <= FocusDirection::DOWN;
}

/// Towards the later children.
bool isForwards(FocusDirection direction) {
    return direction == FocusDirection::RIGHT || direction == FocusDirection::DOWN;
}

bool isLine(const Layout& layout) {
    const Layout::Type type = layout.getLayoutType();
    return type == Layout::Type::HORIZONTAL || type == Layout::Type::VERTICAL;
}

bool runsAlong(const Layout& layout, FocusDirection direction) {
    const bool sideways = direction == FocusDirection::LEFT || direction == FocusDirection::RIGHT;
    return layout.getLayoutType() == (sideways ? Layout::Type::HORIZONTAL : Layout::Type::VERTICAL);
}

/// Whether a move from the one point leads towards the other.
bool leadsTowards(FocusDirection direction, const Vec2& from, const Vec2& to) {
    // Y grows upwards. Two points that are level count as "towards" for RIGHT only.
    switch (direction) {
    case FocusDirection::LEFT:
        return from.x > to.x;
    case FocusDirection::RIGHT:
        return from.x <= to.x;
    case FocusDirection::UP:
        return from.y < to.y;
    case FocusDirection::DOWN:
        break;
    }
    return from.y > to.y;
}

/// The answer where there is no way on. A layout stands for "ask further out".
Widget* deadEnd(Widget* current) {
    return asLayout(current) ? current : Widget::getCurrentFocusedWidget();
}

} // namespace

Widget* Layout::findNextFocusedWidget(FocusDirection direction, Widget* current) {
    // Layouts ask each other, and may come round in a ring.
    const FocusQuestion question{direction, current, _focusPassing};
    // The same direction, widget and flag as in a question still open would go round for ever, so
    // the focus stays where it is. The flag is cleared here because answerFocusQuestion(), which
    // otherwise uses it up, is not reached.
    if (std::ranges::find(_openFocusQuestions, question) != _openFocusQuestions.end()) {
        _focusPassing = false;
        return getCurrentFocusedWidget() ? getCurrentFocusedWidget() : current;
    }

    const Held<Layout> self(this);
    // Nested questions to this layout add and remove their own entries, so the last entry is this
    // one again once the answer is there.
    _openFocusQuestions.push_back(question);
    Widget* answer = answerFocusQuestion(direction, current);
    _openFocusQuestions.pop_back();
    return answer;
}

Widget* Layout::answerFocusQuestion(FocusDirection direction, Widget* current) {
    // exchange() clears the flag before anything else is asked, so that it holds for one question
    // only.
    if (std::exchange(_focusPassing, false) || isFocused())
        return takeFocus(direction, current);
    // A plain widget without the focus gives nothing to move away from.
    if (!current->isFocused() && !asLayout(current))
        return current;

    ENGINE_ASSERT(isLine(*this), "Un Supported Layout type, please use VBox and HBox instead!!!");
    ENGINE_ASSERT(isValid(direction), "Invalid Focus Direction");
    if (runsAlong(*this, direction))
        return isForwards(direction) ? getNextFocusedWidget(direction, current)
                                     : getPreviousFocusedWidget(direction, current);
    // The layout lies across the move, so its children offer no way on. The focus stays only if
    // nothing follows further out and no layout above `current` loops along this direction.
    if (isLastWidgetInContainer(this, direction) && !isWidgetAncestorSupportLoopFocus(current, direction))
        return current;
    return Widget::findNextFocusedWidget(direction, this);
}

// Entering the layout

Widget* Layout::askToTakeFocus(FocusDirection direction, Widget* current) {
    // Set directly before the question, since the next question to this layout uses it up, whoever
    // asks.
    _focusPassing = true;
    return findNextFocusedWidget(direction, current);
}

Widget* Layout::takeFocus(FocusDirection direction, Widget* current) {
    Layout* parent = asLayout(_parent);
    // With `_passFocusToChild` off the layout itself is the taker, and being a layout it is handed
    // on to the parent layout, if there is one.
    Widget* taker = _passFocusToChild ? passFocusToChild(direction, current) : this;
    return parent && asLayout(taker) ? parent->askToTakeFocus(direction, this) : taker;
}

Widget* Layout::passFocusToChild(FocusDirection direction, Widget* current) {
    if (!checkFocusEnabledChild())
        return this;
    Widget* previous = getCurrentFocusedWidget();
    // Has to come before the index search, which reads the `_focusSearch` chosen here.
    findProperSearchingFunctor(direction, previous);
    const int index = findChildWidgetIndex(_focusSearch, direction, previous);
    return giveFocus(direction, current, getChildWidgetByIndex(index));
}

Widget* Layout::giveFocus(FocusDirection direction, Widget* current, Widget* child) {
    // A nested layout is entered with itself as the current widget and picks among its own
    // children. The focus event is sent only once a plain widget is reached.
    if (Layout* layout = asLayout(child))
        return layout->askToTakeFocus(direction, layout);
    dispatchFocusEvent(current, child);
    return child;
}

void Layout::findProperSearchingFunctor(FocusDirection direction, Widget* baseWidget) {
    Widget* first = findFirstNonLayoutWidget();
    // Without two points to compare, the earlier choice of search stays in force.
    if (!baseWidget || !first)
        return;
    ENGINE_ASSERT(isValid(direction), "invalid direction!");
    // Take children at x = 0, 50 and 100 and a move to the RIGHT. From x = -80 the first child
    // lies ahead, and the nearest one, at 0, is taken. From x = 200 it lies behind, and the
    // farthest one is taken, which is again the child at 0: the row is entered at its start both
    // ways.
    const bool towards = leadsTowards(direction, getWorldCenterPoint(baseWidget), getWorldCenterPoint(first));
    _focusSearch = towards ? FocusSearch::NEAREST : FocusSearch::FARTHEST;
}

int Layout::findNearestChildWidgetIndex(FocusDirection direction, Widget* baseWidget) {
    return findChildWidgetIndex(FocusSearch::NEAREST, direction, baseWidget);
}

int Layout::findFarthestChildWidgetIndex(FocusDirection direction, Widget* baseWidget) {
    return findChildWidgetIndex(FocusSearch::FARTHEST, direction, baseWidget);
}

int Layout::findChildWidgetIndex(FocusSearch search, FocusDirection direction, Widget* baseWidget) {
    if (!baseWidget || baseWidget == this)
        return findFirstFocusEnabledWidgetIndex();
    ENGINE_ASSERT(isValid(direction), "invalid focus direction!!!");

    // Stays 0 if no child has a distance, as when the focusable children are all layouts without a
    // focusable widget inside.
    int found = 0;
    std::optional<float> best;
    for (int index = 0; index < getChildrenCount(); ++index) {
        Widget* child = asFocusable(getChildren().at(index));
        if (!child)
            continue;
        const Layout* layout = asLayout(child);
        // Distances from a nested layout come in whole points, those of direct children do not: a
        // nested widget 10.7 away counts as 10 and is nearer than a direct one at 10.2.
        const std::optional<float> distance =
            layout ? layout->findDistance(search, baseWidget) : distanceBetween(child, baseWidget);
        if (isBetter(search, distance, best)) {
            found = index;
            best = distance;
        }
    }
    return found;
}

bool Layout::isBetter(FocusSearch search, std::optional<float> distance, std::optional<float> best) {
    // The first distance found beats having none, and a missing one never wins. Below, equal
    // distances keep the earlier child.
    if (!distance || !best)
        return distance.has_value();
    return search == FocusSearch::NEAREST ? *distance < *best : *distance > *best;
}

float Layout::calculateNearestDistance(Widget* baseWidget) {
    // The largest value makes a layout without focusable widgets lose a search for the nearest;
    // calculateFarthestDistance() uses the lowest one for the same reason.
    return findDistance(FocusSearch::NEAREST, baseWidget).value_or(std::numeric_limits<float>::max());
}

float Layout::calculateFarthestDistance(Widget* baseWidget) {
    return findDistance(FocusSearch::FARTHEST, baseWidget).value_or(std::numeric_limits<float>::lowest());
}

/// In whole points, to the focusable widgets at any depth; empty without one.
std::optional<float> Layout::findDistance(FocusSearch search, Widget* baseWidget) const {
    std::optional<float> best;
    for (Node* child : getChildren()) {
        std::optional<float> distance;
        // A nested layout is searched even if it is not focusable itself; only plain widgets are
        // tested for that.
        if (const Layout* layout = asLayout(child))
            distance = layout->findDistance(search, baseWidget);
        else if (Widget* widget = asFocusable(child))
            distance = std::trunc(distanceBetween(widget, baseWidget));
        if (isBetter(search, distance, best))
            best = distance;
    }
    return best;
}

float Layout::distanceBetween(Widget* a, Widget* b) const {
    return getWorldCenterPoint(a).distance(getWorldCenterPoint(b));
}

Vec2 Layout::getWorldCenterPoint(Widget* widget) const {
    const Layout* layout = asLayout(widget);
    // A layout's centre is that of the room its children add up to, which can differ from the
    // centre of its content size.
    const Size size = layout ? layout->getLayoutAccumulatedSize() : widget->getContentSize();
    return widget->convertToWorldSpace(size / 2);
}

Size Layout::getLayoutAccumulatedSize() const {
    Size sum;
    float widgetCount = 0;
    for (Node* child : getChildren()) {
        if (const Layout* layout = asLayout(child)) {
            sum = sum + layout->getLayoutAccumulatedSize();
        } else if (const auto* widget = dynamic_cast<Widget*>(child)) {
            const LayoutParameter* parameter = widget->getLayoutParameter();
            const Margin margin = parameter ? parameter->getMargin() : Margin::ZERO;
            // Half of the margins is added: 10 on the left and 10 on the right widen the sum by
            // 10.
            sum = sum + widget->getContentSize() +
                  Size(margin.left + margin.right, margin.top + margin.bottom) / 2;
            ++widgetCount;
        }
    }
    // Along the line the sizes add up, across it they are averaged: widgets of 100 x 40 and 60 x
    // 20 in a row without margins give 160 x 30. Nested layouts add to the sum but not to the
    // count.
    if (widgetCount > 0 && getLayoutType() == Type::HORIZONTAL)
        sum.height /= widgetCount;
    if (widgetCount > 0 && getLayoutType() == Type::VERTICAL)
        sum.width /= widgetCount;
    return sum;
}

// Finding children

bool Layout::checkFocusEnabledChild() const {
    return std::ranges::any_of(getChildren(), asFocusable);
}

int Layout::findFirstFocusEnabledWidgetIndex() {
    const auto child = std::ranges::find_if(getChildren(), asFocusable);
    ENGINE_ASSERT(child != getChildren().end(), "invalid operation");
    return static_cast<int>(child - getChildren().begin());
}

Widget* Layout::findFirstNonLayoutWidget() {
    // Depth first and in child order, whether or not the widget is focusable.
    for (Node* child : getChildren()) {
        Layout* layout = asLayout(child);
        if (Widget* widget = layout ? layout->findFirstNonLayoutWidget() : dynamic_cast<Widget*>(child))
            return widget;
    }
    return nullptr;
}

Widget* Layout::getChildWidgetByIndex(std::int64_t index) const {
    const std::int64_t count = getChildrenCount();
    // The count itself is allowed and wraps to the first child: with 3 children, index 3 starts at
    // 3 % 3 = 0. Without children the loop does not run, so nothing is divided by zero.
    const std::int64_t first = std::clamp<std::int64_t>(index, 0, count);
    for (std::int64_t step = 0; step < count; ++step)
        if (auto* widget = dynamic_cast<Widget*>(getChildren().at((first + step) % count)))
            return widget;
    return nullptr;
}

Widget* Layout::findFocusEnabledChildWidgetByIndex(std::int64_t index) {
    const std::int64_t count = getChildrenCount();
    // getChildWidgetByIndex() already moves past children that are no widgets, so the same widget
    // may be tried more than once.
    for (std::int64_t step = 0; step < count; ++step)
        if (Widget* widget = asFocusable(getChildWidgetByIndex((std::min(index, count) + step) % count)))
            return widget;
    return nullptr;
}

Widget* Layout::findWidgetBefore(std::int64_t index) const {
    while (--index >= 0)
        if (auto* widget = dynamic_cast<Widget*>(getChildren().at(index)))
            return widget;
    return nullptr;
}

/// Null at the end of the line, unless the focus loops.
Widget* Layout::findNeighbour(Widget* widget, bool forwards) const {
    const std::int64_t index = getChildren().getIndex(widget);
    const std::int64_t count = getChildrenCount();
    // Looping needs a focusable child to arrive at; without one the line has an end here.
    const bool loops = _loopFocus && checkFocusEnabledChild();
    if (forwards)
        return index + 1 < count || loops ? getChildWidgetByIndex(index + 1) : nullptr;
    // Going back does not wrap by itself, so a looping layout starts again behind its last child.
    Widget* previous = findWidgetBefore(index);
    return !previous && loops ? findWidgetBefore(count) : previous;
}

// From child to child

Widget* Layout::getNextFocusedWidget(FocusDirection direction, Widget* current) {
    return stepFocus(direction, current, true);
}

Widget* Layout::getPreviousFocusedWidget(FocusDirection direction, Widget* current) {
    return stepFocus(direction, current, false);
}

Widget* Layout::stepFocus(FocusDirection direction, Widget* current, bool forwards) {
    // Children are there, but none is a widget, so there is nothing to step to.
    if (forwards && getChildrenCount() > 0 && !getChildWidgetByIndex(0))
        return current;

    std::unordered_set<Widget*> skipped;
    Widget* last = current;
    while (Widget* next = findNeighbour(last, forwards)) {
        if (next->isFocusEnabled())
            return giveFocus(direction, last, next);
        // Meeting a widget again means a full round without a focusable one; without this check
        // the walk would not end.
        if (!skipped.insert(next).second)
            return current;
        // The walk goes on from the disabled widget: with A, B, C and B disabled, C is reached
        // with B as the last one.
        last = next;
    }

    // The line is used up. A looping layout keeps the focus inside; otherwise it is kept only
    // where nothing follows further out and no ancestor loops along the move.
    if (_loopFocus ||
        (isLastWidgetInContainer(last, direction) && !isWidgetAncestorSupportLoopFocus(this, direction)))
        return deadEnd(last);
    return Widget::findNextFocusedWidget(direction, this);
}

bool Layout::isLastWidgetInContainer(Widget* widget, FocusDirection direction) const {
    Layout* parent = asLayout(widget->getParent());
    if (!parent)
        return true;
    ENGINE_ASSERT(isLine(*parent), "invalid layout Type");
    if (!isValid(direction))
        return false;
    const Vector<Node*>& siblings = parent->getChildren();
    // Moves to the LEFT or UP run towards the first child, so there index 0 is the last one.
    const std::int64_t lastIndex = isForwards(direction) ? siblings.size() - 1 : 0;
    // A parent that lies across the move does not care about the place of the widget. For a move
    // to the RIGHT in a column inside a row, it is the column's place in the row that decides.
    if (runsAlong(*parent, direction) && siblings.getIndex(widget) != lastIndex)
        return false;
    return isLastWidgetInContainer(parent, direction);
}

bool Layout::isWidgetAncestorSupportLoopFocus(Widget* widget, FocusDirection direction) const {
    for (Layout* parent = asLayout(widget->getParent()); parent; parent = asLayout(parent->getParent())) {
        // Only a looping ancestor that runs along the move counts, so a looping column does not
        // help a move to the RIGHT. The widget's own setting is not looked at.
        if (!parent->isLoopFocus())
            continue;
        ENGINE_ASSERT(isLine(*parent), "invalid layout type");
        if (runsAlong(*parent, direction))
            return true;
    }
    return false;
}

} // namespace engine::ui
