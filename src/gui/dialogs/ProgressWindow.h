#pragma once

#include "gui/Window.h"
#include "gui/controls/Button.h"

class OxProgressBar;
class OxStatic;

// Shows how far a long job on the GUI thread has got, from the first moment until the window is deleted.
// Levels lie below each other: a deeper one counts the parts of one unit of the level above. Reports keep the
// window alive; once the user has cancelled, they throw, which ends the job.
class OxProgressWindow : public OxWindow {
public:
    static constexpr int MaxLevels = 4;

    OxProgressWindow(OxControl* owner, const OxString& text, double min, double max, bool canCancel = true,
                     int levelCount = 1, const OxString& title = OxString());
    ~OxProgressWindow() override;

    void SetText(const OxString& text, int level = 0);
    void SetPosition(double position, int level = 0); // deeper levels start again
    void Advance(double distance = 1, int level = 0)
    {
        SetPosition(levels[level].position + distance, level);
    }
    void CheckCancelled() const;

    bool isTimed = false; // reports come by a timer, so they need not deal with messages

    uint8_t GetAdaptFlags() override { return 0; }
    void OnTimer() override { UpdateStatistics(); }

private:
    struct Level {
        OxStatic* info;
        OxProgressBar* bar;
        double position;
    };

    void AddStatistics();
    void UpdateStatistics();
    void Refresh();
    void OnCancel(OxOnClickParams*);

    const double min, max;
    OxList<Level> levels;
    OxStatic* statistics = nullptr;
    uint64_t startTime, lastRefresh = 0; // milliseconds
    bool isCancelled = false;
};

OxString OxFormatDuration(int64_t seconds); // by its two largest units
