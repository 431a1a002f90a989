/*
 * Shows peak levels and gain reductions as bars beside scales in decibels, with the highest peak
 * below each meter. FeedPeak puts the peaks of a block into the levels of an item, and Actualise
 * then repaints the bars and texts that have changed. When Actualise isn't called for a while, a
 * timer feeds silence so that the bars fall. SetProcessing adapts all items to the channels and
 * the sample rate, and starts their levels anew.
 */
#include "gui/graphs/PeakMeter.h"

#include "core/Format.h"
#include "dsp/PeakLevels.h"
#include "gui/controls/BarMeter.h"
#include "gui/controls/Button.h"
#include "gui/controls/Static.h"
#include "gui/controls/StaticAxis.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSide.h"
#include "values/Formatters.h"

#include <cmath>

namespace {
// The first is how long the meters wait for the next block, the second how often they fall after
// that.
constexpr int LongestBlock = 400, FallPeriod = 50; // milliseconds
constexpr OxTextFlags::Value Centered = OxTextFlags::Center | OxTextFlags::Middle;

OxContentDataRef MakeText(const OxString& text)
{
    return OxContentDataRef::FromText(text, Centered | OxTextFlags::SingleLine);
}

// Name above and foot below are as high beside scales as beside meters, so that both are level.
void AddName(OxControl& parent, const OxString& name)
{
    auto* label = new OxStatic(&parent, "name", MakeText(name), true);
    label->font = OxStdFont::Bold;
    (new OxLayoutTop(&parent))->Add(label);
}

void AddFoot(OxControl& parent, OxControl* foot)
{
    foot->Set(OxControlFlag::TabStop, false);
    foot->minimalClientSize = {32, 16};
    foot->layoutRatio.y = 0;
    (new OxLayoutBottom(&parent))->Add(foot);
}
} // namespace

// Bars of the channels, and the highest peak in a button that forgets it.
class OxPeakMeter::Item : public OxContainer {
public:
    Item(OxPeakMeter& meters, Meter meter, const OxString& name, double lowestdB = 0,
         OxStdColor color = OxStdColor::Shape);

    void SetShownCount(int count);
    void Actualise() override;
    // How far up the bars an amplitude or a gain stands, 0..1
    double GetPosition(double level) const
    {
        // An amplitude of 0 gives a logarithm of minus infinity, which the outer maximum turns
        // into 0. With lowestdB = -24, a level of 0.5 is about -6 dB and stands at 1 - 6 / 24 =
        // 0.75. On the other scale, 0.25 stands at its root, 0.5.
        level = std::max(level, 0.0);
        return lowestdB < 0 ? std::max(1 - 20 * std::log10(level) / lowestdB, 0.0) : std::sqrt(level);
    }

    const bool isReduction;
    OxPeakLevels levels; // of gain reductions what is missing to a gain of 1

private:
    class Bar;
    class Peak;

    void OnPeakClick(OxOnClickParams*);

    OxPeakMeter& meters;
    const double lowestdB; // 0: the scale of peak meters
    const OxStdColor color;
    Bar* bars[OxPeakLevels::MaxChannels];
    Peak* peak;
};

class OxPeakMeter::Item::Bar : public OxBarMeter {
public:
    Bar(Item& item, int channel)
        : OxBarMeter(&item, OxString("Channel") + OxString::FromInt64(channel)), item(item), channel(channel)
    {
        constexpr double HighFrom = 0.9;
        // The first range is the level, the second the mark of the held peak. Paint gives both
        // their places.
        ranges.AppendRepeated(2,
                              item.isReduction ? Range{.color = item.color} : Range{.threshold = HighFrom});
    }

    void Actualise() override
    {
        // Compares with what was last painted, not last measured, so that small steps add up until
        // they can be seen.
        if (GetPlaces() != shown)
            Invalidate();
    }

    void Paint(OxDrawer& drawer) override
    {
        shown = GetPlaces();
        if (item.isReduction) { // hangs from the top
            ranges[0].from = shown.level;
            ranges[0].to = 1;
        } else {
            ranges[0].to = shown.level;
        }
        // A range without extent, as only a mark is wanted.
        ranges[1].from = ranges[1].to = shown.held;
        OxBarMeter::Paint(drawer);
    }

private:
    struct Places {
        // GetPosition never gives less than 0, so the first comparison always finds a difference.
        double level = -1, held = -1;

        bool operator==(const Places& other) const // to the eye
        {
            constexpr double Step = 1e-3;
            return std::abs(level - other.level) < Step && std::abs(held - other.held) < Step;
        }
    };

    Places GetPlaces() const
    {
        double level = item.levels.GetLevel(channel), held = item.levels.GetHeld(channel);
        // The levels hold what is missing to a gain of 1, and this turns it back into the gain:
        // 0.3 missing stands where 0.7 does.
        if (item.isReduction)
            return {item.GetPosition(1 - level), item.GetPosition(1 - held)};
        return {item.GetPosition(level), item.GetPosition(held)};
    }

