/*
 * Turns the user's settings into the coefficients, step functions and release time function with
 * which the base follower runs. Update works out what all channels share, and PrepareBlock then
 * hands each channel its part. The custom steps are static and reach their curves through
 * channel.Owner, so PrepareBlock must have run on a channel before they do.
 */
#include "plugin/follower/AttackReleaseProcessor.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"

#include <algorithm>

namespace {
// Modes are stored by identifier, not by number. On loading, a missing attribute leaves the mode
// as it was.
template <class E>
void StoreMode(const OxStoreContext& context, const OxString& name, int& mode, int defaultMode)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving()) {
        item.SetAttribute(name, OxEnumIdentifierFromIndex<E>(mode));
    } else if (const OxString* text = item.FindAttribute(name)) {
        // Set before parsing, for a text that TryParse doesn't know.
        mode = defaultMode;
        E::TryParse(*text, mode);
    }
}

bool IsCustom(int mode)
{
    // Counts Custom and every mode after it, as these are the ones that need a built curve.
    return mode >= OxAttackReleaseMode::Custom;
}
} // namespace

void OxAttackReleaseProcessor::Settings::Store(const OxStoreContext& context)
{
    context.StoreAlways("Attack", Attack);
    context.StoreAlways("Release", Release);
    context.StoreAlways("AutoReleaseSpeed", AutoReleaseSpeed);
    context.StoreAlways("Threshold", Threshold);
    context.StoreAlways("RMSLength", RMSLength);
    context.StoreAlways("PeakHold", PeakHold);
    context.StoreAlways("TrueRMS", TrueRMS);
    StoreMode<OxReleaseTimeMode>(context, "ReleaseTimeMode", ReleaseTimeMode, OxReleaseTimeMode::Manual);
    StoreMode<OxAttackReleaseMode>(context, "AttackMode", AttackMode, OxAttackReleaseMode::Fast);
    StoreMode<OxAttackReleaseMode>(context, "ReleaseMode", ReleaseMode, OxAttackReleaseMode::Fast);
}

OxAttackReleaseProcessor::OxAttackReleaseProcessor()
{
    // Gives both curves their end points before the first Update can build from them.
    ResetShapes();
}

void OxAttackReleaseProcessor::ResetShapes()
{
    for (OxEnvelope* shape : {&AttackShape, &ReleaseShape}) {
        *shape = OxEnvelope(0, 1, 0, 4);
        shape->AddEndPoints(1, 1);
    }
}

void OxAttackReleaseProcessor::Update(const Settings& settings)
{
    // Must come first: the steps below read the member, not the setting.
    SampleRate = settings.SampleRate;
    Attack = OxCoefficientFromTime(settings.Attack * SampleRate);
    UpdateDetector(settings);
    ChooseSteps(settings);
    UpdateReleaseTimes(settings);
}

void OxAttackReleaseProcessor::PrepareBlock(Channel& channel) const
{
    channel.Counter = 0;
    channel.Owner = this;
    // Peak detection wins over TrueRMS, so a window is set up only when it has a length.
    if (RmsMode && !PeakMode)
        channel.Window.SetLength(WindowLength, float(channel.Level));
    // Where the release time varies, channel.Release is left to the function that varies it.
    if (!UpdateReleaseTime)
        channel.Release = Release;
}

void OxAttackReleaseProcessor::UpdateDetector(const Settings& settings)
{
    // In samples: 0.01 s at 48000 Hz gives 480.
    WindowLength = settings.RMSLength * SampleRate;
    PeakMode = OxIsZero(WindowLength);
    RmsMode = settings.TrueRMS;
    Average = OxCoefficientFromTime(WindowLength);
    // The two weights add up to 1, so a steady input settles at its own level.
    InputGain = 1 - Average;
    PeakDecay = OxCoefficientFromTime(settings.PeakHold * SampleRate);
}

void OxAttackReleaseProcessor::ChooseSteps(const Settings& settings)
{
    // Both tables are indexed by the mode, so their order must follow the enumeration. One mode
    // picks different curves for the two directions: mode 0 is logarithmic in attack but squared
    // in release.
    constexpr Step AttackSteps[] = {StepLogarithmic,  StepSquareRoot,     StepAdaptiveAttack,
                                    StepLinear,       StepSquared,        StepExtremeAttack,
                                    StepCustomAttack, StepCustomLogAttack};
    constexpr Step ReleaseSteps[] = {StepSquared,       StepLinear,          StepSquareRoot,
                                     StepLogarithmic,   StepAdaptiveRelease, StepExtremeRelease,
                                     StepCustomRelease, StepCustomLogRelease};
    // A curve is built only while its mode is chosen, so an edited shape takes effect at the next
    // Update.
    if (IsCustom(settings.AttackMode))
        attackComputer.Build(AttackShape);
    if (IsCustom(settings.ReleaseMode))
        releaseComputer.Build(ReleaseShape);
    AttackStep = AttackSteps[settings.AttackMode];
    ReleaseStep = ReleaseSteps[settings.ReleaseMode];
}

