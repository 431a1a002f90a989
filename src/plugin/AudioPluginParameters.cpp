/*
 * Presents the parameters of many groups as one flat list with consecutive indices. Adding or
 * removing a group changes only the list of groups; the numbering must then be rebuilt before
 * indices are used again. A question about a parameter finds its group through a table, passes on
 * the local index, and gets a neutral answer if the index is out of range or the group throws.
 */
#include "core/Random.h"
#include "plugin/AudioPlugin.h"
#include "plugin/ParameterInterpolation.h"
#include "plugin/ParameterNames.h"
#include "plugin/parameters/ParameterInfo.h"

#include <algorithm>
#include <cmath>

// Groups

void OxAudioPlugin::AddAutomationAdapter(AutomationAdapter* group)
{
    // The new group's parameters can't be reached until UpdateParameterIndices has run.
    automationAdapters.Add(group);
}

void OxAudioPlugin::UpdateParameterIndices()
{
    // Stable, so groups of equal order keep the sequence in which they were added, and their
    // parameters keep their relative indices.
    if (sortGroups)
        std::stable_sort(
            automationAdapters.begin(), automationAdapters.end(),
            [](const AutomationAdapter* a, const AutomationAdapter* b) { return a->order < b->order; });
    parameterCount = visibleParameterCount = 0;
    groupsOfParameters.Resize(0);
    for (int i = 0; i < automationAdapters.GetCount(); i++) {
        AutomationAdapter* group = automationAdapters[i];
        // Groups with 3, 0 and 2 parameters start at 0, 3 and 3, and the table becomes 0, 0, 0, 2,
        // 2. Index 4 then belongs to group 2, with local index 4 - 3 = 1.
        group->firstIndex = parameterCount;
        groupsOfParameters.AppendRepeated(group->parameterCount, i);
        parameterCount += group->parameterCount;
        // Temporary groups get indices like the others but are left out of the visible count.
        visibleParameterCount += group->temporary ? 0 : group->parameterCount;
    }
    // Both depend on the numbering, so they are renewed after it is complete.
    parameterNames->Reset();
    interpolation->Rebuild(automationAdapters, parameterCount);
}

void OxAudioPlugin::RemoveAutomationAdapter(int position)
{
    // Detaching leaves the group alive; it is deleted here only if marked as owned. Table and
    // first indices are out of date until they are rebuilt.
    AutomationAdapter* group = automationAdapters.Detach(position);
    if (group->owned)
        delete group;
}

void OxAudioPlugin::DestroyTemporaryAutomationAdapters()
{
    OxGuard([this] {
        // Backwards, because a removal shifts the groups behind it.
        for (int i = automationAdapters.GetCount() - 1; i >= 0; i--)
            if (automationAdapters[i]->temporary)
                RemoveAutomationAdapter(i);
        UpdateParameterIndices(); // nothing may refer to them any longer
    });
}

void OxAudioPlugin::ClearAutomationAdapters()
{
    // Interpolation and names let go of the groups before any is deleted. With the count at 0,
    // FindParameterGroup returns null for any index, so the old table is no longer consulted.
    interpolation->Rebuild({}, 0);
    parameterNames->Reset();
    parameterCount = visibleParameterCount = 0;
    for (int i = automationAdapters.GetCount() - 1; i >= 0; i--)
        RemoveAutomationAdapter(i);
}

OxAudioPlugin::AutomationAdapter* OxAudioPlugin::FindParameterGroup(int index)
{
    if (index < 0 || index >= parameterCount)
        return nullptr;
    return automationAdapters[groupsOfParameters[index]];
}

// Parameters

namespace {
// Asks the group of a parameter, by its local index.
template <class Result, class Question>
Result AskGroup(OxAudioPlugin& plugin, int index, Result neutral, Question question)
{
    return OxGuard(neutral, [&] {
        OxAutomationAdapter* group = plugin.FindParameterGroup(index);
        return group ? question(*group, index - group->firstIndex) : neutral;
    });
}
} // namespace

void OxAudioPlugin::SetParameter(int index, double value, bool quiet)
{
    OxGuard([&] {
        AutomationAdapter* group = FindParameterGroup(index);
        // NaN and infinity are dropped without notice. Finite values go to the group unclamped,
        // even outside 0 to 1.
        if (!group || !std::isfinite(value))
            return;
        group->SetParameter(index - group->firstIndex, value, quiet);
        // Comes after the new value is in place, and is skipped if the group throws.
        interpolation->MarkChanged(index);
    });
}

