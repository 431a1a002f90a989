/*
 * Makes, sizes, rebuilds and destroys the plug-in's editor, and carries parameter changes to its
 * controls. Changes merely set flags; a timer of the editor collects them and refreshes the groups
 * concerned, as long as the editor is open. Preparing the editor creates it and then applies zoom
 * and size, once per life of the window. The editor lock is held while the window is made,
 * rebuilt, sized or deleted, and is taken again by nested calls, so it must be recursive.
 */
#include "plugin/AudioPluginEditor.h"

#include "core/Library.h"
#include "core/XMLItem.h"
#include "gui/WindowPlace.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/WindowsModule.h"
#include "plugin/AudioPluginAdapter.h"

#include <algorithm>
#include <cmath>

// Refresh of the controls

void OxAudioPlugin::NeedUpdateEditor(AutomationAdapter* group)
{
    // The group is marked before the plug-in, and UpdateEditorParameters clears in the opposite
    // order, plug-in first. A change that arrives during its pass is thus either found in the loop
    // or raises the plug-in's flag for the next one. With the order swapped, a group could stay
    // marked with nobody looking.
    std::atomic_ref(group->editorIsBehind).store(true);
    if (!editorIsBehind) // modulation comes here thousands of times a second, and writing is slow
        editorIsBehind = true;
}

void OxAudioPlugin::UpdateEditorParameters()
{
    if (!editorIsBehind.exchange(false))
        return;
    for (int i = 0; i < automationAdapters.GetCount(); i++)
        if (std::atomic_ref(automationAdapters[i]->editorIsBehind).exchange(false))
            OxGuard([&] { automationAdapters[i]->UpdateEditor(); });
}

// Life of the editor. Without a window system there is none, and everything else works.

bool OxAudioPlugin::InitializeOxWindows()
{
    // The cast gives null for a module without windows, or for no module. The result then depends
    // on whether a window system exists already.
    auto* module = dynamic_cast<OxWindowsModule*>(OxGetModule());
    if (module)
        module->CreateWindows(); // throws without a screen
    return OxWindows::Get();
}

OxAudioPlugin::OxEditor* OxAudioPlugin::CreateEditorControl()
{
    return new OxEditor(name, *this);
}

bool OxAudioPlugin::CreateEditor()
{
    OxLocker editorHeld(editorLock);
    // False also when an editor exists: true means that this call made it.
    if (editor || !hasEditor)
        return false;
    bool isMade = OxGuard(false, [&] {
        if (!OxWindows::Get() && !InitializeOxWindows())
            return false;
        LoadTabletMode();
        editor = CreateEditorControl();
        editor->CreateWindow(nullptr, OxString());
        CreateEditorContents();
        return true;
    });
    if (!isMade)
        DestroyEditor();
    return isMade;
}

void OxAudioPlugin::EndEditing()
{
    if (editor)
        OxGuard([&] { OxWindows::Get()->GetWindowSystem().CancelModalRuns(*editor); });
    // Done even without an editor, so a running measurement ends in any case.
    if (IsMeasuringGain())
        EndGainCompensation();
}

void OxAudioPlugin::SetEditorOpen(bool open)
{
    if (!open)
        EndEditing();
    // Closing keeps the window and its controls. Marks pile up while OnTimer does nothing, and the
    // first tick after reopening catches up.
    editorOpen = open;
}

void OxAudioPlugin::RebuildEditor()
{
    EndEditing();
    OxLocker editorHeld(editorLock);
    if (!editor)
        return;
    OxGuard([&] {
        {
            OxControl::LayoutPause pause(*editor);
            // Runs while the controls still exist, as the contents may refer to them.
            DestroyEditorContents();
            editor->DeleteChildren();
            editor->ClearLayouts();
            editor->ClearCaptionButtons();
            CreateEditorContents();
        }
        // The old contents' minimum would otherwise be a lower limit for the size chosen next.
        editor->ResetMinimalSize();
        ApplyDefaultEditorSize();
    });
}

void OxAudioPlugin::DestroyEditor()
{
    EndEditing();
    OxLocker editorHeld(editorLock);
    if (!editor)
        return;
    OxGuard([&] { DestroyEditorContents(); });
    // The pointer is null before the destructor runs, so whatever that calls finds no editor.
    delete std::exchange(editor, nullptr);
    defaultSizeApplied = false;
}

