#include "hosts/vst3/AudioPluginVST3Editor.h"

#include "platform/Thread.h"

#include <algorithm>
#include <cstring>

using namespace Vst3;
using Editor = OxAudioPluginVST3Adapter::OxEditor;

Editor::OxEditor(OxAudioPluginVST3Adapter& adapter)
    : component(static_cast<IComponent*>(&adapter)), adapter(adapter)
{
}

Editor::~OxEditor()
{
    removed();
}

Result Editor::queryInterface(const Id& id, void** object)
{
    if (id == FUnknown::IID || id == IPlugView::IID)
        *object = static_cast<IPlugView*>(this);
    else if (id == IEventHandler::IID)
        *object = static_cast<IEventHandler*>(this);
    else if (id == ITimerHandler::IID)
        *object = static_cast<ITimerHandler*>(this);
    else {
        *object = nullptr;
        return NoInterface;
    }
    addRef();
    return Ok;
}

uint32_t Editor::release()
{
    uint32_t left = --references;
    if (left == 0)
        delete this;
    return left;
}

Result Editor::isPlatformTypeSupported(const char* type)
{
    return type && !std::strcmp(type, X11Window) ? Ok : False;
}

// Without the host's loop nobody would ever serve the editor.
bool Editor::FindRunLoop()
{
    return runLoop.Query(frame.Get()) || runLoop.Query(adapter.hostContext.Get());
}

Result Editor::attached(void* parent, const char* type)
{
    if (isPlatformTypeSupported(type) != Ok)
        return False;
    return OxGuard((Result)False, [&] {
        removed();
        if (!FindRunLoop())
            return False;
        adapter.guiThread = platform::GetCurrentThreadId(); // some hosts load the plug-in in another
        adapter.ApplyWaitingValues();                       // to show them
        if (!adapter.editor.Open((uintptr_t)parent)) {
            runLoop.Set(nullptr);
            return False;
        }
        adapter.view = this;
        adapter.editor.GetSize(given);
        // Hosts built on JUCE, known by a context that handles edits, may still call for the connection after
        // their loop has gone with the last plug-in. Timers end in time.
        bool isWatched = !Reference<IComponentHandler>().Query(adapter.hostContext.Get()) &&
                         runLoop->registerEventHandler(this, OxHostedEditor::GetDescriptor()) == Ok;
        // Another editor may serve this one's clicks: all share the descriptor.
        runLoop->registerTimer(this, isWatched ? 100 : 10); // milliseconds
        return Ok;
    });
}

// The host's window goes next.
Result Editor::removed()
{
    if (runLoop) {
        runLoop->unregisterEventHandler(this);
        runLoop->unregisterTimer(this);
        runLoop.Set(nullptr);
    }
    if (adapter.view == this) {
        adapter.view = nullptr;
        adapter.CloseEditor();
    }
    return Ok;
}

void Editor::Serve()
{
    addRef(); // a click may make the host close the editor
    OxGuard([this] {
        OxHostedEditor::Serve();
        if (adapter.hasNews && !OxHostedEditor::IsDragging())
            adapter.TellChanges();
    });
    release();
}

Result Editor::setFrame(IPlugFrame* newFrame)
{
    frame.Set(newFrame);
    return Ok;
}

// Size

Result Editor::getSize(Rect* size)
{
    return OxGuard((Result)False, [&] {
        OxHostedEditor::Size present;
        if (!size || !adapter.editor.GetSize(present))
            return False;
        *size = {0, 0, present.x, present.y};
        return Ok;
    });
}

Result Editor::onSize(Rect* size)
{
    if (!size)
        return InvalidArgument;
    bool wasResizing = std::exchange(resizing, true); // the host knows it
    Result result = OxGuard((Result)False, [&] {
        given = {size->right - size->left, size->bottom - size->top};
        adapter.editor.SetSize(given);
        return Ok;
    });
    resizing = wasResizing;
    return result;
}

Result Editor::checkSizeConstraint(Rect* size)
{
    if (!size)
        return InvalidArgument;
    return OxGuard((Result)False, [&] {
        OxHostedEditor::Size least = adapter.editor.GetMinimalSize();
        size->right = std::max(size->right, size->left + least.x);
        size->bottom = std::max(size->bottom, size->top + least.y);
        return Ok;
    });
}

bool Editor::ChangeSize(int width, int height)
{
    if (resizing)
        return true;
    if (!frame)
        return false;
    Rect size = {0, 0, width, height};
    resizing = true;
    Result result = frame->resizeView(this, &size);
    if (result == Ok)
        given = {width, height};
    else
        adapter.editor.SetSize(given); // what lies outside of the host's window is out of reach
    resizing = false;
    return result == Ok;
}

// Keys

Result Editor::onKeyDown(char16_t character, int16_t key, int16_t)
{
    return ForwardKey(true, key, character);
}

Result Editor::onKeyUp(char16_t character, int16_t key, int16_t)
{
    return ForwardKey(false, key, character);
}

Result Editor::ForwardKey(bool down, int key, char16_t character)
{
    return OxGuard((Result)False, [&] {
        return adapter.view == this && adapter.editor.ForwardKey(down, key, character) ? Ok : False;
    });
}
