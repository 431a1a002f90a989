/*
 * Follows threads from creation to their end, whether they are stopped, restarted, deleted from
 * outside or delete themselves. The worker reports its progress in an atomic counter, and the
 * tests poll that or the exit code, so they seldom depend on timing. The derived types stop the
 * thread in their own destructor, because Run and the members it uses are gone once the base
 * destructor runs.
 */
#include "core/Thread.h"

#include <gtest/gtest.h>

#include <functional>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Worker : OxThread {
    std::atomic<int> passes{0};
    int interval = 10000;
    bool fails = false;

    ~Worker() override { Stop(); }
    int Run() override
    {
        if (fails)
            throw OxException("x");
        // Goes round again after a timeout and after a wake-up without a stop request. The long
        // interval keeps timeouts from adding passes while a test counts them.
        do
            passes++;
        while (!WaitForWakeUp(interval) || !IsStopRequested());
        return 7;
    }
};

struct Listener : OxEventTarget {
    OxThread* ended = nullptr;
    void OnEnd(OxOnThreadNotifyParams* params) { ended = params->sender; }
};

void WaitUntil(const std::function<bool()>& condition)
{
    while (!condition())
        OxSleep(1);
}

} // namespace

TEST(Thread, StopsAtOnceAndStartsAgain)
{
    Worker worker;
    EXPECT_TRUE(worker.WaitFor());
    worker.SetPriority(OxThread::Idle);
    OxSleep(5);
    EXPECT_EQ(worker.passes, 0);
    for (int round = 1; round <= 3; round++) {
        worker.Start();
        WaitUntil([&] { return worker.passes == round; });
        EXPECT_FALSE(worker.WaitFor(1));
        worker.RequestStop();
        WaitUntil([&] { return worker.GetExitCode() == 7; });
        worker.Start(); // still there, so nothing starts
        EXPECT_TRUE(worker.WaitFor());
        // The 7 is no longer available once the thread has been waited for. The same -2 stands for
        // a Run that threw.
        EXPECT_EQ(worker.GetExitCode(), -2);
        EXPECT_EQ(worker.passes, round);
    }
}

TEST(Thread, SuspendedAndUnstartedOnesEndWithTheirObject)
{
    Worker unstarted;
    Worker suspended;
    suspended.SetPriority(OxThread::Critical); // not allowed to most users, and no reason to fail
}

// Hosts fork to start other programs. When that fails, some leave the copy by exit().
TEST(Thread, IsNotWaitedForInACopyOfTheProcess)
{
    Worker worker;
    worker.Start();
    WaitUntil([&] { return worker.passes == 1; });
    // The copy has only the thread that called fork, so a Stop that waited for the worker would
    // never return. The alarm would then kill the copy and make the status differ from 0.
    pid_t copy = fork();
    if (copy == 0) {
        alarm(10);
        worker.Stop();
        // Leaves without the exit handlers, which belong to the original process.
        _exit(0);
    }
    int status = -1;
    waitpid(copy, &status, 0);
    EXPECT_EQ(status, 0);
}

TEST(Thread, AnnouncesItsEnd)
{
    for (bool fails : {false, true}) {
        Listener listener;
        OxEventProcessor processor;
        Worker worker;
        worker.fails = fails;
        worker.SetEndNotification(&processor);
        worker.OnEnd.AddHandler(&listener, &Listener::OnEnd);
        worker.Start();
        if (!fails) {
            WaitUntil([&] { return worker.passes > 0; });
            worker.RequestStop();
        }
        // Nothing else runs the processor, so the wait has to do it to receive the notification.
        WaitUntil([&] {
            processor.Run();
            return listener.ended != nullptr;
        });
        EXPECT_EQ(listener.ended, &worker);
        EXPECT_EQ(worker.GetExitCode(), fails ? -2 : 7);
    }
}

// Whoever waits for a lock that it holds would wait for all others, too.
TEST(Thread, IdleOnesStillGetTheirShare)
{
    struct : Worker {
        int Run() override
        {
            policy = sched_getscheduler(0);
            return 0;
        }
        // Starts below 0 because SCHED_OTHER is 0 on Linux.
        std::atomic<int> policy{-1};
    } worker;
    worker.SetPriority(OxThread::Idle);
    worker.Start();
    WaitUntil([&] { return worker.policy >= 0; });
    EXPECT_EQ(worker.policy, SCHED_OTHER);
    worker.Stop(); // while its body is there
}

TEST(Thread, SelfDeletingOnesCanBeDeleted)
{
    auto* worker = new Worker;
    worker->SetAutoDelete(true);
    worker->Start();
    WaitUntil([&] { return worker->passes > 0; });
    // The thread is running and would delete the object at its end, yet it must be deleted only
    // once.
    delete worker;
}

TEST(Thread, DeletesItself)
{
    struct Short : OxThread {
        std::atomic<int>& alive;
        explicit Short(std::atomic<int>& alive) : alive(alive) { alive++; }
        ~Short() override
        {
            // Runs in the ending thread itself here, so it must not wait for that thread.
            Stop();
            alive--;
        }
    };
    std::atomic<int> alive{0};
    for (int i = 0; i < 20; i++) {
        auto* thread = new Short(alive);
        thread->SetAutoDelete(true);
        // From here on the object may be gone, so the pointer must not be used again.
        thread->Start();
    }
    WaitUntil([&] { return alive == 0; });
    // The counter reaches 0 inside the destructors, when the threads themselves have yet to
    // return.
    platform::JoinClosedThreads();
}
