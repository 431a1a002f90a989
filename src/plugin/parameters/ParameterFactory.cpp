/*
 * Builds host-facing groups from the table of an inner plug-in and adds them to the host-facing
 * plug-in. Plain descriptors come first, each giving one group or none, and then the special
 * objects, some of which give several. The extra sets follow and are marked as temporary. A group
 * gets its fields before it is handed to the plug-in.
 */
#include "plugin/parameters/ParameterFactory.h"

#include "core/Format.h"
#include "plugin/AudioPlugin.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/parameters/ParameterADSR.h"
#include "plugin/parameters/ParameterEnvelope.h"
#include "plugin/parameters/ParameterSignalGenerator.h"

#include <algorithm>

namespace {
// Walks the records of an inner plug-in and adds their groups to the host-facing one.
class Factory {
public:
    OxAudioPlugin& plugin;
    OxPlugin& innerPlugin;
    OxInnerParameters& innerParameters;
    OxPluginParameters** panelSlot;
    const OxString& idPrefix;
    bool temporary = false;
    OxString header = OxString(); // of the group that the records belong to

    void AddParameter(OxParameterInfo& info, bool isNew)
    {
        // Cleared before a new name is taken, since one record may both end a group and start the
        // next.
        if (info.Has(OxParameterInfo::GroupEnd))
            header.SetEmpty();
        bool isAutomatable = info.Has(OxParameterInfo::Automatable);
        if (isAutomatable && info.Kind == OxParameterInfo::GroupKind)
            header = info.Name;
        // Records that aren't new are still walked for their headers, because the extra records
        // that come later may belong to the last group. A new record without a parameter adds
        // null.
        if (isNew)
            innerParameters.groups.Add(isAutomatable && HasParameter(info) ? MakeParameter(info) : nullptr);
    }

    void AddSpecial(const OxSpecialParameterInfo& info)
    {
        // Kind alone decides what Object is cast to, so the two must agree.
        switch (info.Kind) {
        case OxSpecialParameterInfo::SignalGenerator:
        case OxSpecialParameterInfo::SignalGeneratorHarmonics:
            AddSignalGenerator(info);
            break;
        case OxSpecialParameterInfo::ADSR:
            AddObject(info, new ParameterADSR(*(OxADSR*)info.Object), info.Order);
            break;
        case OxSpecialParameterInfo::Envelope:
            AddObject(info, new ParameterEnvelope(*(OxEnvelope*)info.Object), info.Order);
            break;
        case OxSpecialParameterInfo::ReadyGroup: {
            auto* group = (OxAutomationAdapter*)info.Object;
            // Unlike the groups made here with new, this one exists already and stays with whoever
            // made it.
            group->owned = false;
            AddGroup(info, group, info.Order);
            break;
        }
        }
    }

private:
    static bool HasParameter(const OxParameterInfo& info)
    {
        switch (info.Kind) {
        case OxParameterInfo::None:
        case OxParameterInfo::TextKind:
            return false;
        case OxParameterInfo::FloatKind:
        case OxParameterInfo::IntegerKind:
        case OxParameterInfo::EnumerationKind:
        case OxParameterInfo::SwitchKind:
            return true;
        case OxParameterInfo::GroupKind:
            // A group without a switch is a mere heading; AddParameter has still taken its name
            // for the records after it.
            return info.Group.Enable != nullptr;
        }
        OxThrow(OxException::General, "Invalid plugin parameter type.");
    }

    ParameterBase* MakeParameter(OxParameterInfo& info)
    {
        auto* group = new ParameterBase;
        // The index is the length of the list before this group is in it, so AddParameter may
        // append the returned pointer only afterwards.
        group->Attach(&plugin, &innerPlugin, panelSlot, info, innerParameters.groups.GetCount(), header);
        group->idPrefix = idPrefix;
        group->temporary = temporary;
        plugin.AddAutomationAdapter(group);
        // OxReportEdit finds the host parameter of an edited descriptor through this pointer.
        info.CustomParameter = group;
        return group;
    }

