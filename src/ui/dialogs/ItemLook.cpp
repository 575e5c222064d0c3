/*
 * Turns a quality into a frame, a colour or an effect by looking it up in small tables, and tells
 * equipment from other items.
 */
#include "ui/dialogs/ItemLook.h"

#include <iterator>

#include "config/ItemTables.h"
#include "engine/kit/Style.h"

namespace HotFix_Project {

const char* ItemLook::Frame(int32_t quality) {
  constexpr const char* frames[] = {
      "general_common_yyk_2",   "general_common_yyk_2",   "general_common_iteam_2", "general_common_iteam_3",
      "general_common_iteam_4", "general_common_iteam_5", "general_common_iteam_6"};
  // A quality outside the table, such as -1 or 7, gets the first frame.
  return frames[quality >= 0 && quality < std::ssize(frames) ? quality : 0];
}

Engine::Color ItemLook::NameColor(int32_t quality) {
  return Engine::Style::Current().parchment.Of(Engine::ToneOfRank(quality));
}

const char* ItemLook::EquipmentEffect(int32_t quality) {
  constexpr const char* effects[] = {"Res/Templates/Effects/Item/EquipQuality_Green.template",
                                     "Res/Templates/Effects/Item/EquipQuality_Blue.template",
                                     "Res/Templates/Effects/Item/EquipQuality_Purple.template"};
  constexpr int32_t green = 2;
  // Quality 2 reads index 0 and quality 4 index 2; 1 and 5 have no effect.
  return quality >= green && quality < green + std::ssize(effects) ? effects[quality - green] : "";
}

bool ItemLook::IsEquipment(const Game::Meta::MetaItem& item) {
  using Function = Game::Meta::MetaItem::ItemFunctionTypeEnum;
  // Relies on the equipment functions standing together in the enum, from helmet to ring.
  return item.itemFunction >= Function::Hero_Equip_Helmet && item.itemFunction <= Function::Hero_Equip_Ring;
}

}  // namespace HotFix_Project
