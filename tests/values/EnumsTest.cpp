/*
 * Checks with GoogleTest how texts are turned back into enum indexes. One template walks a whole
 * enum and sends each identifier through Parse; the other tests cover texts that match nothing and
 * the lookup table of one enum.
 */
#include "values/Enums.h"
#include "values/Locale.h"

#include <gtest/gtest.h>

template <class E>
static void ExpectEachIdentifierToParse()
{
    // Two identifiers that differ only in letter case would fail here, since Parse can give just
    // one index for both.
    for (int value = 0; value < E::GetCount(); value++) {
        OxString identifier = OxEnumIdentifierFromIndex<E>(value);
        EXPECT_EQ(E::Parse(identifier), value) << E::Identifiers[value];
        EXPECT_EQ(E::Parse(identifier.ToUpper()), value) << E::Identifiers[value];
    }
}

TEST(Enums, FindEachIdentifierInAnyLetterCase)
{
    ExpectEachIdentifierToParse<OxRangeMode>();
    ExpectEachIdentifierToParse<OxNoteControllerMode>();
    ExpectEachIdentifierToParse<OxChannelMode>();
    ExpectEachIdentifierToParse<OxFilterType>();
    ExpectEachIdentifierToParse<OxSignalShape>();
    ExpectEachIdentifierToParse<OxStdIcon>();
    ExpectEachIdentifierToParse<OxAlignment>();
    ExpectEachIdentifierToParse<OxStdMetric>();
    ExpectEachIdentifierToParse<OxLocale::Language>();
    ExpectEachIdentifierToParse<OxLocale::Country>();
}

TEST(Enums, UnknownTextsGiveTheFirstValueOrAnError)
{
    int mode = OxAttackReleaseMode::Fast;
    EXPECT_FALSE(OxAttackReleaseMode::TryParse("Faster", mode));
    EXPECT_EQ(mode, OxAttackReleaseMode::Fast);
    EXPECT_EQ(OxAttackReleaseMode::Parse("Faster"), 0);
    EXPECT_EQ(OxCheckBoxState::Parse("o"), 0);
    EXPECT_EQ(OxFilterType::Parse("AllPass"), OxFilterType::Peak); // shown, never read

    EXPECT_EQ(OxBitmapFill::Parse(""), 0);
    // FAIL() records a failure and returns from the test, so a Parse that doesn't throw can't pass
    // unnoticed.
    try {
        OxBitmapFill::Parse("None");
        FAIL();
    } catch (const OxException& e) {
        EXPECT_TRUE(e.message == "Invalid OxBitmapFill identifier to parse (None).");
    }
}

TEST(Enums, IndexChainsCollidingIdentifiers)
{
    const OxEnumIdentifierTable& table = OxRangeMode::GetTable();
    EXPECT_EQ(table.prefixLength, 2);
    // From slot 0 the chain runs 2, next[2] = 1, next[1] = 0, and next[0] = 5 ends it, one past
    // the last index.
    const int slots[] = {2, 4, 0, 1, 3}, next[] = {5, 0, 1, 5, 5};
    for (int i = 0; i < 5; i++) {
        EXPECT_EQ(table.slots[i], slots[i]);
        EXPECT_EQ(table.next[i], next[i]);
    }
}
