#pragma once

namespace HotFix_Project {

// Names the components of effects for templates. Start-up calls it.
void RegisterEffectTypes();

}  // namespace HotFix_Project
