#pragma once

#include "gui/Window.h"
#include "gui/controls/Button.h"

#include <cmath>

class OxProgressBar;
class OxStatic;

// How the window of a job is set up.
struct OxProgressOptions {
    bool canCancel = true; // with a button
    int levelCount = 1;
    OxString title = {};
    double position = -HUGE_VAL;       // of the first level, from the start
    OxValueBinding<bool> cancelFlag{}; // set when the user cancels; may be a variable of the job's
    bool throwsWhenCancelled = true;   // reports do; else the job looks at the flag
    bool hasStatistics = true;         // the times
};

// Shows how far a long job on the GUI thread has got, from the first moment until the window is deleted.
// Levels lie below each other: a deeper one counts the parts of a unit of the level above, or of several.
// Reports keep the window alive; once the user has cancelled, they throw, which ends the job.
class OxProgressWindow : public OxWindow {
public:
    static constexpr int MaxLevels = 4;

    OxProgressWindow(OxControl* owner, const OxContentDataRef& text, double min, double max,
                     const OxProgressOptions& options = OxProgressOptions());
    OxProgressWindow(OxControl* owner, const OxString& text, double min, double max,
                     const OxProgressOptions& options = OxProgressOptions())
        : OxProgressWindow(owner, OxContentDataRef::FromText(text), min, max, options)
    {
    }
    ~OxProgressWindow() override;

    void SetLevelCount(int count); // 1..MaxLevels
    void SetText(const OxContentDataRef& text, int level = 0);
    void SetText(const OxString& text, int level = 0) { SetText(OxContentDataRef::FromText(text), level); }
    void SetCustomStatistics(const OxString& text);   // beside the times
    void SetPosition(double position, int level = 0); // deeper levels start again
    void Advance(double distance = 1, int level = 0)
    {
        SetPosition(levels[level].position + distance, level);
    }
    bool IsCancelled() const { return options.cancelFlag.Get(); }
    void CheckCancelled() const;

    bool isTimed = false;                    // reports come by a timer, so they need not deal with messages
    double scales[MaxLevels] = {1, 1, 1, 1}; // units of each level that the next deeper one divides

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
    OxProgressOptions options;
    OxList<Level> levels; // all that there can be
    OxStatic* statistics = nullptr;
    OxStatic* customStatistics = nullptr;
    uint64_t startTime, lastRefresh = 0; // milliseconds
};

OxString OxFormatDuration(int64_t seconds); // by its two largest units
