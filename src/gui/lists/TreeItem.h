#pragma once

#include "gui/Content.h"

// A node of a tree control: what its row shows and what lies below it. Children may be found when they are
// first asked for.
class OxTreeItem : public OxObject {
public:
    using List = OxList<OxTreeItem*>;

    OxTreeItem() = default;
    OxTreeItem(const OxTreeItem&) = delete;

    virtual OxContentDataRef GetContent() = 0;
    virtual OxString GetText() = 0; // by which it is found among its siblings; empty: it is not
    virtual bool IsLeaf() { return GetChildren().IsEmpty(); }

    List& GetChildren();
    bool HasLoadedChildren() const { return isLoaded; }
    void UnloadChildren(); // they will be found anew
    template <class Item>
    Item* AddChild(Item* child) // takes it
    {
        child->parent = this;
        GetChildren().Add(child);
        return child;
    }
    void Remove(); // deletes it; not for roots

    OxTreeItem* GetParent() const { return parent; }
    bool IsIn(const OxTreeItem* ancestor) const; // or the same
    int GetDepth() const;                        // 0 for the root
    bool IsLastChild() const { return !parent || parent->children.GetLast() == this; }
    OxTreeItem* FindChild(const OxString& text); // in other case if need be; null when absent

    void SetOpen(bool on);

    bool isEnabled = true;
    bool isOpen = true;      // through SetOpen
    bool hasCheckBox = true; // in trees that show them
    OxCheckBoxState check = OxCheckBoxState::Off;
    OxOwnedPointer<OxObject> attached; // for its owner

protected:
    virtual void LoadChildren() {}
    virtual void OnClosed() {}

private:
    OxTreeItem* parent = nullptr;
    List children;
    bool isLoaded = false;
};

// Shows any content.
class OxTreeControlItem : public OxTreeItem {
public:
    explicit OxTreeControlItem(const OxContentDataRef& content = OxContentDataRef());
    explicit OxTreeControlItem(const OxString& text) : OxTreeControlItem(OxContentDataRef::FromText(text)) {}
    void LoadFromXml(OxXMLItem& element, OxTreeItem*& selected);

    OxContentDataRef GetContent() override { return content; }
    OxString GetText() override { return content.GetText(); }

private:
    OxContentDataRef content;
};
