/*
 * Checks the basic helpers for exceptions, memory, lookup and ownership. Most of it runs on plain
 * values, but ownership is observed through destructors, which report to a flag or a counter that
 * the test keeps outside the object. Such variables therefore have to be declared where they
 * outlive the table or pointer that deletes the object.
 */
#include "core/NameHashTable.h"
#include "core/OwnedPointer.h"
#include "core/TagTable.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace {

struct Entry {
    OxString name;
    int value;
};

struct Flagged : OxObject {
    explicit Flagged(bool& deleted) : deleted(deleted) {}
    ~Flagged() override { deleted = true; }
    bool& deleted;
};

} // namespace

TEST(Object, GuardLetsNothingOut)
{
    EXPECT_EQ(OxGuard(-1, [] { return 5; }), 5);
    EXPECT_EQ(OxGuard(-1, []() -> int { throw OxException("text"); }), -1);
    EXPECT_EQ(OxGuard(-1, []() -> int { throw std::runtime_error("text"); }), -1);
    EXPECT_NO_THROW(OxGuard([] { throw 1; }));
}

TEST(Object, Memory)
{
    auto* bytes = (char*)OxReallocate(nullptr, 3);
    bytes[2] = 'x';
    bytes = (char*)OxReallocate(bytes, 1000);
    // Growing may move the block, so the test compares its contents and not its address.
    EXPECT_EQ(bytes[2], 'x');
    EXPECT_EQ(OxReallocate(bytes, 0), nullptr);
    EXPECT_THROW(OxFree(nullptr), OxException);
    EXPECT_THROW(OxString("x").AppendChars(0x20, OxString::Max), OxException);
}

TEST(NameHashTable, FindsEntriesByName)
{
    OxNameHashTable<Entry> table;
    for (int i = 0; i < 100; i++)
        table.Add({"Name" + OxString::FromInt32(i), i});
    EXPECT_EQ(table.GetCount(), 100);
    ASSERT_TRUE(table.Find("nAME42"));
    EXPECT_EQ(table.Find("name42")->value, 42);
    // The names end at Name99, so this is the first one that is absent.
    EXPECT_FALSE(table.Find("name100"));
    table.Clear();
    EXPECT_FALSE(table.Find("name42"));

    OxNameHashTable<Entry*, 8> owning;
    owning.Add(new Entry{"a", 1});
    EXPECT_EQ(owning.Find("A")->value, 1);
    OxNameHashTable<int, 8> numbers;
    for (int number : {7, -9, 15})
        numbers.Add(number);
    EXPECT_TRUE(numbers.Find(-9));
    // 23 has the same lowest three bits as 7, -9 and 15, so only the full value tells them apart.
    EXPECT_FALSE(numbers.Find(23));
    OxList<int> inOrder;
    numbers.ForEach([&](int number) { inOrder.Add(number); });
    // The order is ascending, not that of insertion, which was 7, -9, 15.
    EXPECT_TRUE(inOrder[0] == -9 && inOrder[1] == 7 && inOrder[2] == 15);
}

TEST(TagTable, HoldsObjectsAndNumbers)
{
    bool deleted = false;
    int code = (int)OxString("XBCP").ToFourCC();
    {
        OxTagTable table;
        table.SetTag(code, {OxObjectRef::Owned, new Flagged(deleted)});
        for (int i = 0; i < 7; i++)
            table.SetNumber(i, i);
        table.RemoveTag(0);
        EXPECT_EQ(table.GetNumber(6), 6);
        EXPECT_FALSE(table.HasTag(0));
        EXPECT_TRUE(table.GetTag(code));
        EXPECT_FALSE(deleted);
    }
    EXPECT_TRUE(deleted);
}

TEST(OwnedPointer, DeletesOnceWhenTheEndOfTheObjectLeadsBack)
{
    struct Window {
        // Releases the holder again while it is deleting this object. The holder must already be
        // empty by then, which gives one end. If it weren't, the limit of 3 would stop the
        // recursion and the count would show the error.
        ~Window()
        {
            ends++;
            if (ends < 3)
                holder.Release();
        }
        OxOwnedPointer<Window>& holder;
        int& ends;
    };
    OxOwnedPointer<Window> window;
    int ends = 0;
    window.Set(new Window{window, ends});
    window.Release();
    EXPECT_EQ(ends, 1);
}
