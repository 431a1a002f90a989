/*
 * Builds, searches, edits, copies and merges a tree of named elements with text and attributes. A
 * parent's list of children and the sibling pointers describe the same order, and depth counts
 * from the element without a parent, so code that changes the list has to keep links and depths in
 * step with it. Subitems are found by walking the children in order, attributes by a search that
 * works only while their list stays sorted.
 */
#include "core/XMLItem.h"

#include "core/Format.h"
#include "core/Random.h"

// Must compare exactly as OxInsertAttribute does; if only one of the two changed its comparison,
// the search would miss attributes that exist.
int OxFindAttribute(const OxList<OxAttribute*>& attributes, const OxString& name)
{
    return attributes.FindSorted(name, [](const OxAttribute* attribute, const OxString& key) {
        return attribute->name.CompareNoCase(key);
    });
}

void OxInsertAttribute(OxList<OxAttribute*>& attributes, const OxString& name, const OxString& value)
{
    // Halves the range until it reaches the first name that isn't smaller. Inserting d into a, c,
    // e: the middle is 1 (c is smaller, first becomes 2), then 2 (e is not, last becomes 2), so d
    // goes to index 2.
    int first = 0, last = attributes.GetCount();
    // The count is tested first, as an empty list has no last entry. When the new name is the
    // greatest, first equals last and the search is skipped.
    if (last && attributes.GetLast()->name.CompareNoCase(name) < 0)
        first = last; // mostly they come in order
    while (first < last) {
        int middle = first + (last - first) / 2;
        if (attributes[middle]->name.CompareNoCase(name) < 0)
            first = middle + 1;
        else
            last = middle;
    }
    attributes.Insert(first, new OxAttribute{name, value});
}

OxXMLItem::~OxXMLItem()
{
    if (ownsAttachedObject)
        delete attachedObject;
}

OxXMLItem& OxXMLItem::AppendSubItem(const OxString& name)
{
    OxXMLItem* child = new OxXMLItem(name);
    child->parent = this;
    child->depth = depth + 1;
    if (!children.IsEmpty()) {
        // Has to run before the child is added, while GetLast still gives the former last child.
        child->previous = children.GetLast();
        child->previous->next = child;
    }
    children.Add(child);
    return *child;
}

OxXMLItem& OxXMLItem::AddSubItem(const OxString& name)
{
    OxXMLItem* found = FindSubItem(name);
    return found ? *found : AppendSubItem(name);
}

OxXMLItem* OxXMLItem::FindSubItem(const OxString& name) const
{
    // A new iterator stands before the first child, so a single step gives the first match or
    // null.
    return OxXMLItemIterator(*this, name).Next();
}

OxXMLItem& OxXMLItem::GetRequiredSubItem(const OxString& name)
{
    OxXMLItem* found = FindSubItem(name);
    if (!found)
        OxThrow(OxException::General, "Could not find required subitem ({0}).", name);
    return *found;
}

OxXMLItem* OxXMLItem::FindSubItemWithAttribute(const OxString& name, const OxString& attribute,
                                               const OxString& value) const
{
    OxXMLItemIterator iterator(*this, name);
    while (OxXMLItem* child = iterator.Next())
        if (const OxString* text = child->FindAttribute(attribute); text && text->EqualsNoCase(value))
            return child;
    return nullptr;
}

void OxXMLItem::RemoveSubItems(const OxString& name)
{
    // Runs backwards, so that a removal shifts only children that have been visited already.
    for (int i = children.GetCount() - 1; i >= 0; i--)
        if (children[i]->name.EqualsNoCase(name))
            children.RemoveAt(i);
    // The remaining siblings may still point to removed ones, so the links are rebuilt once at the
    // end.
    RelinkChildren();
}

void OxXMLItem::RemoveAllSubItems()
{
    children.Clear();
}

void OxXMLItem::Adopt(OxXMLItem* child, int index)
{
    // Comes first, since Unlink needs the old parent and resets the depth. Within the same parent
    // the index therefore counts without the child: in a, b, c, adopting a at 1 gives b, a, c.
    child->Unlink();
    child->parent = this;
    child->SetDepth(depth + 1);
    children.Insert(index, child);
    RelinkChildren();
}

OxXMLItem* OxXMLItem::Unlink()
{
    // An element without a parent is in no list and has no siblings, so Delete works on a root as
    // well.
    if (!parent)
        return this;
    if (previous)
        previous->next = next;
    if (next)
        next->previous = previous;
    // The list has to give the element up without deleting it, because it is returned to the
    // caller and Delete destroys it only afterwards.
    parent->children.Detach(parent->children.IndexOf(this));
    parent = next = previous = nullptr;
    // The element is now the root of its own tree, and its descendants count their depth from it.
    SetDepth(0);
    return this;
}

void OxXMLItem::Delete()
{
    delete Unlink();
}

void OxXMLItem::SetDepth(int newDepth)
{
    depth = newDepth;
    for (OxXMLItem* child : children)
        child->SetDepth(newDepth + 1);
}

void OxXMLItem::RelinkChildren()
{
    // Derives both sibling pointers from the order of the list alone; parents and depths are not
    // touched.
    OxXMLItem* last = nullptr;
    for (OxXMLItem* child : children) {
        child->previous = last;
        child->next = nullptr;
        if (last)
            last->next = child;
        last = child;
    }
}

