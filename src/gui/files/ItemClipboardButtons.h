#pragma once

#include "core/Event.h"
#include "gui/files/FileDialog.h"
#include "presets/ItemClipboard.h"

#include <functional>

// Buttons in the caption of a control that copy and paste an object, load it from a file and save it.
// OxItemClipboard tells what the object needs.
class OxItemClipboardButtons : public OxEventTarget {
public:
    struct Settings {
        const char* clipboardType = "";                      // "EqBand"
        const char* itemName = "";                           // in help texts: "the band"
        const char* fileType = "";                           // "Equalizer band"
        const char* extensions = "";                         // "oxeqb", or several as "wav;flac"
        const char *loadTitle = "Load", *saveTitle = "Save"; // of the dialogs
        bool hasCopyAndPaste = true, hasLoadAndSave = true;
        bool updatesLayout = false; // lays the control out anew after a change
    };

    template <class Item>
    OxItemClipboardButtons(OxControl& control, Item& item, const Settings& settings)
        : OxItemClipboardButtons(control, settings, [&item](OxStoreContext& context) { item.Store(context); })
    {
    }

    OxOnNotify OnChange; // the object was pasted or loaded, perhaps only in part

private:
    using StoreFunction = std::function<void(OxStoreContext&)>;

    struct StoredItem {
        void Store(OxStoreContext& context)
        {
            isLoaded |= !context.IsSaving();
            store(context);
        }
        const StoreFunction store;
        bool isLoaded = false; // since the last event
    };

    OxItemClipboardButtons(OxControl& control, const Settings& settings, const StoreFunction& store);

    void OnCopy(OxOnItemParams<OxCaptionButton*>*);
    void OnPaste(OxOnItemParams<OxCaptionButton*>*);
    void OnLoad(OxOnItemParams<OxCaptionButton*>*);
    void OnSave(OxOnItemParams<OxCaptionButton*>*);
    OxString AskForFile(OxFileDialog::Mode mode, const char* title); // empty: none
    void TellChange();

    OxControl& control;
    const Settings settings;
    StoredItem item;
    OxItemClipboard clipboard;
};
