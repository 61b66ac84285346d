/*
 * Runs everything that is due once per frame. Timers are grouped in one entry per target, and
 * per-frame updates lie in three lists by the sign of their priority; a map from target to list
 * iterator finds each of them. Callbacks may schedule and unschedule freely while the lists are
 * walked: updates are then only marked and erased later, and the timer walk corrects its index.
 * Only the queue of functions is guarded by a mutex, so the rest belongs to a single thread.
 */
#include "engine/director/Scheduler.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/director/ScriptHandlerEntry.h"
#include "engine/director/TimerScriptHandler.h"
#include "engine/director/TimerTargetCallback.h"

#include <algorithm>
#include <iterator>

namespace engine {

namespace {

// The matcher keeps a reference to key, so it must not outlive the string; callers use it only
// within their own call. Timers of both kinds share an entry, and the cast makes those of the
// other kind fail to match.
auto withKey(const std::string& key) {
    return [&key](const Timer* timer) {
        const auto* callback = dynamic_cast<const TimerTargetCallback*>(timer);
        return callback && callback->getKey() == key;
    };
}

auto withSelector(TimerSelector selector) {
    return [selector](const Timer* timer) {
        const auto* callback = dynamic_cast<const TimerTargetSelector*>(timer);
        return callback && callback->getSelector() == selector;
    };
}

} // namespace

Scheduler::Scheduler() = default;

Scheduler::~Scheduler() {
    unscheduleAll();
}

void Scheduler::update(float dt) {
    // Covers the timers too, because a timer's callback may unschedule an update.
    _updatesLocked = true;
    for (UpdateEntries* entries : {&_negativeUpdates, &_zeroUpdates, &_positiveUpdates})
        runUpdates(*entries, dt);
    runTimers(dt);
    while (!_deferredDeletions.empty()) {
        // The entry leaves the vector before it is erased, because destroying its callback may
        // unschedule further updates. As the lock is still set, those are added to the same
        // vector, and the loop goes on until it is empty.
        const auto entry = _deferredDeletions.back();
        _deferredDeletions.pop_back();
        updatesOfPriority(entry->priority).erase(entry);
    }
    // Script handlers and queued functions run unlocked, so an update they unschedule is erased at
    // once.
    _updatesLocked = false;

    runScriptEntries(dt);
    runQueuedFunctions();
}

// The pointer stays good while other targets come and go, as list elements don't move. It ends
// when removeWhenEmpty erases the entry.
Scheduler::TimerEntry* Scheduler::findTimers(const void* target) const {
    const auto entry = _timersByTarget.find(target);
    return entry == _timersByTarget.end() ? nullptr : &*entry->second;
}

// The paused argument takes effect only when the entry is created. For a target that already has
// one it must agree with the present state, since the timers of a target share a single flag.
Scheduler::TimerEntry& Scheduler::prepareTimers(void* target, bool paused) {
    ENGINE_ASSERT(target, "Argument target must be non-nullptr");
    if (TimerEntry* entry = findTimers(target)) {
        ENGINE_ASSERT(entry->paused == paused, "element's paused should be paused!");
        return *entry;
    }
    _timerEntries.push_back({target, paused, {}});
    _timersByTarget.emplace(target, std::prev(_timerEntries.end()));
    return _timerEntries.back();
}

bool Scheduler::restartTimer(const TimerEntry& entry, const Matches& matches, float interval,
                             unsigned int repeat, float delay) {
    for (Timer* timer : entry.timers) {
        // An exhausted timer is not revived. The search goes on, and without a live match the
        // caller adds a new timer.
        if (timer->isExhausted() || !matches(timer))
            continue;
        log("Scheduler#schedule. Reiniting timer with interval %.4f, repeat %u, delay %.4f", interval, repeat,
            delay);
        timer->setupTimerWithInterval(interval, repeat, delay);
        return true;
    }
    return false;
}

void Scheduler::addTimer(TimerEntry& entry, Timer* timer) {
    entry.timers.pushBack(timer);
    // Gives up the reference from new, which leaves the entry's vector as the owner.
    timer->release();
}

void Scheduler::schedule(const std::function<void(float)>& callback, void* target, float interval,
                         unsigned int repeat, float delay, bool paused, const std::string& key) {
    ENGINE_ASSERT(!key.empty(), "key should not be empty!");
    TimerEntry& entry = prepareTimers(target, paused);
    if (restartTimer(entry, withKey(key), interval, repeat, delay))
        return;
    auto* timer = new TimerTargetCallback;
    timer->initWithCallback(this, callback, target, key, interval, repeat, delay);
    addTimer(entry, timer);
}

void Scheduler::schedule(const std::function<void(float)>& callback, void* target, float interval,
                         bool paused, const std::string& key) {
    // With a delay of 0 and no end to the repeats, the timer goes on until it is unscheduled.
    schedule(callback, target, interval, REPEAT_FOREVER, 0, paused, key);
}

void Scheduler::schedule(TimerSelector selector, Ref* target, float interval, unsigned int repeat,
                         float delay, bool paused) {
    TimerEntry& entry = prepareTimers(target, paused);
    if (restartTimer(entry, withSelector(selector), interval, repeat, delay))
        return;
    auto* timer = new TimerTargetSelector;
    timer->initWithSelector(this, selector, target, interval, repeat, delay);
    addTimer(entry, timer);
}

void Scheduler::schedule(TimerSelector selector, Ref* target, float interval, bool paused) {
    schedule(selector, target, interval, REPEAT_FOREVER, 0, paused);
}

void Scheduler::unschedule(const std::string& key, void* target) {
    removeTimer(target, withKey(key));
}

void Scheduler::unschedule(TimerSelector selector, Ref* target) {
    removeTimer(target, withSelector(selector));
}

void Scheduler::removeTimer(void* target, const Matches& matches) {
    TimerEntry* entry = findTimers(target);
    if (!entry)
        return;
    const auto position = std::find_if(entry->timers.begin(), entry->timers.end(), matches);
    if (position == entry->timers.end())
        return;

    Timer* timer = *position;
    // The running timer is kept alive by runTimers, so it has to be told that it was removed.
    if (timer == entry->currentTimer)
        timer->setAborted();
    // Removing a timer at or before the running one shifts the rest down. If the timer at index 1
    // of three removes itself, the index drops to 0 and the loop's increment lands on the former
    // third. At index 0 it drops to -1, so the index must be signed.
    if (position - entry->timers.begin() <= entry->timerIndex)
        --entry->timerIndex;

    // Let go last: what the callback holds may unschedule in its destructor.
    timer->retain();
    entry->timers.erase(position);
    removeWhenEmpty(*entry);
    timer->release();
}

void Scheduler::unscheduleAllForTarget(void* target) {
    if (TimerEntry* entry = findTimers(target)) {
        if (entry->currentTimer)
            entry->currentTimer->setAborted();
        // Moved out so that the timers are destroyed at the end of this block, when the entry is
        // already consistent. A callback's destructor may then call the scheduler again.
        const Vector<Timer*> removed = std::move(entry->timers);
        removeWhenEmpty(*entry);
    }
    unscheduleUpdate(target);
}

// May destroy the entry, so callers must not touch it afterwards.
void Scheduler::removeWhenEmpty(TimerEntry& entry) {
    // The entry whose timers are running is looked at again when they are through.
    if (!entry.timers.empty() || &entry == _currentTimerEntry)
        return;
    const auto found = _timersByTarget.find(entry.target);
    // The list element goes first because its iterator is stored in the map element.
    _timerEntries.erase(found->second);
    _timersByTarget.erase(found);
}

bool Scheduler::isScheduled(const std::string& key, const void* target) const {
    ENGINE_ASSERT(!key.empty(), "Argument key must not be empty");
    return hasLiveTimer(target, withKey(key));
}

bool Scheduler::isScheduled(TimerSelector selector, const Ref* target) const {
    ENGINE_ASSERT(selector, "Argument selector must be non-nullptr");
    return hasLiveTimer(target, withSelector(selector));
}

// An exhausted timer counts as not scheduled even while it still lies in the entry, in line with
// restartTimer.
bool Scheduler::hasLiveTimer(const void* target, const Matches& matches) const {
    ENGINE_ASSERT(target, "Argument target must be non-nullptr");
    const TimerEntry* entry = findTimers(target);
    return entry && std::any_of(entry->timers.begin(), entry->timers.end(), [&matches](const Timer* timer) {
               return !timer->isExhausted() && matches(timer);
           });
}

void Scheduler::runTimers(float dt) {
    // The iterator is advanced only after the callbacks, which may erase neighbouring entries.
    // Targets added meanwhile go to the end of the list and are reached in this same frame.
    for (auto next = _timerEntries.begin(); next != _timerEntries.end();) {
        TimerEntry& entry = *next;
        _currentTimerEntry = &entry;
        // Checked once per target: a callback that pauses its own target doesn't stop the
        // remaining timers of this round.
        if (!entry.paused) {
            // The size is read anew each time, as callbacks may add or remove timers.
            for (entry.timerIndex = 0; entry.timerIndex < entry.timers.size(); ++entry.timerIndex) {
                Timer* timer = entry.timers.at(entry.timerIndex);
                ENGINE_ASSERT(!timer->isAborted(), "An aborted timer should not be updated");
                // Held, for its action may remove it.
                timer->retain();
                entry.currentTimer = timer;
                timer->update(dt);
                entry.currentTimer = nullptr;
                timer->release();
            }
        }
        _currentTimerEntry = nullptr;
        // Step on before the entry may be erased, which would invalidate the iterator. Clearing
        // _currentTimerEntry above is what allows the erasure.
        ++next;
        removeWhenEmpty(entry);
    }
}

Scheduler::UpdateEntries& Scheduler::updatesOfPriority(int priority) {
    if (priority == 0)
        return _zeroUpdates;
    return priority < 0 ? _negativeUpdates : _positiveUpdates;
}

void Scheduler::runUpdates(UpdateEntries& entries, float dt) {
    for (auto next = entries.begin(); next != entries.end();) {
        // Advanced before the call. The element it then points to stays valid, since removals
        // during the walk are only marked.
        const UpdateEntry& entry = *next++;
        if (!entry.paused && !entry.markedForDeletion)
            entry.callback(dt);
    }
}

void Scheduler::schedulePerFrame(const std::function<void(float)>& callback, void* target, int priority,
                                 bool paused) {
    const auto registered = _updateEntries.find(target);
    if (registered != _updateEntries.end()) {
        // The same priority again changes nothing: the first callback and its paused state stay.
        if (registered->second->priority == priority) {
            log("warning: don't update it again");
            return;
        }
        // With a new priority the old registration is dropped, and the update is inserted afresh
        // with the new callback.
        unscheduleUpdate(target);
    }

    UpdateEntries& entries = updatesOfPriority(priority);
    auto position = entries.end();
    // Searches from the back for the end of its own priority. Inserting 3 into 1, 3, 5 puts it
    // between 3 and 5, so equal priorities run in the order in which they were scheduled.
    while (position != entries.begin() && std::prev(position)->priority > priority)
        --position;
    _updateEntries[target] = entries.insert(position, {callback, target, priority, paused});
}

void Scheduler::unscheduleUpdate(void* target) {
    const auto registered = _updateEntries.find(target);
    if (registered == _updateEntries.end())
        return;
    const auto entry = registered->second;
    // Forgotten here even when the list element must wait, so the target can be scheduled again
    // within the same frame.
    _updateEntries.erase(registered);
    if (_updatesLocked) {
        entry->markedForDeletion = true;
        _deferredDeletions.push_back(entry);
    } else {
        updatesOfPriority(entry->priority).erase(entry);
    }
}

void Scheduler::unscheduleAll() {
    unscheduleAllWithMinPriority(PRIORITY_SYSTEM);
}

void Scheduler::unscheduleAllWithMinPriority(int minPriority) {
    // Collected first, because unscheduling changes the containers being read.
    std::vector<void*> targets;
    for (const TimerEntry& entry : _timerEntries)
        targets.push_back(entry.target);
    for (void* target : targets)
        unscheduleAllForTarget(target);

    targets.clear();
    for (const auto& [target, entry] : _updateEntries)
        if (entry->priority >= minPriority)
            targets.push_back(entry->target);
    for (void* target : targets)
        unscheduleUpdate(target);

    // Script entries have no priority here and go whatever minPriority is.
    _scriptEntries.clear();
}

// Does nothing for a target that has neither timers nor an update.
void Scheduler::setPaused(void* target, bool paused) {
    ENGINE_ASSERT(target, "target can't be nullptr!");
    if (TimerEntry* entry = findTimers(target))
        entry->paused = paused;
    const auto update = _updateEntries.find(target);
    if (update != _updateEntries.end())
        update->second->paused = paused;
}

void Scheduler::pauseTarget(void* target) {
    setPaused(target, true);
}

void Scheduler::resumeTarget(void* target) {
    setPaused(target, false);
}

// If the target has timers, their flag decides and the update's flag isn't looked at. A target
// that isn't scheduled counts as not paused.
bool Scheduler::isTargetPaused(const void* target) const {
    ENGINE_ASSERT(target, "target must be non nil");
    if (const TimerEntry* entry = findTimers(target))
        return entry->paused;
    const auto update = _updateEntries.find(target);
    return update != _updateEntries.end() && update->second->paused;
}

std::set<void*> Scheduler::pauseAllTargets() {
    return pauseAllTargetsWithMinPriority(PRIORITY_SYSTEM);
}

// Every target with timers has them paused, whatever minPriority is; the limit applies to updates
// only. The result also holds targets that were paused before, so passing it to resumeTargets
// wakes those too.
std::set<void*> Scheduler::pauseAllTargetsWithMinPriority(int minPriority) {
    std::set<void*> targets;
    for (TimerEntry& entry : _timerEntries) {
        entry.paused = true;
        targets.insert(entry.target);
    }
    for (const auto& [target, entry] : _updateEntries) {
        if (entry->priority >= minPriority) {
            entry->paused = true;
            targets.insert(entry->target);
        }
    }
    return targets;
}

void Scheduler::resumeTargets(const std::set<void*>& targets) {
    for (void* target : targets)
        resumeTarget(target);
}

// The returned id is the one that unscheduleScriptEntry expects, not the handler number.
unsigned int Scheduler::scheduleScriptFunc(unsigned int handler, float interval, bool paused) {
    auto* entry = SchedulerScriptHandlerEntry::create(static_cast<int>(handler), interval, paused);
    _scriptEntries.pushBack(entry);
    return static_cast<unsigned int>(entry->getEntryId());
}

// Only marks the entry. runScriptEntries drops it when it next comes to it, so a handler may
// unschedule itself or others during the walk.
void Scheduler::unscheduleScriptEntry(unsigned int entryId) {
    for (auto* entry : _scriptEntries)
        if (static_cast<unsigned int>(entry->getEntryId()) == entryId)
            entry->markedForDeletion();
}

void Scheduler::runScriptEntries(float dt) {
    if (_scriptEntries.empty())
        return;
    // Walks a copy, from newest to oldest, so that handlers may change the real list. An entry
    // added meanwhile waits for the next update.
    const auto entries = _scriptEntries;
    for (auto entry = entries.crbegin(); entry != entries.crend(); ++entry) {
        if ((*entry)->isMarkedForDeletion())
            _scriptEntries.eraseObject(*entry);
        else if (!(*entry)->isPaused())
            (*entry)->getTimer()->update(dt);
    }
}

void Scheduler::performFunctionInMainThread(std::function<void()> function) {
    const std::lock_guard lock(_queueMutex);
    _queuedFunctions.push_back(std::move(function));
}

// The functions are taken out and destroyed with the returned vector, without being called.
void Scheduler::removeAllFunctionsToBePerformedInMainThread() {
    takeQueuedFunctions();
}

void Scheduler::runQueuedFunctions() {
    // They run after the mutex is released, so a function may queue another without deadlock. That
    // one lands in the emptied queue and runs in the next update.
    for (const auto& function : takeQueuedFunctions())
        function();
}

// Swaps the queue for an empty one, which keeps the lock short however long the functions take.
std::vector<std::function<void()>> Scheduler::takeQueuedFunctions() {
    const std::lock_guard lock(_queueMutex);
    return std::exchange(_queuedFunctions, {});
}

} // namespace engine
