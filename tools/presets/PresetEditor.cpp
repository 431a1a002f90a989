/*
 * Drives a real plug-in object by the names and texts it shows itself. Set sends a line to one of
 * three places: an assignment with an arrow goes to AddTarget, a setting that isn't a parameter to
 * SetSpecial, and the rest to the plug-in's parameters. Texts of parameter values become positions
 * through GetPosition, which refuses what the plug-in wouldn't show in the same words. Changes
 * pile up in the plug-in until Start loads the settings taken at construction, so a preset has to
 * be stored before the next Start.
 */
#include "PresetEditor.h"

#include "effect/ZarvexAudioEffectPlugin.h"
#include "hosts/Product.h"

#include <vector>

namespace {

OxString Make(const std::string& text)
{
    return OxString::FromUTF8(text.data(), (int)text.size());
}

std::string Make(const OxString& text)
{
    return text.ToUTF8().GetChars();
}

// Text without the separator comes back as one part, and empty text as one empty part, so the
// result has at least one element.
std::vector<std::string> Split(const std::string& text, const std::string& separator)
{
    std::vector<std::string> parts;
    for (size_t start = 0;;) {
        size_t end = text.find(separator, start);
        // In the last part end is npos; the length is then too great and substr stops at the end
        // of the text.
        parts.push_back(text.substr(start, end - start));
        if (end == std::string::npos)
            return parts;
        start = end + separator.size();
    }
}

template <class Enumeration>
int ParseEnum(const std::string& text)
{
    int value = 0;
    if (!Enumeration::TryParse(Make(text), value))
        throw std::runtime_error("There is no " + text);
    return value;
}

bool ParseSwitch(const std::string& text)
{
    if (text != "On" && text != "Off")
        throw std::runtime_error("Neither On nor Off: " + text);
    return text == "On";
}

// "LFO 2 - Mode" is "Mode" of the second one. 0 when the name starts otherwise.
int TakeNumber(std::string& name, const std::string& prefix, int count)
{
    // For "LFO 2 - Mode" and the prefix "LFO " the digit is at 4, and 8 characters go, which
    // leaves "Mode". The name is unchanged when 0 is returned, so the caller can try another
    // prefix.
    size_t digit = prefix.size();
    if (!name.starts_with(prefix) || name.size() <= digit)
        return 0;
    // One digit is read, so numbers run from 1 to 9 at most, whatever count is.
    int number = name[digit] - '0';
    if (number < 1 || number > count)
        return 0;
    // A bare owner such as "LFO 1" is shorter than digit + 4 and becomes empty.
    name.erase(0, std::min(name.size(), digit + 4));
    return number;
}

template <class Owner, class Parameter = typename Owner::Target>
Parameter& AddTarget(Owner& owner)
{
    // While nothing is assigned, the target that the owner already has is used; a new one is added
    // after that. The list must therefore hold at least one target from the start.
    if (owner.HasAssignedTarget())
        owner.AddTarget(new Parameter);
    Parameter& target = *owner.Targets[owner.Targets.GetCount() - 1];
    target.ParameterEnabled = true;
    return target;
}

} // namespace

PresetEditor::PresetEditor() : plugin(dynamic_cast<Plugin*>(CreatePluginObject()))
{
    // Taken before anything is set, as this is what Start returns to.
    Store(untouched);
}

void PresetEditor::Start()
{
    OxXMLItem settings;
    // A copy is loaded, so that nothing done to the item while loading can change what later
    // presets start from.
    settings.CopyFrom(untouched);
    plugin->LoadPresetElement(settings, nullptr);
}

void PresetEditor::Store(OxXMLItem& preset)
{
    plugin->StorePresetElement(preset, 0, nullptr, true);
}

void PresetEditor::StoreModulator(OxXMLItem& preset)
{
    plugin->Modulators[0].StorePresetElement(preset, 0, nullptr, true);
}

void PresetEditor::StoreFilter(OxXMLItem& preset)
{
    plugin->GetEffect()->StoreParameterGroup(ZarvexAudioEffectPlugin::FirstFilter, preset);
}

void PresetEditor::StoreShape(OxXMLItem& preset)
{
    plugin->Modulators[0].Generator.StorePresetElement(preset, 0, nullptr, true);
}

void PresetEditor::Set(const std::string& name, const std::string& value)
{
    // Looked for first, because the part after the arrow is itself the name of a parameter. "LFO 1
    // -> Gain" gives the owner "LFO 1" and the parameter "Gain".
    if (size_t arrow = name.find(" -> "); arrow != std::string::npos)
        return AddTarget(name.substr(0, arrow), name.substr(arrow + 4), value);
    // False means that the name isn't one of the special ones; it is then looked up as a
    // parameter, which throws if there is none.
    if (SetSpecial(name, value))
        return;
    int parameter = FindParameter(name);
    plugin->SetParameter(parameter, GetPosition(parameter, value), true);
}

