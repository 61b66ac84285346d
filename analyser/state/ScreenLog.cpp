/*
 * Queues formatted lines from any thread and draws them, below an optional notice, in a label on
 * the running scene. log() and setNotice() touch only the data under the mutex. The label and its
 * backdrop are left to update(), which the scheduler calls from construction to destruction, and
 * to the destructor.
 */
#include "analyser/state/ScreenLog.h"

#include "analyser/state/AppState.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"

#include <cstdarg>
#include <cstdio>
#include <limits>

namespace {

constexpr int AFTER_EVERYTHING = 10000;
constexpr int ABOVE_EVERYTHING = std::numeric_limits<int>::max();
constexpr float FONT_SIZE = 12.0f;
constexpr engine::Color4B NOTICE_BACKDROP(176, 32, 32, 255);

} // namespace

ScreenLog::ScreenLog(int levelMask, float timeout) : _levelMask(levelMask), _timeout(timeout) {
    engine::Director::getInstance()->getScheduler()->scheduleUpdate(this, AFTER_EVERYTHING, false);
}

ScreenLog::~ScreenLog() {
    engine::Director::getInstance()->getScheduler()->unscheduleUpdate(this);
    if (_label)
        _label->removeFromParent();
    engine::replaceHeld<engine::Label>(_label, nullptr);
}

void ScreenLog::log(int level, const char* format, ...) {
    // A mask of 3 passes errors (1) and warnings (2) and drops information (4) before any
    // formatting is done.
    if (!(level & _levelMask))
        return;
    char text[256]; // no screen is wider
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);

    std::scoped_lock lock(_mutex);
    _lines.push_back({engine::StringUtils::getValidUTF8(text), 0.0f}); // the end may have cut a character
}

void ScreenLog::setNotice(const std::string& text) {
    std::scoped_lock lock(_mutex);
    _notice = text;
}

// Testing the front is enough: lines are appended in order and age by the same steps, so the front
// is the oldest. With a time-out of 10 and steps of 0.5, a line is returned 21 times and dropped
// on the 22nd call.
std::string ScreenLog::takeLines(float dt) {
    std::scoped_lock lock(_mutex);
    while (!_lines.empty() && _lines.front().age > _timeout)
        _lines.pop_front();
    std::string text = _notice;
    for (Line& line : _lines) {
        line.age += dt;
        text += (text.empty() ? "" : "\n") + line.text;
    }
    return text;
}

void ScreenLog::update(float dt) {
    // Held to the end because the notice is read again below; takeLines() locks once more, hence
    // the recursive mutex.
    std::scoped_lock lock(_mutex);
    // Comes before the check for a scene, so lines age even while there is none.
    const std::string text = takeLines(dt);
    engine::Scene* scene = engine::Director::getInstance()->getRunningScene();
    if (!scene || (text.empty() && !_label))
        return;
    if (!_label) {
        engine::replaceHeld(_label, engine::Label::create());
        _label->setTTFConfig(engine::_ttfConfig(AppState::FONT_REGULAR, FONT_SIZE));
        _label->setAnchorPoint(engine::Vec2::ANCHOR_BOTTOM_LEFT);
        _backdrop = engine::LayerColor::create(NOTICE_BACKDROP);
        _label->addChild(_backdrop, -1);
    }
    // After a change of scene the label moves to the new one.
    if (_label->getParent() != scene) {
        _label->removeFromParent();
        scene->addChild(_label, ABOVE_EVERYTHING);
    }
    _label->setPosition(engine::Director::getInstance()->getVisibleOrigin());
    _label->setString(text);
    _backdrop->setVisible(!_notice.empty());
    // Measured after setString(), so that the backdrop fits the new text.
    _backdrop->setContentSize(_label->getContentSize());
}
