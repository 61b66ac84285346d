#pragma once

#include <deque>
#include <mutex>
#include <string>

namespace engine {
class Label;
class LayerColor;
} // namespace engine

/// A log at the bottom left of the running scene.
class ScreenLog {
public:
    enum Level {
        LEVEL_ERROR = 1,
        LEVEL_WARNING = 2,
        LEVEL_INFORMATION = 4,
        LEVEL_DEBUG = 8,
        LEVEL_TRACE = 16
    };

    /// Keeps the levels in the mask, each line for as many seconds as the time-out says.
    explicit ScreenLog(int levelMask = 31, float timeout = 10.0f);
    ~ScreenLog();
    ScreenLog(const ScreenLog&) = delete;
    ScreenLog& operator=(const ScreenLog&) = delete;

    /// Any thread.
    void log(int level, const char* format, ...) __attribute__((format(printf, 3, 4)));
    /// Any thread. A line for the user that stands out, and stays until it is replaced by an empty one.
    void setNotice(const std::string& text);
    void update(float dt);

private:
    struct Line {
        std::string text;
        float age;
    };

    std::string takeLines(float dt);

    const int _levelMask;
    const float _timeout;
    std::recursive_mutex _mutex; // guards the next two
    std::string _notice;
    std::deque<Line> _lines;
    engine::Label* _label = nullptr;         // made for the first line
    engine::LayerColor* _backdrop = nullptr; // its child
};
