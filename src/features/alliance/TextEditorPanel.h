// A small window in which the player writes one text: a new name, a declaration, a price. Screens of this
// kind are what differs between them:
//
//   constexpr TextEditor name{.title = "lianmengText028", .hint = "lianmengText019",
//                             .request = [](const std::string& typed) { return IMessage(...); }};
//   using Editors = UIProcessor<TextEditorPanel<PanelID::AllianceUpdateName, name>, ...>;
//
// What was typed stays there until the server agrees, whose answer closes most of these windows.
#pragma once

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "engine/base/Text.h"
#include "engine/kit/InputField.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

struct TextEditor {
  const char* title;      // all texts by their keys
  const char* hint = "";  // in the field while it is empty
  const char* rule = "";  // what the server takes
  const char* ok = "public678";
  int32_t Game::Meta::Columns::MetaAllianceSetting::* price = nullptr;  // in diamonds
  IMessage (*request)(const std::string& typed) = nullptr;  // none: the player has been told what is wrong
  bool closes = true;                                       // when the server agrees
};

struct TextEditorParts {
  Engine::Ref<Engine::Label> titleTextLabel, hintTextLabel, okTextLabel, GoldLabel;
  Engine::Ref<Engine::InputField> inputBtn;
  Engine::Ref<Engine::Object> okBtn;
};

template <int32_t panelId, const TextEditor& editor>
class TextEditorPanel : public UIPanel<panelId, WindowOf<TextEditorParts>> {
  void InitLanguage() override {
    SetTexts({{this->window->titleTextLabel, editor.title},
              {this->window->hintTextLabel, editor.rule},
              {this->window->okTextLabel, editor.ok}});
    this->window->inputBtn->SetDefaultText(LocalizationManager::GetContent(editor.hint));
  }
  void AddEvent() override {
    this->OnClick(this->window->okBtn, [this] {
      const IMessage request = editor.request(this->window->inputBtn->Value());
      if (!request) return;
      if (auto price = editor.price) purse = Diamonds();
      this->SendThen(request, &TextEditorPanel::OnDone);
    });
    this->template OnMessage<ME_PlayerDataInitFinish>(&TextEditorPanel::OnLoggedIn);
  }
  void UpdatePanelData() override {
    purse = 0;
    this->window->inputBtn->SetValue("");
    if (auto price = editor.price)
      this->window->GoldLabel->SetText(Engine::ToText(Game::Meta::MetaAllianceSetting::Inst()->*price));
  }
  void OnDone() {
    if (editor.closes) this->HidePanel();
  }

  // Once it is paid for, only the answer was lost.
  void OnLoggedIn() {
    if (Diamonds() < purse) OnDone();
  }
  static int64_t Diamonds() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  }

  int64_t purse = 0;  // when he ordered what costs some of it
};

}  // namespace HotFix_Project
