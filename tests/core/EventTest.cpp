/*
 * Checks how events reach their handlers, at once through Call or queued by Post until the event
 * processor's Run, which Deliver wraps. Listener is the probe that most of the tests share: it
 * logs what it receives and, if one of its pointers is set, deletes an event, posts another or
 * adds a handler from inside the callback. Further tests cover lifetimes, exceptions, keyboard
 * shortcuts and use from several threads.
 */
#include "core/Event.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {

struct Listener : OxEventTarget {
    OxString log;
    OxOnNotify* toDelete = nullptr;
    OxOnNotify* toPost = nullptr;
    OxEventTarget* toAdd = nullptr;
    OxOnNotify* source = nullptr;

    void OnNotify(OxOnNotifyParams*)
    {
        log += "n";
        // Each pointer is cleared before it is used, so its action happens once even if the
        // handler runs again. The deleted event may be the one that is calling, which is why
        // nothing here touches it afterwards unless toAdd is set.
        delete std::exchange(toDelete, nullptr);
        if (OxOnNotify* next = std::exchange(toPost, nullptr))
            next->Post({});
        // The cast isn't checked, so toAdd has to point to a Listener.
        if (auto* added = (Listener*)std::exchange(toAdd, nullptr))
            source->AddHandler(added, &Listener::OnNotify);
    }
    void OnItem(OxOnItemParams<int>* params) { log += OxString::FromInt32(params->item); }
    void OnKey(OxOnKeyboardShortcutParams* params) { log += OxString::FromInt64(params->shortcutValues[0]); }
};

OxOnItemParams<int> Item(int item)
{
    OxOnItemParams<int> params;
    params.item = item;
    return params;
}

void Deliver()
{
    OxGetEventProcessor().Run();
}

} // namespace

static_assert(!std::is_copy_constructible_v<OxOnNotify> && !std::is_copy_assignable_v<OxOnNotify>);

TEST(Event, DeliversPostsInOrderAcrossEvents)
{
    Listener listener;
    OxEvent<OxOnItemParams<int>> a, b;
    // Without a handler Post returns false and queues nothing: the 0 doesn't turn up in the log
    // later.
    EXPECT_FALSE(a.Post(Item(0)));
    a.AddHandler(&listener, &Listener::OnItem);
    b.AddHandler(&listener, &Listener::OnItem);
    // Odd numbers go through a and even ones through b, so the log "123456" shows that both share
    // one order.
    for (int i = 1; i <= 6; i++)
        EXPECT_TRUE((i % 2 ? a : b).Post(Item(i)));
    EXPECT_EQ(listener.log, "");
    Deliver();
    EXPECT_EQ(listener.log, "123456");

    a.Post(Item(7));
    b.Post(Item(8));
    EXPECT_TRUE(a.IsPending());
    // Drops the 7 that a has queued and leaves the 8 of b.
    a.CancelPending();
    EXPECT_FALSE(a.IsPending());
    Deliver();
    EXPECT_EQ(listener.log, "1234568");
}

TEST(Event, TargetsAndEventsMayDieInAnyOrder)
{
    auto* event = new OxOnNotify;
    auto* listener = new Listener;
    Listener other;
    event->AddHandler(listener, &Listener::OnNotify);
    event->AddHandler(&other, &Listener::OnNotify);
    event->Post({});
    // Dies with a post pending. The delivery must pass it by and still reach the other listener.
    delete listener;
    Deliver();
    EXPECT_EQ(other.log, "n");
    event->Post({});
    delete event; // takes its post with it
    Deliver();
    EXPECT_EQ(other.log, "n");
}

TEST(Event, HandlersMayChangeTheEventThatCallsThem)
{
    for (bool posted : {false, true}) {
        auto* event = new OxOnNotify;
        Listener first, added, second;
        event->AddHandler(&first, &Listener::OnNotify);
        first.source = event;
        first.toAdd = &added;
        // A direct Call goes on to the handler that was added while it ran, so added logs an "n"
        // in that case.
        posted ? (event->Post({}), Deliver()) : (void)event->Call({});
        EXPECT_EQ(added.log, posted ? "" : "n"); // a post reaches those who listened when it was delivered

        event->AddHandler(&second, &Listener::OnNotify);
        added.log.SetEmpty();
        // The event is deleted by its first handler while it calls them, so added and second must
        // not be reached. This also frees the event, which is why no delete follows.
        first.toDelete = event;
        posted ? (event->Post({}), Deliver()) : (void)event->Call({});
        EXPECT_EQ(first.log, "nn");
        EXPECT_EQ(added.log + second.log, "");
    }
}

