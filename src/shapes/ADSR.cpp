/*
 * Builds an envelope for notes as one shape over samples and moves running notes through it.
 * Update computes the ends of the stages, then the shape from the numbers or from the two drawn
 * envelopes, and last the computer that evaluates it, so it has to run before positions mean
 * anything. NoteOn, NoteOff and Advance keep what belongs to a note in the caller's RunState, but
 * they share the computer and its cursor.
 */
#include "shapes/ADSR.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"

namespace {

// Has to be above 0: it keeps decayEnd and sustainEnd apart, without which Advance would go from
// decay straight into release.
constexpr double SustainLength = 0.05; // seconds that the held stretch has in the shape

// The offset moves the points but not the range, which the caller sets where it matters.
void StretchX(OxEnvelope& envelope, double factor, double offset)
{
    envelope.MinX *= factor;
    envelope.MaxX *= factor;
    for (OxEnvelopePoint& point : envelope.Points)
        point.x = point.x * factor + offset;
}

void ScaleY(OxEnvelope& envelope, double factor)
{
    envelope.MinY *= factor;
    envelope.MaxY *= factor;
    for (OxEnvelopePoint& point : envelope.Points)
        point.y *= factor;
}

} // namespace

OxADSR::OxADSR()
{
    EnvelopeAttack.AddEndPoints(0, 0.5);
    EnvelopeAttack.Points.Insert(1, {0.5, 1});
    EnvelopeRelease.AddEndPoints(1, 0);
    // Room for the largest shape made of numbers, 7 points and 15 items. The shape stays empty
    // until the first Update.
    shape.Points.EnsureCapacity(MaxPoints);
    computer.Reserve(MaxPoints);
}

void OxADSR::Update()
{
    OxLocker locker(Lock);
    UpdateStages();
    if (CustomShape)
        BuildCustomShape();
    else
        BuildShape();
    computer.Build(shape);
}

void OxADSR::UpdateStages()
{
    // With the default settings attackEnd and holdEnd are 441, decayEnd 882, sustainEnd 882 + 2205
    // = 3087 and releaseEnd 5292. A custom shape has no delay, hold or decay, so its attackEnd,
    // holdEnd and decayEnd are the same.
    delayEnd = CustomShape ? 0 : Delay * SampleRate;
    attackEnd = delayEnd + Attack * SampleRate;
    holdEnd = CustomShape ? attackEnd : attackEnd + Hold * SampleRate;
    decayEnd = CustomShape ? attackEnd : holdEnd + Decay * SampleRate;
    sustainEnd = decayEnd + SustainLength * SampleRate;
    releaseEnd = sustainEnd + Release * SampleRate;
}

void OxADSR::BuildShape()
{
    auto add = [this](double x, double y, double c, double smoothLeft, double smoothRight) {
        OxEnvelopePoint point(x, y, c);
        point.Flags = 0;
        point.SmoothX1 = smoothLeft;
        point.SmoothX2 = smoothRight;
        shape.Points.Add(point);
    };
    shape.Points.Reset();
    // The attack's curvature is negated because it rises while decay and release fall, and a
    // curvature counts relative to the direction of its segment.
    add(0, 0, -AttackShape, 0, 0);
    if (delayEnd > 0)
        add(delayEnd, 0, -AttackShape, Smoothing, Smoothing);
    add(attackEnd, 1, DecayShape, Smoothing, Smoothing);
    if (holdEnd - 1e-20 > attackEnd)
        add(holdEnd, 1, DecayShape, Smoothing, Smoothing);
    if (!OxAreEqual(Sustain, 1))
        add(decayEnd, Sustain, 0, Smoothing, 0);
    add(sustainEnd, Sustain, ReleaseShape, 0, 0);
    add(releaseEnd, 0, 0, 0, 0);
    shape.MinX = 0;
    shape.MaxX = releaseEnd;
}

