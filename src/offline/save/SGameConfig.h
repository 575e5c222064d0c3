// The rules of the game without a server: built-in values, which the table MetaDemo_Setting replaces when the
// island is made, and a few that the city hall and the training change in play.
#pragma once

#include <array>
#include <cstdint>

#include "engine/base/GlobalValue.h"
#include "map/grid/MapConfig.h"

namespace HotFix_Project {
enum class MapResType : int32_t;
}

namespace HotFix_Project::VQD {

struct SGameConfig {
  template <class T>
  using Rule = Engine::GlobalValue<T>;

  static inline Rule<int32_t> showResPointBtnTime{5};  // seconds, on top of the table's gatheringTimeLimit
  static inline Rule<bool> showFirstSynthesisStory{true};  // false once it has been told
  static inline Rule<bool> enableTreatmentMode{false};  // beaten soldiers wait for a treatment, else they die
  static inline Rule<bool> enableMarchLineDraw{true};   // else a ghost shows where a soldier marched from
  static inline Rule<bool> enableCheckSoldierLevel{true};  // lands ask for soldiers of a level
  static inline Rule<bool> enableMultiArmyMarch{true};     // the player can order attacks
  static inline Rule<bool> isFirstMergeSoldier{true};      // false after the first merge
  static inline Rule<bool> isEnableSynthesis{true};
  static inline Rule<bool> isUseSetting{true};  // the table counts
  static inline Rule<bool> isUse8Directions{true};
  static inline Rule<int32_t> initialTerritory{11};  // lands
  // Out of 10000
  static inline Rule<int32_t> criticalAttack{2000};
  static inline Rule<int32_t> criticalEnemyAttack{1000};
  static inline Rule<int32_t> criticalReward{10001};
  static inline Rule<int32_t> maxMarchSoldierCount{10};  // the city hall's level says it
  static inline Rule<int32_t> battleEnergeyCost{1};
  static inline Rule<int32_t> autoAttackLimit{5};     // lands from which the player orders the attacks
  static inline Rule<int64_t> trainNeedResCount{80};  // gold for the next soldier
  static inline Rule<float> needTime{1};              // seconds for one soldier
  static inline Rule<int32_t> autoGetLandIndex{8};
  static inline Rule<int32_t> autoGetLandCount{8};
  static inline Rule<int32_t> trainCountLimit{5};
  static inline Rule<int32_t> trainLevel{0};  // the city hall's level says it
  static inline Rule<int32_t> mergeLevel{1};  // the best that merging makes; the city hall's level says it

  static constexpr float checkNpcSpawnDist = 0.5f;
  static constexpr float singleLandMarchNeedTime = 1;
  static constexpr float viewAnimTime = 2;
  static constexpr float viewNpcSpawnTime = 1;

  static void Init();  // applies the table
  static int32_t InitialTrainSoldier() { return isUseSetting ? initialTrainSoldier : GetTrainSoldier(); }
  static int32_t GetTrainSoldier();  // any of the first ten
  static int32_t GetGoldGatherTimeByResType(MapResType type);
  static int32_t GetGoldGatherCountByResType(MapResType type);

 private:
  static inline Rule<int32_t> initialTrainSoldier{0};
};

// Templates, and for how many seconds their effects are shown.
struct SMapConst {
  static constexpr float MapSoldierSpawnEffectTime = 2;
  static constexpr float MapSoldierDeadEffectTime = 2;
  static constexpr float MapSoldierAckEffectTime = 1.1f;
  static constexpr float MapNpcAckEffectTime = 1.1f;
  static constexpr float MapChestSpawnEffectTime = 1.1f;
  static constexpr float MapChestOpenEffectTime = 1;
  static constexpr float MapBuilidngLevelUpEffectTime = 2;
  static constexpr float MapFangZhiDustEffectTime = 1;
  static constexpr float MapSoldierComposeEffectTime = 2;
  static constexpr float MapPreviewArmyTipsEffectOffset = 1.8f;  // above the soldier

