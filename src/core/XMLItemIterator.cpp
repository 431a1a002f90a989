/*
 * Steps through the children of an element by name, or through all its descendants with a stack of
 * frames. Each frame holds an element and the index of its child visited last. Both walks read the
 * live lists of children, so changes to the tree during a walk shift what comes next;
 * RemoveCurrent allows for this in the tree walk.
 */
#include "core/Format.h"
#include "core/XMLItem.h"

static constexpr char NotStarted[] = "XML item iterator has not been initialized.";

OxXMLItem* OxXMLItemIterator::Next()
{
    const OxList<OxXMLItem*>& children = item.GetChildren();
    // With a prefix only its own length is compared, so pre finds preset; otherwise the whole
    // names must match.
    int compared = isPrefix ? name.GetLength() : OxString::Max;
    while (index + 1 < children.GetCount()) {
        current = children[++index];
        if (current->GetName().CompareNoCase(0, name, 0, compared) == 0)
            return current;
    }
    return current = nullptr;
}

OxXMLItem& OxXMLItemIterator::GetCurrent()
{
    if (!current)
        OxThrow(OxException::General, NotStarted);
    return *current;
}

void OxXMLTreeIterator::Start(OxXMLItem& item)
{
    frames.Clear();
    frames.Add({&item, -1});
    // Until the first step the current element is the start itself, though Next never returns it.
    current = &item;
    removed = false;
}

OxXMLItem* OxXMLTreeIterator::Next()
{
    while (!frames.IsEmpty()) {
        Frame& frame = frames.GetLast();
        // With b removed from a, b, c, the index stays at 1, where c now stands.
        frame.index += !removed; // else the next element has moved to the place of the removed one
        removed = false;
        const OxList<OxXMLItem*>& children = frame.item->GetChildren();
        if (frame.index < children.GetCount()) {
            current = children[frame.index];
            // Adding a frame may move the list's storage, so the frame reference must not be used
            // after this.
            if (!current->GetChildren().IsEmpty())
                frames.Add({current, -1});
            return current;
        }
        // All children are done; the next round advances the index of the parent's frame.
        frames.SetCount(frames.GetCount() - 1);
    }
    return current = nullptr;
}

OxXMLItem& OxXMLTreeIterator::GetCurrent()
{
    if (!current)
        OxThrow(OxException::General, NotStarted);
    return *current;
}

void OxXMLTreeIterator::RemoveCurrent()
{
    OxXMLItem& item = GetCurrent();
    // An element with children has put its own frame on the stack, which would point to deleted
    // memory. If it is the start itself, the stack becomes empty and the walk ends.
    if (!frames.IsEmpty() && frames.GetLast().item == &item)
        frames.SetCount(frames.GetCount() - 1);
    item.Delete();
    current = nullptr;
    removed = true;
}
