/*
 * Maps the number of a filter type to its name, the parameters it responds to and a function that
 * builds it. The number is the index of a row in one constant table, which CreateFilter, Uses and
 * GetTypeNames share. CreateFilter destroys the filter in the storage of the object and constructs
 * the next one in the same place, without the heap. The new filter has no design yet, so
 * SetParameters has to follow before samples are processed.
 */
#include "effect/filters/PolymorphFilter.h"

#include <new>

using namespace OxAudioFilters;

namespace {
// Short names, so that the rows of the table can pass them as template arguments.
constexpr auto Octaves = OxSectionChain::Octaves, Multiples = OxSectionChain::Multiples;

// Makes a plain function for each combination of class and constructor arguments, all of one
// signature, so that a table can point to them. Build<Filter_Multi, LowPass, 2> constructs
// Filter_Multi(LowPass, 2). `auto` lets numbers, enumerators and pointers mix; the arguments have
// to be compile-time constants.
template <class Filter, auto... arguments>
OxGeneralizedFilter::FilterBase* Build(void* storage)
{
    // A filter that outgrows the storage stops the build here instead of running over the end of
    // the object. Raise StorageSize then.
    static_assert(sizeof(Filter) <= OxGeneralizedFilter::StorageSize);
    // Constructs in place, so the owner ends it with a call of the destructor and not with delete.
    return new (storage) Filter(arguments...);
}

// One row of the table. `uses` combines bits of OxGeneralizedFilter::Parameter; the frequency has
// no bit there, so a 0 as in "LP 6" leaves just that to set.
struct Type {
    const char* name;
    OxGeneralizedFilter::FilterBase* (*build)(void* storage);
    int uses; // parameters that mean something to it
};
// Everything is 1 | 2 | 4 | 8 = 15. Rows take away what has no effect: without Resonance it is 14
// for combs and diffusers, without CharacterRange 7 for polymorphs.
constexpr int Resonance = OxGeneralizedFilter::Resonance, Gain = OxGeneralizedFilter::Gain,
              CharacterRange = OxGeneralizedFilter::CharacterRange,
              Everything = Resonance | Gain | OxGeneralizedFilter::Character | CharacterRange;

// Settings store the numbers. "Over-X linear" and "Band-X linear" sound as the plain ones, and have to.
constexpr Type Types[] = {
    {"LP 6", Build<Filter_BiQuad, LowPass6>, 0},
    {"LP 12", Build<Filter_BiQuad, LowPass>, Resonance},
    {"LP 24", Build<Filter_Multi, LowPass, 2>, Resonance},
    {"LP 36", Build<Filter_Multi, LowPass, 3>, Resonance},
    {"LP 48", Build<Filter_Multi, LowPass, 4>, Resonance},
    {"LP 60", Build<Filter_Multi, LowPass, 5>, Resonance},
    {"LP 72", Build<Filter_Multi, LowPass, 6>, Resonance},
    {"LP 84", Build<Filter_Multi, LowPass, 7>, Resonance},
    {"LP 96", Build<Filter_Multi, LowPass, 8>, Resonance},
    {"LP 108", Build<Filter_Multi, LowPass, 9>, Resonance},
    {"LP 120", Build<Filter_Multi, LowPass, 10>, Resonance},
    {"HP 6", Build<Filter_BiQuad, HighPass6>, 0},
    {"HP 12", Build<Filter_BiQuad, HighPass>, Resonance},
    {"HP 24", Build<Filter_Multi, HighPass, 2>, Resonance},
    {"HP 36", Build<Filter_Multi, HighPass, 3>, Resonance},
    {"HP 48", Build<Filter_Multi, HighPass, 4>, Resonance},
    {"HP 60", Build<Filter_Multi, HighPass, 5>, Resonance},
    {"HP 72", Build<Filter_Multi, HighPass, 6>, Resonance},
    {"HP 84", Build<Filter_Multi, HighPass, 7>, Resonance},
    {"HP 96", Build<Filter_Multi, HighPass, 8>, Resonance},
    {"HP 108", Build<Filter_Multi, HighPass, 9>, Resonance},
    {"HP 120", Build<Filter_Multi, HighPass, 10>, Resonance},
    {"BP 12", Build<Filter_Multi, BandPass, 1>, Resonance},
    {"BP 24", Build<Filter_Multi, BandPass, 2>, Resonance},
    {"BP 36", Build<Filter_Multi, BandPass, 3>, Resonance},
    {"BP 48", Build<Filter_Multi, BandPass, 4>, Resonance},
    {"BP 60", Build<Filter_Multi, BandPass, 5>, Resonance},
    {"BP 72", Build<Filter_Multi, BandPass, 6>, Resonance},
    {"BP 84", Build<Filter_Multi, BandPass, 7>, Resonance},
    {"BP 96", Build<Filter_Multi, BandPass, 8>, Resonance},
    {"BP 108", Build<Filter_Multi, BandPass, 9>, Resonance},
    {"BP 120", Build<Filter_Multi, BandPass, 10>, Resonance},
    {"Notch 12", Build<Filter_Multi, Notch, 1>, Resonance},
    {"Notch 24", Build<Filter_Multi, Notch, 2>, Resonance},
    {"Notch 36", Build<Filter_Multi, Notch, 3>, Resonance},
    {"Notch 48", Build<Filter_Multi, Notch, 4>, Resonance},
    {"Notch 60", Build<Filter_Multi, Notch, 5>, Resonance},
    {"Notch 72", Build<Filter_Multi, Notch, 6>, Resonance},
    {"Notch 84", Build<Filter_Multi, Notch, 7>, Resonance},
    {"Notch 96", Build<Filter_Multi, Notch, 8>, Resonance},
    {"Notch 108", Build<Filter_Multi, Notch, 9>, Resonance},
    {"Notch 120", Build<Filter_Multi, Notch, 10>, Resonance},
    {"Peak", Build<Filter_BiQuad, Peak>, Resonance | Gain},
    {"Low shelf", Build<Filter_BiQuad, LowShelf>, Resonance | Gain},
    {"High shelf", Build<Filter_BiQuad, HighShelf>, Resonance | Gain},
    {"Harmonics", Build<Filter_Harmonics, Octaves, 1>, Everything},
    {"Harmonics (swap)", Build<Filter_Harmonics, Octaves, -1>, Everything},
    {"Harmonics linear", Build<Filter_Harmonics, Multiples, 1>, Everything},
    {"Harmonics linear (swap)", Build<Filter_Harmonics, Multiples, -1>, Everything},
    {"Sub-X 12", Build<Filter_Scream, LowPass, 1, Octaves>, Everything},
    {"Sub-X 24", Build<Filter_Scream, LowPass, 2, Octaves>, Everything},
    {"Sub-X 36", Build<Filter_Scream, LowPass, 3, Octaves>, Everything},
    {"Sub-X 48", Build<Filter_Scream, LowPass, 4, Octaves>, Everything},
    {"Sub-X 12 linear", Build<Filter_Scream, LowPass, 1, Multiples>, Everything},
    {"Sub-X 24 linear", Build<Filter_Scream, LowPass, 2, Multiples>, Everything},
    {"Sub-X 36 linear", Build<Filter_Scream, LowPass, 3, Multiples>, Everything},
    {"Sub-X 48 linear", Build<Filter_Scream, LowPass, 4, Multiples>, Everything},
    {"Over-X 12", Build<Filter_Scream, HighPass, 1, Octaves>, Everything},
    {"Over-X 24", Build<Filter_Scream, HighPass, 2, Octaves>, Everything},
    {"Over-X 36", Build<Filter_Scream, HighPass, 3, Octaves>, Everything},
    {"Over-X 48", Build<Filter_Scream, HighPass, 4, Octaves>, Everything},
    {"Over-X 12 linear", Build<Filter_Scream, HighPass, 1, Octaves>, Everything},
    {"Over-X 24 linear", Build<Filter_Scream, HighPass, 2, Octaves>, Everything},
    {"Over-X 36 linear", Build<Filter_Scream, HighPass, 3, Octaves>, Everything},
    {"Over-X 48 linear", Build<Filter_Scream, HighPass, 4, Octaves>, Everything},
    {"Band-X 12", Build<Filter_BandScream, 1>, Everything},
    {"Band-X 24", Build<Filter_BandScream, 2>, Everything},
    {"Band-X 36", Build<Filter_BandScream, 3>, Everything},
    {"Band-X 48", Build<Filter_BandScream, 4>, Everything},
    {"Band-X 12 linear", Build<Filter_BandScream, 1>, Everything},
    {"Band-X 24 linear", Build<Filter_BandScream, 2>, Everything},
    {"Band-X 36 linear", Build<Filter_BandScream, 3>, Everything},
    {"Band-X 48 linear", Build<Filter_BandScream, 4>, Everything},
    {"Formant A", Build<Filter_Formant, 220., 1980., 85 / 33.>, Everything},
    {"Formant E", Build<Filter_Formant, 530 / 3., 1590., 185 / 53.>, Everything},
    {"Formant I", Build<Filter_Formant, 400 / 3., 1200., 5.>, Everything},
    {"Formant O", Build<Filter_Formant, 100., 900., 2.9>, Everything},
    {"Formant U", Build<Filter_Formant, 160., 1600., 1.875>, Everything},
    {"Comb 1", Build<Filter_Comb, &Filter_Comb::CombTaps[0]>, Everything & ~Resonance},
    {"Comb 2", Build<Filter_Comb, &Filter_Comb::CombTaps[1]>, Everything & ~Resonance},
    {"Comb 3", Build<Filter_Comb, &Filter_Comb::CombTaps[2]>, Everything & ~Resonance},
    {"Comb 4", Build<Filter_Comb, &Filter_Comb::CombTaps[3]>, Everything & ~Resonance},
    {"Comb 5", Build<Filter_Comb, &Filter_Comb::CombTaps[4]>, Everything & ~Resonance},
    {"Comb 6", Build<Filter_Comb, &Filter_Comb::CombTaps[5]>, Everything & ~Resonance},
    {"Comb 7", Build<Filter_Comb, &Filter_Comb::CombTaps[6]>, Everything & ~Resonance},
    {"Comb 8", Build<Filter_Comb, &Filter_Comb::CombTaps[7]>, Everything & ~Resonance},
    {"Diffuser 1", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[0]>, Everything & ~Resonance},
    {"Diffuser 2", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[1]>, Everything & ~Resonance},
    {"Diffuser 3", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[2]>, Everything & ~Resonance},
    {"Diffuser 4", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[3]>, Everything & ~Resonance},
    {"Diffuser 5", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[4]>, Everything & ~Resonance},
    {"Diffuser 6", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[5]>, Everything & ~Resonance},
    {"Diffuser 7", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[6]>, Everything & ~Resonance},
    {"Diffuser 8", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[7]>, Everything & ~Resonance},
    {"Polymorph 1", Build<Filter_Polymorph>, Everything & ~CharacterRange},
    {"Polymorph 2", Build<Filter_PolymorphComb, 1>, Everything & ~CharacterRange},
    {"Polymorph 3", Build<Filter_PolymorphComb, 2>, Everything & ~CharacterRange},
    {"Polymorph 4", Build<Filter_PolymorphComb, 4>, Everything & ~CharacterRange},
};
// Catches a lost or extra row, but not a changed order. "Peak" is number 42, and a row put in
// before it would make a stored 42 select another type, so new rows belong at the end, together
// with a higher TypeCount.
static_assert(sizeof(Types) / sizeof(Type) == OxGeneralizedFilter::TypeCount);

// The names by themselves, as callers want an array of strings and in Types they lie between other
// fields. It is filled from that table, so the two can't drift apart.
struct NameList {
    constexpr NameList()
    {
        for (int i = 0; i < OxGeneralizedFilter::TypeCount; i++)
            names[i] = Types[i].name;
    }
    const char* names[OxGeneralizedFilter::TypeCount] = {};
};
// Built at compile time and alive as long as the program, so the pointer that GetTypeNames gives
// out stays valid.
constexpr NameList Names;
} // namespace

