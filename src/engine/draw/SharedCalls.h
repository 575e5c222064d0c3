// Neighbours in a list that look alike go out to the graphics chip in one call. This makes more of them
// neighbours, where nobody can tell: a thing goes back to those like it unless something between them lies
// under it on the picture.
#pragma once

#include <span>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

struct DrawItem;

std::vector<const DrawItem*> BringTogether(std::span<const DrawItem* const> items, const Matrix& toPicture);

}  // namespace Engine
