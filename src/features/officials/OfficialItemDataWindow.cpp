#include "features/officials/OfficialItemDataWindow.h"

#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/armies/SoldierGameData.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"

namespace HotFix_Project {

using FunctionType = CommonOfficial::OfficialFunctionType;

namespace {

struct Store {
  int64_t now = 0, most = 0;
  bool canBeFull = true;  // which calls for the player
};

Store StoreOf(const OfficialeViewModel& post) {
  constexpr int32_t hospital = 11000;
  const GameData& data = GameData::Instance();
  switch (post.OfficialType()) {
    case FunctionType::Treatment:
      return {data.SoldierData->GetAllWoundSoldierCount(),
              Engine::SaturateToInt64(data.PropertyData->GetSpecificPlayerData(hospital)), false};
    case FunctionType::Collection:
      return {data.OfficialData->CollectionRes(), data.OfficialData->GetCollectionMaxLimit()};
    default:
      return {post.SurplusStrength, post.MaxStrength};
  }
}

}  // namespace

void OfficialItemDataWindow::Show(OfficialeViewModel& shown) {
  const OfficialeViewModel post(*shown.OfficialMeta);  // as it is now
  const Store store = StoreOf(post);
  tabLbl->SetText(LocalizationManager::GetContent(post.OfficialMeta->name));
  selectSP->SetSpriteName(OfficialViewUtils::GetTypeSpr(post.OfficialMeta->id));
  bool hasStore = post.OfficialType() != FunctionType::Train || !post.HeroID.empty();
  staminaLbl->object.SetActive(hasStore);
  slider->object.SetActive(hasStore);
  const std::string now = ResourceUtils::GetResourceShowStr(store.now);
  staminaLbl->SetText(
      store.most > 0 ? Engine::Format("{0}/{1}", {now, ResourceUtils::GetResourceShowStr(store.most)}) : now);
  slider->SetValue(store.most > 0 ? static_cast<float>(store.now) / static_cast<float>(store.most) : 0);
  fullObj->SetActive(store.canBeFull && store.most > 0 && store.now >= store.most);
}

}  // namespace HotFix_Project