void OxAttackReleaseProcessor::UpdateReleaseTimes(const Settings& settings)
{
    // At least 1 ms, even when the attack is 0.
    double shortest = std::max(settings.Attack, 0.001), longest = settings.Release;
    // The cap keeps this at 0.0001 or more, as it is divided by below. A threshold of 0.3 gives
    // 0.7.
    double aboveThreshold = 1 - std::min(settings.Threshold, 0.9999); // up to full level
    Release = OxCoefficientFromTime(settings.Release * SampleRate);
    Times = {0, 0, shortest, longest, settings.Threshold, SampleRate};
    auto linear = settings.Threshold <= 0 ? UpdateReleaseTimeLinearFromZero : UpdateReleaseTimeLinear;

    switch (settings.ReleaseTimeMode) {
    case OxReleaseTimeMode::Manual:
        // Null tells PrepareBlock to use the fixed release.
        UpdateReleaseTime = nullptr;
        break;
    case OxReleaseTimeMode::Automatic:
    case OxReleaseTimeMode::AutomaticFast:
        UpdateReleaseTime = settings.ReleaseTimeMode == OxReleaseTimeMode::Automatic
                                ? UpdateReleaseTimeAutomatic
                                : UpdateReleaseTimeAutomaticFast;
        // The automatic functions take their times in samples, the other ones in seconds.
        Times.Shortest *= SampleRate;
        Times.Longest *= SampleRate;
        Times.Rising = 16 * settings.AutoReleaseSpeed;
        Times.Falling = -Times.Rising;
        break;
    case OxReleaseTimeMode::Linear1:
        UpdateReleaseTime = UpdateReleaseTimeCurved;
        Times.Falling = 1 / aboveThreshold;
        Times.Rising = longest - shortest;
        break;
    case OxReleaseTimeMode::Linear2:
        UpdateReleaseTime = linear;
        // Seconds per unit of level: from 0.001 to 0.01 s above a threshold of 0.3 is 0.009 / 0.7,
        // about 0.0129.
        Times.Falling = (longest - shortest) / aboveThreshold;
        break;
    case OxReleaseTimeMode::Opto:
        UpdateReleaseTime = linear;
        // The same line turned round: it begins at the longest time, hence the change of Shortest,
        // and falls to the shortest one at full level.
        Times.Falling = (shortest - longest) / aboveThreshold;
        Times.Shortest = longest;
        break;
    }
}

// Custom curves

double OxAttackReleaseProcessor::GetCustomWeight(OxEnvelopeComputer& shape, double distance,
                                                 double coefficient)
{
    // Distances jump from sample to sample, so the cursor is placed anew for each reading. This
    // also lets channels share one computer.
    shape.Rewind(distance);
    double speed = shape.GetValueSequential(distance);
    // The small term keeps the level moving where the curve is 0, and the cap keeps a step from
    // passing the input. A speed of 0.5 with a coefficient of 0.99 gives 0.25 * 0.01 = 0.0025.
    return std::min((speed * speed + 1e-10) * (1 - coefficient), 1.0);
}

static const OxAttackReleaseProcessor& GetProcessor(const OxFollower::Channel& channel)
{
    // The cast holds because PrepareBlock of this class has set Owner.
    return static_cast<const OxAttackReleaseProcessor&>(*channel.Owner);
}

void OxAttackReleaseProcessor::StepCustomAttack(Channel& channel, double x, double c)
{
    double distance = x - channel.Smoothed;
    channel.Smoothed += distance * GetCustomWeight(GetProcessor(channel).attackComputer, distance, c);
}

void OxAttackReleaseProcessor::StepCustomRelease(Channel& channel, double x, double c)
{
    // Turned round against the attack, so that a falling level also gives the curve a positive
    // distance.
    double distance = channel.Smoothed - x;
    channel.Smoothed -= distance * GetCustomWeight(GetProcessor(channel).releaseComputer, distance, c);
}

void OxAttackReleaseProcessor::StepCustomLogAttack(Channel& channel, double x, double c)
{
    double distance = x - channel.Smoothed;
    // StepLogarithmic expects a coefficient, so the weight is turned back into one: 0.0025 becomes
    // 0.9975.
    StepLogarithmic(channel, x, 1 - GetCustomWeight(GetProcessor(channel).attackComputer, distance, c));
}

void OxAttackReleaseProcessor::StepCustomLogRelease(Channel& channel, double x, double c)
{
    double distance = channel.Smoothed - x;
    StepLogarithmic(channel, x, 1 - GetCustomWeight(GetProcessor(channel).releaseComputer, distance, c));
}
