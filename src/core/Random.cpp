/*
 * Keeps the process's generators, so that callers everywhere advance the same sequences.
 */
#include "core/Random.h"

#include "core/DateTime.h"
#include "core/LoadOrder.h"
#include "platform/Clock.h"

namespace {

OX_BUILT_AT(OxLoadOrder_Random) OxRandomState processRandom((uint32_t)platform::GetMilliseconds());
OX_BUILT_AT(OxLoadOrder_SignalRandom) OxRandomState64 signalRandom(OxDateTime::Now().ToMicroseconds());

} // namespace

OxRandomState& OxGetRandom()
{
    return processRandom;
}

double OxRandom01()
{
    // Of the 16 bits drawn 15 are kept, so 32767 gives exactly 1.0.
    return (OxGetRandom().Next() & 0x7FFF) / 32767.0;
}

OxRandomState64& OxGetRandom64()
{
    return signalRandom;
}
