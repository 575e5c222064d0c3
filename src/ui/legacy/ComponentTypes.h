#pragma once

namespace Legacy {

// Names the older components for templates. Start-up calls it.
void RegisterLegacyTypes();

}  // namespace Legacy
