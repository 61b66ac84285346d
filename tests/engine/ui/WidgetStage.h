#pragma once

#include "engine/scene/Scene.h"
#include "engine/ui/Widget.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/Touches.h"

#include <gtest/gtest.h>

namespace engine::ui {

/// For tests that touch widgets in a running scene.
class StageTest : public testing::Test {
protected:
    StageTest() {
        director->runWithScene(scene);
        director.frame();
    }

    /// Lays the widget over a rectangle of its parent.
    template <class W>
    static W* place(W* widget, const Rect& rect, Node* parent) {
        widget->ignoreContentAdaptWithSize(false);
        widget->setAnchorPoint(Vec2::ZERO);
        widget->setPosition(rect.origin);
        widget->setContentSize(rect.size);
        parent->addChild(widget);
        return widget;
    }

    /// Writes down what the widget's callbacks hear.
    void listenTo(Widget* widget) {
        widget->setTouchEnabled(true);
        widget->addTouchEventListener([this](Ref*, Widget::TouchEventType type) { note(nameOf(type)); });
        widget->addClickEventListener([this](Ref*) { note("click"); });
    }

    static std::string nameOf(Widget::TouchEventType type) {
        const char* const names[] = {"began", "moved", "ended", "cancelled"};
        return names[static_cast<int>(type)];
    }
    void note(const std::string& event) { _heard += (_heard.empty() ? "" : " ") + event; }
    /// Since it was last asked.
    std::string heard() { return std::exchange(_heard, {}); }

    HeadlessDirector director;
    Scene* scene = Scene::create();

private:
    std::string _heard;
};

} // namespace engine::ui
