// The windows of the launcher's screens: each names the parts of its template, and does what goes on by
// itself while it shows.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Label;
class Slider;
class Widget;
}  // namespace Engine

namespace HotFix {

class LogoWindowPre : public Engine::Component {
 public:
  Engine::Ref<Engine::Widget> logoTexture;

  void Describe(Engine::Fields& fields) override;
};

// What a loading bar shows: it reaches a new target within a second.
class LoadingBlend {
 public:
  void Begin() { *this = {}; }
  void SetTarget(float progress);
  float Next(float shown);  // in this frame

 private:
  float _targetProgress = 0, _currRadio = 0;
};

// The bar follows what is loaded.
class LoadingWindow : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> verLabel, tipLabel, progressLable;
  Engine::Ref<Engine::Slider> slider;
  float currProgress = 0;

  void Begin();  // with an empty bar
  void UpdateProgress(float progress, std::string_view text);
  void UpdateTips(std::string_view text);  // the first one stays
  void SetVerText(std::string_view text);

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  LoadingBlend blend;
};

// An older bar, for templates that still have it: whoever loads says how far he is, and the bar grows between its ends.
class LoadingWindow1 : public Engine::Component {
 public:
  Engine::Ref<Engine::Widget> background, foreground;
  Engine::Ref<Engine::Label> number;
  float SliderNumber = 0;  // the target

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  LoadingBlend blend;
  float progress = 0;
};

// Its wait, and the words to begin again, which show together.
class LoadingComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Widget> background;
  Engine::Ref<Engine::Label> restart;

  void Describe(Engine::Fields& fields) override;
  void SetActive(bool shows);
};

// Two messages, of which one shows.
class NetErrorWindow : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> net_error_obj, net_slow_obj;
  Engine::Ref<Engine::Label> net_error_text, net_slow_text;
  Engine::Ref<Engine::Button> net_error_exit_btn, net_slow_exit_btn;

  void Describe(Engine::Fields& fields) override;
};

class UpdateNoticeWindowPre : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> versionNumber_txt;
  Engine::Ref<Engine::Button> updateNow_btn, updateLater_btn;

  void Describe(Engine::Fields& fields) override;
};

// The game cannot run on this device.
class FirstNoticeWindowPre : public Engine::Component {
 public:
  Engine::Ref<Engine::Button> CloseGameBtn;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
};

struct AnnouncementContent {
  std::string id, priority, type, title, content;
};

// A line in the list of news.
class AnnouncementListItem : public Engine::Component {
 public:
  AnnouncementContent data;
  std::vector<Engine::Ref<Engine::Widget>> kind;  // of which the one of the news' type shows
  Engine::Ref<Engine::Label> content;
  Engine::Ref<Engine::Widget> newMsg, normalBg, highLightBg;
  Engine::Color hightlight_color{1, 0.9019608f, 0.5529412f, 1},
      normal_color{0.627451f, 0.78431374f, 0.9764706f, 1};

  void UpdateContent(AnnouncementContent news);
  void HighLight(bool on);
  void UpdateNewState(bool isNew);
  void ChangePriority();  // its place among the others

  void Describe(Engine::Fields& fields) override;
};

// One of three groups shows.
class AnnouncementWindowPre : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> errorNetWorkObj, AnnouncementObj, LoadingObj;
  Engine::Ref<Engine::Button> btnExit;  // of the error
  // Of the news
  Engine::Ref<Engine::Label> innerTitle, content;
  Engine::Ref<Engine::Button> exit;
  Engine::Ref<Engine::Object> listContaniner;
  Engine::Ref<AnnouncementListItem> item;  // of which the lines are copies

  void Show(const Engine::Ref<Engine::Object>& group);
  void SetContent(const AnnouncementContent& news);

  void Describe(Engine::Fields& fields) override;
};

void RegisterLancherTypes();

}  // namespace HotFix
