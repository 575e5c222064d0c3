/*
 * Logs the player in at the game server and keeps the clock in step with it. A connected link
 * leads to CgLogin, filled from PlayerGameInfo; the answer GcLogin asks for the time, stores the
 * player, and only then opens the world map and closes the login screen. The time's answer comes
 * separately and goes to the game's configuration. PlayerGameInfo must therefore hold the account
 * and its sign before the link stands.
 */
#include "features/login/GameServerLogin.h"
#include "features/login/DeviceGame.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "features/chat/ChatGameData.h"
#include "features/login/PanelID.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/SceneModule.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/chat.h"
#include "schema/messages/session.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Game::Protocols;

ListeningTable GameServerLoginProcessor::ListenModuleEvents() {
  return {{this, &GameServerLoginProcessor::OnNetConnectStateChange},
          {this, &GameServerLoginProcessor::OnGcLoginHandle},
          {this, &GameServerLoginProcessor::OnGcSynchronizeTime}};
}

void GameServerLoginProcessor::OnNetConnectStateChange(const ME_NetConnectStateChange& event) {
  // Other changes of the link, such as its loss, are not handled here.
  if (event.connectState != ::Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED) return;
  const PlayerGameInfo& player = PlayerGameInfo::Instance();
  // The account is kept as text but sent as a number. If it can't be parsed, no login is sent,
  // though the link stays open.
  std::optional<int64_t> userId = Engine::ParseInt64(player.userId);
  if (!userId) return Debug::LogError("There is no account for the game server: {0}", player.userId);
  bool isAndroid = Engine::TheDevice().platform == Engine::Platform::Android;
  NetManager::Instance().Send(
      CgLogin{.uid = *userId,
              .roleId = player.roleId,
              .timestamp = player.timeStamp,
              .sign = player.sign,
              .device = isAndroid ? AccountEnums::DeviceType::ANDROID : AccountEnums::DeviceType::IOS,
              .language = LocalizationManager::CurrentLanguage(),
              .deviceId = player.deviceId,
              .clientVersion = Engine::TheDevice().version,
              .country = player.systemCountry,
              .rollback = player.rollback,
              .channelF = player.channel});
}

// Where the world is the device's own, only the name and the purse of the server's player count.
void GameServerLoginProcessor::OnGcLoginHandle(const GcLogin& answer) {
  // Asked for before the player is looked at, so the clock is set even when the answer carries
  // none.
  OnCgSynchronizeTimeSend();
  // Leaves before anything is stored or switched: the stored player stays as he was and the login
  // screen is not closed.
  if (!answer.playerData) return Debug::LogError("The game server sent no player");
  if (MapDebugUtils::enabelLocalMode) {
    std::shared_ptr<MPlayerData> player = EmptyPlayer();
    player->id = answer.playerData->id;
    player->playerInfo = answer.playerData->playerInfo;
    player->currencyModule = answer.playerData->currencyModule;
    PlayerGameInfo::Instance().UpdatePlayerData(player);
  } else {
    PlayerGameInfo::Instance().ReplacePlayerData(answer.playerData);
  }

  // Comes after the player is stored, as do the chat requests and the event below, so whoever
  // reacts to them finds his data in place.
  SwitchToWorldMap();
  for (ChatRoomType room : ChatGameData::typeList)
    NetManager::Instance().Send(CgGetChatContentList{.channel = static_cast<int32_t>(room)});
  GameFrame::DispatchEvent(ME_PlayerDataInitFinish{});
  PanelUtils::ClosePanel(PanelID::LoginPanel);
  DeviceGame::Load();
}

void GameServerLoginProcessor::OnCgSynchronizeTimeSend() {
  NetManager::Instance().Send(CgSynchronizeTime{.clientTime = static_cast<int32_t>(GameConfig::LocalTime())});
}

void GameServerLoginProcessor::OnGcSynchronizeTime(const GcSynchronizeTime& answer) {
  // The answer carries the client's time as well as the server's, and both are handed on together.
  TheGameConfig().TakeServerTime(answer.clientTime, answer.serverTime);
}

}  // namespace HotFix_Project
