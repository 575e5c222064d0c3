/*
 * Connects the page's controls to labels and bars that react at once. OnStart subscribes to the
 * buttons and the slider; ShowVolume passes the slider's value on to a text, a bar and a circle.
 */
#include "demo/ControlsPage.h"

#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

void ControlsPage::OnStart() {
  for (const Ref<Object>& button : buttons)
    Ref(button->Get<Button>())->onClick.Add([this, name = button->name] {
      // All buttons raise the same count; the name is the one at the start.
      told->SetText(Format("{0}, press number {1}", {name, ++presses}));
    });
  volume->onChange.Add({this, &ControlsPage::ShowVolume});
}

void ControlsPage::ShowVolume(ProgressBar& slider) {
  share->SetText(FormatNumber(slider.Value(), "0%"));
  bar->SetValue(slider.Value());
  circle->SetFillAmount(slider.Value());
}

void ControlsPage::Describe(Fields& fields) {
  fields("told", told);
  fields("share", share);
  fields("buttons", buttons);
  fields("volume", volume);
  fields("bar", bar);
  fields("circle", circle);
}

}  // namespace HotFix_Project
