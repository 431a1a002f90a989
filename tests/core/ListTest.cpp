/*
 * Tests OxList and the string list built on it: growth, index checks, ownership, sorting and
 * binary search. Ownership is measured with a class that counts its living instances, so a leak or
 * a double deletion shows up as a wrong number.
 */
#include "core/Random.h"
#include "core/StringList.h"

#include <gtest/gtest.h>

namespace {

struct Counted : OxObject {
    static inline int alive = 0;
    Counted() { alive++; }
    Counted(const Counted&) : OxObject() { alive++; }
    ~Counted() override { alive--; }
};

OxList<int> MakeNumbers(int count)
{
    OxList<int> list;
    for (int i = 0; i < count; i++)
        list.Add(i);
    return list;
}

int CompareInts(int a, int b)
{
    return (a > b) - (a < b);
}

} // namespace

TEST(List, CapacityFollowsTheCount)
{
    OxList<OxString> list;
    // Capacity doubles when the list is full: the third item raises it from 2 to 4, the fourth
    // still fits, and the fifth raises it to 8.
    for (int capacity : {1, 2, 4, 4, 8}) {
        list.Add(OxString::FromInt32(list.GetCount()));
        EXPECT_EQ(list.GetCapacity(), capacity);
    }
    list.RemoveAt(1);
    // Four items are left after the removal, and the capacity shrinks with them from 8 to 4.
    EXPECT_EQ(list.GetCapacity(), 4);
    EXPECT_TRUE(list[1] == "2" && list[3] == "4");
    // SetCount only shortens: 10 leaves the four items alone, and a negative count empties the
    // list.
    list.SetCount(10);
    EXPECT_EQ(list.GetCount(), 4);
    list.SetCount(-1);
    EXPECT_EQ(list.GetCapacity(), 0);
}

TEST(List, ChecksAndClampsIndices)
{
    OxList<int> list = MakeNumbers(3);
    EXPECT_THROW(list.RemoveAt(3), OxException);
    EXPECT_THROW(list.RemoveAt(-1), OxException);
    EXPECT_EQ(list.Insert(100, 9), 3);
    EXPECT_EQ(list.Insert(-5, 8), 0);
    list.MoveItem(0, 100); // 0 1 2 9 8
    list.MoveItem(3, 1);   // 0 9 1 2 8
    // Packs three items into one number: 9 * 100 + 1 * 10 + 8 = 918.
    EXPECT_EQ(list[1] * 100 + list[2] * 10 + list[4], 918);
    EXPECT_THROW(list.AppendRepeated(INT32_MAX, 0), OxException);
}

TEST(List, OwnsWhatItsPointersPointTo)
{
    {
        OxList<Counted*> list, copy, target;
        for (int i = 0; i < 4; i++)
            list.Add(new Counted);
        list.Add(nullptr);
        copy = list;
        // Assignment clones the four objects and keeps the null pointer as null.
        EXPECT_EQ(Counted::alive, 8);
        // Detach hands the object to the caller, who must delete it, whereas RemoveAt deletes it
        // itself. Together they bring 8 down to 6.
        delete copy.Detach(0);
        copy.RemoveAt(0);
        EXPECT_EQ(Counted::alive, 6);
        copy.MoveAllTo(target);
        list.MoveAllTo(target);
        // Three entries come from the copy and five from the list. Two of the eight are null,
        // hence six living objects.
        EXPECT_EQ(target.GetCount(), 8);
        EXPECT_EQ(Counted::alive, 6);
        target.SetCount(1);
        EXPECT_EQ(Counted::alive, 1);
    }
    EXPECT_EQ(Counted::alive, 0);
}

TEST(List, Sorts)
{
    OxRandomState random(1);
    for (int count : {0, 1, 2, 7, 8, 9, 100, 1000})
        for (int range : {1, 3, 1000000}) {
            OxList<int> list;
            int sum = 0;
            for (int i = 0; i < count; i++)
                sum += list[list.Add(random.Next() % range) - 1];
            list.Sort(CompareInts);
            for (int i = 0; i < count; i++) {
                // Taking every sorted item off again must end at 0, which shows that sorting
                // hasn't lost or doubled a value.
                sum -= list[i];
                ASSERT_LE(list[i ? i - 1 : 0], list[i]) << count << " of " << range;
            }
            EXPECT_EQ(sum, 0);
        }
}

TEST(List, SearchesSortedNames)
{
    OxStringList names;
    EXPECT_EQ(names.FindSorted("a"), -1);
    EXPECT_TRUE(names.Join(", ") == "");
    for (const char* name : {"gamma", "Beta", "Alpha"})
        names.InsertSorted(name);
    EXPECT_EQ(names.InsertSorted("beta"), 1); // in front of its equal
    EXPECT_TRUE(names.Join(", ") == "Alpha, beta, Beta, gamma");
    EXPECT_EQ(names.FindSorted("GAMMA"), 3);
    EXPECT_EQ(names.FindSorted("delta"), -1);

    auto compare = [](const OxString& name, const OxString& key) { return name.CompareNoCase(key); };
    const OxList<OxString>& list = names;
    // Both bounds are inclusive: 1 to 3 still reaches the last name, 0 to 2 misses it, and 0 to -1
    // is an empty range.
    EXPECT_EQ(list.FindSorted("gamma", 1, 3, compare), 3);
    EXPECT_EQ(list.FindSorted("gamma", 0, 2, compare), -1);
    EXPECT_EQ(list.FindSorted("Alpha", 0, -1, compare), -1);
}
