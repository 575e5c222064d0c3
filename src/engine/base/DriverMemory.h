// Drivers of pictures and sound keep some memory until the process ends. Below this line of a function, leaks
// count as theirs.
#pragma once

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/lsan_interface.h>
#define DRIVER_KEEPS_MEMORY __lsan::ScopedDisabler driverKeepsMemory
#else
#define DRIVER_KEEPS_MEMORY
#endif
