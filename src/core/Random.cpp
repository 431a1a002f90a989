#include "core/Random.h"

#include "core/LoadOrder.h"
#include "platform/Clock.h"

namespace
{

OX_BUILT_AT(OxLoadOrder_Random) OxRandomState processRandom((uint32_t)platform::GetMilliseconds());

} // namespace

OxRandomState& OxGetRandom()
{
    return processRandom;
}
