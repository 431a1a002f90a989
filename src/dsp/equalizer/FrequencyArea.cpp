/*
 * Saves and loads the coloured frequency ranges of an equalizer with the same functions, whose
 * direction comes from the context. The list keeps its lock for the whole pass and gives each area
 * a context of its own around one "Item" element.
 */
#include "dsp/equalizer/FrequencyArea.h"

static void StoreBound(const OxStoreContext& context, const char* name, OxValueFrequencyLog& bound)
{
    OxXMLItem& item = context.GetItem().AddSubItem(name);
    if (context.IsSaving())
        bound.Store(item);
    else
        bound.Load(item);
}

void OxFrequencyArea::Store(const OxStoreContext& context)
{
    StoreBound(context, "Min", from);
    StoreBound(context, "Max", to);
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving()) {
        item.SetAttribute("Color", OxString::FromUInt64(color, 16, 8, '0'));
        item.SetAttribute("Enabled", shown);
        item.SetAttribute("Row", row);
        item.SetAttribute("Height", height);
        item.SetAttribute("Name", name);
        return;
    }
    // Parsed as 64 bits, since a colour such as FF000064 is too large for a signed 32-bit number.
    color = (uint32_t)item.GetAttribute("Color").ToInt64(16);
    // The mask keeps the two defined bits. Without the attribute only the lower one is set.
    shown = item.GetAttribute("Enabled", "1").ToInt32() & 3;
    // A missing attribute leaves the present value as it is.
    row = item.GetAttribute("Row", OxString::FromInt32(row)).ToInt32();
    height = item.GetAttribute("Height", OxString::FromInt32(height)).ToInt32();
    name = item.GetAttribute("Name", name);
}

void OxFrequencyAreas::Store(const OxStoreContext& context)
{
    OxLocker locker(lock);
    if (context.IsSaving()) {
        // Saving appends, so items from an earlier save would otherwise stay and be loaded twice.
        context.GetItem().RemoveSubItems("Item");
        for (OxFrequencyArea* area : items)
            area->Store({true, context.GetItem().AppendSubItem("Item")});
    } else {
        items.Clear();
        for (OxXMLItemIterator i(context.GetItem(), "Item"); OxXMLItem* item = i.Next();) {
            items.Add(new OxFrequencyArea);
            items.GetLast()->Store({false, *item});
        }
    }
    context.Store("RowHeight", rowHeight, 20);
    context.Store("FromTop", fromTop, false);
    context.Store("InvertRows", invertRows, false);
    context.Store("MaximizeRows", maximizeRows, false);
    context.Store("Alpha", alpha, 0.5);
}
