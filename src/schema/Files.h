// All that is described, for registries and for tests that go through every class.
#pragma once

#include "schema/Description.h"

namespace Schema::Files {

extern const File cspb, messages, records, tables;

}  // namespace Schema::Files
