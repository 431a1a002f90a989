/*
 * Shows the plugin's parameters as a tree in a modal window and returns the index of the chosen
 * one.
 */
#include "plugin/editors/ParameterSelector.h"

#include "core/Format.h"
#include "gui/lists/StringListBoxWithTree.h"

int OxSelectParameter(OxAudioPlugin& plugin, int current, OxControl& owner)
{
    OxStringListBoxWithTreeWindow window("ParameterSelector", OxTranslate("Select parameter"),
                                         OxTranslate("Global"));
    window.SetHelp(OxTranslate("<name>Parameters</name> stand in the folder of the part that they belong to. "
                               "A double-click chooses one."));
    for (int i = 0; i < plugin.GetParameterCount(); i++) {
        OxStringList path;
        // An ID such as "Filter - Cutoff" becomes a path of two parts, and its entry carries the
        // index that is returned.
        plugin.GetParameterID(i).Split(" - ", path);
        window.AddEntry(path, i);
    }
    window.SelectValue(current);
    bool isChosen = window.RunModal(&owner) == OxModalValue::OK && window.HasSelection();
    return isChosen ? window.GetSelectedValue() : -1;
}
