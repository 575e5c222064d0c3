// The levy: a chest that fills by itself, up to its limit, and is emptied by hand. Now and then it holds
// several times as much.
#include <algorithm>
#include <cmath>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/rewards/RewardUtils.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct LevyParts {
  Ref<Label> collectionCount, sliderText, percentLabel, outputPerHourLbl, remainTimeLbl, cityNumLabel;
  Ref<ProgressBar> slider;
  Ref<Object> fill;  // of the bar
  Ref<UITextImageComponent> collectionBtn;
  Ref<Label> critEffect;  // how many times as much, over the chest
};

// The figures come from OfficialGameData, which the hall's processor fills from the server's
// messages. This panel asks for them, shows them and sends the levy.
class CollectionPanel : public UISubPanel<PanelID::CollectionPanel, WindowOf<LevyParts>> {
  void InitLanguage() override {
    SetTexts({{window->collectionBtn->label, "officialName005"}});
    window->critEffect->object.SetActive(false);
  }
  void AddEvent() override {
    OnClick(window->collectionBtn, &CollectionPanel::Collect);
    // Count takes no parameters, so the message type has to be given; the handlers below carry
    // theirs in their signatures.
    OnMessage<GcLevyAppraise>(&CollectionPanel::Count);
    OnMessage(&CollectionPanel::OnLevied);
    OnMessage(&CollectionPanel::OnRefused);
  }
  // Stops the count when the panel is hidden, so that it does not go on writing to labels nobody
  // sees.
  void OnPanelAnimHideAfter() override {
    nextSecond.Cancel();
    BaseUISubPanel::OnPanelAnimHideAfter();
  }
  void UpdatePanelData() override {
    isAsked = false;
    // The figures known so far are shown at once by Count below, and it runs again when the answer
    // arrives.
    Ask(CgLevyAppraise{});
    window->cityNumLabel->SetText(ToText(GameData::Instance().MapSelfData->GetSelfCityCount()));
    Count();
  }
  // Second by second, from the server's last word on.
  void Count() {
    ShowAmount();
    // Each count orders the next one a second later; the chain ends here when the panel's object
    // is gone.
    nextSecond.Call(1, [this] {
      if (panelObject) Count();
    });
  }

  void ShowAmount() {
    const OfficialGameData& levy = *GameData::Instance().OfficialData;
    const int64_t limit = levy.GetCollectionMaxLimit(), perSecond = levy.OutputPreSecond();
    amount = levy.CollectionRes();
    // An unknown limit gives an empty bar instead of a division by zero.
    const float share = limit > 0 ? static_cast<float>(amount) / static_cast<float>(limit) : 0;
    window->collectionCount->SetText(LocalizationManager::GetContent("X{0}", amount));
    window->sliderText->SetText(ResourceUtils::GetResourceShowStr(amount));
    const std::string percent = FixedDecimals(share * 100, 1);
    window->percentLabel->SetText(percent + "%");
    // Multiplied as double and then saturated, so that a huge rate cannot overflow int64_t. A rate
    // of 5 per second shows 18000.
    window->outputPerHourLbl->SetText(
        LocalizationManager::GetContent("public556", SaturateToInt64(static_cast<double>(perSecond) * 3600)));
    window->slider->SetValue(std::clamp(share, 0.17f, 0.9f));  // the least is seen, and nothing over the brim
    // The bar's least value of 0.17 would show some gold even in an empty chest, so the fill is
    // hidden while the label reads 0.0%.
    window->fill->SetActive(percent != "0.0");
    // Without a limit or a rate there is no time to work out, and the label keeps its last text.
    if (limit == 0 || perSecond == 0) return;
    // Both times are cut to whole seconds before they are subtracted: with a limit of 1000, 500
    // gathered and 3 per second, 333 - 166 leaves 167 seconds.
    auto seconds = [=](int64_t gold) {
      return std::trunc(static_cast<double>(gold) / static_cast<double>(perSecond));
    };
    window->remainTimeLbl->SetText(LocalizationManager::GetContent(
        "levyLastTime",
        TimeUtils::GetMillisecondToStr(SaturateToInt64((seconds(limit) - seconds(amount)) * 1000),
                                       TimeUtils::TimeStyle::DDHHMMSS)));
  }

  void Collect() {
    // The flag takes the result of sending, so a request that did not go out does not block the
    // next tap.
    if (pause.IsOver() && !isAsked) isAsked = NetManager::Instance().SendOrTell(CgLevy{});
  }
  // Without this a refused levy would keep the button dead until the window is opened again.
  void OnRefused(const BizReqError&, const CgLevy&) { isAsked = false; }
  void OnLevied(const GcLevy* levy) {
    isAsked = false;
    pause.Begin();
    if (levy && levy->critTimes >= 2)
      OfficialViewUtils::PlayOfficialCritEffect(*window->critEffect, levy->critTimes);
    // This is the sum last shown, not what the store holds now. It has to be read before Count,
    // which overwrites it with what is left.
    auto gold = std::make_shared<ResourceRewardInfo>(GameCurrencyEnum::CURRENCY_DOLLAR, amount);
    RewardUtils::PlayRewardAnimEffect({gold}, window->slider->object.Position(), true, 1.5f);
    Count();
    // For the second until it counts again.
    constexpr int64_t day = 24LL * 3600 * 1000;
    // Has to come after Count, which may write to the same label.
    window->remainTimeLbl->SetText(TimeUtils::GetMillisecondToStr(day, TimeUtils::TimeStyle::HHMMSS));
  }

  int64_t amount = 0;    // as it is shown
  bool isAsked = false;  // one levy at a time, until the window is opened anew
  SteadyTimer nextSecond;
  // Begun by each answered levy; Collect sends nothing until it is over.
  Pause pause;
};

}  // namespace

std::unique_ptr<Processor> MakeLevyProcessor() { return std::make_unique<UIProcessor<CollectionPanel>>(); }

}  // namespace HotFix_Project