  static constexpr const char* MapBuilidngLevelUpEffect = "Res/Prefabs/Effects/Map/map_jianzao_h.prefab";
  static constexpr const char* MapGuideFinger3D = "Res/Prefabs/WorldMap/Guide/GuideFinger3D.prefab";
  static constexpr const char* ZhiYinShouHecheng = "Res/Prefabs/Effects/UI/zhiyin_shou_hecheng.prefab";
  static constexpr const char* MapChestSpawnEffect = "Res/Prefabs/Effects/Map/map_baoxiang_bron.prefab";
  static constexpr const char* MapFangZhiDustEffect = "Res/Prefabs/Effects/Map/map_fangzhi_dust.prefab";
  static constexpr const char* MapChestOpenEffect = "Res/Prefabs/Effects/Map/map_baoxiang_kaiqi.prefab";
  static constexpr const char* MapChestLoopEffect = "Res/Prefabs/Effects/Map/map_baoxiang_loop.prefab";
  static constexpr const char* MapPreviewArmyTipsEffect = "Res/Prefabs/Effects/Map/map_tanhao.prefab";
  static constexpr const char* MapSoldierSpawnEffect = "Res/Prefabs/Effects/Map/map_soldier_bron.prefab";
  static constexpr const char* MapSoldierComposeEffect = "Res/Prefabs/Effects/Map/map_compose.prefab";
  static constexpr const char* MapNpcSpawnEffect = "Res/Prefabs/Effects/Map/enemy_bron.prefab";
  static constexpr const char* MapCureEffect = "Res/Prefabs/Effects/Map/map_cure.prefab";
  static constexpr const char* PrincessTalkWindow =
      "Res/Prefabs/UI/MapCore/Component/PrincessTalkWindow.prefab";
  static constexpr const char* MapSynthesisStateEffect = "Res/Prefabs/Effects/Map/map_synthesis_state.prefab";
  static constexpr const char* MapDamageStateEffect = "Res/Prefabs/Effects/Map/map_injured.prefab";
  static constexpr const char* MapSoldierAttackEffect = "Res/Prefabs/Effects/Map/map_attack01.prefab";
  static constexpr const char* MapSoldierDeadEffect = "Res/Prefabs/Effects/Map/dead_03.prefab";
  static constexpr const char* MapNpcDeadEffect = "Res/Prefabs/Effects/Map/dead_03.prefab";
  static constexpr const char* MapRootPath = "Res/Prefabs/WorldMap/Static/MapRoot.prefab";
  static constexpr const char* SoldierModelPath = "Res/Prefabs/WorldMap/Soldiers/{0}.prefab";
  static constexpr const char* MapSoldierAckEffect = "Res/Prefabs/Effects/Map/map_attack01.prefab";
  static constexpr const char* MapRoleHitEffect = "Res/Prefabs/Effects/{0}.prefab";
  static constexpr const char* MapNpcAckEffect = "Res/Prefabs/Effects/Map/map_attack02.prefab";
  static constexpr const char* SoundsPath = "Res/Audios/{0}.mp3";
  static constexpr std::array SpawnSoundsList = {"RES_Win"};
  static constexpr const char* ErrorTipsSound = "click_button_invalid";
  static constexpr const char* FloatLabelTemplate =
      "Res/Prefabs/UI/Common/Component/FloatLabelTemplate.prefab";
  static constexpr const char* FloatLabelTemplate2 =
      "Res/Prefabs/UI/Common/Component/FloatLabelTemplate2.prefab";
  static constexpr const char* FloatLabelTemplate3 =
      "Res/Prefabs/UI/Common/Component/FloatLabelTemplate3.prefab";
  static constexpr const char* FloatLabelTemplate4 =
      "Res/Prefabs/UI/Common/Component/FloatLabelTemplate4.prefab";
  static constexpr const char* FloatLevelUpLabelTemplate = "Res/Prefabs/Effects/UI/ui_level_up.prefab";
};

// Sounds. Names go through SoundsOggPath: SCommonUtils::PlaySound does it.
struct SAudioConst {
  static constexpr const char* SoundsOggPath = "Res/Audios/{0}.ogg";
  static constexpr const char* SoldierMergeFirst = "panel_first_merge_soldier";
  static constexpr const char* CastleLevelUp = "panel_build_level_up";
  static constexpr const char* FogUnlock = "fog_unlock";
  static constexpr const char* TrainingFinishedSound = "soldier_train_finished";
  static constexpr const char* SoldierMergeLevelUp = "soldier_merge_level_up";
  static constexpr const char* CastleLevelUpComplateing = "build_completing";
  static constexpr const char* SoldierHealFinished = "soldier_heal_finished";
  static constexpr const char* BattleVictory = "battle_victory";
  static constexpr const char* SoldierFall = "soldier_fall";
  static constexpr std::array CoinCollectSoundList = {"click_gather_coin", "click_gather_coin_1",
                                                      "click_gather_coin_2"};
  static constexpr const char* SoldierHealing = "soldier_healing";
  static constexpr const char* GoldChestOpen = "click_chest_open";
  static constexpr const char* ButtonClickSound = "click_button";
  static constexpr const char* ErrorTipsSound = "click_button_invalid";
  static constexpr std::array AttackSoundsList = {
      "attack_infantry_001_01", "attack_infantry_001_02", "attack_infantry_001_03", "attack_infantry_001_04",
      "attack_infantry_001_05", "attack_infantry_001_06", "attack_infantry_001_07"};
  // By what strikes, beside the blow itself.
  static constexpr std::array BladeSoundsList = {"weapon_blade", "weapon_blade_1", "weapon_blade_2"};
  static constexpr std::array BowSoundsList = {"weapon_bow", "weapon_bow_1", "weapon_bow_2"};
  static constexpr std::array StaffSoundsList = {"weapon_staff", "weapon_staff_1", "weapon_staff_2"};
  // These are whole paths.
  static constexpr const char* WHITE_CLOUD_DISAPPEAR = "Res/Audios/cloud_disappear.ogg";
  static constexpr const char* BGM_MUSIC = "Res/Audios/island_bgm01.ogg";
};

}  // namespace HotFix_Project::VQD
