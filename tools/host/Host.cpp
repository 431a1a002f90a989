#include "host/Host.h"

#include "host/Vst2Host.h"
#include "host/Vst3Host.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace {

std::string Simplify(const std::string& text) // "Filter 1 - Frequency" -> "filter1frequency"
{
    std::string simple;
    for (unsigned char c : text)
        if (std::isalnum(c) || c >= 0x80)
            simple += char(std::tolower(c));
    return simple;
}

double ParseNumber(const std::string& text) // "1.2 kHz" -> 1200; NaN when there is none
{
    size_t start = text.find_first_of("0123456789");
    if (start == std::string::npos)
        return std::numeric_limits<double>::quiet_NaN();
    if (start > 0 && text[start - 1] == '.')
        start--;
    if (start > 0 && text[start - 1] == '-')
        start--;
    double number = 0;
    const char* end = std::from_chars(text.data() + start, text.data() + text.size(), number).ptr;
    while (*end == ' ')
        end++;
    return *end == 'k' ? number * 1000 : number;
}

} // namespace

bool Host::IsVst3(const std::string& path)
{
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

const Parameter& Host::FindParameter(const std::string& text) const
{
    const Parameter* found = nullptr;
    const std::string wanted = Simplify(text);
    int matches = 0;
    for (const Parameter& parameter : parameters) {
        const std::string candidate = Simplify(parameter.name);
        if (candidate == wanted)
            return parameter;
        if (candidate.find(wanted) == std::string::npos)
            continue;
        found = found ? found : &parameter;
        matches++;
    }
    if (matches == 1)
        return *found;
    if (!found)
        throw std::runtime_error("No parameter is called \"" + text + "\"; --list shows them all.");
    throw std::runtime_error('"' + text + "\" fits " + std::to_string(matches) +
                             " parameters, the first is \"" + found->name + "\".");
}

double SearchValue(Host& host, uint32_t id, const std::string& text)
{
    constexpr int steps = 5000;
    const std::string wanted = Simplify(text);
    const double number = ParseNumber(text);
    const double before = host.GetValue(id);
    double best = before, bestDistance = std::numeric_limits<double>::infinity();
    bool exact = false;
    for (int i = 0; i <= steps && !exact; i++) {
        const double value = (double)i / steps;
        host.SetValue(id, value);
        const std::string shown = host.GetText(id);
        exact = Simplify(shown) == wanted && (std::isnan(number) || ParseNumber(shown) == number);
        const double distance = std::abs(ParseNumber(shown) - number);
        if (exact || distance < bestDistance) {
            best = value;
            bestDistance = distance;
        }
    }
    host.SetValue(id, before);
    if (!exact && std::isinf(bestDistance))
        throw std::runtime_error('"' + text + "\" is no value of this parameter.");
    return best;
}
