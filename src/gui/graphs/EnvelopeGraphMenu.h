/*
 * Declares a window that edits chosen points of an envelope through its graph. The private Add
 * methods build the controls and bind them to the On handlers, which change the envelope as soon
 * as a control is used. The selection is held as indices, so commands that add or remove points
 * end the menu. The grid menus run asynchronously: a click stores the field to change, and the
 * choice is written when that menu closes.
 */
#pragma once

#include "gui/controls/WindowMenu.h"
#include "gui/graphs/EnvelopeGraph.h"
#include "gui/lists/Menu.h"

class OxButton;
class OxCheckBox;
class OxSelector;

// Pop-up window with what can be done with some points of an envelope. It works on the envelope at once.
class OxEnvelopeGraphMenu : public OxWindowMenu {
public:
    OxEnvelopeGraphMenu(OxGraphEditor& editor, OxEnvelopeGraph& graph, const OxList<int>& points,
                        OxDrawer::Point place, bool canInsert);

private:
    using Handler = void (OxEnvelopeGraphMenu::*)(OxOnNotifyParams*);
    using ClickHandler = void (OxEnvelopeGraphMenu::*)(OxOnClickParams*);

    // Asked anew at each use instead of being kept, since the envelope can be replaced while the
    // menu is open.
    OxEnvelope& GetEnvelope() const { return graph.GetEnvelope(); }
    OxCheckBox* AddCheckBox(OxControl& parent, const char* id, const char* caption, const char* info, bool on,
                            Handler onChange);
    OxButton* AddButton(OxControl& parent, const char* id, const char* caption, const char* info,
                        OxStdIcon icon, ClickHandler onClick);
    void AddSnapping(const char* id, const char* caption, bool on, Handler onChange, ClickHandler onGrid);
    OxControl& AddPanel(const char* caption);
    void AddCurvature();
    void AddSmoothing();

    template <class Change>
    void ChangePoints(Change change); // all that the menu is for
    void SetFlag(OxEnvelopePoint::Flag flag, OxOnNotifyParams* params);
    void ShowGridMenu(int& lines);

    void OnDrawingMode(OxOnNotifyParams* params);
    void OnSnapX(OxOnNotifyParams* params);
    void OnSnapY(OxOnNotifyParams* params);
    void OnGridX(OxOnClickParams*) { ShowGridMenu(GetEnvelope().OverrideUnitsX); }
    void OnGridY(OxOnClickParams*) { ShowGridMenu(GetEnvelope().OverrideUnitsY); }
    void OnGridMenu(OxOnNotifyParams*);
    void OnLocked(OxOnNotifyParams* params) { SetFlag(OxEnvelopePoint::Locked, params); }
    void OnLockSides(OxOnNotifyParams* params) { SetFlag(OxEnvelopePoint::LockSides, params); }
    void OnProportional(OxOnNotifyParams* params) { SetFlag(OxEnvelopePoint::Proportional, params); }
    void OnFasterSmoothing(OxOnNotifyParams* params);
    void OnInsert(OxOnClickParams*);
    void OnStepSequencer(OxOnClickParams*);
    void OnDistribute(OxOnClickParams*);
    void OnRandomize(OxOnClickParams*);
    void OnClear(OxOnClickParams*);
    void OnCurvature(OxOnNotifyParams*);
    void OnClearCurvature(OxOnClickParams*);
    void OnClearSmoothing(OxOnClickParams*);

    OxGraphEditor& editor;
    OxEnvelopeGraph& graph;
    // In ascending order; may be empty, in which case the controls that need a point are not
    // created.
    OxList<int> points; // indices
    OxDrawer::Point place;
    // Stays null without chosen points; OnCurvature is then bound to nothing.
    OxSelector* curvature = nullptr;
    // A member because the menu must outlive the call that shows it. The X and Y grids share it,
    // one at a time.
    OxOwnedPointer<OxMenu> gridMenu;
    int* gridLines = nullptr; // of the envelope; that the grid menu changes
};
