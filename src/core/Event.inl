template <class P, class H>
OxEvent<P, H>::~OxEvent()
{
    OxGlobalLocker lock;
    if (destroyed)
        *destroyed = true;
    if (processor)
        processor->RemoveEvent(this);
    for (Handler& handler : handlers)
        handler.target->DetachEvent(this);
}

template <class P, class H>
void OxEvent<P, H>::AddHandler(const Handler& handler)
{
    OxGlobalLocker lock;
    handlers.Add(handler);
    handler.target->AttachEvent(this);
}

template <class P, class H>
void OxEvent<P, H>::RemoveHandlersOf(OxEventTarget* target)
{
    OxGlobalLocker lock;
    int before = handlers.GetCount();
    for (int i = before - 1; i >= 0; i--)
        if (handlers[i].target == target)
            handlers.RemoveAt(i);
    if (handlers.GetCount() != before)
        target->DetachEvent(this);
}

template <class P, class H>
template <class Limit>
bool OxEvent<P, H>::CallHandlers(P& params, Limit limit)
{
    struct Watch { // chained, since handlers may call the event again
        bool gone = false;
        OxEvent& event;
        bool* outer;
        explicit Watch(OxEvent& event) : event(event), outer(event.destroyed) { event.destroyed = &gone; }
        ~Watch()
        {
            if (!gone)
                event.destroyed = outer;
            else if (outer)
                *outer = true;
        }
    } watch(*this);

    bool called = false;
    for (int i = 0; !watch.gone && i < limit(); i++) {
        Handler handler = handlers[i];
        if (!handler.Matches(params))
            continue;
        handler.Call(&params);
        called = true;
    }
    return called;
}

template <class P, class H>
bool OxEvent<P, H>::Call(P params)
{
    return CallHandlers(params, [this] { return handlers.GetCount(); });
}

template <class P, class H>
bool OxEvent<P, H>::Post(OxEventProcessor& newProcessor, P params)
{
    OxGlobalLocker lock;
    if (handlers.IsEmpty())
        return false;
    processor = &newProcessor;
    params.processor = &newProcessor;
    pending.Add(params);
    newProcessor.Post(this);
    return true;
}

template <class P, class H>
void OxEvent<P, H>::ProcessPending()
{
    P params;
    int count;
    {
        OxGlobalLocker lock;
        if (pending.IsEmpty())
            throw OxException("Index out of range.");
        params = pending[0];
        pending.RemoveAt(0);
        count = handlers.GetCount();
    }
    CallHandlers(params, [this, count] { return std::min(count, handlers.GetCount()); });
}

template <class P, class H>
void OxEvent<P, H>::CancelPending()
{
    OxGlobalLocker lock;
    if (pending.IsEmpty())
        return;
    processor->RemoveEvent(this);
    pending.Clear();
}

template <class P, class H>
void OxCallback<P, H>::RemoveHandlersOf(OxEventTarget* target)
{
    for (int i = handlers.GetCount() - 1; i >= 0; i--)
        if (handlers[i].target == target)
            handlers.RemoveAt(i);
}

template <class P, class H>
void OxCallback<P, H>::Call(P params)
{
    for (int i = 0; i < handlers.GetCount(); i++)
        handlers[i].Call(&params);
}