    void AddSignalGenerator(const OxSpecialParameterInfo& info)
    {
        using Numbers = OxSignalGeneratorNumbers;
        // An order of 20 leaves the main numbers at 20 and moves the others to 78, while an order
        // of 90 holds for all of them.
        constexpr int DetailOrder = 78; // behind what users automate more often
        auto add = [&](const Numbers& numbers, int order) {
            AddObject(info, new ParameterSignalGenerator(*(OxSignalGenerator*)info.Object, numbers), order);
        };
        add(Numbers::Main, info.Order);
        for (const Numbers* numbers : {&Numbers::StepSequencer, &Numbers::StepSequencerTypes,
                                       &Numbers::Transformations, &Numbers::ShapeHarmonics})
            add(*numbers, std::max(info.Order, DetailOrder));
        if (info.Kind == OxSpecialParameterInfo::SignalGeneratorHarmonics)
            add(Numbers::Harmonics, std::max(info.Order, DetailOrder));
    }

    // Adds what only the groups of special objects have, then leaves the common fields to
    // AddGroup, which also hands the group over. A ready group skips this step and keeps its own
    // values.
    void AddObject(const OxSpecialParameterInfo& info, ParameterSpecialMainBase* group, int order)
    {
        group->innerPlugin = &innerPlugin;
        group->editorSlot = info.EditorSlot;
        group->objectName = info.Name;
        AddGroup(info, group, order);
    }

    void AddGroup(const OxSpecialParameterInfo& info, OxAutomationAdapter* group, int order)
    {
        group->plugin = &plugin;
        group->idPrefix = idPrefix;
        group->groupName = info.GetGroupName();
        group->order = order;
        group->temporary = temporary;
        plugin.AddAutomationAdapter(group);
    }
};
} // namespace

void CreateParameters(OxAudioPlugin& plugin, OxPluginHost& host, OxPlugin& innerPlugin,
                      OxInnerParameters& innerParameters, OxPluginParameters** panelSlot,
                      const OxString& idPrefix)
{
    innerPlugin.lockRef = &plugin.GetStateLock();
    OxPluginParameterTable& table = *host.parameterTable;
    // Read before the list is changed below, as the permanent groups are made only if it was empty
    // at the start.
    bool isFirst = innerParameters.groups.IsEmpty();
    innerParameters.groups.SetCount(table.DescriptorCount);

    Factory factory{plugin, innerPlugin, innerParameters, panelSlot, idPrefix};
    for (int i = 0; i < table.DescriptorCount; i++)
        factory.AddParameter(table.Descriptors[i], isFirst);
    // These belong to the permanent part, so a later call passes over them, unlike the extra ones
    // below.
    for (int i = 0; isFirst && i < table.SpecialCount; i++)
        factory.AddSpecial(table.Specials[i]);
    if (!(table.Flags & OxPluginParameterTable::HasExtraSets))
        return;
    // Holds for everything the factory makes from here on, plain and special alike. These records
    // count as new at each call, so the earlier temporary groups must be gone by then.
    factory.temporary = true;
    for (OxParameterInfo* info : table.ExtraDescriptors)
        factory.AddParameter(*info, true);
    for (const OxSpecialParameterInfo* info : table.ExtraSpecials)
        factory.AddSpecial(*info);
}

// Works like MakeParameter but without an inner plug-in or a panel: the caller gives the order,
// and the group enters no inner list. The descriptor must be one that has no other host parameter,
// as CustomParameter holds just one.
ParameterBaseCustom* CreateCustomParameter(OxAudioPlugin& plugin, OxParameterInfo& info,
                                           const OxString& idPrefix, int order)
{
    auto* group = new ParameterBaseCustom;
    group->Attach(&plugin, info);
    group->idPrefix = idPrefix;
    group->order = order;
    plugin.AddAutomationAdapter(group);
    info.CustomParameter = group;
    return group;
}
