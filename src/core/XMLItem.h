#pragma once

#include "core/List.h"
#include "core/Relaxed.h"
#include "core/Stream.h"

#include <concepts>

struct OxAttribute {
    OxString name, value;
};

// Keeps the list sorted by name; stands in front of attributes of the same name.
void OxInsertAttribute(OxList<OxAttribute*>& attributes, const OxString& name, const OxString& value);
int OxFindAttribute(const OxList<OxAttribute*>& attributes, const OxString& name); // -1 when absent

// One element of an XML tree; the root is the document. Names match without regard to case and accents.
class OxXMLItem {
public:
    static constexpr int MaxNesting =
        1000; // deeper documents are refused, since trees are copied, written and deleted recursively

    OxXMLItem() = default;
    explicit OxXMLItem(const OxString& name) : name(name) {}
    OxXMLItem(const OxXMLItem&) = delete; // see CopyFrom
    OxXMLItem& operator=(const OxXMLItem&) = delete;
    ~OxXMLItem();

    const OxString& GetName() const { return name; }
    const OxString& GetText() const { return text; }
    void SetName(const OxString& newName) { name = newName; }
    void SetText(const OxString& newText) { text = newText; }
    void AppendText(const OxString& more) { text.Append(more); }

    // Children
    OxXMLItem* GetParent() const { return parent; }
    OxXMLItem* GetNext() const { return next; }
    OxXMLItem* GetPrevious() const { return previous; }
    int GetDepth() const { return depth; }
    const OxList<OxXMLItem*>& GetChildren() const { return children; }
    OxXMLItem& AddSubItem(const OxString& name);    // the first of that name, or a new one
    OxXMLItem& AppendSubItem(const OxString& name); // always a new one
    OxXMLItem* FindSubItem(const OxString& name) const;
    bool HasSubItem(const OxString& name) const { return FindSubItem(name); }
    OxXMLItem& GetRequiredSubItem(const OxString& name);
    OxXMLItem* FindSubItemWithAttribute(const OxString& name, const OxString& attribute,
                                        const OxString& value) const;
    void RemoveSubItems(const OxString& name);
    void RemoveAllSubItems();
    void Adopt(OxXMLItem* child, int index = OxString::Max); // takes it out of its parent first
    OxXMLItem* Unlink();                                     // takes this element out; the caller owns it
    void Delete();                                           // unlinks and deletes this element

    // Attributes, sorted by name
    const OxList<OxAttribute*>& GetAttributes() const { return attributes; }
    int FindAttributeIndex(const OxString& name) const { return OxFindAttribute(attributes, name); }
    bool HasAttribute(const OxString& name) const { return FindAttribute(name); }
    const OxString* FindAttribute(const OxString& name) const; // null when absent
    OxString GetAttribute(const OxString& name, const OxString& defaultValue = OxString()) const;
    int GetInt32(const OxString& name, int defaultValue = 0) const; // the default also for an empty one
    OxString GetRequiredAttribute(const OxString& name) const;
    void SetAttribute(const OxString& name, const OxString& value);
    void SetAttribute(const OxString& name, const char* value) { SetAttribute(name, OxString(value)); }
    void SetAttribute(const OxString& name, double value); // the same number when it is read
    void SetAttribute(const OxString& name, float value);
    template <std::integral T>
    void SetAttribute(const OxString& name, T value)
    {
        SetAttribute(name, std::is_signed_v<T> ? OxString::FromInt64(value) : OxString::FromUInt64(value));
    }
    template <class T>
    void SetAttribute(const OxString& name, const OxRelaxed<T>& value)
    {
        SetAttribute(name, value.Get());
    }
    int RemoveAttribute(const OxString& name);                // its old index, or -1
    void TakeAttributes(OxList<OxAttribute*>& newAttributes); // replaces the old ones; must be sorted

