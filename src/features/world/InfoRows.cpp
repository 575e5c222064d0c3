/*
 * Fills the rows for defenders and rewards, and holds the stateless helpers that screens about a
 * place share. PlaceIn turns whatever a screen was opened with into coordinates, which LookAt,
 * Share and ShowMenuAgain can take. PowerOf makes one model for each category of a defender, and
 * its row writes the number through PowerText.
 */
#include "features/world/InfoRows.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "config/MapTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "features/armies/SoldierGameData.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapCityUtils.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

void EventNpcPowerItemWindow::Show(NpcPowerViewModel& power) {
  const auto category = static_cast<SoldierCategory>(power.category);
  iconSprite->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(category));
  powerLabel->SetText(PlaceInfo::PowerText(power.power));
}

void EventMonsterRewardItemWindow::Show(BaseRewardInfo& reward) {
  bool isSoldier = reward.Type() == RewardTypeEnum::REWARD_SOLDIER;
  // Switched in both directions, so that a row which showed soldiers before gets its parts back
  // for another reward.
  for (Engine::Object* part : {&icon->object, &innerLabel->object, &countLabel->object})
    part->SetActive(!isSoldier);
  if (isSoldier) return;
  RewardUtils::UpdateRewardShowInfo(&reward, {.icon = icon,
                                              .name = nameLabel,
                                              .quality = qualitySprite,
                                              .count = countLabel,
                                              .innerCount = innerLabel});
}

namespace {

// An any_cast finds only the exact type that was stored, never a base class. So each kind has to
// be listed, and is tried both as a plain pointer and as a Ref. A kind missing from the list gives
// null.
template <class... Kinds>
IMapTileData* TileOfKinds(const std::any& data) {
  IMapTileData* found = nullptr;
  // The argument is a null pointer that only carries the type; nobody reads through it.
  auto take = [&]<class Kind>(Kind*) {
    if (auto* pointer = std::any_cast<Kind*>(&data)) found = *pointer;
    if (auto* reference = std::any_cast<Engine::Ref<Kind>>(&data)) found = *reference;
  };
  (take(static_cast<Kinds*>(nullptr)), ...);
  return found;
}

}  // namespace

std::optional<Engine::Vector2Int> PlaceInfo::PlaceIn(std::any& openData) {
  if (const auto* tile =
          TileOfKinds<IMapTileData, MapLandNodeData, MapEventNodeData, MapFakeNodeData>(openData))
    openData = Engine::Vector2Int(tile->TilePosX(), tile->TilePosZ());
  // Data that were a place already come here unchanged, so PlaceIn may be called again on the same
  // data.
  const auto* place = std::any_cast<Engine::Vector2Int>(&openData);
  return place ? std::optional(*place) : std::nullopt;
}

std::string PlaceInfo::ContinentName(int32_t level, int32_t x, int32_t z) {
  int32_t stateId = MapUtils::GetStateIdByScenePos(x, z);
  const MetaInitialState* state = MetaInitialState::Get(stateId);
  if (!state) {
    Debug::LogError("not find MetaInitialState stateId={0}", stateId);
    return "";
  }
  const auto& names = MetaSetting::Inst()->continentnum;
  // The key is used as counting from 1: key 1 takes names[0], and key 0 gives -1, which ends in
  // the log and an empty name.
  int32_t index = MapCityUtils::GetStateKeyId(level, state) - 1;
  if (index >= 0 && index < std::ssize(names)) return LocalizationManager::GetContent(names[index]);
  Debug::Log("MetaSetting.Inst.continentnum.Length={0},idx={1}", std::ssize(names), index);
  return "";
}

std::string PlaceInfo::PowerText(int64_t power) {
  // Any negative number counts as unknown, not just -1. Zero is a known power and is written as a
  // number.
  return power < 0 ? "?" : CommonUtil::GetResourceString(power);
}

std::vector<NpcPowerViewModel> PlaceInfo::PowerOf(const MetaInitialNpc* defender) {
  std::vector<NpcPowerViewModel> powers;
  if (!defender) return powers;
  for (const auto& [category, power] : defender->powerDic) powers.push_back({category, power});
  return powers;
}

void PlaceInfo::LookAt(Engine::Vector2Int place) { GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = place}); }

void PlaceInfo::Share(Engine::Vector2Int place) {
  const std::string coordinates = Engine::Format("{0},{1}", {place.x, place.y});
  NoticeUtils::Tell("分享坐标:{0}", coordinates);
}

void PlaceInfo::ShowMenuAgain(Engine::Vector2Int tile) {
  MapManager& map = MapManager::Instance();
  // Does nothing while another popup menu is open, so that one isn't replaced.
  if (map.IsCanInputInteractive() && !PopupMenuManager::Instance().IsActive())
    map.popupMenuCtrl->ShowMenuLogic(tile.x, tile.y, MapUtils::GetIndexFromGrid(tile));
}

void PlaceInfo::ShowFlag(Engine::SpriteWidget& sprite, const std::string& country) {
  sprite.SetSpriteName(country);
  // The sprite can be asked only after the name is set: if none was found for the country, the
  // plain flag takes its place.
  if (!sprite.GetSprite()) sprite.SetSpriteName("flag");
}

}  // namespace HotFix_Project
