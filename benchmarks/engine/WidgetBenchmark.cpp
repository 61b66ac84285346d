/*
 * Measures a frame of a menu in which nothing changes. The menu is a vertical layout of horizontal
 * ones, each with a text and four controls that share one picture. The layouts count in a common
 * static counter how often they make a layout manager, and this is reported together with the
 * draws. One frame runs before the measurement, so the work of the first layout isn't part of it.
 */
#include "benchmarks/Allocations.h"
#include "engine/scene/Scene.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/controls/LoadingBar.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/layout/Layout.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <filesystem>

using namespace engine;
using namespace engine::ui;

namespace {

constexpr int WIDGETS = 200;
constexpr Size CONTROL_SIZE(90, 15);

// The path is taken from the working directory at program start, so the program has to run from
// the folder that contains resources.
const std::string FONT =
    std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");

/// Counts the passes of all its kind.
class CountingLayout : public Layout {
public:
    static CountingLayout* create(Type type, const Size& size) {
        auto* layout = new CountingLayout;
        finishCreate(layout, layout->init());
        layout->setLayoutType(type);
        layout->setContentSize(size);
        return layout;
    }
    // Being asked for a layout manager is what counts as a pass; the arranging itself is left to
    // the base class.
    LayoutManager* createLayoutManager() override {
        ++passes;
        return Layout::createLayoutManager();
    }

    static inline int passes = 0;
};

/// A row of a menu, with a control of each kind.
Layout* makeRow(SpriteFrame* picture) {
    Button* button = Button::create();
    button->loadTextureNormal(picture);
    button->setTitleFontName(FONT);
    button->setTitleText("Start");
    ImageView* image = ImageView::create();
    image->loadTexture(picture);
    LoadingBar* bar = LoadingBar::create();
    bar->loadTexture(picture);
    Slider* slider = Slider::create();
    slider->loadBarTexture(picture);
    slider->loadProgressBarTexture(picture);
    slider->loadSlidBallTextureNormal(picture);
    slider->setPercent(50);

    Layout* row =
        CountingLayout::create(Layout::Type::HORIZONTAL, {HeadlessDirector::WIDTH, CONTROL_SIZE.height});
    row->addChild(Text::create("Channel", FONT, 12));
    // The list has the common base as its type, since the four controls are of different classes.
    for (SliceableWidget* control : std::initializer_list<SliceableWidget*>{button, image, bar, slider}) {
        control->setScale9Enabled(true);
        control->setContentSize(CONTROL_SIZE);
        row->addChild(control);
    }
    return row;
}

/// A whole frame, without the GPU's part.
void frameOfRestingWidgets(benchmark::State& state) {
    HeadlessDirector director;
    Scene* scene = Scene::create();
    SpriteFrame* picture = SpriteFrame::createWithTexture(Sprite::create()->getTexture(), {0, 0, 12, 12});
    Layout* menu =
        CountingLayout::create(Layout::Type::VERTICAL, {HeadlessDirector::WIDTH, HeadlessDirector::HEIGHT});
    // The count goes up after a row was added, so back() has a row to return. Each row has five
    // direct children, so the loop ends after 40 rows.
    for (std::int64_t widgets = 0; widgets < WIDGETS;
         widgets += menu->getChildren().back()->getChildrenCount())
        menu->addChild(makeRow(picture));
    scene->addChild(menu);
    director->runWithScene(scene);
    director.frame();

    // The cast relies on the device in use being a RecordingDevice. The reference stays in use for
    // the whole measurement.
    auto& draws = static_cast<RecordingDevice*>(backend::Device::getInstance())->draws;
    // Drops the passes of building the menu and of its first frame.
    CountingLayout::passes = 0;
    measureRepeated(state, [&] {
        draws.clear();
        director.frame();
    });
    // This is the sum over all measured frames, while the draws below are those of the last frame
    // alone.
    state.counters["layoutPasses"] = CountingLayout::passes;
    state.counters["draws"] = static_cast<double>(draws.size());
}
BENCHMARK(frameOfRestingWidgets)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
