/*
 * Measures a frame of a scrolling table with few and with very many rows. The data source hands
 * out cells that the table has finished with and makes new ones when there are none. The number of
 * cells left in the container is reported too, to show whether it depends on the number of rows.
 */
#include "benchmarks/Allocations.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "engine/ui/table/TableView.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <cmath>

using namespace engine;
using namespace engine::extension;

namespace {

constexpr Size VIEW(600, 600);
constexpr Size ROW(600, 30);

struct Rows : TableViewDataSource {
    explicit Rows(std::int64_t rowCount) : count(rowCount) {}

    Size cellSizeForTable(TableView*) override { return ROW; }
    std::int64_t numberOfCellsInTableView(TableView*) override { return count; }
    // The rows look alike, so the index is ignored and a reused cell needs no new content.
    TableViewCell* tableCellAtIndex(TableView* table, std::int64_t) override {
        TableViewCell* cell = table->dequeueCell();
        if (!cell) {
            cell = TableViewCell::create();
            cell->addChild(LayerColor::create(Color4B::GRAY, ROW.width, ROW.height));
        }
        return cell;
    }

    std::int64_t count;
};

/// A whole frame, without the GPU's part, while the table swings about its middle.
void scrollTable(benchmark::State& state) {
    // Declared before the director, so the source outlives the table that points to it.
    Rows rows(state.range(0));
    const HeadlessDirector director;
    Scene* scene = Scene::create();
    TableView* table = TableView::create(&rows, VIEW);
    table->setVerticalFillOrder(TableView::VerticalFillOrder::TOP_DOWN);
    scene->addChild(table);
    director->runWithScene(scene);
    float phase = 0;
    measureRepeated(state, [&] {
        phase += 0.03f;
        // A hundred rows are 3000 high in a view of 600, so 2400 can scroll and a swing of 1000
        // either way stays within the ends. At its fastest the offset moves 1000 * 0.03 = 30 in a
        // frame, the height of one row.
        table->setContentOffset({0, table->minContainerOffset().y / 2 + 1000 * std::sin(phase)});
        director.frame();
    });
    state.counters["cells"] = static_cast<double>(table->getContainer()->getChildrenCount());
}

} // namespace

BENCHMARK(scrollTable)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
