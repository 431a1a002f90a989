/*
 * Builds and drives the window that a long job reports to. SetText and SetPosition first check for
 * a cancel, then change one level and repaint. Refresh carries the progress of deeper levels up
 * into the first bar, from which the times are estimated. Unless isTimed is set, position reports
 * also deal with pending messages, so a click on Cancel sets the flag during one report and takes
 * effect at the next check.
 */
#include "gui/dialogs/ProgressWindow.h"

#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/PanelGradient.h"
#include "gui/controls/ProgressBar.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "platform/Clock.h"

OxProgressWindow::OxProgressWindow(OxControl* owner, const OxContentDataRef& text, double min, double max,
                                   const OxProgressOptions& options)
    : OxWindow(owner, OxString(), options.title.IsEmpty() ? OxTranslate("Wait please...") : options.title),
      min(min), max(max), options(options), startTime(platform::GetMilliseconds())
{
    captionType = OxCaptionType::None;
    Set(OxControlFlag::StyleLook);
    Set(OxControlFlag::CloseOnEscape, false);
    Set(OxControlFlag::AutoSaveState, false);
    auto* header =
        new OxPanelGradientBlack(this, "gradient", OxContentDataRef::FromLabel(GetCaption()), true);
    header->SetFont(OxStdFont::Large3);
    (new OxLayoutTop(this))->Add(header);
    new OxLayoutOccupyBorder(this, 8, 8, 8, 8);
    if (options.canCancel) {
        auto* cancel = new OxButton(this, "cancel", OxButton::Cancel);
        cancel->modalValue = OxModalValue::None; // asks first
        cancel->OnClick.AddHandler(this, &OxProgressWindow::OnCancel);
        (new OxLayoutBottom(this))->Add(cancel);
    }
    AddStatistics();

    auto* rows = new OxLayoutVertical(this);
    // Rows for all MaxLevels are made at once, so SetLevelCount only has to show or hide them.
    for (int i = 0; i < MaxLevels; i++) {
        auto* info = new OxStatic(this, "info", i ? OxContentDataRef::FromText(OxString()) : text, true);
        info->layoutBorder = {10, 10};
        info->minimalClientSize = {300, 40};
        auto* bar = new OxProgressBar(this, "progress", min, max);
        bar->layoutBorder = {3, 3};
        rows->Add(info);
        rows->Add(bar);
        // The default position of minus infinity clamps to min. A job over 0..100 that passes 40
        // starts with the first bar at 40, while deeper levels begin at min.
        levels.Add({info, bar, i ? min : std::clamp(options.position, min, max)});
        bar->SetValue(levels[i].position);
    }
    SetLevelCount(options.levelCount);
    ShowModalAsync(owner);
    if (options.hasStatistics)
        SetTimer(1000);
    UpdateStatistics();
    UpdateWindow();
}

// The job may be done while the user is asked whether to cancel it.
OxProgressWindow::~OxProgressWindow()
{
    OxWindows::Get()->GetWindowSystem().CancelModalRuns(*this);
    CloseWindow();
}

void OxProgressWindow::AddStatistics()
{
    auto* row = new OxContainer(this, "StatisticsContainer");
    row->SetVisible(options.hasStatistics);
    (new OxLayoutBottom(this))->Add(row);
    OxContentDataRef picture;
    picture.Change().SetStdBitmap(OxStdBitmap::Notice);
    (new OxLayoutLeft(row))->Add(new OxStatic(row, "image", picture));
    customStatistics = new OxStatic(row, "CustomStatistics", OxContentDataRef());
    customStatistics->SetVisible(false);
    (new OxLayoutRight(row))->Add(customStatistics);
    // The placeholder already has the three lines that UpdateStatistics writes.
    statistics = new OxStatic(row, "Statistics", OxContentDataRef::FromText("\n\n "), true);
    statistics->minimalClientSize.x = 250;
    row->SetClientControl(statistics);
}

void OxProgressWindow::SetLevelCount(int count)
{
    // A count of 0 becomes 1 and 9 becomes 4, so the first level is shown whatever is passed.
    options.levelCount = std::clamp(count, 1, MaxLevels);
    {
        // The pause ends with this block, before the minimal size is reset for the rows that are
        // now shown.
        LayoutPause pause(*this);
        for (int i = 0; i < MaxLevels; i++) {
            levels[i].info->SetVisible(i < options.levelCount);
            levels[i].bar->SetVisible(i < options.levelCount);
        }
    }
    ResetMinimalSize();
}

