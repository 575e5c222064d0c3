/*
 * Keeps what the screens need to know of each kind of post in one table, and answers the small
 * questions about names, pictures, order and panels by looking up a row there. Beside the table
 * stand the steps that several screens can share: renewing an officer's view model, switching
 * between held and vacant, appointing the best free hero, and the burst for a critical result.
 * They read the game data afresh at each call and keep nothing of their own.
 */
#include "features/officials/OfficialViewUtils.h"

#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "features/armies/ArmyGameData.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaHero, Game::Meta::MetaOfficial;
using Game::Protocols::CgOfficialAppoint;

namespace {

// A row may leave off its last columns: it then has no panel, and charm with its icon as the
// attribute.
struct Post {
  int32_t mainType;
  const char *name, *sprite;
  int32_t order;
  bool isSkipped;
  int32_t panel = PanelID::PanelNone;
  // A pointer to a member lets the table name the hero's attribute, so a new post needs a row and
  // no further switch.
  int32_t MetaHero::* attribute = &MetaHero::charm;
  const char* attributeIcon = "hero_common_icon_ts";
};
constexpr const char *march = "uiCreateArmyBtnCreat", *marchSprite = "gz_txt_army";
constexpr const char *face = "hero_common_icon_zm", *sword = "hero_common_icon_wy";
// Rows are found by their first column, so their order here is free. Those marked as skipped don't
// appear in the hall.
constexpr Post posts[] = {
    {0, "", "", 8, false},
    {1, "  officialName001", "gz_txt_build", 0, true},
    {2, "officialName002", "gz_txt_recruit", 5, true, PanelID::RecruitSubPanel, &MetaHero::stamina, face},
    {3, "officialName003", "gz_txt_train", 3, false, PanelID::ArmyTrainingSubPanel, &MetaHero::strength,
     sword},
    {4, "officialName004", "gz_txt_remedy", 4, false, PanelID::TreatmentSubPanel, &MetaHero::physique},
    {5, "officialName005", "gz_txt_collect", 7, false, PanelID::CollectionPanel, &MetaHero::wisdom},
    {91, march, marchSprite, 0, true, PanelID::PanelNone, &MetaHero::command},
    {92, march, marchSprite, 0, true, PanelID::PanelNone, &MetaHero::command},
    {93, march, marchSprite, 0, true, PanelID::PanelNone, &MetaHero::command},
    {94, march, marchSprite, 0, true, PanelID::PanelNone, &MetaHero::command},
    {99, march, marchSprite, 0, true, PanelID::PanelNone, &MetaHero::command},
};
// Stands in for a number without a row, so that callers need no null check. It isn't skipped, and
// its name and sprite are empty.
constexpr Post unknown{-1, "", "", 0, false};

// Both outcomes are constants that live as long as the program, so the reference stays valid after
// the call.
const Post& Of(int32_t mainType) {
  auto post = std::ranges::find(posts, mainType, &Post::mainType);
  return post == std::end(posts) ? unknown : *post;
}
const Post& Of(CommonOfficial::OfficialFunctionType type) { return Of(static_cast<int32_t>(type)); }

}  // namespace

std::string OfficialViewUtils::GetTypeName(int32_t mainType) {
  const char* key = Of(mainType).name;
  // An empty key is answered here and isn't looked up among the texts.
  return *key ? LocalizationManager::GetContent(key) : "";
}
const char* OfficialViewUtils::GetTypeSpr(int32_t mainType) { return Of(mainType).sprite; }
int32_t OfficialViewUtils::GetOrder(int32_t mainType) { return Of(mainType).order; }
bool OfficialViewUtils::IsSkipedFunction(int32_t mainType) { return Of(mainType).isSkipped; }
int32_t OfficialViewUtils::TurnOfficialeFunctionTypeToPanelID(int32_t mainType) { return Of(mainType).panel; }
std::string OfficialViewUtils::GetOfficialString(FunctionType type) {
  // A post without a panel gets no text, although it may have a name: 91 gives an empty string
  // here but a name from GetTypeName.
  return Of(type).panel ? LocalizationManager::GetContent(Of(type).name) : "";
}

const char* OfficialViewUtils::GetSpecificOfficerTypeIcon(FunctionType type) {
  return Of(type).attributeIcon;
}
std::string OfficialViewUtils::GetSpecificOfficerTypeProperty(const MetaHero& hero, FunctionType type) {
  // For Train this reads the hero's strength, for Collection his wisdom.
  return ToText(hero.*Of(type).attribute);
}
// Both ends belong to the range: 20000 and 20005 are normal, 20006 isn't.
bool OfficialViewUtils::IsNormalProperty(int32_t propId) { return propId >= 20000 && propId <= 20005; }

