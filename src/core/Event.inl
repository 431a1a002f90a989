template <class P, class H>
OxEvent<P, H>::~OxEvent()
{
    OxGlobalLocker lock;
    EndCalls();
    if (processor)
        processor->RemoveEvent(this);
    for (Handler& handler : handlers)
        handler.target->DetachEvent(this);
}

template <class P, class H>
void OxEvent<P, H>::AddHandler(const Handler& handler)
{
    OxGlobalLocker lock;
    bool isKnown =
        std::ranges::any_of(handlers, [&](const Handler& h) { return h.target == handler.target; });
    handlers.Add(handler);
    if (!isKnown)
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
bool OxEvent<P, H>::CallHandlers(P& params, int count, bool holdsGlobalLock)
{
    struct Pause { // of the global lock
        bool on;
        explicit Pause(bool on) : on(on)
        {
            if (on)
                OxLeaveGlobalLock();
        }
        ~Pause()
        {
            if (on)
                OxEnterGlobalLock();
        }
    };

    if (handlers.IsEmpty())
        return false;
    Watch watch(*this);
    bool called = false;
    for (int i = 0; !watch.gone && i < count && i < handlers.GetCount(); i++) {
        Handler handler = handlers[i];
        if (!handler.Matches(params))
            continue;
        Pause pause(holdsGlobalLock);
        handler.Call(&params);
        called = true;
    }
    return called;
}

template <class P, class H>
bool OxEvent<P, H>::Call(P params)
{
    return CallHandlers(params, OxString::Max, false);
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
    if (pending.IsEmpty())
        throw OxException("Index out of range.");
    P params = pending[0];
    pending.RemoveAt(0);
    CallHandlers(params, handlers.GetCount(), true);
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
bool OxEvent<P, H>::IsPending() const
{
    OxGlobalLocker lock;
    return !pending.IsEmpty();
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
