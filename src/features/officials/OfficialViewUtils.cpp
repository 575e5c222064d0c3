#include "features/officials/OfficialViewUtils.h"

#include <algorithm>

#include "Code/Framework/core/Tick.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct Post {
  int32_t mainType;
  const char *name, *sprite;
  int32_t order;
  bool isSkipped;
  int32_t panel;
};
constexpr const char *march = "uiCreateArmyBtnCreat", *marchSprite = "gz_txt_army";
constexpr Post posts[] = {
    {0, "", "", 8, false, PanelID::PanelNone},
    {1, "  officialName001", "gz_txt_build", 0, true, PanelID::PanelNone},
    {2, "officialName002", "gz_txt_recruit", 5, true, PanelID::RecruitSubPanel},
    {3, "officialName003", "gz_txt_train", 3, false, PanelID::ArmyTrainingSubPanel},
    {4, "officialName004", "gz_txt_remedy", 4, false, PanelID::TreatmentSubPanel},
    {5, "officialName005", "gz_txt_collect", 7, false, PanelID::CollectionPanel},
    {91, march, marchSprite, 0, true, PanelID::PanelNone},
    {92, march, marchSprite, 0, true, PanelID::PanelNone},
    {93, march, marchSprite, 0, true, PanelID::PanelNone},
    {94, march, marchSprite, 0, true, PanelID::PanelNone},
    {99, march, marchSprite, 0, true, PanelID::PanelNone},
};
constexpr Post unknown{-1, "", "", 0, false, PanelID::PanelNone};

const Post& Of(int32_t mainType) {
  auto post = std::ranges::find(posts, mainType, &Post::mainType);
  return post == std::end(posts) ? unknown : *post;
}

}  // namespace

std::string OfficialViewUtils::GetTypeName(int32_t mainType) {
  const char* key = Of(mainType).name;
  return *key ? LocalizationManager::GetContent(key) : "";
}
const char* OfficialViewUtils::GetTypeSpr(int32_t mainType) { return Of(mainType).sprite; }
int32_t OfficialViewUtils::GetOrder(int32_t mainType) { return Of(mainType).order; }
bool OfficialViewUtils::IsSkipedFunction(int32_t mainType) { return Of(mainType).isSkipped; }
int32_t OfficialViewUtils::VigourFor(CommonOfficial::OfficialFunctionType post) {
  const auto* row = Game::Meta::MetaOfficial::Get(static_cast<int32_t>(post));
  return row ? row->unitCost : 0;
}
bool OfficialViewUtils::IsLevyWorthIt() {
  constexpr auto levying = CommonOfficial::OfficialFunctionType::Collection;
  const OfficialGameData& officials = *GameData::Instance().OfficialData;
  auto official = officials.GetOfficerInfoByOfficialType(levying);
  if (!official || official->stamina.value_or(0) >= official->staminaLimit.value_or(0)) return true;
  const double recovery = VigourFor(levying) * OfficialGameData::SecondsForVigour();
  return static_cast<double>(officials.CollectionRes()) >=
         recovery * static_cast<double>(officials.OutputPreSecond());
}
int32_t OfficialViewUtils::TurnOfficialeFunctionTypeToPanelID(int32_t mainType) { return Of(mainType).panel; }

void OfficialViewUtils::LetRest(UITextImageComponent& button, float seconds) {
  button.SetInteractive(false);
  // A change of scenes must not leave it asleep.
  auto wake = [sleeper = Ref(&button)] {
    if (sleeper) sleeper->SetInteractive(true);
  };
  ::Frame::Tools::Tick::AddDelayCallback(wake, seconds, false);
}

void OfficialViewUtils::PlayOfficialCritEffect(Label& number, int32_t times) {
  constexpr const char* burst = "Res/Prefabs/Effects/UI/UI_baojitexiao.prefab";
  constexpr float growing = 0.35f, staying = 1.5f, size = 3;
  KillTweens(&number.object);
  number.SetText(LocalizationManager::GetContent("X{0}", times));
  number.object.SetActive(true);
  number.object.SetLocalScale(0.2f);
  ScaleTo(number.object, size, growing).SetEase(Ease::OutBack);
  ScaleTo(number.object, 0, growing).SetDelay(staying).SetEase(Ease::InBack);
  Object* sparks = ResourcesManager::LoadSceneObject(burst, true);
  if (!sparks) return;
  AttachChild(*number.object.Parent(), *sparks);
  CallAfter(nullptr, staying, [held = Ref(sparks)] { ResourcesManager::Unload(burst, held, true); });
}
void OfficialViewUtils::TellOfLuck(int32_t times, const std::string& what) {
  NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("officialLuck", times, what));
}

}  // namespace HotFix_Project