void OxAudioPlugin::SetParameterIfChanged(int index, double value, bool quiet)
{
    // Compares with the clamped value: a parameter at 1.2 counts as 1, so setting 1 changes
    // nothing. A NaN fails the comparison and is ignored.
    if (std::fabs(GetHostValue(index) - value) > SameValue)
        SetParameter(index, value, quiet);
}

double OxAudioPlugin::GetParameter(int index)
{
    return AskGroup(*this, index, 0.0, [](AutomationAdapter& group, int i) { return group.GetParameter(i); });
}

double OxAudioPlugin::GetHostValue(int index)
{
    double value = GetParameter(index);
    // Groups may report values outside the range: 1.3 becomes 1 and -0.2 becomes 0. NaN is not
    // greater than 0, so it also gives 0.
    return value > 0 ? std::min(value, 1.0) : 0;
}

OxString OxAudioPlugin::GetParameterName(int index)
{
    return AskGroup(*this, index, OxString(),
                    [](AutomationAdapter& group, int i) { return group.GetParameterName(i); });
}

OxString OxAudioPlugin::GetParameterID(int index)
{
    return AskGroup(*this, index, OxString(), [](AutomationAdapter& group, int i) {
        // Joined from the group's prefix, the parameter's part and its name, so a change to any of
        // these changes the ID.
        return OxJoinNames(OxJoinNames(group.idPrefix, group.GetParameterIDPart(i)),
                           group.GetParameterName(i));
    });
}

OxString OxAudioPlugin::GetParameterValueName(int index)
{
    return AskGroup(*this, index, OxString(),
                    [](AutomationAdapter& group, int i) { return group.GetParameterValueName(i); });
}

OxString OxAudioPlugin::GetParameterValueNameFrom01(int index, double value)
{
    return AskGroup(*this, index, OxString(), [=](AutomationAdapter& group, int i) {
        return group.GetParameterValueNameFrom01(i, value);
    });
}

double OxAudioPlugin::ParseParameterValueName(int index, const OxString& text)
{
    // NaN can't be mistaken for a parsed 0, and SetParameter ignores it if it is passed on.
    return AskGroup(*this, index, (double)NAN,
                    [&](AutomationAdapter& group, int i) { return group.ParseParameterValueName(i, text); });
}

OxString OxAudioPlugin::GetParameterUnitsName(int index)
{
    return AskGroup(*this, index, OxString(),
                    [](AutomationAdapter& group, int i) { return group.GetParameterUnitsName(i); });
}

int OxAudioPlugin::GetParameterType(int index)
{
    return AskGroup(*this, index, (int)OxParameterInfo::FloatKind,
                    [](AutomationAdapter& group, int i) { return group.GetParameterType(i); });
}

double OxAudioPlugin::GetParameterDefaultValue(int index)
{
    return AskGroup(*this, index, 0.5,
                    [](AutomationAdapter& group, int i) { return group.GetParameterDefaultValue(i); });
}

bool OxAudioPlugin::IsParameterRandomizable(int index)
{
    // Answered by the group as a whole; the local index plays no part.
    return AskGroup(*this, index, false,
                    [](AutomationAdapter& group, int) { return group.IsRandomizable(); });
}

int OxAudioPlugin::PickRandomParameter(const OxStringList& excludedWords)
{
    OxList<int> candidates;
    for (int i = 0; i < parameterCount; i++) {
        // The group can't be null here, as i is below parameterCount.
        if (!IsParameterRandomizable(i) || !FindParameterGroup(i)->IsInUse())
            continue;
        OxString id = GetParameterID(i);
        bool excluded = false;
        for (const OxString& word : excludedWords)
            excluded = excluded || (!word.IsEmpty() && id.Find(word) >= 0);
        if (!excluded)
            candidates.Add(i);
    }
    // -1 means that nothing qualifies, and the test also keeps the remainder from dividing by 0.
    return candidates.IsEmpty() ? -1 : candidates[OxGetRandom().Next() % candidates.GetCount()];
}

int OxAudioPlugin::FindParameterIndexByID(const OxString& identifier)
{
    // The index belongs to the present numbering and must not be kept across
    // UpdateParameterIndices.
    return parameterNames->Find(*this, parameterCount, identifier);
}

int OxAudioPlugin::FindParameterIndexCompatible(const OxString& identifier, OxString* currentID)
{
    return parameterNames->FindCompatible(*this, parameterCount, identifier, currentID);
}
