/*
 * Turns messages from the server and changes of stamina into a call for the player's attention.
 * The processor's handlers each decide on a kind of news and hand it to Call, which raises the
 * device's flag only if that kind is switched on. The switches are kept in GamePrefs, one key for
 * each kind, and count as on until something else is stored.
 */
#include "features/profile/News.h"

#include <limits>

#include "Code/Framework/core/GamePrefs.h"
#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "features/mail/MailRecords.h"
#include "features/profile/ProfileModules.h"
#include "features/resources/CurrencyGameData.h"
#include "map/data/MapNodeData.h"
#include "map/data/MapSceneGameData.h"
#include "model/DiffEventHandler.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Frame::Utils::GamePrefs;

namespace {

// The key carries the enum's number, Stamina being "NEWS_3", so changing the order of News would
// tie stored switches to other kinds.
std::string KeyOf(News kind) { return Engine::Format("NEWS_{0}", {static_cast<int32_t>(kind)}); }

void Call(News kind) {
  if (DoesCall(kind)) Engine::TheDevice().wantsAttention = true;
}

// The subtype goes first: an alliance letter about an attack counts as Attacks. Only the remaining
// letters are divided by their main type.
News KindOf(const MMailData& letter) {
  switch (static_cast<MailSubMetaTypeEnum>(letter.subType.value_or(0))) {
    case MailSubMetaTypeEnum::UNDER_ATTACK:
    case MailSubMetaTypeEnum::CITY_DESTRYED:
      return News::Attacks;
    case MailSubMetaTypeEnum::PLAYER_RECONED:
      return News::Scouts;
    default:
      const bool isOfAlliance = letter.type == static_cast<int32_t>(MailMainMetaTypeEnum::ALLIANCE);
      return isOfAlliance ? News::Alliance : News::Mail;
  }
}

class NewsProcessor : public Processor {
  ListeningTable ListenModuleEvents() override {
    return {{this, &NewsProcessor::OnMarch},
            {this, &NewsProcessor::OnLetter},
            On<GcSoldierTrain>(this, &NewsProcessor::OnTrained)};
  }
  void OnRegister() override {
    DiffEventHandler::RegisterEventListener({this, &NewsProcessor::OnCurrency}, DiffType::Update, currencies);
  }
  // Names the same handler, type and path as OnRegister; the two calls have to be changed
  // together.
  void OnRemove() override {
    DiffEventHandler::UnregisterEventListener({this, &NewsProcessor::OnCurrency}, DiffType::Update,
                                              currencies);
  }

  void OnMarch(const GcSceneArmyEnterEyeshot& seen) {
    // The player's own marches are no news to him.
    if (!seen.army || seen.army->ownerId == StateValue(&MPlayerData::id)) return;
    const MapLandNodeData* goal = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(
        seen.army->destX.value_or(0), seen.army->destY.value_or(0));
    if (goal && goal->IsSelf()) Call(News::Attacks);
  }
  void OnLetter(const GcMailNotice& news) {
    if (news.mail) Call(KindOf(*news.mail));
  }
  void OnTrained() { Call(News::Training); }
  void OnCurrency(const EventParam&) {
    // The exchange stores the new count and hands back the old one, so only the step up to the
    // limit calls. With a limit of 100, going from 99 to 100 calls, but from 100 to 120 does not.
    const int64_t before = std::exchange(
        stamina, GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_STAMINA));
    const int64_t most = Game::Meta::MetaDemo_Setting::Inst()->initialEnergy;
    if (before < most && stamina >= most) Call(News::Stamina);
  }

  const Path currencies{ModelsSchema::Player::currencyModule, ModelsSchema::CurrencyModule::currencyMap,
                        ModelsSchema::Any};
  // Starts at the highest number so that the first count told, even a full one, does not look like
  // a rise.
  int64_t stamina = std::numeric_limits<int64_t>::max();  // when it was last told
};

}  // namespace

bool DoesCall(News kind) { return GamePrefs::GetBool(KeyOf(kind), true); }
void SetCalls(News kind, bool calls) { GamePrefs::SetBool(KeyOf(kind), calls); }

ProcessorList NewsModule::ListProcessors() { return New<NewsProcessor>(); }

}  // namespace HotFix_Project
