#pragma once

#include <array>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <queue>
#include <thread>

namespace engine {

/// Three background threads, one for each kind of task. A thread runs its tasks one at a time, in the order
/// they came in; after each, its callback runs on the main thread, at the end of a pass of the scheduler.
class AsyncTaskPool {
public:
    enum class TaskType { FILES = 0, NETWORK = 1, OTHER = 2 };

    /// Main thread only, like destroyInstance().
    static AsyncTaskPool* getInstance();
    /// Finishes the tasks that are running and drops those that wait.
    static void destroyInstance();

    void enqueue(TaskType type, std::function<void(void*)> callback, void* callbackParam,
                 std::function<void()> task);

private:
    class ThreadTasks {
    public:
        struct Job {
            std::function<void()> task;
            std::function<void(void*)> callback;
            void* callbackParam;
        };

        ThreadTasks();
        ~ThreadTasks();
        ThreadTasks(const ThreadTasks&) = delete;
        ThreadTasks& operator=(const ThreadTasks&) = delete;

        void enqueue(Job job);

    private:
        void run();

        std::mutex _mutex; // guards the jobs and _stop
        std::condition_variable _condition;
        std::queue<Job> _jobs;
        bool _stop = false;
        std::thread _thread; // last: it uses all of the above
    };

    static AsyncTaskPool* s_asyncTaskPool;
    std::array<ThreadTasks, 3> _threadTasks;
};

} // namespace engine
