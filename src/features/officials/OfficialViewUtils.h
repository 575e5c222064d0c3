// How the city's posts look, and where they lead.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"
#include "features/officials/OfficialGameData.h"
#include "ui/panel/SteadyTimer.h"

namespace Engine {
class Label;
class Object;
}  // namespace Engine

namespace HotFix_Project {

// By a post's kind, which is MetaOfficial's main type.
struct OfficialViewUtils {
  using FunctionType = CommonOfficial::OfficialFunctionType;

  static std::string GetTypeName(int32_t mainType);         // empty without a name
  static std::string GetOfficialString(FunctionType type);  // the same, but only of those with a screen
  static const char* GetTypeSpr(int32_t mainType);          // a sprite; empty without one
  static int32_t GetOrder(int32_t mainType);                // among posts whose officials are equally rested
  static bool IsSkipedFunction(int32_t mainType);           // not in the hall's column
  // The screen where its work is done, or PanelNone.
  static int32_t TurnOfficialeFunctionTypeToPanelID(int32_t mainType);

  // What a hero needs for it: the attribute's icon, and how much he has by nature.
  static const char* GetSpecificOfficerTypeIcon(FunctionType type);
  static std::string GetSpecificOfficerTypeProperty(const Game::Meta::MetaHero& hero, FunctionType type);
  static bool IsNormalProperty(int32_t propId);  // an attribute that every hero has
  static const char* GetHeroLevelBG(const Game::Meta::MetaHero&) { return "kg_img_bai"; }

  static OfficialGameData::OfficialPtr GetOfficerInfoByHeroID(int32_t id);  // by the post's id, all the same
  // The post as it is now. Without an official the given one stays as it was.
  static std::shared_ptr<OfficialeViewModel> CheckAndUpdateOfficerVM(
      const std::string& officaleId, std::shared_ptr<OfficialeViewModel> officer = nullptr);
  static void CheckOfficerInfoState(const OfficialeViewModel* officer, Engine::Object* haveOfficaleState,
                                    const std::vector<Engine::Ref<Engine::Object>>& noOfficaleState);

  // Gives a vacant post to the best hero who is free, if the server agrees. False while nobody is.
  static bool Appoint(FunctionType vacant, std::function<void()> whenAsked = {});

  // A lucky levy: how many times as much it has brought bursts out.
  static void PlayOfficialCritEffect(Engine::Label& number, int32_t times);
};

// After the server's answer a button does nothing for a moment.
class Pause {
 public:
  explicit Pause(float length = 1) : Pause(length, length) {}
  Pause(float first, float later) : length(first), later(later) {}

  void Begin() {  // an answer meanwhile doesn't prolong it
    if (!timer.IsPending()) timer.Call(std::exchange(length, later), [] {});
  }
  bool IsOver() const { return !timer.IsPending(); }

 private:
  float length, later;  // in seconds
  SteadyTimer timer;
};

}  // namespace HotFix_Project