int PresetEditor::FindParameter(const std::string& name)
{
    int parameter = plugin->FindParameterIndexByID(Make(name));
    // The ID is compared with the name once more, so a lookup that is looser than an exact match
    // can't let another spelling through.
    if (parameter < 0 || Make(plugin->GetParameterID(parameter)) != name)
        throw std::runtime_error("There is no parameter " + name);
    return parameter;
}

double PresetEditor::GetPosition(int parameter, const std::string& value)
{
    double position = plugin->ParseParameterValueName(parameter, Make(value));
    // The position is turned back into text and must give the same words. A value that was
    // rounded, limited or misread while parsing is an error here and not a slightly different
    // preset.
    if (Make(plugin->GetParameterValueNameFrom01(parameter, position)) != value)
        throw std::runtime_error("The plug-in never shows " + value);
    return position;
}

bool PresetEditor::SetSpecial(const std::string& fullName, const std::string& value)
{
    // A copy, because TakeNumber cuts off the beginning.
    std::string name = fullName;
    if (int number = TakeNumber(name, "LFO ", OxLFOsPresetBase::Count)) {
        OxLFO& modulator = plugin->Modulators[number - 1];
        if (name == "Mode")
            modulator.Mode = ParseEnum<OxLFOMode>(value);
        else if (name == "Synchronization")
            modulator.HostSync.Enabled = ParseSwitch(value);
        else if (name == "Ten times faster")
            modulator.HiSpeed = ParseSwitch(value);
        else if (name == "Envelope - Trigger")
            modulator.Envelope.EnvelopeMode = ParseEnum<OxLFOEnvelopeMode>(value);
        else
            return false;
        return true;
    }
    if (int number = TakeNumber(name, "MultiParameter ", OxMultiParameter::Count); number && name == "Name") {
        plugin->MultiParameters[number - 1].Name = Make(value);
        return true;
    }
    if (int number = TakeNumber(name, "Filter ", 2); number && name == "Follow MIDI") {
        // This setting is changed by way of a preset: the present state is stored, the element for
        // the filter is added, and all of it is loaded again. Storing first keeps what earlier
        // lines have set.
        OxXMLItem settings("preset");
        Store(settings);
        settings.AddSubItem("MIDIFollow" + OxString::FromInt64(number))
            .SetAttribute("Enabled", ParseSwitch(value));
        plugin->LoadPresetElement(settings, nullptr);
        return true;
    }
    return false;
}

void PresetEditor::AddTarget(const std::string& owner, const std::string& parameter,
                             const std::string& values)
{
    int index = FindParameter(parameter);
    // Bars divide the values of banks, dots the two ends of a range: "0.00 dB | 0.00 dB | 3.00 dB"
    // gives three positions.
    std::vector<std::string> texts = Split(values, " | ");
    bool usesBanks = texts.size() > 1;
    if (!usesBanks)
        texts = Split(values, " ... ");
    // Every value is converted before the owner is touched, so a wrong one adds no target.
    std::vector<double> positions;
    for (const std::string& text : texts)
        positions.push_back(GetPosition(index, text));
    if (positions.size() < 2)
        throw std::runtime_error("Two values are needed: " + values);

    auto aim = [&](OxLFOParameter& target) {
        target.AssignParameter(index, *plugin);
        target.ValueBackup = -1;
        target.RangeMode = OxRangeMode::Interval;
        // The range runs from the first value to the last. Their order isn't checked, so the first
        // may be the higher one and the movement then goes down.
        target.Value.Float.Value = positions.front();
        target.MaxValue.Float.Value = positions.back();
    };
    std::string name = owner;
    // An LFO with banks falls through. Its name is already empty by then, so no multiparameter is
    // found and the error below follows.
    if (int number = TakeNumber(name, "LFO ", OxLFOsPresetBase::Count); number && !usesBanks) {
        OxLFO& modulator = plugin->Modulators[number - 1];
        // An LFO that moves something has to be on, so the source needs no line for that.
        modulator.Enabled.Switch.Value = true;
        // The colons are needed: inside the class, the method of this name hides the function.
        return aim(::AddTarget(modulator));
    }
    int number = TakeNumber(name, "MultiParameter ", OxMultiParameter::Count);
    if (!number)
        throw std::runtime_error(owner + " moves no parameters like this.");
    OxMultiParameter& multiParameter = plugin->MultiParameters[number - 1];
    // A multiparameter that isn't in the mode of banks counts as having two values, the ends of
    // its range. After a first target with three banks, a line with two values is refused.
    int bankCount = multiParameter.Mode == OxMultiParameterMode::Banks ? multiParameter.BankCount.Get() : 2;
    if (multiParameter.HasAssignedTarget() && bankCount != (int)positions.size())
        throw std::runtime_error("All targets of a multiparameter need as many values.");
    auto& target = ::AddTarget(multiParameter);
    aim(target);
    if (usesBanks) {
        multiParameter.Mode = OxMultiParameterMode::Banks;
        multiParameter.BankCount = (int)positions.size();
        std::copy(positions.begin(), positions.end(), target.Banks);
    }
    // Comes last, when the new target has its range and banks.
    multiParameter.ApplyValue();
}
