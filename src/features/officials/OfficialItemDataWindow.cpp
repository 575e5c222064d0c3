/*
 * Fills a row of the hall's column with the present amounts of its post. Show builds the post anew
 * from its table row, and StoreOf chooses by its kind what is counted, against which maximum and
 * how it is written. The bar, the text and the sign for full all come from that one Store, so they
 * can't contradict each other.
 */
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
  std::string (*write)(int64_t) = [](int64_t amount) { return Engine::ToText(amount); };
};

// Posts without a case of their own, such as Train, count the official's stamina. A full hospital
// doesn't call for the player, so Treatment switches canBeFull off.
Store StoreOf(const OfficialeViewModel& post) {
  constexpr int32_t hospital = 11000;
  const GameData& data = GameData::Instance();
  switch (post.OfficialType()) {
    case FunctionType::Treatment:
      return {data.SoldierData->GetAllWoundSoldierCount(),
              Engine::SaturateToInt64(data.PropertyData->GetSpecificPlayerData(hospital)), false};
    case FunctionType::Collection:
      return {data.OfficialData->CollectionRes(), data.OfficialData->GetCollectionMaxLimit(), true,
              &ResourceUtils::GetResourceShowStr};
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
  // Only the training post hides its bar while it is vacant; wounded soldiers and the levy have
  // amounts without an official too.
  slider->object.SetActive(post.OfficialType() != FunctionType::Train || !post.HeroID.empty());
  // 30 of 120 fills a quarter; a maximum of 0 gives an empty bar instead of a division by zero.
  slider->SetValue(store.most > 0 ? static_cast<float>(store.now) / static_cast<float>(store.most) : 0);
  staminaLbl->SetText(Engine::Format("{0}/{1}", {store.write(store.now), store.write(store.most)}));
  // Without the test of the maximum, 0 of 0 would count as full.
  fullObj->SetActive(store.canBeFull && store.most > 0 && store.now >= store.most);
}

void OfficialItemDataWindow::ShowSelected(bool selected) {
  highLightBG->SetActive(selected);
  staminaLbl->object.SetActive(selected);
}

}  // namespace HotFix_Project
