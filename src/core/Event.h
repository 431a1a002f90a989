#pragma once

#include "core/BorrowedPointer.h"
#include "core/EventParams.h"
#include "core/List.h"
#include "core/Lock.h"

#include <algorithm>

class OxEventBase;
class OxEventProcessor;

// An object whose member functions can be handlers. It disconnects itself when it dies.
class OxEventTarget : public OxObject {
public:
    OxEventTarget() = default;
    OxEventTarget(const OxEventTarget&) {} // a copy is connected to nothing
    OxEventTarget& operator=(const OxEventTarget&) { return *this; }
    ~OxEventTarget() override;

    void AttachEvent(OxEventBase* event);
    void DetachEvent(OxEventBase* event);

protected:
    void DisconnectAll(); // for classes whose handlers must not run once their own destructor has begun

private:
    OxList<OxBorrowed<OxEventBase>> events; // each once
};

class OxEventBase : public OxEventTarget {
public:
    OxEventBase() = default;
    OxEventBase(const OxEventBase&) = delete; // its handlers' targets know only the original
    OxEventBase& operator=(const OxEventBase&) = delete;

    // Delivers the oldest posted record. Called with the global lock held, which is given up while a handler
    // runs, so that other threads may change and destroy the event meanwhile.
    virtual void ProcessPending() = 0;
    virtual void CancelPending() = 0;
    virtual void RemoveHandlersOf(OxEventTarget* target) = 0;

protected:
    // Tells a running call that a handler has destroyed the event. Chained, since handlers and other threads
    // may call it meanwhile.
    struct Watch {
        explicit Watch(OxEventBase& event);
        Watch(const Watch&) = delete;
        ~Watch();

        bool gone = false;
        OxEventBase& event;
        Watch* next;
    };

    void EndCalls(); // called by the destructor

private:
    Watch* watches = nullptr; // under the global lock
};

// Events posted from any thread, delivered in order on the thread that runs the processor.
class OxEventProcessor : public OxObject {
public:
    virtual void AfterPost() {} // called after a thread's end was posted

    void Post(OxEventBase* event);
    void RemoveEvent(OxEventBase* event);
    // Delivers what is queued, and what handlers add. Other threads may add without end: true when they did.
    bool Run();

private:
    uint64_t runningThread = 0;
    int due = 0;                           // records to deliver in this run
    OxList<OxBorrowed<OxEventBase>> queue; // an event stands in it once per posted record
};

OxEventProcessor& OxGetEventProcessor(); // the one of the library, run by the GUI thread

struct OxHandlerNoAdditionals {
    template <class P>
    bool Matches(P&) const
    {
        return true;
    }
};

// What a handler of a keyboard event listens to.
struct OxKeyboardShortcut {
    int keyCode = 0;
    uint8_t modifiers = 0;
    bool subset = false; // any state that contains the modifiers, instead of exactly them
    uint8_t scope = 0;
    intptr_t values[2] = {};

    bool Matches(int key, uint8_t flags, uint8_t keyScope) const
    {
        return key == keyCode && keyScope == scope &&
               (subset ? (flags & modifiers) == modifiers : flags == modifiers);
    }
    bool Matches(OxOnKeyboardShortcutParams& params) const // hands its two values to the handler
    {
        if (!Matches(params.keyCode, params.modifiers, params.scope))
            return false;
        params.shortcutValues[0] = values[0];
        params.shortcutValues[1] = values[1];
        return true;
    }
};

// A member function bound to its target.
template <class P, class H = OxHandlerNoAdditionals>
struct OxEventHandler : H {
    using Method = void (OxEventTarget::*)(P*);

    OxEventTarget* target = nullptr;
    Method method = nullptr;

    template <class T>
    static OxEventHandler Make(T* target, void (T::*method)(P*), const H& additionals = H())
    {
        OxEventHandler handler;
        static_cast<H&>(handler) = additionals;
        handler.target = target;
        handler.method = static_cast<Method>(method);
        return handler;
    }
    void Call(P* params) const { (target->*method)(params); }
};

// Announces something to its handlers: at once with Call, or later on the GUI thread with Post. Handlers may
// change and even destroy the event that calls them.
template <class P, class H = OxHandlerNoAdditionals>
class OxEvent : public OxEventBase {
public:
    using Handler = OxEventHandler<P, H>;

    ~OxEvent() override;

    template <class T>
    void AddHandler(T* target, void (T::*method)(P*))
    {
        AddHandler(Handler::Make(target, method));
    }
    void AddHandler(const Handler& handler);
    void RemoveHandlersOf(OxEventTarget* target) override;
    bool HasHandlers() const { return !handlers.IsEmpty(); }

    bool Call(P params); // true when there was a handler
    bool Post(P params) { return Post(OxGetEventProcessor(), params); }
    bool Post(OxEventProcessor& newProcessor, P params);
    void ProcessPending() override;
    void CancelPending() override;
    bool IsPending() const; // a posted record waits; who posts again and again needn't add another

protected:
    OxList<Handler> handlers;

private:
    // Calls the first `count` handlers in order, as far as they exist; stops when the event dies meanwhile.
    bool CallHandlers(P& params, int count, bool holdsGlobalLock);

    OxEventProcessor* processor = nullptr; // where the last record was posted
    OxList<P> pending;
};

// Handlers that are only ever called at once.
template <class P, class H = OxHandlerNoAdditionals>
class OxCallback : public OxObject {
public:
    using Handler = OxEventHandler<P, H>;

    template <class T>
    void AddHandler(T* target, void (T::*method)(P*))
    {
        handlers.Add(Handler::Make(target, method));
    }
    void RemoveHandlersOf(OxEventTarget* target);
    void Call(P params);

private:
    OxList<Handler> handlers;
};

class OxOnKeyboardShortcut : public OxEvent<OxOnKeyboardShortcutParams, OxKeyboardShortcut> {
public:
    using OxEvent::Post;
    // Posts only when some handler listens to the key.
    bool Post(OxEventProcessor& processor, OxObject* sender, int keyCode, uint8_t modifiers, int value1,
              int value2, uint8_t scope);
    bool Matches(int keyCode, uint8_t modifiers, uint8_t scope) const;
};

using OxOnNotify = OxEvent<OxOnNotifyParams>;

// An editor calls this after each change of the object, for the host and for modulators that learn what the
// user moves. A copy of the object has no listeners.
class OxOnEdit : public OxOnNotify {
public:
    OxOnEdit() = default;
    OxOnEdit(const OxOnEdit&) : OxOnNotify() {}
    OxOnEdit& operator=(const OxOnEdit&) { return *this; }

    // What lies between is one edit. In between, an editor calls the event as usual.
    void Begin() { isHeld = true; }
    void End() // nothing unless it has begun
    {
        if (std::exchange(isHeld, false))
            Call({});
    }
    bool IsHeld() const { return isHeld; }

private:
    bool isHeld = false;
};

#include "core/Event.inl"