void OxProgressWindow::SetCustomStatistics(const OxString& text)
{
    customStatistics->SetContent(OxContentDataRef::FromText(text));
    customStatistics->SetVisible(!text.IsEmpty());
    ResetMinimalSize();
}

void OxProgressWindow::CheckCancelled() const
{
    if (options.throwsWhenCancelled && IsCancelled())
        OxThrow(OxException::General, "Processing has been canceled.");
}

void OxProgressWindow::SetText(const OxContentDataRef& text, int level)
{
    CheckCancelled();
    levels[level].info->SetContent(text);
    UpdateWindow();
    // Unlike Refresh, this has no time limit and ignores isTimed: each new text costs a repaint
    // and a round of messages.
    ProcessPendingMessages();
}

void OxProgressWindow::SetPosition(double position, int level)
{
    CheckCancelled();
    position = std::clamp(position, min, max);
    // Stands before the comparison below, so reporting min again on the first level restarts the
    // clock even if the position is there already.
    if (position == min && level == 0)
        startTime = platform::GetMilliseconds();
    // An unchanged position leaves the deeper levels where they are, and skips the repaint and the
    // messages.
    if (position == levels[level].position)
        return;
    levels[level].position = position;
    for (int i = level + 1; i < MaxLevels; i++)
        levels[i].position = min;
    Refresh();
}

void OxProgressWindow::Refresh()
{
    constexpr int Period = 100; // milliseconds
    double fraction = 0;
    // Goes from the deepest shown level up: each bar gets its own position plus the finished
    // fraction of the bar below, times its scale. Over 0..10 with positions 3 and 5 and scales of
    // 1, the lower bar is half full and the upper one shows 3.5; with a scale of 2 it would show
    // 4.
    for (int i = options.levelCount; i-- > 0;) {
        levels[i].bar->SetValue(levels[i].position + scales[i] * fraction);
        fraction = levels[i].bar->GetFraction();
    }
    uint64_t now = platform::GetMilliseconds();
    // The bars have their values by now. The times, the repaint and the messages wait for the
    // period to pass, so a job may report from a tight loop.
    if (now - lastRefresh < Period)
        return;
    lastRefresh = now;
    UpdateStatistics();
    UpdateWindow();
    if (!isTimed)
        ProcessPendingMessages();
}

void OxProgressWindow::UpdateStatistics()
{
    double done = levels[0].bar->GetFraction();
    int64_t elapsed = (platform::GetMilliseconds() - startTime) / 1000;
    OxString estimated, remaining;
    // At zero there is nothing to divide by, so both texts stay empty. With 30 s gone at a
    // fraction of 0.25, the whole takes 120 s and 90 s remain.
    if (done > 1e-8) {
        int64_t all = (int64_t)((double)elapsed / done);
        estimated = OxFormatDuration(all);
        remaining = OxFormatDuration(all - elapsed);
    }
    statistics->SetContent(
        OxContentDataRef::FromText(OxFormat(OxTranslate("Elapsed: {0}\nEstimated: {1}\nRemaining: {2}"))
                                       .Arg(OxFormatDuration(elapsed))
                                       .Arg(estimated)
                                       .Arg(remaining)));
}

void OxProgressWindow::OnCancel(OxOnClickParams*)
{
    // Sets just the flag; the job runs on until its next report throws or it looks at IsCancelled
    // itself.
    if (OxShowQuestion(OxTranslate("Are you sure you want to cancel the operation?"), this))
        options.cancelFlag.Set(true);
}

OxString OxFormatDuration(int64_t seconds)
{
    constexpr struct {
        int64_t length, lower; // in seconds
        const char* pattern;
    } Units[] = {{86400, 3600, "{0} days, {1} hours"}, {3600, 60, "{0} hours, {1} min"}};
    // The first unit that fits decides the pattern, and the rest is cut off, not rounded: 93784 s
    // gives 1 days, 2 hours and 3725 s gives 1 hours, 2 min. Below an hour the last line applies,
    // so 59 s gives 0 min, 59 sec.
    for (const auto& unit : Units)
        if (seconds >= unit.length)
            return OxFormat(OxTranslate(unit.pattern))
                .Arg(seconds / unit.length)
                .Arg(seconds % unit.length / unit.lower);
    return OxFormat(OxTranslate("{0} min, {1} sec")).Arg(seconds / 60).Arg(seconds % 60);
}
