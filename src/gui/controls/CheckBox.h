#pragma once

#include "gui/ControlContent.h"
#include "gui/controls/BoolRef.h"

class OxCheckBoxGroup;

// Check mark and content. Its state, of OxCheckBoxState, is its own or a variable of its owner's.
class OxCheckBox : public OxControlContent {
public:
    struct StateImage {
        const OxBitmap* bitmap = nullptr; // not owned; null: the mark of the style
        uint8_t opacity = 255;
    };

    OxCheckBox(OxControl* parent, const OxString& id, const OxContentDataRef& content,
               const OxBoolRef& state = OxBoolRef());

    int GetCheckState() const { return state.Get(); }
    void SetCheckState(const OxBoolRef& newState); // empty: its own again
    void Toggle();                                 // as the user does
    bool IsRadio() const { return group; }
    void SetStateImage(OxCheckBoxState checkState, const StateImage& image); // in place of the mark
    const StateImage& GetStateImage(int checkState) const;

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    void AddStateExtent(OxRectangle& control, OxRectangle& client) override;
    void PaintFrame(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    bool threeState = false;

private:
    friend class OxCheckBoxGroup;

    OxBoolRef state;
    int defaultState;
    StateImage images[3];             // by OxCheckBoxState
    OxCheckBoxGroup* group = nullptr; // not owned
};

// Check boxes of which one is on, drawn as radio buttons. Has to live as long as they do.
class OxCheckBoxGroup {
public:
    void Add(OxCheckBox* box);
    void Select(OxCheckBox* box);
    OxCheckBox* GetSelected() const { return selected; } // null while none is on

private:
    OxList<OxBorrowed<OxCheckBox>> boxes;
    OxCheckBox* selected = nullptr;
};

// Bold caption with a line of explanation.
class OxCheckBoxWithInfo : public OxCheckBox {
public:
    OxCheckBoxWithInfo(OxControl* parent, const OxString& id, const OxString& caption, const OxString& info,
                       const OxBoolRef& state = OxBoolRef());
};