const OxString* OxXMLItem::FindAttribute(const OxString& name) const
{
    int index = FindAttributeIndex(name);
    // Points to the stored value itself, so it must not be used after the attribute has been
    // removed.
    return index < 0 ? nullptr : &attributes[index]->value;
}

OxString OxXMLItem::GetAttribute(const OxString& name, const OxString& defaultValue) const
{
    const OxString* found = FindAttribute(name);
    return found ? *found : defaultValue;
}

int OxXMLItem::GetInt32(const OxString& name, int defaultValue) const
{
    OxString text = GetAttribute(name);
    return text.IsEmpty() ? defaultValue : text.ToInt32();
}

OxString OxXMLItem::GetRequiredAttribute(const OxString& name) const
{
    const OxString* found = FindAttribute(name);
    if (!found)
        OxThrow(OxException::General, "Could not find required attribute ({0}).", name);
    return *found;
}

void OxXMLItem::SetAttribute(const OxString& name, const OxString& value)
{
    int index = FindAttributeIndex(name);
    if (index < 0)
        OxInsertAttribute(attributes, name, value);
    else
        attributes[index]->value = value;
}

void OxXMLItem::SetAttribute(const OxString& name, double value)
{
    SetAttribute(name, OxString::FromNumber(value));
}

void OxXMLItem::SetAttribute(const OxString& name, float value)
{
    SetAttribute(name, OxString::FromNumber(value));
}

int OxXMLItem::RemoveAttribute(const OxString& name)
{
    int index = FindAttributeIndex(name);
    if (index >= 0)
        attributes.RemoveAt(index);
    return index;
}

void OxXMLItem::TakeAttributes(OxList<OxAttribute*>& newAttributes)
{
    attributes = std::move(newAttributes);
}

void OxXMLItem::Clear()
{
    // Parent, siblings, depth and attached object stay, so an element can be refilled where it
    // stands in its tree.
    attributes.Clear();
    text.SetEmpty();
    name.SetEmpty();
    RemoveAllSubItems();
}

bool OxXMLItem::HasSameContents(const OxXMLItem& other) const
{
    // The cheap counts and the text are compared before the recursion. Children are compared by
    // position, so the same ones in another order differ, and the name of the top element itself
    // is not compared.
    if (attributes.GetCount() != other.attributes.GetCount() || !(text == other.text) ||
        children.GetCount() != other.children.GetCount())
        return false;
    for (int i = 0; i < attributes.GetCount(); i++)
        if (!(attributes[i]->name == other.attributes[i]->name) ||
            !(attributes[i]->value == other.attributes[i]->value))
            return false;
    for (int i = 0; i < children.GetCount(); i++)
        if (!(children[i]->name == other.children[i]->name) ||
            !children[i]->HasSameContents(*other.children[i]))
            return false;
    return true;
}

void OxXMLItem::CopyFrom(const OxXMLItem& source)
{
    // Copying an element to itself would clear the source before it is read.
    if (&source == this)
        return;
    Clear();
    CopyOwnData(source);
    CopyChildren(source);
}

void OxXMLItem::CopyOwnData(const OxXMLItem& source)
{
    // The attached object is left out, so a copy never shares it with its source.
    name = source.name;
    text = source.text;
    attributes = source.attributes;
}

void OxXMLItem::CopyChildren(const OxXMLItem& source)
{
    children.EnsureCapacity(source.children.GetCount());
    for (const OxXMLItem* child : source.children) {
        // AppendSubItem sets parent, links and depth of the copy; only its data and its own
        // children remain to be filled in.
        OxXMLItem& copy = AppendSubItem(child->name);
        copy.CopyOwnData(*child);
        copy.CopyChildren(*child);
    }
}

uint32_t OxXMLItem::RandomMerge(OxXMLItem& source, bool recursive)
{
    OxRandomState& random = OxGetRandom();
    // Each text, leftover child and attribute of the source is taken with a chance of one in two.
    if (random.Next() & 1)
        text = source.text;
    for (OxXMLItem* child : children) {
        OxXMLItem* partner = source.FindSubItem(child->name);
        if (!partner)
            continue;
        // Of the eight values, 1 replaces the child by its partner, 2 to 7 merge the two when
        // recursive, and 0 leaves the child as it is.
        int choice = random.Next() & 7;
        if (choice == 1)
            child->CopyFrom(*partner);
        else if (choice > 1 && recursive)
            child->RandomMerge(*partner, true);
        // A used partner is removed, so that a second child of the same name meets the next one,
        // and the loop below sees only elements without a counterpart.
        partner->Delete();
    }
    for (const OxXMLItem* left : source.children)
        if (random.Next() & 1)
            AppendSubItem(left->name).CopyOwnData(*left);
    for (const OxAttribute* attribute : source.attributes)
        if (random.Next() & 1)
            SetAttribute(attribute->name, attribute->value);
    return random.GetState();
}

void OxXMLItem::SetAttachedObject(OxObject* object, bool owned)
{
    // Setting the same object again only changes its ownership; deleting it here would leave a
    // dangling pointer.
    if (ownsAttachedObject && object != attachedObject)
        delete attachedObject;
    attachedObject = object;
    ownsAttachedObject = owned;
}
