#pragma once

#include "engine/base/Ref.h"

namespace engine {

class TimerScriptHandler;

/// Keeps the handle of a script function; the script engine forgets the handle when the entry goes.
class ScriptHandlerEntry : public Ref {
public:
    static ScriptHandlerEntry* create(int handler);
    ~ScriptHandlerEntry() override;

    int getHandler() const { return _handler; }
    int getEntryId() const { return _entryId; }

protected:
    explicit ScriptHandlerEntry(int handler);

private:
    int _handler;
    int _entryId;
};

/// A script function that the scheduler calls at an interval.
class SchedulerScriptHandlerEntry : public ScriptHandlerEntry {
public:
    static SchedulerScriptHandlerEntry* create(int handler, float interval, bool paused);
    ~SchedulerScriptHandlerEntry() override;

    TimerScriptHandler* getTimer() const { return _timer; }
    bool isPaused() const { return _paused; }
    bool isMarkedForDeletion() const { return _markedForDeletion; }
    void markedForDeletion() { _markedForDeletion = true; }

private:
    SchedulerScriptHandlerEntry(int handler, float interval, bool paused);

    TimerScriptHandler* _timer;
    bool _paused;
    bool _markedForDeletion = false;
};

/// A script function that receives touches.
class TouchScriptHandlerEntry : public ScriptHandlerEntry {
public:
    static TouchScriptHandlerEntry* create(int handler, bool multiTouch, int priority, bool swallows);

    bool isMultiTouch() const { return _multiTouch; }
    int getPriority() const { return _priority; }
    bool isSwallowing() const { return _swallows; }

private:
    TouchScriptHandlerEntry(int handler, bool multiTouch, int priority, bool swallows);

    bool _multiTouch;
    int _priority;
    bool _swallows;
};

} // namespace engine
