/*
 * Implements a limited number whose edits by text, step and position end in one bound variable.
 * ParseText and MoveBy go through MoveTo, while SetDefault and SetNormalized use Assign; the two
 * differ in what they report. Both write the variable first and then call the virtual Clamp, so a
 * derived class can adjust the number further. Load, LoadDefinition and SetValueText write the
 * variable directly and leave it unlimited.
 */
#include "values/ValueNumber.h"

#include "core/Rounding.h"
#include "core/TokenReader.h"
#include "values/Formatters.h"

#include <algorithm>

// Integers are computed in twice their width and cut to their range.
template <class T>
static T Narrow(__int128 number)
{
    using Limits = std::numeric_limits<T>;
    // Limiting comes before the cast: 40000 becomes 32767 for an int16_t, where the cast alone
    // would give -25536.
    return (T)std::clamp<__int128>(number, Limits::min(), Limits::max());
}

// The reader has a method for each type, so these overloads let ReadByFormat choose one by the
// type of its number.
static void Read(OxTokenReader& reader, double& number)
{
    reader.ReadDouble(number);
}
static void Read(OxTokenReader& reader, float& number)
{
    reader.ReadFloat(number);
}
static void Read(OxTokenReader& reader, int16_t& number)
{
    reader.ReadInt16(number);
}
static void Read(OxTokenReader& reader, int32_t& number)
{
    reader.ReadInt32(number);
}
static void Read(OxTokenReader& reader, int64_t& number)
{
    reader.ReadInt64(number);
}

template <class T>
static bool ReadByFormat(const OxString& format, const OxString& text, T& number)
{
    OxTokenReader reader(format, text);
    Read(reader, number);
    // Exactly one token counts as success, so the format is expected to hold one placeholder.
    return reader.GetTokenCount() == 1;
}

template <class T>
static T ToNumber(const OxString& text)
{
    if constexpr (std::integral<T>)
        return (T)text.ToInt64();
    else
        return (T)text.ToDouble();
}

// A missing attribute leaves number as it was, which lets callers keep an earlier value as the
// fallback.
template <class T>
static bool ReadAttribute(OxXMLItem& item, const char* name, T& number)
{
    const OxString* text = item.FindAttribute(name);
    if (text)
        number = ToNumber<T>(*text);
    return text;
}

template <class T, bool NormalizedStep>
OxValueNumber<T, NormalizedStep>::OxValueNumber(const OxValueBinding<T>& newBinding, T minimum, T maximum)
    : binding(newBinding), minimum(minimum), maximum(maximum), defaultValue(binding.Get())
{
    // Virtual calls don't reach a derived class during construction, so the class is named to make
    // plain which Clamp runs.
    OxValueNumber::Clamp();
    // For a variable of its own the default keeps the number from before limiting; otherwise it
    // takes the limited one.
    if (!binding.IsOwn())
        defaultValue = binding.Get();
    // Subtracting as doubles keeps the range of wide integers from overflowing. A range of 0 to
    // 100 gives a step of about 0.1 for a double, but 0 for an integer, which the next test raises
    // to 1. That test is negated so that it catches NaN too.
    inc = (T)(((double)maximum - (double)minimum) * 0.001);
    if (!(inc > 0))
        inc = 1;
    maxInc = 10 * inc;
}

template <class T, bool NormalizedStep>
void OxValueNumber<T, NormalizedStep>::SetSteps(T usualInc, T usualMaxInc)
{
    // With a usual step of 0.1, a range of 0 to 5 has a hundredth of 0.05, so the steps become
    // 0.05 and 0.5. For 0 to 100 the hundredth is 1 and the usual steps stay.
    T hundredth = (T)((maximum - minimum) * 0.01);
    inc = hundredth < usualInc ? hundredth : usualInc;
    maxInc = hundredth < usualInc ? 10 * hundredth : usualMaxInc;
}