    Places shown;
    Item& item;
    int channel;
};

class OxPeakMeter::Item::Peak : public OxButton {
public:
    explicit Peak(Item& item) : OxButton(&item, "Content", MakeText(" ")), item(item)
    {
        SetButtonLook(false);
        Set(OxControlFlag::UseParentHelp);
    }

    void Actualise() override
    {
        if (item.levels.GetHighest() != shown)
            Invalidate();
    }

    OxContentDataRef GetContent() override
    {
        double highest = item.levels.GetHighest();
        // The text is made only when it is asked for and the peak is another one. Actualise just
        // compares numbers and invalidates.
        if (highest != shown) {
            shown = highest;
            ReplaceContent(MakeText(FormatDB(item.isReduction ? 1 - highest : highest)));
        }
        return OxButton::GetContent();
    }

private:
    Item& item;
    double shown = -1;
};

OxPeakMeter::Item::Item(OxPeakMeter& meters, Meter meter, const OxString& name, double lowestdB,
                        OxStdColor color)
    : OxContainer(&meters, name), isReduction(meter == GainReduction), meters(meters), lowestdB(lowestdB),
      color(color)
{
    AddName(*this, name);
    peak = new Peak(*this);
    peak->OnClick.AddHandler(this, &Item::OnPeakClick);
    peak->OnRightClick.AddHandler(&meters, &OxPeakMeter::OnChannelsClick);
    AddFoot(*this, peak);
    auto* row = new OxLayoutHorizontal(this);
    // Bars are made for the largest number of channels, and SetShownCount hides those not needed.
    // So a change of channels creates no controls.
    for (int i = 0; i < OxPeakLevels::MaxChannels; i++) {
        bars[i] = new Bar(*this, i);
        bars[i]->OnRightClick.AddHandler(&meters, &OxPeakMeter::OnChannelsClick);
        row->Add(bars[i]);
    }
}

void OxPeakMeter::Item::SetShownCount(int count)
{
    for (int i = 0; i < OxPeakLevels::MaxChannels; i++)
        bars[i]->SetVisible(i < count);
}

void OxPeakMeter::Item::Actualise()
{
    // Hidden bars are left out. They still know what they last painted, and compare with that once
    // they are shown again.
    peak->Actualise();
    for (Bar* bar : bars)
        if (bar->IsShown())
            bar->Actualise();
}

void OxPeakMeter::Item::OnPeakClick(OxOnClickParams*)
{
    // A plain click resets all meters, one with Ctrl only this.
    if (!(GetKeyState() & OxSystemEvent::Ctrl)) {
        meters.ResetAll();
        return;
    }
    levels.ResetHighest();
    Invalidate();
}

OxPeakMeter::OxPeakMeter(OxControl* parent, const OxString& id)
    : OxContainer(parent, id), row(new OxLayoutHorizontal(this)), invalidator(this)
{
    SetHelp(OxTranslate("<name>Meters panel</name> shows up to 8 surround channels, always those that are "
                        "processed (mono and stereo in mid/side mode). The box below each meter holds the "
                        "maximum; a click resets it. <value>In</value> is the peak level of the input, "
                        "<value>Out</value> that of the output, which should stay below 0 dB."));
}

OxPeakMeter::~OxPeakMeter() = default;

void OxPeakMeter::CreatePeakMeter(Meter meter, const OxString& name)
{
    AddItem(meter, new Item(*this, meter, name));
}

void OxPeakMeter::CreateGainReductionMeter(const OxString& name, double lowestdB, OxStdColor color)
{
    AddItem(GainReduction, new Item(*this, GainReduction, name, lowestdB, color));
}

void OxPeakMeter::AddItem(Meter meter, Item* item)
{
    // There is one place for each kind of meter. FeedPeak finds the item by it, while the order of
    // creation decides where it stands in the row.
    items[meter] = item;
    item->SetShownCount(GetShownCount());
    row->Add(item);
}

void OxPeakMeter::CreateAxisdB(bool atRight, bool hasTicks)
{
    AddAxis(new OxAxisRendererVolumedB, atRight, hasTicks);
}

void OxPeakMeter::CreateAxisdBLogarithmic(const GainScale& scale)
{
    // A step of 0 asks for about four intervals: -60 to 0 gives 15. A range of less than 4 would
    // give 0, hence the minimum of 1.
    int step = scale.step ? scale.step : std::max(1, (scale.highest - scale.lowest) / 4);
    AddAxis(new OxAxisRendererVolumedBValues(scale.lowest, scale.highest, step, scale.hasUnit), scale.atRight,
            scale.hasTicks);
}

