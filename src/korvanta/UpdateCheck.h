#pragma once

#include "core/String.h"

// Asks the maker's page at the address for the newest version of a product. Empty when that is the present
// one or when the page doesn't know the product; throws when there is no answer.
OxString OxFindNewerVersion(const OxString& address, const OxString& product, const OxString& version);
