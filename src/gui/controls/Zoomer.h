#pragma once

#include "gui/controls/Button.h"
#include "gui/controls/ScrollBar.h"

// Shows and edits which part of a range is in view: a scroll bar that moves it, and buttons that shrink it,
// grow it and reset it to the whole range.
class OxZoomer : public OxControl {
public:
    enum ButtonFlag { ZoomInButton = 1, ZoomOutButton = 2, ZoomDefaultButton = 4, AllButtons = 7 };

    OxZoomer(OxControl* parent, const OxString& id, OxOrientation orientation, double min = 0, double max = 1,
             int buttons = AllButtons, double minimalPage = 0.1);

    double GetStart() const { return start; }
    double GetPage() const { return page; }
    void SetView(double newMin, double newMax, double newStart, double newPage, bool notify = false);
    void SetPosition(double newStart, bool notify = false);
    void SetPage(double newPage, bool notify = false);
    void SetZoom(double fraction, bool notify = false); // of the range, around the middle of the view
    void ZoomIn(bool notify = false);
    void ZoomOut(bool notify = false);
    void ZoomInAt(double point, bool notify = false); // which keeps its place in the view
    void ZoomOutAt(double point, bool notify = false);
    void ZoomDefault(bool notify = false);
    void ApplyView(bool notify = false); // after a change of the fields below

    void LoadFromXml(OxXMLItem& element) override;
    void BuildHelp(OxXMLItem& item) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    double* boundStart = nullptr; // variables of the owner's that follow the view
    double* boundEnd = nullptr;
    OxControl* repaintTarget = nullptr;

private:
    void SetOrientation(OxOrientation orientation);
    void StoreView(const OxStoreContext& context);
    OxButton* AddButton(const char* buttonId, OxStdIcon icon, void (OxZoomer::*onClick)(OxOnClickParams*));
    void OnScrollBarChanged(OxOnNotifyParams*);
    void OnZoomInClicked(OxOnClickParams*) { ZoomIn(true); }
    void OnZoomOutClicked(OxOnClickParams*) { ZoomOut(true); }
    void OnZoomDefaultClicked(OxOnClickParams*) { ZoomDefault(true); }

    OxScrollBar* scrollBar;
    OxButton* zoomIn = nullptr; // null where there is none
    OxButton* zoomOut = nullptr;
    OxButton* zoomDefault = nullptr;
    double min, max, minimalPage;
    double start, page; // the view
};
