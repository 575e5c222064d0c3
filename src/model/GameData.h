// What the features know, one holder for each: GameData::Instance().MailData->... All are made when the first
// one is asked for, in this order, and live to the end of the program; none may ask for another while it is
// made.
#pragma once

#include <memory>

#include "Code/Framework/core/Singleton.h"

namespace HotFix_Project {

class AllianceGameData;
class ArmyGameData;
class BagGameData;
class BuildingGameData;
class ChatGameData;
class CurrencyGameData;
class GuideGameData;
class HeroGameData;
class LordInfoGameData;
class MailGameData;
class MapBigCityData;
class MapSceneGameData;
class MapSelfGameData;
class MarkGameData;
class NoticeGameData;
class OfficialGameData;
class PayGameData;
class PropertyGameData;
class ReconGameData;
class RoleGameData;
class SoldierGameData;

class GameData : public Singleton<GameData> {
 public:
  GameData();
  ~GameData() override;

  const std::unique_ptr<AllianceGameData> AllianceData;
  const std::unique_ptr<ArmyGameData> ArmyData;
  const std::unique_ptr<BagGameData> BagData;
  const std::unique_ptr<BuildingGameData> BuildingData;
  const std::unique_ptr<ChatGameData> ChatData;
  const std::unique_ptr<CurrencyGameData> CurrencyData;
  const std::unique_ptr<GuideGameData> GuideData;
  const std::unique_ptr<HeroGameData> HeroData;
  const std::unique_ptr<LordInfoGameData> LordInfoData;
  const std::unique_ptr<MailGameData> MailData;
  const std::unique_ptr<MapBigCityData> MapBigData;
  const std::unique_ptr<MapSceneGameData> MapSceneData;
  const std::unique_ptr<MapSelfGameData> MapSelfData;
  const std::unique_ptr<MarkGameData> MarkData;
  NoticeGameData* const NoticeData;  // TheNoticeData()
  const std::unique_ptr<OfficialGameData> OfficialData;
  const std::unique_ptr<PayGameData> PayData;
  const std::unique_ptr<PropertyGameData> PropertyData;
  const std::unique_ptr<ReconGameData> ReconData;
  const std::unique_ptr<RoleGameData> RoleData;
  const std::unique_ptr<SoldierGameData> SoldierData;
};

// How far the start has come, and what a player sees for the first time.
class MarkGameData {
 public:
  bool IsNewUser = false, IsFirstEnterScene = false;
  bool IsMetaLoadDone = false, IsPreLoadResDone = false;

  bool IsCanPlayNewVedio() const { return IsNewUser && IsFirstEnterScene; }
  void Dispose() { IsNewUser = IsFirstEnterScene = false; }  // the start stays done
};

}  // namespace HotFix_Project