// The index is the type number. There are TypeCount entries and no null at the end.
const char* const* OxGeneralizedFilter::GetTypeNames()
{
    return Names.names;
}

bool OxGeneralizedFilter::Uses(int type, Parameter parameter)
{
    // The range is checked before the table is read, so the -1 of an object without a filter gives
    // false. The mask decides the rest: for "Peak", 3 & Gain is 2, which is true; for "LP 6", 0 &
    // Resonance is false.
    return type >= 0 && type < TypeCount && Types[type].uses & parameter;
}

// True tells the caller that a design is due. The memory of the channels isn't touched here;
// UseStates adapts it when the next block runs.
bool OxGeneralizedFilter::CreateFilter(int newType)
{
    // Leaves before anything changes, so the present filter keeps its design both for its own
    // number and for one out of range.
    if (newType == type || newType < 0 || newType >= TypeCount)
        return false;
    // There is none before the first call. The old one has to end before its storage is used
    // again.
    if (filter)
        filter->~FilterBase();
    filter = Types[newType].build(storage);
    type = newType;
    // With a sample rate of 0 this equals no real parameters, so RestsAt asks for a design even if
    // the values are those of the previous filter.
    designed = FilterParameters();
    // Left true, it would make ProcessBlock hand the zeros above to the new filter as a point.
    isMoving = false;
    return true;
}