void OxADSR::BuildCustomShape()
{
    shape = EnvelopeAttack;
    StretchX(shape, attackEnd, 0);
    shape.MinX = 0;
    shape.MaxX = releaseEnd;

    releaseStage = EnvelopeRelease;
    StretchX(releaseStage, Release * SampleRate, sustainEnd);
    // The default attack ends at 0.5 and the release starts at 1, so the release is scaled by 0.5
    // and the held stretch between them is level. A start of 0 can't be scaled to another value.
    if (!releaseStage.Points.IsEmpty() && !shape.Points.IsEmpty()) {
        double start = releaseStage.Points[0].y;
        if (!OxIsZero(start)) // starts where the attack ends
            ScaleY(releaseStage, shape.Points.GetLast().y / start);
    }
    releaseStage.FitY();
    shape.AppendPoints(releaseStage);
    shape.ClampPoints();
}

void OxADSR::Store(const OxStoreContext& context)
{
    // Every number is written, and a missing one keeps its value.
    auto store = [&context](const char* name, OxRelaxed<double>& value, double low, double high) {
        OxXMLItem& item = context.GetItem();
        if (context.IsSaving())
            item.SetAttribute(name, value);
        else if (const OxString* text = item.FindAttribute(name))
            value = std::clamp(text->ToDouble(), low, high);
    };
    store("Attack", Attack, 0, Longest);
    store("Release", Release, 0, Longest);
    // Comes before the branch, since on loading it decides which settings are read.
    context.Store("CustomShape", CustomShape, false);
    if (CustomShape) {
        EnvelopeAttack.Store(context.GetSubContext("EnvelopeAttack"));
        EnvelopeRelease.Store(context.GetSubContext("EnvelopeRelease"));
    } else {
        store("Delay", Delay, 0, Longest);
        store("Hold", Hold, 0, Longest);
        store("Decay", Decay, 0, Longest);
        store("AttackShape", AttackShape, -1, 1);
        store("DecayShape", DecayShape, -1, 1);
        store("ReleaseShape", ReleaseShape, -1, 1);
        store("Sustain", Sustain, 0, 1);
        store("Smoothing", Smoothing, 0, 1);
    }
    if (!context.IsSaving())
        Update();
}

void OxADSR::NoteOn(RunState& state, double startPosition)
{
    // An ended envelope starts anew. One in decay, held stretch or release moves to the place in
    // the attack that has its value, which avoids a leap; one before holdEnd just runs on.
    if (state.Position >= releaseEnd)
        state.Position = startPosition;
    else if (state.Position >= holdEnd)
        state.Position = FindInAttack(GetValue(state.Position));
    state.ReleaseCountdown = 1e50;
}

void OxADSR::NoteOff(RunState& state, double offset)
{
    // The rest of attack and decay is played first and counts towards the offset. With an offset
    // of 100 and 20 samples left to decayEnd, 80 remain to wait; a negative result releases as
    // soon as decayEnd is reached.
    if (state.Position < releaseEnd)
        state.ReleaseCountdown = offset - std::max(decayEnd - state.Position, 0.0);
}

double OxADSR::Advance(RunState& state, double step)
{
    double value = GetValue(state.Position);
    if (state.Position < decayEnd) // a long step doesn't leap over the held stretch
        state.Position = std::min(state.Position + step, decayEnd);
    else if (state.Position >= sustainEnd)
        state.Position += step;
    else if (state.ReleaseCountdown >= 1)
        state.ReleaseCountdown -= step;
    else
        state.Position = sustainEnd;
    return value;
}

double OxADSR::GetValue(double position)
{
    computer.Rewind(position);
    return computer.GetValueSequential(position);
}

double OxADSR::FindInAttack(double value)
{
    if (!CustomShape && OxIsZero(AttackShape))
        return delayEnd + value * (attackEnd - delayEnd);
    double low = delayEnd, high = attackEnd;
    // Bisection, for an attack that rises. Twenty halvings narrow 441 samples to less than a
    // thousandth of one; a value above the whole attack ends up next to attackEnd.
    for (int i = 0; i < 20; i++) {
        double middle = (low + high) / 2;
        (GetValue(middle) < value ? low : high) = middle;
    }
    return (low + high) / 2;
}
