#pragma once

#include "core/Relaxed.h"
#include "dsp/LevelMeters.h"
#include "gui/Panel.h"
#include "gui/lists/Menu.h"
#include "gui/windows/ControlInvalidator.h"

class OxAxisRenderer;
class OxLayout;

// Row of level meters and their scales. Its owner tells the processing where to feed them, and ends that
// before the meters are deleted. They repaint themselves.
class OxPeakMeter : public OxContainer, public OxLevelMeters {
public:
    class Item;

    // Beside a gain reduction meter
    struct GainScale {
        int lowest, highest = 0, step = 0; // dB; without a step it has four parts
        bool hasUnit = true, hasTicks = true;
        bool atRight = false; // of the meter
    };

    OxPeakMeter(OxControl* parent, const OxString& id);
    ~OxPeakMeter() override;

    // From left to right
    void CreatePeakMeter(Meter meter, const OxString& name);
    // Hangs from the top; 0 dB as the lowest level gives it the scale of peak meters.
    void CreateGainReductionMeter(const OxString& name, double lowestdB = 0,
                                  OxStdColor color = OxStdColor::Shape);
    void CreateAxisdB(bool atRight = false, bool hasTicks = true); // of peak meters
    void CreateAxisdBLogarithmic(const GainScale& scale);
    void CreateSpacer();

    void SetProcessing(int newChannelCount, double sampleRate); // silences the meters as well
    void ResetAll();                                            // the highest peaks

    void FeedPeak(int meter, int channel, double peak, int samples) override;
    void Actualise() override; // repaints what has moved
    void OnTimer() override;   // levels fall while no blocks come, as in bypass
    void FinishBlock() override { invalidator.InvalidateAll(); }

private:
    void AddItem(Meter meter, Item* item);
    void AddAxis(OxAxisRenderer* renderer, bool atRight, bool hasTicks);
    int GetShownCount() const;
    void ActualiseItems();
    void OnChannelsClick(OxOnClickParams*);
    void OnChannelsMenu(OxOnNotifyParams*);

    OxLayout* row;
    OxList<OxAxisRenderer*> renderers;   // of the scales
    Item* items[GainReduction + 1] = {}; // null where there is none
    OxRelaxed<int> channelCount = 2;
    int fallingSamples = 0;        // in a period of the timer
    OxRelaxed<int> firstShown = 0; // when there are more channels than bars
    OxOwnedPointer<OxMenu> channelsMenu;
    OxControlInvalidator invalidator;
};
