// How often this program has taken memory from the heap.
#pragma once

#include <cstdint>

int64_t Allocations();
