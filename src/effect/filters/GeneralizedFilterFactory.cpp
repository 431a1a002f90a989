#include "effect/filters/PolymorphFilter.h"

#include <new>

using namespace OxAudioFilters;

namespace {
constexpr auto Octaves = Filter_Multi::Octaves, Multiples = Filter_Multi::Multiples;

template <class Filter, auto... arguments>
OxGeneralizedFilter::FilterBase* Build(void* storage)
{
    static_assert(sizeof(Filter) <= OxGeneralizedFilter::StorageSize);
    return new (storage) Filter(arguments...);
}

struct Type {
    const char* name;
    OxGeneralizedFilter::FilterBase* (*build)(void* storage);
};

// Settings store the numbers. "Over-X linear" and "Band-X linear" sound as the plain ones, and have to.
constexpr Type Types[] = {
    {"LP 6", Build<Filter_BiQuad, LowPass6>},
    {"LP 12", Build<Filter_BiQuad, LowPass>},
    {"LP 24", Build<Filter_Multi, LowPass, 2>},
    {"LP 36", Build<Filter_Multi, LowPass, 3>},
    {"LP 48", Build<Filter_Multi, LowPass, 4>},
    {"LP 60", Build<Filter_Multi, LowPass, 5>},
    {"LP 72", Build<Filter_Multi, LowPass, 6>},
    {"LP 84", Build<Filter_Multi, LowPass, 7>},
    {"LP 96", Build<Filter_Multi, LowPass, 8>},
    {"LP 108", Build<Filter_Multi, LowPass, 9>},
    {"LP 120", Build<Filter_Multi, LowPass, 10>},
    {"HP 6", Build<Filter_BiQuad, HighPass6>},
    {"HP 12", Build<Filter_BiQuad, HighPass>},
    {"HP 24", Build<Filter_Multi, HighPass, 2>},
    {"HP 36", Build<Filter_Multi, HighPass, 3>},
    {"HP 48", Build<Filter_Multi, HighPass, 4>},
    {"HP 60", Build<Filter_Multi, HighPass, 5>},
    {"HP 72", Build<Filter_Multi, HighPass, 6>},
    {"HP 84", Build<Filter_Multi, HighPass, 7>},
    {"HP 96", Build<Filter_Multi, HighPass, 8>},
    {"HP 108", Build<Filter_Multi, HighPass, 9>},
    {"HP 120", Build<Filter_Multi, HighPass, 10>},
    {"BP 12", Build<Filter_Multi, BandPass, 1>},
    {"BP 24", Build<Filter_Multi, BandPass, 2>},
    {"BP 36", Build<Filter_Multi, BandPass, 3>},
    {"BP 48", Build<Filter_Multi, BandPass, 4>},
    {"BP 60", Build<Filter_Multi, BandPass, 5>},
    {"BP 72", Build<Filter_Multi, BandPass, 6>},
    {"BP 84", Build<Filter_Multi, BandPass, 7>},
    {"BP 96", Build<Filter_Multi, BandPass, 8>},
    {"BP 108", Build<Filter_Multi, BandPass, 9>},
    {"BP 120", Build<Filter_Multi, BandPass, 10>},
    {"Notch 12", Build<Filter_Multi, Notch, 1>},
    {"Notch 24", Build<Filter_Multi, Notch, 2>},
    {"Notch 36", Build<Filter_Multi, Notch, 3>},
    {"Notch 48", Build<Filter_Multi, Notch, 4>},
    {"Notch 60", Build<Filter_Multi, Notch, 5>},
    {"Notch 72", Build<Filter_Multi, Notch, 6>},
    {"Notch 84", Build<Filter_Multi, Notch, 7>},
    {"Notch 96", Build<Filter_Multi, Notch, 8>},
    {"Notch 108", Build<Filter_Multi, Notch, 9>},
    {"Notch 120", Build<Filter_Multi, Notch, 10>},
    {"Peak", Build<Filter_BiQuad, Peak>},
    {"Low shelf", Build<Filter_BiQuad, LowShelf>},
    {"High shelf", Build<Filter_BiQuad, HighShelf>},
    {"Harmonics", Build<Filter_Harmonics, Octaves, 1>},
    {"Harmonics (swap)", Build<Filter_Harmonics, Octaves, -1>},
    {"Harmonics linear", Build<Filter_Harmonics, Multiples, 1>},
    {"Harmonics linear (swap)", Build<Filter_Harmonics, Multiples, -1>},
    {"Sub-X 12", Build<Filter_Scream, LowPass, 1, Octaves>},
    {"Sub-X 24", Build<Filter_Scream, LowPass, 2, Octaves>},
    {"Sub-X 36", Build<Filter_Scream, LowPass, 3, Octaves>},
    {"Sub-X 48", Build<Filter_Scream, LowPass, 4, Octaves>},
    {"Sub-X 12 linear", Build<Filter_Scream, LowPass, 1, Multiples>},
    {"Sub-X 24 linear", Build<Filter_Scream, LowPass, 2, Multiples>},
    {"Sub-X 36 linear", Build<Filter_Scream, LowPass, 3, Multiples>},
    {"Sub-X 48 linear", Build<Filter_Scream, LowPass, 4, Multiples>},
    {"Over-X 12", Build<Filter_Scream, HighPass, 1, Octaves>},
    {"Over-X 24", Build<Filter_Scream, HighPass, 2, Octaves>},
    {"Over-X 36", Build<Filter_Scream, HighPass, 3, Octaves>},
    {"Over-X 48", Build<Filter_Scream, HighPass, 4, Octaves>},
    {"Over-X 12 linear", Build<Filter_Scream, HighPass, 1, Octaves>},
    {"Over-X 24 linear", Build<Filter_Scream, HighPass, 2, Octaves>},
    {"Over-X 36 linear", Build<Filter_Scream, HighPass, 3, Octaves>},
    {"Over-X 48 linear", Build<Filter_Scream, HighPass, 4, Octaves>},
    {"Band-X 12", Build<Filter_BandScream, 1>},
    {"Band-X 24", Build<Filter_BandScream, 2>},
    {"Band-X 36", Build<Filter_BandScream, 3>},
    {"Band-X 48", Build<Filter_BandScream, 4>},
    {"Band-X 12 linear", Build<Filter_BandScream, 1>},
    {"Band-X 24 linear", Build<Filter_BandScream, 2>},
    {"Band-X 36 linear", Build<Filter_BandScream, 3>},
    {"Band-X 48 linear", Build<Filter_BandScream, 4>},
    {"Formant A", Build<Filter_Formant, 220., 1980., 85 / 33.>},
    {"Formant E", Build<Filter_Formant, 530 / 3., 1590., 185 / 53.>},
    {"Formant I", Build<Filter_Formant, 400 / 3., 1200., 5.>},
    {"Formant O", Build<Filter_Formant, 100., 900., 2.9>},
    {"Formant U", Build<Filter_Formant, 160., 1600., 1.875>},
    {"Comb 1", Build<Filter_Comb, &Filter_Comb::CombTaps[0]>},
    {"Comb 2", Build<Filter_Comb, &Filter_Comb::CombTaps[1]>},
    {"Comb 3", Build<Filter_Comb, &Filter_Comb::CombTaps[2]>},
    {"Comb 4", Build<Filter_Comb, &Filter_Comb::CombTaps[3]>},
    {"Comb 5", Build<Filter_Comb, &Filter_Comb::CombTaps[4]>},
    {"Comb 6", Build<Filter_Comb, &Filter_Comb::CombTaps[5]>},
    {"Comb 7", Build<Filter_Comb, &Filter_Comb::CombTaps[6]>},
    {"Comb 8", Build<Filter_Comb, &Filter_Comb::CombTaps[7]>},
    {"Diffuser 1", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[0]>},
    {"Diffuser 2", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[1]>},
    {"Diffuser 3", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[2]>},
    {"Diffuser 4", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[3]>},
    {"Diffuser 5", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[4]>},
    {"Diffuser 6", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[5]>},
    {"Diffuser 7", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[6]>},
    {"Diffuser 8", Build<Filter_Comb, &Filter_Comb::DiffuserTaps[7]>},
    {"Polymorph 1", Build<Filter_Polymorph>},
    {"Polymorph 2", Build<Filter_PolymorphComb, 1>},
    {"Polymorph 3", Build<Filter_PolymorphComb, 2>},
    {"Polymorph 4", Build<Filter_PolymorphComb, 4>},
};
static_assert(sizeof(Types) / sizeof(Type) == OxGeneralizedFilter::TypeCount);

struct NameList {
    constexpr NameList()
    {
        for (int i = 0; i < OxGeneralizedFilter::TypeCount; i++)
            names[i] = Types[i].name;
    }
    const char* names[OxGeneralizedFilter::TypeCount] = {};
};
constexpr NameList Names;
} // namespace

const char* const* OxGeneralizedFilter::GetTypeNames()
{
    return Names.names;
}

bool OxGeneralizedFilter::CreateFilter(int newType)
{
    if (newType == type || newType < 0 || newType >= TypeCount)
        return false;
    if (filter)
        filter->~FilterBase();
    filter = Types[newType].build(storage);
    type = newType;
    designed = FilterParameters();
    return true;
}
