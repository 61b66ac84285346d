#pragma once

#include "analyser/state/Histories.h"
#include "analyser/views/plot/CellSprite.h"
#include "analyser/views/waterfall/WaterfallPalette.h"
#include "analyser/views/waterfall/WaterfallWindow.h"

#include <deque>
#include <span>
#include <vector>

/// The strongest levels in each row of a waterfall. Hours of sweeps are folded once; from then on only the
/// new ones are, and only the rows that they change are coloured again.
class WaterfallRows {
public:
    struct Look {
        WaterfallPalette palette;
        std::size_t columns = 0;    // bins of a sweep
        std::size_t drawnBins = 0;  // those beyond stay empty
        float longestBridge = 0.0f; // ms between two rows with sweeps up to which those between are filled

        bool operator==(const Look&) const = default;
    };

    /// Forgets all. Due before a fold whenever sweeps were missed, the rows' boundaries have changed or the
    /// window has moved back.
    void clear();

    /// Whether sweeps have gone unseen, because others took their place for one.
    template <std::size_t N>
    bool hasMissed(const SpectrumHistory<float, N>& history) const {
        return _endNumber < history.firstNumber;
    }

    template <std::size_t N>
    void fold(const SpectrumHistory<float, N>& history, const WaterfallWindow& window) {
        static_assert(N % BLOCK == 0);
        dropRowsBefore(window.getFirstRow());
        for (const auto& sweep : history.getSweepsFrom(_endNumber))
            fold(sweep.values, static_cast<std::int64_t>(sweep.timestamp), window);
        _endNumber = history.getEndNumber();
    }

    /// An image so many rows high, with the window's newest complete row at its top.
    const CellImage& paint(const WaterfallWindow& window, const Look& look, std::size_t height);

private:
    static constexpr std::size_t BLOCK = 16; // bins

    struct Line {
        std::vector<float> levels;
        std::vector<engine::Color4B> cells; // empty until they are needed
    };
    struct Row {
        std::int64_t number;
        Line first; // sweep; it fills the rows without sweeps before this one
        Line strongest;
    };

    void dropRowsBefore(std::int64_t number);
    void fold(std::span<const float> levels, std::int64_t time, const WaterfallWindow& window);
    /// Rows outside the image are left out.
    void paintRows(Line& line, std::int64_t firstNumber, std::int64_t lastNumber, std::int64_t endRow);

    std::deque<Row> _rows;        // those with sweeps, oldest first
    std::uint64_t _endNumber = 0; // of the history when it was folded last
    Look _look;                   // of the cells
    CellImage _image;
};
