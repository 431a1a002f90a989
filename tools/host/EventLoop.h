#pragma once

#include <chrono>
#include <functional>
#include <vector>

// The loop of a host's window thread: calls owners back when a descriptor is readable or a time has passed.
class EventLoop {
public:
    using Call = std::function<void()>;

    void Watch(const void* owner, int descriptor, Call call);
    void Repeat(const void* owner, int milliseconds, Call call);
    void Forget(const void* owner); // also while it is called
    void Serve(int milliseconds);

private:
    using Clock = std::chrono::steady_clock;

    struct Client {
        const void* owner;
        int descriptor; // -1 for those that wait for the time
        std::chrono::milliseconds period;
        Clock::time_point due;
        Call call;
    };

    void Serve(Clock::time_point end);

    std::vector<Client> clients;
};
