/*
 * Picks the host class for a path and translates between what users type and a plug-in's
 * parameters. FindParameter turns a name, which may be cut, into a parameter, and ParseValue turns
 * a text into a value. Both explain in their exceptions what didn't fit.
 */
#include "host/Host.h"

#include "host/Vst2Host.h"
#include "host/Vst3Host.h"

#include <cctype>
#include <stdexcept>

namespace {

std::string Simplify(const std::string& text) // "Filter 1 - Frequency" -> "filter1frequency"
{
    std::string simple;
    // Bytes from 0x80 on are parts of UTF-8 characters and are kept, so that letters beyond ASCII
    // still count.
    for (unsigned char c : text)
        if (std::isalnum(c) || c >= 0x80)
            simple += char(std::tolower(c));
    return simple;
}

// The texts of a parameter, each once and in order.
std::vector<std::string> ListTexts(Host& host, const Parameter& parameter)
{
    constexpr int Steps = 2000;
    std::vector<std::string> texts;
    // Walks the range from 0 to 1 in steps of 1/2000. A text is compared with the last one only,
    // which is enough where equal texts lie side by side.
    for (int i = 0; i <= Steps; i++)
        if (std::string text = host.GetText(parameter.id, (double)i / Steps);
            texts.empty() || texts.back() != text)
            texts.push_back(std::move(text));
    return texts;
}

} // namespace

bool Host::IsVst3(const std::string& path)
{
    // A bundle is a folder, so its path may end with a slash: "Name.vst3/" counts, too.
    std::string_view end = path;
    while (end.ends_with('/'))
        end.remove_suffix(1);
    return end.ends_with(".vst3");
}

std::unique_ptr<Host> Host::Load(const std::string& path)
{
    if (IsVst3(path))
        return std::make_unique<Vst3Host>(path);
    return std::make_unique<Vst2Host>(path);
}

const Parameter* Host::FindParameter(const std::string& text) const
{
    const Parameter* found = nullptr;
    std::string wanted = Simplify(text);
    int matches = 0;
    for (const Parameter& parameter : parameters) {
        std::string candidate = Simplify(parameter.name);
        // An exact match wins even after partial ones: "Type" finds "Type" although "Type 2"
        // contains it as well.
        if (candidate == wanted)
            return &parameter;
        if (candidate.find(wanted) == std::string::npos)
            continue;
        found = found ? found : &parameter;
        matches++;
    }
    if (matches < 2)
        return found;
    throw std::runtime_error('"' + text + "\" fits " + std::to_string(matches) +
                             " parameters, the first is \"" + found->name + "\".");
}

double ParseValue(Host& host, const Parameter& parameter, const std::string& text)
{
    if (std::optional<double> value = host.ParseText(parameter.id, text))
        return *value;
    constexpr size_t MostNames = 100;
    std::vector<std::string> texts = ListTexts(host, parameter);
    std::string message = '"' + text + "\" is no value of " + parameter.name + ". ";
    // Up to 100 texts are listed by name; with more, the first and the last have to do.
    if (texts.size() > MostNames)
        throw std::runtime_error(message + "It goes from " + texts.front() + " to " + texts.back() + ".");
    message += "It has these:";
    for (const std::string& name : texts)
        message += (&name == &texts.front() ? " " : ", ") + name;
    throw std::runtime_error(message);
}