template <class T, bool NormalizedStep>
OxString OxValueNumber<T, NormalizedStep>::GetValueText() const
{
    if constexpr (std::integral<T>)
        return OxString::FromInt64(binding.Get());
    else
        return OxString::FromDouble(binding.Get(), 6);
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::SetValueText(const OxString& text)
{
    T before = binding.Get();
    binding.Set(ToNumber<T>(text));
    return binding.Get() != before;
}

template <class T, bool NormalizedStep>
void OxValueNumber<T, NormalizedStep>::Load(OxXMLItem& item)
{
    // A missing attribute restores the default, whereas a text that can't be read leaves the
    // variable alone.
    const OxString* text = item.FindAttribute(key);
    if (!text) {
        SetDefault();
        return;
    }
    T number = binding.Get();
    if (ReadByFormat("{0}", *text, number))
        binding.Set(number);
}

template <class T, bool NormalizedStep>
void OxValueNumber<T, NormalizedStep>::LoadDefinition(OxXMLItem& item)
{
    OxValue::LoadDefinition(item);
    ReadAttribute(item, "min", minimum);
    ReadAttribute(item, "max", maximum);
    // The default fills the variable first so that a value attribute can replace it. With default
    // 5 and value 8 the variable starts at 8 and the default stays 5; with the value alone both
    // are 8.
    bool hasDefault = ReadAttribute(item, "default", defaultValue);
    if (hasDefault)
        binding.Set(defaultValue);
    if (T value; ReadAttribute(item, "value", value)) {
        binding.Set(value);
        if (!hasDefault)
            defaultValue = value;
    }
    ReadAttribute(item, "inc", inc);
    // Without maxinc the largest step grows just as far as needed: an inc of 20 lifts a maxInc of
    // 10 to 20.
    if (!ReadAttribute(item, "maxinc", maxInc))
        maxInc = std::max(maxInc, inc);
    if (const OxString* text = item.FindAttribute("format"))
        format = *text;
}

template <class T, bool NormalizedStep>
const OxCharFilter::Interface& OxValueNumber<T, NormalizedStep>::GetCharFilter() const
{
    return std::integral<T> ? OxCharFilter::IntegerFilter : OxCharFilter::FloatFilter;
}

template <class T, bool NormalizedStep>
OxString OxValueNumber<T, NormalizedStep>::FormatNumber(T number) const
{
    return OxFormat(format).Arg(number);
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::ReadNumber(const OxString& text, T& number) const
{
    // A format such as "{0} dB" begins with the number and leaves the text to the free
    // ParseNumber. One such as "x{0}" has leading characters that the reader must match first.
    if (!format.StartsWith("{")) // so does the text
        return ReadByFormat(format, text, number);
    return Take(::ParseNumber(text), number);
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::Take(double typed, T& number)
{
    // NaN counts as no number, so number keeps its old content.
    if (std::isnan(typed))
        return false;
    if constexpr (std::integral<T>)
        number = OxSaturate<T>(typed);
    else
        number = (T)typed;
    return true;
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::ParseText(const OxString& text)
{
    T number = binding.Get();
    return ReadNumber(text, number) && MoveTo(number);
}

template <class T, bool NormalizedStep>
void OxValueNumber<T, NormalizedStep>::Clamp()
{
    // The minimum comes last and therefore wins if the limits are crossed: with a minimum of 10
    // and a maximum of 5, 7 becomes 5 and then 10.
    if (binding.Get() > maximum)
        binding.Set(maximum);
    if (binding.Get() < minimum)
        binding.Set(minimum);
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::Assign(T number)
{
    // Compared before limiting: with the variable at its maximum of 100, a 150 gives true here,
    // but false in MoveTo.
    bool differs = number != binding.Get();
    binding.Set(number);
    Clamp();
    return differs;
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::MoveTo(T number)
{
    T before = binding.Get();
    binding.Set(number);
    Clamp();
    return binding.Get() != before;
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::MoveBy(int count, T step)
{
    // For an int16_t at 30000, 10 steps of 1000 make 40000, which Narrow cuts to 32767 before
    // MoveTo applies the limits.
    if constexpr (std::integral<T>)
        return MoveTo(Narrow<T>((__int128)count * step + binding.Get()));
    else
        return MoveTo(binding.Get() + count * step);
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::Step(int count, int speed)
{
    // The speed is an exponent of 2: with inc 2 and maxInc 20, speed 3 makes steps of 16, and
    // speed 4 would make 32, which is cut to 20.
    double factor = std::exp2(speed);
    T step;
    if constexpr (std::integral<T>)
        step = Narrow<T>((__int128)inc * OxSaturate<int64_t>(factor));
    else
        step = (T)(inc * factor);
    return MoveBy(count, std::min(step, maxInc));
}

template <class T, bool NormalizedStep>
bool OxValueNumber<T, NormalizedStep>::StepSmall(int count)
{
    if constexpr (NormalizedStep)
        return StepPosition(count);
    // Integers move by a quarter of the count, but by at least one: 10 becomes 2 and -3 becomes
    // -1, while 0 stays 0.
    if (std::integral<T> && count)
        count = count > 0 ? std::max(count / 4, 1) : std::min(count / 4, -1);
    return MoveBy(count, inc);
}

template <class T, bool NormalizedStep>
double OxValueNumber<T, NormalizedStep>::GetNormalized() const
{
    // Equal limits would divide by 0.
    if (minimum == maximum)
        return 0;
    double low = (double)minimum;
    // The variable can lie outside its limits after Load or SetValueText, hence the clamp.
    return std::clamp(((double)binding.Get() - low) / ((double)maximum - low), 0.0, 1.0);
}

template <class T, bool NormalizedStep>
T OxValueNumber<T, NormalizedStep>::GetNumberAt(double position) const
{
    if constexpr (std::integral<T>) {
        // A NaN fails the comparison and becomes 0, so the conversion to an integer below gets a
        // number in range.
        position = position > 0 ? std::min(position, 1.0) : 0;
        // The minimum is added after rounding, so negative ranges round alike: in -10 to 0,
        // position 0.37 gives 3.7 + 0.5 = 4.2, cut to 4, and so -6.
        return Narrow<T>(minimum + (__int128)(((double)maximum - (double)minimum) * position + 0.5));
    } else {
        return (T)((maximum - minimum) * position) + minimum;
    }
}

template <class T, bool NormalizedStep>
int OxValueNumber<T, NormalizedStep>::GetStepCount() const
{
    // Both limits count, so 0 to 100 has 101 steps. A range too wide for an int gives the largest
    // int.
    if constexpr (std::integral<T>)
        return Narrow<int>((__int128)maximum - minimum + 1);
    else
        return 0;
}

template class OxValueNumber<double>;
template class OxValueNumber<double, true>;
template class OxValueNumber<float>;
template class OxValueNumber<int16_t>;
template class OxValueNumber<int32_t>;
template class OxValueNumber<int64_t>;
