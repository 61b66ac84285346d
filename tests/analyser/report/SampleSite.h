/*
 * Supplies the tests of the report with a filled SiteInfo and with a screenshot of one colour,
 * saved where the report looks for it. The expected texts in those tests repeat these values, so a
 * change here has to be made there too.
 */
#pragma once

#include "analyser/report/ReportPage.h"
#include "analyser/report/SiteInfo.h"
#include "engine/images/Image.h"

#include <vector>

inline SiteInfo makeSampleSite() {
    return {.pdfPath = AppState::getWritablePath() + "report.pdf",
            .fileName = " report.pdf",
            .creationDate = "3/4/2026 1:02:03 PM",
            .accountName = "Müller",
            .accountAddress = "東京都",
            .bssid = {0, 0x1A, 0x2B, 0x3C, 0x4D, 0x5E},
            .ssid = "Lab",
            .snr = 30.25f,
            .sinr = 12,
            .rssi = -61.5f,
            .gradePercent = 84.4f,
            .graded = true,
            .channel = 6,
            .frequency = 2437,
            .coChannelCount = 3,
            .adjacentChannelCount = 0,
            .maxDataRate = 144400};
}

inline void writeScreenshot(int width, int height, const engine::Color4B& color = engine::Color4B::BLUE) {
    /* Both sizes must be above 0, since front() needs a pixel. The cast comes before the
       multiplication, which is then not done in int. */
    const std::vector<engine::Color4B> pixels(static_cast<std::size_t>(width) * height, color);
    engine::Image image;
    image.initWithRawData(&pixels.front().r, std::ssize(pixels) * 4, width, height, 8);
    image.saveToFile(page::getScreenshotPath());
}
