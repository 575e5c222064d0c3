// A record's life by its description, in memory that someone else provides.
#pragma once

#include "schema/Description.h"

namespace Schema {

void Construct(void* record, const Description& schema);
void Destroy(void* record, const Description& schema);

}  // namespace Schema
