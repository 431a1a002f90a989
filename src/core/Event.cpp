#include "core/Event.h"

#include "core/LoadOrder.h"
#include "platform/Thread.h"

OxEventTarget::~OxEventTarget()
{
    DisconnectAll();
}

void OxEventTarget::AttachEvent(OxEventBase* event)
{
    OxGlobalLocker lock;
    events.Add(event);
}

void OxEventTarget::DetachEvent(OxEventBase* event)
{
    OxGlobalLocker lock;
    int index = events.IndexOf(event);
    if (index >= 0)
        events.RemoveAt(index);
}

void OxEventTarget::DisconnectAll()
{
    OxGlobalLocker lock;
    while (!events.IsEmpty())
        events[0]->RemoveHandlersOf(this); // detaches the event
}

OxEventBase::Watch::Watch(OxEventBase& event) : event(event)
{
    OxGlobalLocker lock;
    next = event.watches;
    event.watches = this;
}

OxEventBase::Watch::~Watch()
{
    OxGlobalLocker lock;
    if (gone)
        return;
    Watch** link = &event.watches;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
}

void OxEventBase::EndCalls()
{
    for (Watch* watch = watches; watch; watch = watch->next)
        watch->gone = true;
}

void OxEventProcessor::Post(OxEventBase* event)
{
    OxGlobalLocker lock;
    queue.Add(event);
    due += platform::GetCurrentThreadId() == runningThread;
}

void OxEventProcessor::RemoveEvent(OxEventBase* event)
{
    OxGlobalLocker lock;
    for (int i = queue.GetCount() - 1; i >= 0; i--)
        if (queue[i] == event)
            queue.RemoveAt(i);
}

bool OxEventProcessor::Run()
{
    OxGlobalLocker lock;
    runningThread = platform::GetCurrentThreadId();
    for (due = queue.GetCount(); due > 0 && !queue.IsEmpty(); due--)
        queue.Detach(0)->ProcessPending();
    return !queue.IsEmpty();
}

namespace {

OX_BUILT_AT(OxLoadOrder_EventProcessor) OxEventProcessor eventProcessor;

} // namespace

OxEventProcessor& OxGetEventProcessor()
{
    return eventProcessor;
}

bool OxOnKeyboardShortcut::Post(OxEventProcessor& processor, OxObject* sender, int keyCode, uint8_t modifiers,
                                int value1, int value2, uint8_t scope)
{
    OxOnKeyboardShortcutParams params;
    params.sender = sender;
    params.keyCode = keyCode;
    params.modifiers = modifiers & ~7;
    params.values[0] = value1;
    params.values[1] = value2;
    params.scope = scope;

    return Matches(keyCode, modifiers, scope) && Post(processor, params);
}

bool OxOnKeyboardShortcut::Matches(int keyCode, uint8_t modifiers, uint8_t scope) const
{
    OxGlobalLocker lock;
    for (const Handler& handler : handlers)
        if (handler.OxKeyboardShortcut::Matches(keyCode, modifiers & ~7, scope))
            return true;
    return false;
}