TEST(Event, SeveralThreadsMayCallIt)
{
    struct Counter : OxEventTarget {
        // Atomic because both threads can be in the handler at once.
        std::atomic<int> count = 0;
        void OnNotify(OxOnNotifyParams*) { count++; }
    } counter;
    {
        OxOnNotify event;
        event.AddHandler(&counter, &Counter::OnNotify);
        auto work = [&] {
            for (int i = 0; i < 20000; i++)
                event.Call({});
        };
        std::thread other(work);
        work();
        other.join();
    } // ends the calls that it still knows
    // Two threads make 20000 calls each, and none may get lost.
    EXPECT_EQ(counter.count, 40000);
}

TEST(Event, RunDeliversWhatHandlersPostAndSurvivesTheirExceptions)
{
    struct Thrower : OxEventTarget {
        void OnNotify(OxOnNotifyParams*) { throw OxException("x"); }
    } thrower;
    Listener listener;
    OxOnNotify a, b, bad;
    a.AddHandler(&listener, &Listener::OnNotify);
    b.AddHandler(&listener, &Listener::OnNotify);
    bad.AddHandler(&thrower, &Thrower::OnNotify);
    listener.toPost = &b;
    // The exception from bad must not cost a its delivery. By the end of the second Run a has
    // arrived, and so has b, which the handler of a posts while it is being delivered.
    bad.Post({});
    a.Post({});
    EXPECT_THROW(Deliver(), OxException);
    std::thread([] { OxGlobalLocker lock; }).join(); // would hang if the exception had kept the lock
    Deliver();
    EXPECT_EQ(listener.log, "nn");
}

TEST(Event, ABusyThreadDoesntHoldTheOneThatDelivers)
{
    struct Flood : OxEventTarget {
        void OnNotify(OxOnNotifyParams*)
        {
            // Joining the thread ensures that the new post is queued before this handler returns.
            if (++count < 100) // else it would never end
                std::thread([this] { event.Post({}); }).join();
        }
        int count = 0;
        OxOnNotify event;
    } flood;
    flood.event.AddHandler(&flood, &Flood::OnNotify);
    flood.event.Post({});
    EXPECT_TRUE(OxGetEventProcessor().Run());
    // The post from the other thread was already waiting, but this Run left it for a later one.
    EXPECT_EQ(flood.count, 1);
}

TEST(Event, KeyboardShortcutsMatchModifiers)
{
    Listener exact, subset;
    OxOnKeyboardShortcut event;
    OxKeyboardShortcut shortcut{
        .keyCode = 65, .modifiers = 0x10, .subset = false, .scope = 1, .values = {1, 0}};
    event.AddHandler(OxOnKeyboardShortcut::Handler::Make(&exact, &Listener::OnKey, shortcut));
    // Both shortcuts want modifier 0x10, but a subset also accepts further ones. So 0x17 reaches
    // both, and 0x30, which adds 0x20, reaches just the second: the logs are "1" and "22".
    shortcut.subset = true;
    shortcut.values[0] = 2;
    event.AddHandler(OxOnKeyboardShortcut::Handler::Make(&subset, &Listener::OnKey, shortcut));
    auto press = [&](int key, int modifiers, int scope) {
        return event.Post(OxGetEventProcessor(), nullptr, key, (uint8_t)modifiers, 0, 0, (uint8_t)scope);
    };
    EXPECT_TRUE(press(65, 0x17, 1)); // the lowest bits don't count
    EXPECT_TRUE(press(65, 0x30, 1));
    // These lack the modifier 0x10, the scope and the key in turn, so no handler matches and
    // nothing is posted.
    EXPECT_FALSE(press(65, 0x20, 1));
    EXPECT_FALSE(press(65, 0x10, 0));
    EXPECT_FALSE(press(66, 0x10, 1));
    Deliver();
    EXPECT_EQ(exact.log, "1");
    EXPECT_EQ(subset.log, "22");
}

TEST(Event, EventsComeAndGoOnOtherThreadsWhileThisOneDelivers)
{
    struct Counter : OxEventTarget {
        // A plain int will do, because the handler runs in the thread that calls Deliver.
        int count = 0;
        void OnNotify(OxOnNotifyParams*) { count++; }
    } counter;
    std::atomic<int> running = 2;
    auto work = [&] {
        for (int i = 0; i < 2000; i++) {
            OxOnNotify event;
            event.AddHandler(&counter, &Counter::OnNotify);
            event.Post({});
            // Gives the delivering thread a chance to take the post before the event ends with
            // this round.
            if (i % 2)
                std::this_thread::yield();
        }
        running--;
    };
    std::thread a(work), b(work);
    while (running > 0)
        Deliver();
    a.join();
    b.join();
    Deliver();
    // Two threads post 2000 times each, but an event that ends before its delivery takes its post
    // along, so 4000 is an upper limit and not the expected count.
    EXPECT_LE(counter.count, 4000);
}