void OxPeakMeter::AddAxis(OxAxisRenderer* renderer, bool atRight, bool hasTicks)
{
    renderers.Add(renderer);
    auto* column = new OxContainer(this, OxString());
    column->layoutRatio.x = 0;
    // An empty name and foot keep the scale as high as the bars beside it.
    AddName(*column, " ");
    AddFoot(*column, new OxStatic(column, "Content", MakeText(" ")));
    auto* axis = new OxStaticAxis(column, "dB", renderer);
    axis->minimalClientSize.x = 40;
    axis->ticksAtStart = atRight;
    axis->hasTicks = hasTicks;
    column->SetClientControl(axis);
    row->Add(column);
}

void OxPeakMeter::CreateSpacer()
{
    row->Add(new OxSpacer(this, "Spacer", {2, 2}));
}

int OxPeakMeter::GetShownCount() const
{
    return std::min(channelCount.Get(), OxPeakLevels::MaxChannels);
}

void OxPeakMeter::SetProcessing(int newChannelCount, double sampleRate)
{
    bool countChanged = newChannelCount != channelCount;
    // Has to be set before GetShownCount is used below, which reads it.
    channelCount = newChannelCount;
    // Moves the shown channels back when there are now too few behind the first one. If all fit,
    // it becomes 0.
    firstShown = std::min(firstShown.Get(), newChannelCount - GetShownCount());
    // The samples in one period of the timer: at 48000 Hz, 48000 * 50 / 1000 = 2400.
    fallingSamples = int(sampleRate * FallPeriod / 1000);
    for (Item* item : items) {
        // Kinds of meters that weren't created have no item.
        if (!item)
            continue;
        item->levels.SetSampleRate(sampleRate);
        item->levels.Reset();
        item->SetShownCount(GetShownCount());
    }
    if (countChanged)
        UpdateLayout();
    else
        Invalidate();
}

void OxPeakMeter::Actualise()
{
    // OnTimer comes only when no call has followed for this long. While blocks arrive, the bars
    // fall by what FeedPeak tells them alone.
    SetTimer(LongestBlock); // blocks begin it anew
    ActualiseItems();
}

void OxPeakMeter::ActualiseItems()
{
    for (Item* item : items)
        if (item)
            item->Actualise();
}

void OxPeakMeter::OnTimer()
{
    SetTimer(FallPeriod);
    // Silence of the length of the period, so that the bars fall as they would with silent blocks.
    for (Item* item : items)
        for (int i = 0; item && i < GetShownCount(); i++)
            item->levels.Feed(i, 0, fallingSamples);
    ActualiseItems();
}

void OxPeakMeter::ResetAll()
{
    for (Item* item : items)
        if (item)
            item->levels.ResetHighest();
    Invalidate();
}

void OxPeakMeter::FeedPeak(int meter, int channel, double peak, int samples)
{
    Item* item = items[meter];
    // If channel 4 is the first shown, channel 5 goes to bar 1. Peaks of channels that aren't
    // shown are dropped.
    int bar = channel - firstShown;
    // A gain of 0.7 is fed as 0.3, so that the strongest reduction is the highest peak. A gain
    // above 1 counts as no reduction.
    if (item && bar >= 0 && bar < GetShownCount())
        item->levels.Feed(bar, item->isReduction ? std::clamp(1 - peak, 0.0, 1.0) : peak, samples);
}

void OxPeakMeter::OnChannelsClick(OxOnClickParams*)
{
    int shown = GetShownCount();
    // All channels are visible, so there is nothing to choose.
    if (shown >= channelCount)
        return;
    channelsMenu.Set(new OxMenu(this));
    // With 4 channels of which 2 are shown, the entries are 1 & 2, 2 & 3 and 3 & 4. Each has its
    // first channel, counted from 0, as its id.
    for (int first = 0; first + shown <= channelCount; first++) {
        OxString text = OxTranslate("Show channels ") + OxString::FromInt64(first + 1);
        for (int i = 2; i <= shown; i++)
            text = text + " & " + OxString::FromInt64(first + i);
        channelsMenu->AddItem(new OxMenuItem(
            text, first == firstShown ? OxStdIcon::CheckBoxOn : OxStdIcon::CheckBoxOff, first));
    }
    channelsMenu->OnClose.AddHandler(this, &OxPeakMeter::OnChannelsMenu);
    // Returns before a choice is made, so the menu is kept in a member and OnChannelsMenu takes
    // the result.
    channelsMenu->ShowModalAsync(this);
}

void OxPeakMeter::OnChannelsMenu(OxOnNotifyParams*)
{
    // The id is the first channel to show. Closing the menu without a choice leaves the channels
    // as they are.
    if (channelsMenu->chosenId != OxMenu::NothingChosen)
        firstShown = channelsMenu->chosenId;
}
