/*
 * Checks the value objects that stand between a variable and its display: they limit it, step it,
 * map it to positions from 0 to 1, and turn it into text or XML attributes and back. The plain
 * numbers come first, then those with units, grids, bent scales, enums and lists. A value works
 * either on a number of its own or on a variable of its owner, whose address it gets; in both
 * cases the tests look at the number after each change.
 */
#include "values/UnitValues.h"
#include "values/ValueEnum.h"
#include "values/ValueList.h"
#include "values/ValueScale.h"
#include "values/ValueStep.h"

#include <gtest/gtest.h>

using Double = OxValueNumber<double>;
using Int = OxValueNumber<int>;

TEST(ValueNumber, EditsTheOwnersVariableWithinLimits)
{
    double variable = 3;
    // The constructor limits the variable itself, and the resulting 1 is also the default that
    // SetDefault brings back below.
    Double value(&variable, 0, 1);
    EXPECT_EQ(variable, 1);
    // The owner may write its variable directly: the next step starts from this 0.5 and adds
    // 0.008.
    variable = 0.5;
    EXPECT_TRUE(value.Step(1, 3));
    EXPECT_DOUBLE_EQ(variable, 0.508);
    EXPECT_TRUE(value.Step(-1, 9)); // the largest step is 0.01
    EXPECT_DOUBLE_EQ(variable, 0.498);
    EXPECT_TRUE(value.SetNormalized(2));
    EXPECT_EQ(variable, 1);
    EXPECT_FALSE(value.Step(1, 0));

    value.format = "{0} dB";
    EXPECT_TRUE(value.SetFromDisplayText("0.25 dB"));
    EXPECT_TRUE(value.GetDisplayText() == "0.2500 dB");
    // Only formats the position; the variable keeps its 0.25, as the next check shows.
    EXPECT_TRUE(value.GetTextFrom01(0.5) == "0.5000 dB");
    EXPECT_EQ(variable, 0.25);
    EXPECT_TRUE(value.SetDefault());
    EXPECT_EQ(variable, 1);
}

TEST(ValueNumber, IntegersHavePositions)
{
    Int value(0, 0, 3);
    EXPECT_EQ(value.GetStepCount(), 4);
    // Half of the way from 0 to 3 is 1.5, which rounds up to 2.
    EXPECT_TRUE(value.SetNormalized(0.5));
    EXPECT_EQ(value.GetIndex(), 2);
    EXPECT_FALSE(value.ParseText("two"));
    EXPECT_EQ(value.binding.Get(), 2);

    Int wide(50, 0, 100);
    // Three small notches must still move an integer by a whole 1. INT32_MIN has no positive
    // counterpart in 32 bits, so negating it would overflow; it has to end at the minimum.
    const struct {
        int notches, result;
    } cases[] = {{3, 51}, {8, 52}, {-8, 48}, {0, 50}, {INT32_MIN, 0}};
    for (const auto& c : cases) {
        wide.binding.Set(50);
        wide.StepSmall(c.notches);
        EXPECT_EQ(wide.binding.Get(), c.result) << c.notches;
    }
}

TEST(ValueNumber, KeepsToItsTypeAtTheExtremes)
{
    OxValueNumber<int64_t> value(0, INT64_MIN, INT64_MAX);
    // As a double, INT64_MAX becomes 2^63, which int64_t can't hold, so a plain conversion back
    // would overflow. NaN isn't above 0 and therefore expects the minimum; coming last, it leaves
    // room for the step up after the loop.
    for (double position : {1e300, -1e300, std::nan("")}) {
        value.SetNormalized(position);
        EXPECT_EQ(value.binding.Get(), position > 0 ? INT64_MAX : INT64_MIN);
    }
    EXPECT_TRUE(value.Step(INT32_MAX, 2000));
    EXPECT_EQ(value.GetStepCount(), INT32_MAX);
}

template <class Value, class T>
static void ExpectStored(T number, const char* text)
{
    // The number given here is also the default, to which the empty item resets the value. The 7
    // set before each Load makes a Load that does nothing fail.
    Value value(number, 0, 100);
    OxXMLItem item;
    value.Store(item);
    EXPECT_TRUE(item.GetAttribute("value") == text) << text;
    value.binding.Set(7);
    value.Load(item);
    EXPECT_EQ(value.binding.Get(), number);

    OxXMLItem empty;
    value.binding.Set(7);
    value.Load(empty); // resets it
    EXPECT_EQ(value.binding.Get(), number);
}

