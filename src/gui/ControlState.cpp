/*
 * Saves the state of a control tree as XML and restores it from there. SaveState and LoadState
 * descend through the children in the same way, each child having an item named by its id, and a
 * control without a parent also lets its windowPlace take part. The file functions wrap this for a
 * whole window.
 */
#include "gui/Control.h"

#include "core/File.h"
#include "core/Library.h"
#include "core/Module.h"
#include "core/XMLItem.h"
#include "gui/CaptionButton.h"
#include "gui/WindowPlace.h"
#include "gui/styles/Style.h"

// Windows remember their place and the state of their controls in a file each.

OxString OxControl::GetStateFileName() const
{
    // A slash would otherwise act as a folder separator: "Tools/Find" becomes
    // "Tools_Find.winstate".
    OxString name = id;
    name.ReplaceChar(u'/', "_");
    return OxFile::CombinePath(OxGetModule()->GetModuleDataPath(), OxFormat("{0}.winstate").Arg(name));
}

void OxControl::SaveStateFile()
{
    OxGuard([&] {
        OxXMLItem root("ControlState");
        SaveState(root);
        root.SaveToFile(GetStateFileName());
    });
}

void OxControl::LoadStateFile()
{
    OxGuard([&] {
        OxString path = GetStateFileName();
        OxXMLItem root;
        // With no file, or one that fails to load, the control keeps its present state.
        if (OxFile::Exists(path) && root.LoadFromFile(path))
            LoadState(root);
    });
}

bool OxControl::SaveState(OxXMLItem& element)
{
    bool wrote = false;
    if (Is(OxControlFlag::Collapsable)) {
        element.SetAttribute("collapsed", (int)Is(OxControlFlag::Collapsed));
        wrote = true;
    }
    for (OxCaptionButton* button : captionButtonList)
        if (button->switchable)
            element.SetAttribute(button->name, (int)button->switchedState.Get());
    if (!parent)
        wrote |= windowPlace->Save(element);
    if (Is(OxControlFlag::SaveChildState)) {
        for (OxControl* child : children) {
            if (!child->Is(OxControlFlag::EnableSaveState))
                continue;
            // The item has to exist before the child can write into it, so it is deleted again if
            // the child reports nothing written. LoadState looks it up by the same id, which
            // therefore has to stay the same between runs.
            OxXMLItem& item = element.AddSubItem(child->id);
            if (child->SaveState(item))
                wrote = true;
            else
                item.Delete();
        }
    }
    return wrote;
}

void OxControl::LoadState(OxXMLItem& element)
{
    // A missing attribute counts as 0, so the control is then expanded.
    if (Is(OxControlFlag::Collapsable))
        SetCollapsed(element.GetInt32("collapsed", 0));
    if (Is(OxControlFlag::SaveChildState))
        for (OxCaptionButton* button : captionButtonList)
            if (button->switchable)
                button->switchedState.Set(element.GetInt32(button->name, button->switchedState.Get()));
    if (!parent && (Is(OxControlFlag::SaveWindowPosition) || Is(OxControlFlag::SaveWindowSize)))
        windowPlace->Load(element);
    if (Is(OxControlFlag::SaveChildState))
        for (OxControl* child : children)
            if (child->Is(OxControlFlag::EnableSaveState))
                if (OxXMLItem* item = element.FindSubItem(child->id))
                    child->LoadState(*item);
}
