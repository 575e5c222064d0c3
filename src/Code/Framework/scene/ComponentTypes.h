#pragma once

namespace Frame {

// Names the framework's components and data for templates, scenes and assets. The root calls it.
void RegisterFrameworkTypes();

}  // namespace Frame