TEST(ValueNumber, StoresItselfAsOneAttribute)
{
    ExpectStored<Double>(0.1, "0.1");
    ExpectStored<OxValueNumber<float>>(0.5f, "0.5");
    ExpectStored<Int>(42, "42");

    Int value(5, 0, 10);
    OxXMLItem item;
    item.SetAttribute("value", "abc");
    value.Load(item);
    EXPECT_EQ(value.binding.Get(), 5);
}

TEST(ValueNumber, ReadsItsDefinition)
{
    OxXMLItem item;
    item.SetAttribute("id", "gain");
    item.SetAttribute("max", 5);
    item.SetAttribute("value", "2.5");
    item.SetAttribute("inc", 3);
    Double value;
    value.LoadDefinition(item);
    EXPECT_TRUE(value.key == "gain");
    EXPECT_EQ(value.maximum, 5);
    EXPECT_EQ(value.binding.Get(), 2.5);
    // There is no "default" attribute in the item, so "value" sets the default as well.
    EXPECT_EQ(value.defaultValue, 2.5);
    EXPECT_EQ(value.maxInc, 3);
}

TEST(Value, ConverterReplacesItsTexts)
{
    struct Names : OxObject {
        explicit Names(bool& deleted) : deleted(deleted) {}
        ~Names() override { deleted = true; }
        bool& deleted;
        const char* name = "one";
    };
    bool deleted = false;
    {
        // The value lives in an inner block so that its end can be observed: it owns the tag,
        // because of the true, and deletes it. The flag is declared outside since the destructor
        // of Names still writes to it.
        Double value(0.5, 0, 1);
        value.SetTag(new Names(deleted), true);
        value.textConverter = [](OxValue& value, const OxString& text, void* context) -> OxString {
            // An empty text asks for the text to show; any other was typed and has to be stored.
            // The 9 stored below ends as 1, the maximum.
            if (text.IsEmpty())
                return ((Names*)context)->name;
            ((Double&)value).binding.Set(9);
            return OxString();
        };
        EXPECT_TRUE(value.GetDisplayText() == "one");
        EXPECT_TRUE(value.SetFromDisplayText("nine"));
        EXPECT_EQ(value.binding.Get(), 1);
    }
    EXPECT_TRUE(deleted);
}

template <class Value>
static void ExpectUnit(double minimum, double maximum, const char* typed, double number, const char* shown)
{
    Value value(minimum, minimum, maximum);
    EXPECT_TRUE(value.ParseText(typed)) << typed;
    EXPECT_NEAR(value.binding.Get(), number, 1e-6) << typed;
    EXPECT_TRUE(value.FormatValue() == shown) << typed;
    // Going through the position and back catches a scale whose two directions don't match.
    EXPECT_TRUE(value.GetTextFrom01(value.GetNormalized()) == shown) << typed;
}

TEST(UnitValues, ReadAndShowTheirUnit)
{
    ExpectUnit<OxValuePercents>(0, 1, "12.5%", 0.125, "12.5%");
    ExpectUnit<OxValuePercentsF>(0, 1, "12.5%", 0.125, "12.5%");
    ExpectUnit<OxValueDegreesFrom01>(0, 1, "90", 0.25, "90\xB0 (25.0%)");
    ExpectUnit<OxValueFrequency>(20, 20000, "440 Hz", 440, "440 Hz");
    ExpectUnit<OxValueFrequencyLog>(1, 4, "1000 Hz", 3, "1000 Hz");
    ExpectUnit<OxValueVolume>(0, 1, "-6 dB", 0.501187, "-6.00 dB");
    ExpectUnit<OxValueTimeMS>(0, 1, "250 ms", 0.25, "250 ms");
    ExpectUnit<OxValuePan>(-1, 1, "50", 0.5, "50% right");
    ExpectUnit<OxValuePitch>(0.25, 4, "2", 2, "+2.00");
    ExpectUnit<OxValueSignalGeneratorShape>(0, 15, "5", 5, "Sine");

    OxValueMIDINote note(61, 0, 127);
    EXPECT_TRUE(note.FormatValue() == "C#5");
    // 127 is 10 * 12 + 7, the G of octave 10; 128 lies above the maximum and has no text.
    EXPECT_TRUE(note.GetTextForIndex(127) == "G10");
    EXPECT_TRUE(note.GetTextForIndex(128).IsEmpty());
}

