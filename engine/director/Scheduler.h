#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Vector.h"
#include "engine/director/TimerTargetSelector.h"

#include <functional>
#include <limits>
#include <list>
#include <mutex>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class SchedulerScriptHandlerEntry;

/// The clock of the main thread. Once a frame it calls the updates in the order of their priority, then the
/// timers, then the functions that other threads handed over. A target is only an address to it: whoever
/// schedules for an object unschedules before the object goes away.
class Scheduler : public Ref {
public:
    /// The lowest priority, called before all others.
    static constexpr int PRIORITY_SYSTEM = std::numeric_limits<int>::min();

    Scheduler();
    ~Scheduler() override;

    void update(float dt);

    /// Timers. Scheduling a live key or selector again restarts its timing and keeps the first callback.
    void schedule(const std::function<void(float)>& callback, void* target, float interval,
                  unsigned int repeat, float delay, bool paused, const std::string& key);
    void schedule(const std::function<void(float)>& callback, void* target, float interval, bool paused,
                  const std::string& key);
    void schedule(TimerSelector selector, Ref* target, float interval, unsigned int repeat, float delay,
                  bool paused);
    void schedule(TimerSelector selector, Ref* target, float interval, bool paused);
    void unschedule(const std::string& key, void* target);
    void unschedule(TimerSelector selector, Ref* target);
    bool isScheduled(const std::string& key, const void* target) const;
    bool isScheduled(TimerSelector selector, const Ref* target) const;

    /// Calls the target's update(float) every frame. A target has one update; lower priorities come first.
    template <class T>
    void scheduleUpdate(T* target, int priority, bool paused) {
        schedulePerFrame([target](float dt) { target->update(dt); }, target, priority, paused);
    }
    void schedulePerFrame(const std::function<void(float)>& callback, void* target, int priority,
                          bool paused);
    void unscheduleUpdate(void* target);

    /// Timers and update alike.
    void unscheduleAllForTarget(void* target);
    void unscheduleAll();
    /// Removes the updates of that priority and above, and every target that has timers with all it has.
    void unscheduleAllWithMinPriority(int minPriority);

    void pauseTarget(void* target);
    void resumeTarget(void* target);
    bool isTargetPaused(const void* target) const;
    std::set<void*> pauseAllTargets();
    std::set<void*> pauseAllTargetsWithMinPriority(int minPriority);
    void resumeTargets(const std::set<void*>& targets);

    unsigned int scheduleScriptFunc(unsigned int handler, float interval, bool paused);
    void unscheduleScriptEntry(unsigned int entryId);

    /// Any thread may call these two. The function runs at the end of the next update.
    void performFunctionInMainThread(std::function<void()> function);
    void removeAllFunctionsToBePerformedInMainThread();

private:
    struct TimerEntry {
        void* target;
        bool paused;
        Vector<Timer*> timers;
        std::int64_t timerIndex = 0;
        Timer* currentTimer = nullptr;
    };
    using TimerEntries = std::list<TimerEntry>;

    struct UpdateEntry {
        std::function<void(float)> callback;
        void* target;
        int priority;
        bool paused;
        bool markedForDeletion = false;
    };
    using UpdateEntries = std::list<UpdateEntry>;

    using Matches = std::function<bool(const Timer*)>;

    TimerEntry* findTimers(const void* target) const;
    TimerEntry& prepareTimers(void* target, bool paused);
    /// Restarts the matching timer of the entry, if there is one that still runs.
    static bool restartTimer(const TimerEntry& entry, const Matches& matches, float interval,
                             unsigned int repeat, float delay);
    static void addTimer(TimerEntry& entry, Timer* timer);
    bool hasLiveTimer(const void* target, const Matches& matches) const;
    void removeTimer(void* target, const Matches& matches);
    void removeWhenEmpty(TimerEntry& entry);
    void runTimers(float dt);

    UpdateEntries& updatesOfPriority(int priority);
    static void runUpdates(UpdateEntries& entries, float dt);
    void setPaused(void* target, bool paused);

    void runScriptEntries(float dt);
    void runQueuedFunctions();
    std::vector<std::function<void()>> takeQueuedFunctions();

    // In the order in which the targets came.
    TimerEntries _timerEntries;
    std::unordered_map<const void*, TimerEntries::iterator> _timersByTarget;
    const TimerEntry* _currentTimerEntry = nullptr;

    // Each in the order in which it is called.
    UpdateEntries _negativeUpdates;
    UpdateEntries _zeroUpdates;
    UpdateEntries _positiveUpdates;
    std::unordered_map<const void*, UpdateEntries::iterator> _updateEntries;
    // Removed while the updates or timers run, and kept so that the walk can stand on them.
    std::vector<UpdateEntries::iterator> _deferredDeletions;
    bool _updatesLocked = false;

    Vector<SchedulerScriptHandlerEntry*> _scriptEntries;

    std::mutex _queueMutex; // guards _queuedFunctions
    std::vector<std::function<void()>> _queuedFunctions;
};

} // namespace engine
