// The sounds of the interface and of what happens on the map, as the audio manager plays them by path.
#pragma once

namespace HotFix_Project::AudioConst {

// A bare name, without the folder and ending that the entries from TAP on have.
inline constexpr const char* LOADING_BG = "LoadingBg";
// A file name with its ending but no folder.
inline constexpr const char* LOADING_AUDIO = "BGM_loading.mp3";
// Given by GameSounds for a click on its own, so a button needs to name a sound only when it wants
// another. The sounds that Weight lists, this one among them, are ranked there by path.
inline constexpr const char* TAP = "Res/Audios/click_button.ogg";
// Ranks just above TAP and so replaces it.
inline constexpr const char* TAB = "Res/Audios/UI_tab.ogg";
// Outranks a button's own sound and gives way only to REFUSED.
inline constexpr const char* PAY = "Res/Audios/UI_pay.ogg";
// The heaviest answer: whatever else a touch sets off, a refusal is what the player hears.
inline constexpr const char* REFUSED = "Res/Audios/click_button_invalid.ogg";
// Not listed in Weight, so it ranks as a button's own sound, above COMMON_CLICK and below PAY.
// Between two such sounds the later one wins.
inline constexpr const char* CHAT = "Res/Audios/UI_chat.ogg";
// Ranks one above CLOSE_PANEL: when one touch closes a panel and opens another, the opening is
// heard.
inline constexpr const char* COMMON_CLICK = "Res/Audios/UI_open.ogg";
inline constexpr const char* CLOSE_PANEL = "Res/Audios/UI_close.ogg";
inline constexpr const char* NOTICE = "";
inline constexpr const char* SPY = "Res/Audios/UI_spy.ogg";
inline constexpr const char* BUILDING_UPGRADE_COMPLETED = "Res/Audios/RES_buildfinish.ogg";
inline constexpr const char* CITY_UPGRADE_COMPLETED = "Res/Audios/RES_castle_LvUpComplete.ogg";
inline constexpr const char* MAIL = "Res/Audios/UI_mail.ogg";
inline constexpr const char* MISSION_COMPLETE = "Res/Audios/UI_task_completion.ogg";
// Differs from the file of MISSION_COMPLETE only by the 2 at the end.
inline constexpr const char* MISSION_CHAPTER_COMPLETE = "Res/Audios/UI_task_completion2.ogg";
inline constexpr const char* TRAIN_SOLDIER = "Res/Audios/UI_train.ogg";
inline constexpr const char* TRAIN_SOLDIER_FINISH = "Res/Audios/UI_trainFinish.ogg";
inline constexpr const char* BUILD_OR_UPGRADE_BUILDING = "Res/Audios/RES_building.ogg";
inline constexpr const char* TREASURE_BOX_OPEN = "Res/Audios/UI_OpenChest.ogg";
inline constexpr const char* TREASURE_BOX_OPEN_ITEM = "Res/Audios/UI_OpenChestItem.ogg";
inline constexpr const char* HERO_GET = "Res/Audios/UI_GetNewHero.ogg";
inline constexpr const char* HERO_CHANGE_EQUIP = "Res/Audios/UI_HeroChangeEquip.ogg";
inline constexpr const char* HERO_STAR_UP = "Res/Audios/UI_HeroStarUp.ogg";
inline constexpr const char* CITY_ADD_LAND = "Res/Audios/RES_NewLand.ogg";
inline constexpr const char* LAND_BATTLE = "Res/Audios/RES_Fight.ogg";
inline constexpr const char* ARMY_RUNNING = "Res/Audios/RES_HeroRun.ogg";
inline constexpr const char* GET_WOOD = "Res/Audios/RES_GetWood.ogg";
inline constexpr const char* GET_STONE = "Res/Audios/RES_GetStone.ogg";
inline constexpr const char* GET_IRON = "Res/Audios/RES_GetIron.ogg";
// What players call gold is silver in the sound files, and diamonds are gold.
inline constexpr const char* GET_GOLD = "Res/Audios/RES_Getsilver.ogg";
inline constexpr const char* GET_FOOD = "Res/Audios/RES_GetFood.ogg";
// The file named after gold belongs here; pairing the files by name would swap two sounds.
inline constexpr const char* GET_DIAMOND = "Res/Audios/RES_GetGold.ogg";
inline constexpr const char* HEALED = "Res/Audios/soldier_heal_finished.ogg";
inline constexpr const char* BATTLE_WIN = "Res/Audios/RES_Win.ogg";
inline constexpr const char* BATTLE_LOSE = "Res/Audios/RES_Lose.ogg";

}  // namespace HotFix_Project::AudioConst
