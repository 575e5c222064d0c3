/*
 * Lets short texts float over a place in the world: damage, power, healing, gold and new levels.
 * Each public method picks a kind of label and hands its text to Show, which ties a label to an
 * anchor at that place and starts a timer. When the time is up, EndShow puts both back, so that
 * the next text can use them again. The idle labels, the anchors and their container are shared by
 * all calls through one global.
 */
#include "offline/island/FloatLabelUtils.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "config/OfflineTables.h"
#include "engine/base/Global.h"
#include "engine/base/Idle.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Timer.h"
#include "offline/save/SGameConfig.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Ref, Engine::Vector3, std::string;

namespace {

// A kind of text, with the labels of that kind that wait for the next one.
struct LabelKind {
  const char* path;
  Engine::Idle<Ref<Object>> idle;
};

struct FloatLabels {
  LabelKind damage{SMapConst::FloatLabelTemplate};
  LabelKind power{SMapConst::FloatLabelTemplate2};
  LabelKind gold{SMapConst::FloatLabelTemplate3};
  LabelKind goldSpent{SMapConst::FloatLabelTemplate4};
  LabelKind levelUp{SMapConst::FloatLevelUpLabelTemplate};
  // Anchors only mark a place, so all kinds share them, while a label goes back to its own kind.
  Engine::Idle<Ref<Object>> idleAnchors;
  Ref<Object> container;
};
constinit Engine::Global<FloatLabels> labels;

Object& Container() {
  // Made at the first use, and anew whenever the reference is found empty.
  if (!labels->container) {
    Object& made = Object::Create("FloatLabelContainer", HUDRoot::Get().infoContainer);
    made.layer = made.Parent() ? made.Parent()->layer : 0;
    made.ResetPose();
    labels->container = &made;
  }
  return *labels->container;
}

void EndShow(LabelKind& kind, Object* label, Object* anchor) {
  // Label and anchor are checked apart, so that one can still be used again when the other is
  // gone.
  if (anchor) labels->idleAnchors.Put(anchor);
  if (!label) return;
  label->SetActive(false);
  if (auto* follower = label->Get<UIFollowTarget>()) {
    // The anchor may serve another label next, so this one must let go of it before it waits.
    follower->target = nullptr;
    follower->SetEnabled(false);
  }
  kind.idle.Put(label);
}

bool IsInSight(Vector3 worldPos) {
  const Engine::Camera* camera = UIUtil::MainCamera();
  // Without a camera nothing can be ruled out, so the text is shown.
  if (!camera) return true;
  const Vector3 seen = camera->WorldToViewport(worldPos);
  // Inside the picture x and y lie between 0 and 1, and z is positive in front of the camera: a
  // place at (0.5, 1.2) gets no label.
  return seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
}

// The label has one text, or one of its texts is named. What happens off the screen needs none.
void Show(LabelKind FloatLabels::* kindOf, const string& text, Vector3 worldPos,
          const char* textName = nullptr, const char* hiddenName = nullptr) {
  if (!IsInSight(worldPos)) return;
  LabelKind& kind = (*labels).*kindOf;
  Object* label = kind.idle.Take();
  if (!label) label = ResourcesManager::LoadSceneObject(kind.path, true);
  // Leaving here costs no anchor, as none has been taken yet.
  if (!label) return;
  // A used label keeps the state of its last show, so the other text has to be hidden each time,
  // not just the wanted one shown.
  if (hiddenName)
    if (Object* hidden = label->FindBelow(hiddenName)) hidden->SetActive(false);
  Object* textObject = textName ? label->FindBelow(textName) : label;
  if (textObject) {
    textObject->SetActive(true);
    if (auto* shown = textObject->GetBelow<Engine::Label>(true)) shown->SetText(text);
  }

  Object* anchor = labels->idleAnchors.Take();
  if (!anchor) {
    anchor = &Object::Create("FloatLabelAnchor", &Container());
    // It is the map's camera that tells where it is seen.
    if (Engine::Camera* camera = UIUtil::MainCamera()) anchor->layer = camera->object.layer;
  }
  // A used anchor still stands at its last place, so it is moved before the label follows it.
  anchor->SetPosition(worldPos);
  UIFollowTarget& follower = UIComponentUtils::AddFollowTargetComponent(*label, anchor, &Container());
  // Only now, so that what rises in the template begins over this place.
  label->SetActive(false);
  label->SetActive(true);
  follower.ForceUpdate();
  Engine::CallAfter(label, FloatLabelUtils::showTime,
                    [kindOf, label = Ref<Object>(label), anchor = Ref<Object>(anchor)] {
                      // The kind is looked up again through the member pointer once the time is
                      // up.
                      EndShow((*labels).*kindOf, label, anchor);
                    });
}

}  // namespace

void FloatLabelUtils::ShowDamageLabel(const string& text, Vector3 worldPos, bool isCirt) {
  Show(&FloatLabels::damage, text, worldPos, isCirt ? "CirtLabel" : "NorLabel",
       isCirt ? "NorLabel" : "CirtLabel");
}
void FloatLabelUtils::ShowPowerLabel(int64_t gained, Vector3 worldPos) {
  Show(&FloatLabels::power, Engine::Format(MetaDemo_Key::GetStrByKey("floatPower"), {gained}), worldPos);
}
void FloatLabelUtils::ShowHealingLabel(int32_t seconds, Vector3 worldPos) {
  // Healing borrows the label kind of power; only the wording differs.
  Show(&FloatLabels::power, Engine::Format(MetaDemo_Key::GetStrByKey("floatHealing"), {seconds}), worldPos);
}
void FloatLabelUtils::ShowGoldLabel(int64_t gained, Vector3 worldPos) {
  Show(&FloatLabels::gold, Engine::Format(MetaDemo_Key::GetStrByKey("floatGoldGained"), {gained}), worldPos);
}
void FloatLabelUtils::ShowGoldLabel1(int64_t spent, Vector3 worldPos) {
  Show(&FloatLabels::goldSpent, Engine::Format(MetaDemo_Key::GetStrByKey("floatGoldSpent"), {spent}),
       worldPos);
}
void FloatLabelUtils::ShowLevelUpLabel(const string& text, Vector3 worldPos) {
  Show(&FloatLabels::levelUp, text, worldPos, "Label");
}

}  // namespace HotFix_Project::VQD
