/*
 * Calls owners back on the thread that runs Serve. Watch and Repeat put entries into one list, and
 * Forget drops all entries of an owner. The list has no lock, so all of these belong on the
 * serving thread. Each round waits in poll for a descriptor, the next due time or the end,
 * whichever comes first, and then makes the calls.
 */
#include "host/EventLoop.h"

#include <algorithm>
#include <poll.h>

using namespace std::chrono;

void EventLoop::Watch(const void* owner, int descriptor, Call call)
{
    clients.push_back({owner, descriptor, {}, Clock::time_point::max(), std::move(call)});
}

void EventLoop::Repeat(const void* owner, int period, Call call)
{
    clients.push_back(
        {owner, -1, milliseconds(period), Clock::now() + milliseconds(period), std::move(call)});
}

void EventLoop::Forget(const void* owner)
{
    std::erase_if(clients, [owner](const Client& client) { return client.owner == owner; });
}

void EventLoop::Serve(int milliseconds)
{
    auto end = Clock::now() + std::chrono::milliseconds(milliseconds);
    do
        Serve(end);
    while (Clock::now() < end);
}

// Waits once. Calls may change the list, so each is looked for again.
void EventLoop::Serve(Clock::time_point end)
{
    std::vector<pollfd> descriptors;
    std::vector<const void*> owners;
    for (const Client& client : clients) {
        end = std::min(end, client.due);
        descriptors.push_back({client.descriptor, POLLIN, 0}); // -1 is passed over
        owners.push_back(client.owner);
    }
    // Rounded up, since rounding down would end the wait just before a timer is due and spin. A
    // negative time would make poll wait forever, hence at least 0.
    auto wait = ceil<milliseconds>(end - Clock::now());
    poll(descriptors.data(), descriptors.size(), (int)std::max<long>(wait.count(), 0));

    for (size_t i = 0; i < owners.size(); i++) {
        auto client = std::find_if(clients.begin(), clients.end(), [&](const Client& each) {
            return each.owner == owners[i] && each.descriptor == descriptors[i].fd;
        });
        if (client == clients.end())
            continue;
        bool isDue = client->descriptor < 0 && client->due <= Clock::now();
        if (isDue)
            client->due = Clock::now() + client->period;
        if (isDue || descriptors[i].revents) {
            // A copy, since the call may Forget its owner and so destroy the stored function while
            // it runs.
            Call call = client->call;
            call();
        }
    }
}
