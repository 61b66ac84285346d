#include "engine/director/AsyncTaskPool.h"

#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"

namespace engine {

AsyncTaskPool* AsyncTaskPool::s_asyncTaskPool = nullptr;

AsyncTaskPool* AsyncTaskPool::getInstance() {
    if (!s_asyncTaskPool)
        s_asyncTaskPool = new AsyncTaskPool;
    return s_asyncTaskPool;
}

void AsyncTaskPool::destroyInstance() {
    delete s_asyncTaskPool;
    s_asyncTaskPool = nullptr;
}

void AsyncTaskPool::enqueue(TaskType type, std::function<void(void*)> callback, void* callbackParam,
                            std::function<void()> task) {
    _threadTasks[static_cast<std::size_t>(type)].enqueue(
        {std::move(task), std::move(callback), callbackParam});
}

AsyncTaskPool::ThreadTasks::ThreadTasks() : _thread(&ThreadTasks::run, this) {}

AsyncTaskPool::ThreadTasks::~ThreadTasks() {
    {
        std::lock_guard lock(_mutex);
        _stop = true;
        _jobs = {};
    }
    _condition.notify_all();
    _thread.join();
}

void AsyncTaskPool::ThreadTasks::enqueue(Job job) {
    {
        std::lock_guard lock(_mutex);
        ENGINE_ASSERT(!_stop, "");
        _jobs.push(std::move(job));
    }
    _condition.notify_one();
}

void AsyncTaskPool::ThreadTasks::run() {
    for (;;) {
        std::unique_lock lock(_mutex);
        _condition.wait(lock, [this] { return _stop || !_jobs.empty(); });
        if (_jobs.empty())
            return;
        Job job = std::move(_jobs.front());
        _jobs.pop();
        lock.unlock();

        job.task();
        Director::getInstance()->getScheduler()->performFunctionInMainThread(
            [callback = std::move(job.callback), param = job.callbackParam] { callback(param); });
    }
}

} // namespace engine