    void CopyFrom(const OxXMLItem& source);                  // keeps its own place in its tree
    void Clear();                                            // attributes, text, name and children
    bool HasSameContents(const OxXMLItem& other) const;      // attributes, text and children
    uint32_t RandomMerge(OxXMLItem& source, bool recursive); // consumes the source

    // An object that hangs on the element and, when owned, dies with it
    void SetAttachedObject(OxObject* object, bool owned);
    OxObject* GetAttachedObject() const { return attachedObject; }

    // Documents
    void WriteDocument(OxStream& stream, bool compact = false, const OxString& codec = "utf-8") const;
    void WriteDocument(OxStream& stream, const char* codec) const { WriteDocument(stream, false, codec); }
    bool LoadFromStream(OxStream& stream); // false when there is no markup at all
    void SaveToFile(const OxString& path, bool compact = false, const OxString& codec = "utf-8") const;
    void SaveToFile(const OxString& path, const char* codec) const { SaveToFile(path, false, codec); }
    bool LoadFromFile(const OxString& path);
    void SaveCompressed(OxStream& stream, const OxString& codec = "utf-8") const;
    bool LoadCompressed(OxStream& stream); // plain documents as well
    void SaveCompressedToFile(const OxString& path, const OxString& codec = "utf-8") const;
    static void SaveToClipboard(int format, const OxXMLItem& item);
    static bool LoadFromClipboard(int format, OxXMLItem& item);
    static OxString Escape(const OxString& text);

    // Bytes as the element's text: hexadecimal, optionally compressed before
    void SetPayload(OxStream& source, bool compressed);
    void GetPayload(OxStream& target, bool compressed) const; // leaves the target where the bytes begin
    void SetPayload(const void* bytes, int length, bool compressed);
    void GetPayload(void* bytes, int length, bool compressed) const;
    void SetXMLAsPayload(const OxXMLItem& item, bool compressed);
    bool LoadXMLFromPayload(OxXMLItem& target, bool compressed) const;

private:
    void CopyChildren(const OxXMLItem& source);
    void CopyOwnData(const OxXMLItem& source);
    void SetDepth(int newDepth);
    void RelinkChildren();

    OxXMLItem* parent = nullptr;
    OxXMLItem* next = nullptr;
    OxXMLItem* previous = nullptr;
    int depth = 0;
    OxList<OxXMLItem*> children;
    OxString name, text;
    OxList<OxAttribute*> attributes;
    bool ownsAttachedObject = false;
    OxObject* attachedObject = nullptr;
};

// Walks the children of one name:  for (OxXMLItemIterator i(root, "preset"); OxXMLItem* preset = i.Next();)
class OxXMLItemIterator {
public:
    OxXMLItemIterator(const OxXMLItem& item, const OxString& name, bool isPrefix = false)
        : item(item), name(name), isPrefix(isPrefix)
    {
    }
    OxXMLItem* Next(); // null at the end
    OxXMLItem& GetCurrent();

private:
    const OxXMLItem& item;
    OxXMLItem* current = nullptr;
    OxString name;
    bool isPrefix;
    int index = -1;
};

class OxXMLItemPrefixIterator : public OxXMLItemIterator {
public:
    OxXMLItemPrefixIterator(const OxXMLItem& item, const OxString& prefix)
        : OxXMLItemIterator(item, prefix, true)
    {
    }
};

// Walks all descendants of an element, parents before their children.
class OxXMLTreeIterator {
public:
    explicit OxXMLTreeIterator(OxXMLItem& item) { Start(item); }
    void Start(OxXMLItem& item);
    OxXMLItem* Next(); // null at the end
    OxXMLItem& GetCurrent();
    void RemoveCurrent(); // deletes the element; the walk goes on behind it

private:
    struct Frame {
        OxXMLItem* item;
        int index;
    };

    OxList<Frame> frames;
    OxXMLItem* current = nullptr;
    bool removed = false; // since the last step
};
