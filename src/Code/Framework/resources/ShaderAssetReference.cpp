/*
 * Exposes the shader list as a field and does nothing else.
 */
#include "Code/Framework/resources/ShaderAssetReference.h"

#include "engine/scene/Fields.h"

namespace HotFix_Project {

void ShaderAssetReference::Describe(Engine::Fields& fields) { fields("shaders", shaders); }

}  // namespace HotFix_Project