bool OxAudioPlugin::PrepareEditor()
{
    if (!defaultSizeApplied && CreateEditor())
        OxGuard([&] { ApplyDefaultEditorSize(); });
    return defaultSizeApplied;
}

// A zoom that the screen can't hold would put buttons out of reach, also those that change the zoom.
static void FitZoom(OxControl& editor)
{
    constexpr double ShareOfScreen = 0.95; // the host has a frame
    OxRectangle screen = editor.GetWorkArea();
    OxControl::Point needed = editor.windowPlace->neededSize;
    // For a work area of 1920 x 1040 and a need of 2400 x 1200 the ratios are 0.8 and 0.87, so
    // this is 0.95 * 0.8 = 0.76. From a ratio of 1 upwards the contents fit and the zoom is left
    // alone.
    double fitting =
        ShareOfScreen * std::min(screen.GetWidth() / (double)needed.x, screen.GetHeight() / (double)needed.y);
    if (fitting >= ShareOfScreen)
        return;
    OxStyle& style = editor.GetStyle();
    OxXMLItem settings;
    style.SaveSettings(settings);
    bool isSmaller = false;
    for (const char* key : {"ResizeX", "ResizeY"}) {
        double zoom = settings.GetAttribute(key, "1").ToDouble();
        double steps = std::floor(zoom * fitting * 10); // pictures are drawn for each tenth
        // With 0.76, a zoom of 2 gives 15.2, rounded down to 15 steps, so 1.5. The result doesn't
        // go below 1, nor above the present zoom: 0.8 stays 0.8.
        double smaller = std::min(zoom, std::max(steps / 10, 1.0));
        isSmaller |= smaller < zoom;
        settings.SetAttribute(key, smaller);
    }
    if (!isSmaller)
        return;
    style.LoadSettings(settings);
    style.Load(OxWindows::Get());
    OxWindows::Get()->ApplyStyle(&style);
}

// The user's, if there is one, and enough for the contents where the screen has it.
void OxAudioPlugin::ApplyDefaultEditorSize()
{
    OxLocker editorHeld(editorLock);
    // Set first, so PrepareEditor reports true even if a later step throws, and doesn't start
    // over.
    defaultSizeApplied = true;
    for (OxControlFlag flag :
         {OxControlFlag::MoveToCenter, OxControlFlag::AutoSaveState, OxControlFlag::CloseOnEscape})
        editor->Set(flag, false);
    editor->SetCaptionButtons(OxControl::CaptionHelp);
    // FitZoom reads the window's place and work area, so the window comes first. The zoom has to
    // be settled before a size is chosen, since it changes what the contents need.
    editor->RealizeWindow();
    FitZoom(*editor);
    int width, height;
    GetDefaultEditorSize(width, height);
    if (width <= 0) {
        width = defaultEditorWidth;
        height = defaultEditorHeight;
    }
    // The room is applied last and wins over the minimum. Minimum 900 x 600, wanted 800 x 700 and
    // room 1000 x 650 give 900 x 650.
    OxControl::Point size =
        editor->minimalSize.GetMax({width, height}).GetMin(editor->windowPlace->GetRoom());
    editor->SetSize(size.x, size.y);
}

bool OxAudioPlugin::ResizeEditor(int width, int height)
{
    // The host is asked first. If it refuses, the editor keeps its size and the two stay equal.
    if (!editor || !adapter || !adapter->ChangeEditorSize(width, height))
        return false;
    editor->SetSize(width, height);
    return true;
}

// The control

OxAudioPlugin::OxEditor::OxEditor(const OxString& name, OxAudioPlugin& plugin)
    : OxControl(nullptr, name), plugin(plugin)
{
    Set(OxControlFlag::EditorRoot);
}

void OxAudioPlugin::OxEditor::ArrangeChildren()
{
    constexpr int RefreshPeriod = 50; // milliseconds
    OxControl::ArrangeChildren();
    SetTimer(RefreshPeriod);
}

void OxAudioPlugin::OxEditor::OnSizeChanged(Point newSize)
{
    if (plugin.adapter)
        plugin.adapter->ChangeEditorSize(newSize.x, newSize.y);
}

void OxAudioPlugin::OxEditor::OnTimer()
{
    if (!plugin.editorOpen)
        return;
    plugin.UpdateEditorParameters();
    plugin.ProcessUpdate();
}
