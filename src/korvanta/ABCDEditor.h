#pragma once

#include "gui/Window.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"

// Square whose corners are the first four slots. A handle in it sets every parameter to the blend of its
// values there, while one listens.
class OxKorvantaAudioEffectPlugin::ABCDEditor : public OxWindow {
public:
    ABCDEditor(OxKorvantaAudioEffectPlugin& plugin, OxControl* owner);
    ~ABCDEditor() override { EndEdits(); }

    void Paint(OxDrawer& drawer) override;
    void OnTimer() override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    using OxControl::GetCursor;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

private:
    static constexpr int CornerCount = 4; // in rows

    OxRectangle GetPadRect();
    Point GetHandle(); // its centre
    bool IsOnHandle(Point point);
    void MoveHandle(Point point);
    void ApplyMorph();
    void EndEdits();

    OxKorvantaAudioEffectPlugin& plugin;
    const int loadCount = plugin.GetLoadCount();
    double morphX = 0.5, morphY = 0.5; // 0..1
    bool isDragging = false;
    Point dragOffset;                         // from where the mouse holds the handle to its centre
    OxList<double> cornerValues[CornerCount]; // of all parameters, 0..1
};
