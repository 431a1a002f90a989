/*
 * Makes a value object from the "type" attribute of an element. CreateValue finds the type in a
 * table, calls its creation function, which sets a start value and usually a range, and then has
 * the value read the rest of its definition from the same element.
 */
#include "core/XMLItem.h"
#include "gui/loader/XmlLoader.h"
#include "values/Locale.h"
#include "values/UnitValues.h"
#include "values/ValueEnum.h"
#include "values/ValueStep.h"

namespace {
// The arguments are declared auto, so whole numbers and fractions can be mixed in one row: "pitch"
// starts at 1 and runs from 0.25 to 4.
template <class T, auto Initial, auto Minimum, auto Maximum>
OxValue* Number()
{
    return new T(Initial, Minimum, Maximum);
}

template <class E>
OxValue* Enum()
{
    return new OxValueEnum<E>;
}

// Has a function of its own because two steps are set after construction, which Number cannot do.
// With a range of 0 to 1, inc is a thousandth of it and maxInc a hundredth.
OxValue* TimeMS()
{
    auto* value = new OxValueTimeMS(1, 0, 1);
    value->inc = 0.001f;
    value->maxInc = 0.01f;
    return value;
}

// Base 10 logarithms of 20 and 20000, the limits of "frequency". On this scale the start value 2
// of "frequencylog" corresponds to 100.
constexpr double Log20 = 1.3010299956639813, Log20000 = 4.301029995663981;

// Searched from the top without regard to case. "int" and "int32" are two names for the same kind
// of value.
const struct {
    const char* type;
    OxValue* (*create)();
} Types[] = {
    {"int", Number<OxValueNumber<int32_t>, 0, 0, 100>},
    {"int32", Number<OxValueNumber<int32_t>, 0, 0, 100>},
    {"int64", Number<OxValueNumber<int64_t>, 0, 0, 100>},
    {"int16", Number<OxValueNumber<int16_t>, 0, 0, 100>},
    {"float", Number<OxValueNumber<float>, 0, 0, 100>},
    {"double", Number<OxValueNumber<double>, 0, 0, 100>},
    {"stepdouble", []() -> OxValue* { return new OxValueStepDouble; }},
    {"percents", Number<OxValuePercents, 0, 0, 1>},
    {"signalgeneratorshape", Number<OxValueSignalGeneratorShape, 5, 0, 15>},
    {"frequency", Number<OxValueFrequency, 1000, 20, 20000>},
    {"frequencylog", Number<OxValueFrequencyLog, 2, Log20, Log20000>},
    {"frequencylinear", Number<OxValueFrequencyLinear, 1000, 20, 20000>},
    {"volume", Number<OxValueVolume, 1, 0, 1>},
    {"panorama", Number<OxValuePan, 0, -1, 1>},
    {"pitch", Number<OxValuePitch, 1, 0.25, 4>},
    {"timems", TimeMS},
    {"stdicon", Enum<OxStdIcon>},
    {"stdbitmap", Enum<OxStdBitmap>},
    {"stdcursor", Enum<OxStdCursor>},
    {"stdfont", Enum<OxStdFont>},
    {"stdcolor", Enum<OxStdColor>},
    {"horizontalobjectlayout", Enum<OxHorizontalObjectLayout>},
    {"verticalobjectlayout", Enum<OxVerticalObjectLayout>},
    {"language", Enum<OxLocale::Language>},
    {"country", Enum<OxLocale::Country>},
    {"threadpriority", Enum<OxThreadPriority>},
    {"controltype", Enum<OxControlType>},
    {"captiontype", Enum<OxCaptionType>},
    {"modalvalue", Enum<OxModalValue>},
    {"checkboxstate", Enum<OxCheckBoxState>},
};
} // namespace

OxValue* OxControl::OxXmlLoader::CreateValue(OxXMLItem& element)
{
    OxString name = element.GetRequiredAttribute("type");
    for (const auto& type : Types) {
        if (!name.EqualsNoCase(type.type))
            continue;
        // The start value and limits from the table are in place before the definition is read.
        OxValue* value = type.create();
        value->LoadDefinition(element);
        return value;
    }
    return nullptr;
}
