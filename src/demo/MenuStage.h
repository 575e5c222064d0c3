// The map's menus on the page of dialogs: each over a piece of the map, with as many buttons as it has places
// for.
#pragma once

#include "demo/DialogEntry.h"

namespace HotFix_Project {

DialogEntries MenuEntries();

}  // namespace HotFix_Project