// The id is a post's number, not a hero's; it is cast to the kind of post.
OfficialGameData::OfficialPtr OfficialViewUtils::GetOfficerInfoByHeroID(int32_t id) {
  return GameData::Instance().OfficialData->GetOfficerInfoByOfficialType(static_cast<FunctionType>(id));
}
// Renews the officer in place, so whoever shares the object sees the new values too. An id that
// isn't a number gives null. An officer whose post the state doesn't know comes back unchanged,
// whereas without an officer one is made from the table's row.
std::shared_ptr<OfficialeViewModel> OfficialViewUtils::CheckAndUpdateOfficerVM(
    const std::string& officaleId, std::shared_ptr<OfficialeViewModel> officer) {
  const auto id = ParseInt32(officaleId);
  if (!id) {
    Debug::LogError("CheckAndUpdateOfficerVO======officaleId is null===");
    return nullptr;
  }
  constexpr int32_t most = 15000;
  const bool isKnown = GetOfficerInfoByHeroID(*id) != nullptr;
  const MetaOfficial* post = officer ? officer->OfficialMeta : MetaOfficial::Get(*id);
  if (!post || (officer && !isKnown)) return officer;
  if (!officer) officer = std::make_shared<OfficialeViewModel>(*post);
  *officer = OfficialeViewModel(*post);
  // This must follow the renewal, which overwrites the whole object with the state's own limit. A
  // known post gets the fixed maximum, another one its row's maxDaily.
  officer->MaxStrength = isKnown ? most : post->maxDaily;
  return officer;
}
void OfficialViewUtils::CheckOfficerInfoState(const OfficialeViewModel* officer, Object* haveOfficaleState,
                                              const std::vector<Ref<Object>>& noOfficaleState) {
  // A null officer counts as vacant, but haveOfficaleState itself must be there.
  const bool hasHero = officer && officer->HeroMeta;
  haveOfficaleState->SetActive(hasHero);
  for (Object* part : noOfficaleState) part->SetActive(!hasHero);
}

// False means that no hero is free. True means that the request was tried or the question put, not
// that the post is filled.
bool OfficialViewUtils::Appoint(FunctionType vacant, std::function<void()> whenAsked) {
  const auto free = GameData::Instance().OfficialData->GetAllUnAppointedHeros();
  if (free.empty()) return false;
  const auto post = static_cast<int32_t>(vacant);
  // The request and the callback are copied into the lambda because the dialog may run it after
  // this call has returned. The hero is settled now, not when the player agrees. whenAsked runs
  // once the request is sent, without waiting for the answer.
  auto appoint = [request = CgOfficialAppoint{.officialId = post, .heroId = free[0]->Id}, whenAsked] {
    if (NetManager::Instance().SendOrTell(request) && whenAsked) whenAsked();
  };
  // The player is asked only when exactly one hero is free and there is no first army yet; with 2
  // free heroes one remains to lead.
  if (free.size() > 1 || GameData::Instance().ArmyData->GetFirstArmyVM()) {
    appoint();
    return true;
  }
  // He could lead the army instead, and nothing would free him again.
  const MetaHero* hero = free[0]->Meta();
  ShowDialog<ME_ConfirmPopup>(
      {.title = GetTypeName(post),
       .content = LocalizationManager::GetContent("officialLastFree",
                                                  LocalizationManager::GetContent(hero ? hero->name : "")),
       .okBtn = "officialBtnAppoint",
       .OnOkAction = [appoint](const std::any&) { appoint(); }});
  return true;
}

void OfficialViewUtils::PlayOfficialCritEffect(Label& number, int32_t times) {
  constexpr const char* burst = "Res/Prefabs/Effects/UI/UI_baojitexiao.prefab";
  constexpr float growing = 0.35f, staying = 1.5f, size = 3;
  // Tweens of an earlier burst have to go first, or their delayed shrinking would make the new
  // number vanish too soon.
  KillTweens(&number.object);
  number.SetText(LocalizationManager::GetContent("X{0}", times));
  number.object.SetActive(true);
  // An earlier burst leaves the scale at 0 or somewhere on the way, so each one starts again from
  // 0.2. It grows to 3 within 0.35 seconds, begins to shrink at 1.5 and is gone at 1.85.
  number.object.SetLocalScale(0.2f);
  ScaleTo(number.object, size, growing).SetEase(Ease::OutBack);
  ScaleTo(number.object, 0, growing).SetDelay(staying).SetEase(Ease::InBack);
  Object* sparks = ResourcesManager::LoadSceneObject(burst, true);
  if (!sparks) return;
  // The sparks hang beside the number, under its parent, so that they don't grow and shrink with
  // it.
  AttachChild(*number.object.Parent(), *sparks);
  // The sparks are given back as the number starts to shrink, under the same path that loaded
  // them.
  CallAfter(nullptr, staying, [held = Ref(sparks)] { ResourcesManager::Unload(burst, held, true); });
}
}  // namespace HotFix_Project
