/*
 * Gives a rank its tone, holding ranks above 6 at the last one, and names each colour but the
 * role's own for the fields.
 */
#include "engine/kit/Palette.h"

#include "engine/scene/Fields.h"

namespace Engine {

Tone ToneOfRank(int32_t rank) {
  constexpr int32_t first = 2, last = 6;
  if (rank < first) return Tone::Text;
  return static_cast<Tone>(static_cast<int32_t>(Tone::Rank2) + std::min(rank, last) - first);
}

void Palette::Describe(Fields& fields) {
  for (size_t tone = 1; tone < colors.size(); tone++) fields(toneNames.begin()[tone], colors[tone]);
}

}  // namespace Engine
