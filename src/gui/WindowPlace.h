#pragma once

#include "gui/Control.h"

// The place of a window on the screen: how the user moves and resizes it, and how it is kept.
class OxControl::WindowPlace {
public:
    explicit WindowPlace(OxControl& control) : control(control) {}

    void CenterOnScreen();
    void SetWindowPosition(Point point);
    void SetWindowRect(const OxRectangle& rectangle);
    void UpdateShape(); // as the style wants it, unless there is a picture
    void SyncFromNativeWindow(bool withSize);
    void Maximize();
    void Minimize();
    void Restore();
    bool CanMinimize() const;
    bool IsWindowMaximized() const;
    Point GetTrackSize() const;   // the largest that the user may give the window
    Point GetRoom() const;        // the largest that its contents and the zoom may give it
    Point TakeZoom(Point needed); // the size that the window has at the present zoom

    // With the mouse
    int GetResizeBorders(int x, int y); // of Border
    void BeginWindowResize(int borders);
    void BeginWindowDrag(int x, int y);
    bool ContinueWindowDrag(int x, int y);
    bool EndWindowDrag(int x, int y);
    void StopWindowDrag();

    bool Save(OxXMLItem& element); // true when it wrote something
    void Load(const OxXMLItem& element);

    Point maximalSize{8192, 8192};
    Point neededSize;                // by the contents, whether there is room or not
    OxBitmap* shapeBitmap = nullptr; // not owned; a window of that shape
    int resizeBorderWidth = 6;

private:
    OxRectangle ComputeDraggedRect(Point mouse) const; // both on the screen

    OxControl& control;
    Point sizeZoom;               // what 1000 pixels were when the window got its size
    Point chosenSize, fittedSize; // after a change of the zoom: without and with the needs of the contents
    bool shapedByStyle = false;   // else its shape is the caller's
    int resizeBorders = 0;        // being dragged
    OxRectangle resizedRect;      // where the window lay before that; its host may move it meanwhile
    Point grabPoint;              // where the mouse holds the window while it moves
};
