#pragma once

#include "analyser/menus/rows/Caption.h"
#include "analyser/popovers/MenuLayer.h"
#include "engine/base/Held.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/layout/Layout.h"

#include <deque>
#include <functional>
#include <initializer_list>
#include <optional>
#include <type_traits>

/// One row of a menu, told from left to right. Its looks follow the program's state, never the last press.
/// Titles, value texts and arrows have widths of their own; the other widgets share the rest.
class MenuRow {
public:
    using Action = std::function<void()>;
    using Condition = std::function<bool()>;

    /// A press runs the action, has the menu refreshed and is counted.
    struct Button {
        Caption title;
        Action action;
        Condition isSelected = {}; // never, without one
        Condition isEnabled = {};  // always, without one; as the next
        Condition isShown = {};
        std::function<engine::Color3B()> getTitleColor = {};
    };

    template <class T>
    struct Option {
        Caption title;
        T value;
    };

    /// Stands below the rows that the menu has so far.
    explicit MenuRow(MenuLayer& menu);
    MenuRow(const MenuRow&) = delete;
    MenuRow& operator=(const MenuRow&) = delete;

    /// Centres the texts that follow.
    MenuRow& centred();
    /// Titles that are as wide as the same text line their rows up.
    MenuRow& title(Caption text, std::optional<Caption> asWideAs = {});
    MenuRow& valueText(Caption text, Caption asWideAs);
    MenuRow& button(Button button);
    /// Segments stand without gaps, and their ends are rounded.
    MenuRow& segment(Button button);
    /// The button between "<" and ">", which step by -1 and 1.
    MenuRow& arrows(std::function<void(int step)> step, Button button);
    /// Once in a row. The listener hears the user alone, not the refresh.
    MenuRow& slider(std::function<int()> getPercent,
                    std::function<void(engine::Ref*, engine::ui::Slider::EventType)> listener);
    MenuRow& separator();
    /// Disables the whole row otherwise.
    MenuRow& enabledWhen(Condition isEnabled);

    /// A button for each value of a setting.
    template <class T>
    MenuRow& choice(T (*get)(), std::type_identity_t<std::function<void(T)>> set,
                    std::initializer_list<Option<T>> options, const Condition& isEnabled = {}) {
        for (const auto& [text, value] : options)
            button({text, std::bind_front(set, value), [get, value] { return get() == value; }, isEnabled});
        return *this;
    }
    MenuRow& offOn(bool (*get)(), std::function<void(bool)> set, const Condition& isEnabled = {});

    engine::ui::Layout* getLayout() const { return _layout; }

    /// Shows the state: which widgets there are, what they say, how they look, where the slider stands.
    void refresh();
    /// Titles and value texts alone, so that a slider stays where it was dragged.
    void refreshTexts();
    /// Sets the widths, once the menu has given the widgets their fonts and margins.
    void shareWidth();

private:
    enum class Kind { Text, Segment, Other };

    struct Cell {
        engine::Held<engine::ui::Widget> widget;
        Kind kind = Kind::Other;
        Action refresh;
        Action fixSize; // none for those that share the rest
        Condition isShown;
        MenuLayer::SegmentPosition position = MenuLayer::SegmentPosition::SINGLE;
    };

    Cell& addCell(engine::ui::Widget* widget, Kind kind);
    void addText(Caption caption, std::optional<Caption> asWideAs, engine::TextHAlignment alignment);
    Cell& addButton(engine::ui::Button* widget, Kind kind, Button button);
    void addArrow(const char* sign, Action action);

    void press(const Action& action);
    void showLook(engine::ui::Button* widget, const Button& button) const;
    void placeShownCells();
    engine::Size measure(const std::string& text) const;

    MenuLayer& _menu;
    engine::Held<engine::ui::Layout> _layout;
    std::deque<Cell> _cells;
    Condition _isEnabled;
    bool _isCentred = false;
    bool _isSettingSlider = false;
};
