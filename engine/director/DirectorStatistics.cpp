/*
 * Keeps the on-screen statistics of the director: frame rate, batches and vertices. showStats
 * counts frames and time, has createStatsLabel build the labels when _statsLabelsDirty is set,
 * then refreshes their text and draws them. The label pointers are null while there are no labels,
 * and the counts go on without them. calculateMPF supplies the smoothed frame time that is shown
 * beside the frame rate.
 */
#include "engine/director/Director.h"

#include "engine/base/Log.h"
#include "engine/director/StatisticsDigits.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/text/LabelAtlas.h"

#include <cmath>
#include <cstdio>
#include <utility>

namespace engine {

namespace {

constexpr const char* DIGITS_KEY = "/engine_fps_images";
constexpr int DIGIT_WIDTH = 12;
constexpr int DIGIT_HEIGHT = 32;
constexpr float LINE_HEIGHT = 22;
constexpr float UPDATE_INTERVAL = 0.5f;
constexpr float NEWEST_FRAME_WEIGHT = 0.1f;

// Remembers the last count in shown, so that the label gets a new string only when the number
// changes. The buffer holds the longest text: 9 characters of caption, up to 20 digits and the
// terminator make 30.
void setCount(LabelAtlas* label, const char* format, long count, long& shown) {
    if (count == shown)
        return;
    shown = count;
    char text[30];
    std::snprintf(text, sizeof text, format, count);
    label->setString(text);
}

} // namespace

void Director::showStats() {
    // The flag is cleared before the labels are built, so a failed build is not tried again each
    // frame but only once something sets the flag anew.
    if (std::exchange(_statsLabelsDirty, false))
        createStatsLabel();
    ++_statsFrameCount;
    _statsAccumulatedTime += _deltaTime;
    if (!_fpsLabel)
        return;

    // The rate is an average over the whole interval. At 1/60 s per frame, 31 frames make about
    // 0.517 s, and 31 / 0.517 shows as 60.0. The divisor is above UPDATE_INTERVAL here, so it
    // can't be zero.
    if (_statsAccumulatedTime > UPDATE_INTERVAL) {
        char text[30];
        std::snprintf(text, sizeof text, "%.1f / %.3f", _statsFrameCount / _statsAccumulatedTime,
                      _secondsPerFrame);
        _fpsLabel->setString(text);
        _statsAccumulatedTime = 0;
        _statsFrameCount = 0;
    }
    setCount(_drawnBatchesLabel, "GL calls:%6lu", _renderer->getDrawnBatches(), _shownBatches);
    setCount(_drawnVerticesLabel, "GL verts:%6lu", _renderer->getDrawnVertices(), _shownVertices);

    for (LabelAtlas* label : {_drawnVerticesLabel, _drawnBatchesLabel, _fpsLabel})
        label->visit(_renderer.get(), Mat4::IDENTITY, 0);
}

// A moving average that damps single slow frames: after an average of 0.016 s, a frame of 0.020 s
// gives 0.1 * 0.020 + 0.9 * 0.016 = 0.0164 s.
void Director::calculateMPF() {
    _secondsPerFrame = NEWEST_FRAME_WEIGHT * _deltaTime + (1 - NEWEST_FRAME_WEIGHT) * _secondsPerFrame;
}

void Director::getFPSImageData(const unsigned char** data, std::int64_t* length) {
    *data = engine_fps_images_png;
    *length = engine_fps_images_len();
}

void Director::createStatsLabel() {
    struct Line {
        // Refers to the member pointer itself, so assigning through a Line sets or clears the
        // director's own label.
        LabelAtlas*& label;
        std::string text;
    };
    Line lines[] = {{_fpsLabel, "00.0"}, {_drawnBatchesLabel, "000"}, {_drawnVerticesLabel, "00000"}};
    // The labels are created together, so _fpsLabel stands for all of them. On a rebuild their
    // texts are carried over, which keeps them in step with _shownBatches and _shownVertices.
    if (_fpsLabel) {
        for (Line& line : lines) {
            line.text = line.label->getString();
            std::exchange(line.label, nullptr)->release();
        }
        _textureCache->removeTextureForKey(DIGITS_KEY);
        FileUtils::getInstance()->purgeCachedEntries();
    }

    const unsigned char* png = nullptr;
    std::int64_t length = 0;
    getFPSImageData(&png, &length);
    auto* image = new Image;
    if (!image->initWithImageData(png, length)) {
        image->release();
        log("%s", "Fails: init fps_images");
        return;
    }
    // The default format is shared by all textures, so it is changed for this one only and put
    // back at once.
    const auto usualFormat = Texture2D::getDefaultAlphaPixelFormat();
    Texture2D::setDefaultAlphaPixelFormat(backend::PixelFormat::RGBA4444);
    Texture2D* texture = _textureCache->addImage(image, DIGITS_KEY);
    Texture2D::setDefaultAlphaPixelFormat(usualFormat);
    image->release();

    // Whole units only: a scale factor of 1.5 gives 22 / 1.5 = 14.67, cut to 14. The lines stack
    // upwards from the visible origin, with the frame rate lowest.
    const float lineHeight = std::trunc(LINE_HEIGHT / _contentScaleFactor);
    Vec2 position = getVisibleOrigin();
    for (Line& line : lines) {
        line.label = LabelAtlas::create();
        // This reference belongs to the director. It is given back on a rebuild or in
        // releaseStatsLabels.
        line.label->retain();
        line.label->setIgnoreContentScaleFactor(true);
        line.label->initWithString(line.text, texture, DIGIT_WIDTH, DIGIT_HEIGHT, '.');
        line.label->setScale(1 / _contentScaleFactor);
        line.label->setPosition(position);
        position.y += lineHeight;
    }
}

// May be called again when the labels are already gone, since null pointers are skipped. The next
// showStats builds new ones with their starting texts, which is why the remembered counts go back
// to zero.
void Director::releaseStatsLabels() {
    for (LabelAtlas** label : {&_fpsLabel, &_drawnBatchesLabel, &_drawnVerticesLabel})
        if (LabelAtlas* released = std::exchange(*label, nullptr))
            released->release();
    _shownBatches = 0;
    _shownVertices = 0;
    _statsLabelsDirty = true;
}

} // namespace engine