TEST(UnitValues, FrequencyPositionsAreLogarithmic)
{
    // From 20 to 20000 there are three decades, so 200 lies at 1/3 and 2000 at 2/3. A small step
    // adds 0.001 to the position, not to the frequency.
    OxValueFrequency value(200, 20, 20000);
    EXPECT_NEAR(value.GetNormalized(), 1 / 3.0, 1e-12);
    EXPECT_TRUE(value.SetNormalized(2 / 3.0));
    EXPECT_NEAR(value.binding.Get(), 2000, 1e-9);
    value.StepSmall(1);
    EXPECT_NEAR(value.GetNormalized(), 2 / 3.0 + 0.001, 1e-12);
    EXPECT_EQ(OxValueFrequency(1, 1, 50).maxInc, 4.9);
}

TEST(ValueStep, StaysOnItsGridOrAtALimit)
{
    // Positions go to the nearest multiple of the step, halves upwards: 1 / 0.3 is 3.33, which
    // gives 3 * 0.3 = 0.9. With 0.4 the nearest multiple is 1.2, beyond the maximum, so the limit
    // 1 holds although it is off the grid.
    const struct {
        double step, position, result;
    } cases[] = {{0.25, 0.37, 0.25}, {0.25, 0.375, 0.5}, {0.3, 1, 0.9}, {0.7, 1, 0.7}, {0.4, 1.1, 1}};
    for (const auto& c : cases) {
        OxValueStepDouble value(0, c.step, 0, 1);
        value.SetNormalized(c.position);
        EXPECT_DOUBLE_EQ(value.binding.Get(), c.result) << c.step;
    }
    OxValueStepDouble zoom(1, 0.1, 0.8, 2);
    EXPECT_TRUE(zoom.StepSmall(10));
    EXPECT_DOUBLE_EQ(zoom.binding.Get(), 1.1);
}

TEST(ValueScale, BendsPositions)
{
    double variable = 0.25;
    OxValueScaleSqr square(new Double(&variable, 0, 1));
    EXPECT_DOUBLE_EQ(square.GetNormalized(), 0.5);
    // Steps are taken on the bent position: 0.5 becomes 0.501, and its square is stored.
    square.StepSmall(1);
    EXPECT_DOUBLE_EQ(variable, 0.501 * 0.501);

    Double inner(1, 0, 16);
    // The false keeps the scale from deleting inner, which is a local variable. The fourth root of
    // 1/16 gives the position 0.5.
    OxValueScalePower<4> fourth(&inner, false);
    EXPECT_DOUBLE_EQ(fourth.GetNormalized(), 0.5);
    EXPECT_TRUE(fourth.GetTextFrom01(1) == "16.0000");
}

TEST(ValueEnum, IsSavedByIdentifier)
{
    // An index past the end is limited to the last one at once, so the step up below changes
    // nothing.
    int mode = 7;
    OxValueEnum<OxRangeMode> value(&mode);
    EXPECT_EQ(mode, OxRangeMode::Interval);
    EXPECT_FALSE(value.Step(10, 0));
    value.SetNormalized(0.5);
    OxXMLItem item;
    value.Store(item);
    EXPECT_TRUE(item.GetAttribute("value") == "Up only");

    item.SetAttribute("value", "down ONLY");
    value.Load(item);
    EXPECT_EQ(mode, OxRangeMode::DownOnly);
    EXPECT_TRUE(value.SetValueText("sideways"));
    EXPECT_EQ(mode, OxRangeMode::UpAndDown);
    value.SetDefault();
    EXPECT_EQ(mode, OxRangeMode::Interval);

    // The item still holds "down ONLY" as its value; the two attributes set the current and the
    // default index separately.
    item.SetAttribute("default", "Full range");
    value.LoadDefinition(item);
    EXPECT_EQ(mode, OxRangeMode::DownOnly);
    EXPECT_EQ(value.defaultIndex, OxRangeMode::FullRange);
}

TEST(ValueList, SelectsOneOfItsTexts)
{
    static const char* const names[] = {"All", "1", "2"};
    OxValueList value(0, names, 3);
    EXPECT_TRUE(value.SetValueText("2"));
    EXPECT_FALSE(value.SetValueText("17")); // stays
    EXPECT_TRUE(value.GetValueText() == "2");
    EXPECT_TRUE(value.GetTextFrom01(0.5) == "1");
    EXPECT_FALSE(value.Step(1, 0));

    // An empty list has no valid index, so the 4 becomes 0, and no position changes it.
    OxStringList none;
    OxValueList empty(4, none);
    EXPECT_EQ(empty.binding.Get(), 0);
    EXPECT_TRUE(empty.FormatValue().IsEmpty());
    EXPECT_FALSE(empty.SetNormalized(1));
}
