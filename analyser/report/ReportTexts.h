#pragma once

#include "engine/math/Color.h"

#include <array>
#include <string>

struct SiteInfo;

/// Every text of a site report, from top to bottom, in the program's language and as well-formed UTF-8. The
/// preview and the PDF only place them.
struct ReportTexts {
    struct Figure {
        std::string label; // ends in a blank
        std::string value;
    };
    using Row = std::array<Figure, 2>; // left and right

    explicit ReportTexts(const SiteInfo& site);

    std::string title;
    std::string grade;
    engine::Color3B gradeColor;
    std::string network;
    std::array<Row, 5> figures;
    std::string footnote; // empty when there is none
    std::string screenshotHeading;
    std::array<std::string, 3> accountLines;
};
