#pragma once

#include "engine/math/Size.h"
#include "engine/ui/Widget.h"

#include <functional>
#include <string>

namespace engine {
class Sprite;
}
namespace engine::ui {
class Button;
class ImageView;
class ScrollView;
} // namespace engine::ui

// What popovers, alerts and bars are alike made of.

/// By opacity, so that fades can take over from it.
void setShown(engine::Node* node, bool shown);

engine::ui::ImageView* createNineSliceImage(const std::string& file);

/// Of the images <stem>Unselected.png and <stem>Selected.png, stretched as nine slices.
engine::ui::Button* createNineSliceButton(const std::string& imageStem, const std::string& title,
                                          const std::string& fontFile, float fontSize);

/// The two rings that turn against each other, about one centre, while the user waits. Null when the image is
/// missing.
engine::Sprite* createOuterWheel();
engine::Sprite* createInnerWheel();

/// Runs the action whenever a press ends on the widget.
void onRelease(engine::ui::Widget* widget, std::function<void()> action);

engine::ui::ScrollView* createVerticalScrollView();
/// The view bounces and has a scroll bar only if the content is higher than the view.
void setScrolledContentSize(engine::ui::ScrollView* view, const engine::Size& contentSize);
void setScrollingEnabled(engine::ui::ScrollView* view, bool enabled);
