#pragma once

#include "core/Stream.h"

// Base of the streams that filter another one, which must outlive them.
class OxDispatchStream : public OxStream {
public:
    explicit OxDispatchStream(OxStream* inner = nullptr) : inner(inner) {}

protected:
    OxStream* inner;
};
