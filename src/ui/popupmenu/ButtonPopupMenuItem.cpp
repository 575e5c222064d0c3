/*
 * Fills the button windows of a menu from their data, for the plain button and for the one that
 * attacks. The data names its window type through ItemFactory; the window then prepares its
 * sprites in InitShow, writes the content in ShowData and is placed by UpdateShowStyle once the
 * size of the row is known. The attacking button builds on each of these steps and also asks a
 * source common to all such buttons about the tile. With an answer it shows a card, without one a
 * plain plate.
 */
#include "ui/popupmenu/ButtonPopupMenuItem.h"

#include <algorithm>

#include "Code/Framework/utilities/CommonUtil.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr const char* buttonAtlases[] = {UIAtlasConst::DEMO_UI};
constexpr const char* powerAtlases[] = {UIAtlasConst::COMMON2, UIAtlasConst::COMMON1};
// Empty until SetTargetSource is called; ShowTarget checks for that and then does with the data
// alone.
constinit Global<FightButtonPopupMenuItemWindow::TargetSource> targetSource;

// Zero is a known power and is written as 0; only negative values become question marks.
std::string PowerText(int64_t power) { return power < 0 ? "??" : ToText(power); }

}  // namespace

// An id without a row, such as PopupMenuAsset::More, makes the look-up throw, so no such button
// comes to be.
ButtonPopupMenuItemData::ButtonPopupMenuItemData(const std::string& id, bool active) {
  PopupMenuAsset::Asset asset = PopupMenuAsset::GetPopupMenuItemAsset(id);
  ItemId = id;
  Interactive = active;
  ItemPriority = asset.priority;
  name = asset.name;
  iconName = asset.icon;
}

const BasePopupMenuItemFactory& ButtonPopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<ButtonPopupMenuItemWindow>::Get();
}
const BasePopupMenuItemFactory& FightButtonPopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<FightButtonPopupMenuItemWindow>::Get();
}

// Buttons

void ButtonPopupMenuItemWindow::InitShow(Object* object) {
  WindowOf::InitShow(object);
  if (label) {
    // The colours are kept before SetInteractive can turn them red; it has no other way back to
    // them.
    _normalTextColor = label->GetColor();
    _normalEffectColor = label->EffectColor();
  }
  _spriteWrapper.emplace(icon, buttonAtlases);
}

BoxCollider* ButtonPopupMenuItemWindow::BoxCollider() const {
  // What can be tapped is the icon's container, which UpdateShowStyle moves, so the tappable area
  // goes along with the picture.
  return iconContainer ? iconContainer->object.Get<Engine::BoxCollider>() : nullptr;
}

void ButtonPopupMenuItemWindow::SetInteractive(bool interactive) {
  if (label) {
    label->SetColor(interactive ? _normalTextColor : Color(1, 0, 0, 1));
    label->SetEffectColor(interactive ? _normalEffectColor
                                      : Color(1, 0.96f, 0.87f));  // red on dark is hard to read
  }
  if (auto* collider = BoxCollider()) collider->SetEnabled(interactive);
}

void ButtonPopupMenuItemWindow::ShowData() {
  auto* data = dynamic_cast<const ButtonPopupMenuItemData*>(ItemData.get());
  // A window whose data is of another type, or missing, is hidden instead of showing old content.
  go->SetActive(data);
  if (!data) return;
  if (label) label->SetText(data->name);
  _spriteWrapper->SetSpriteName(data->iconName);
  if (icon) {
    // Back to the sprite's own size first, since a reused window may still have the size of its
    // last picture. With iconSize 60, a sprite of 120 x 80 gets the share 0.5 and becomes 60 x 40.
    icon->MakePixelPerfect();
    int32_t longer = std::max(icon->Width(), icon->Height());
    if (data->iconSize > 0 && longer > 0) {
      float share = static_cast<float>(data->iconSize) / static_cast<float>(longer);
      icon->SetSize(static_cast<int32_t>(std::nearbyint(share * static_cast<float>(icon->Width()))),
                    static_cast<int32_t>(std::nearbyint(share * static_cast<float>(icon->Height()))));
    }
    icon->SetDisabled(data->disableEffect);
  }
  if (bg) bg->SetDisabled(data->disableEffect);
  if (bgRotate) {
    bgRotate->rate = data->rotateSpeed;
    // A negative speed still turns; only 0 switches the component off.
    bgRotate->SetEnabled(data->rotateSpeed != 0);
  }
}

void ButtonPopupMenuItemWindow::UpdateShowStyle(const BtnItemPattern& style) {
  // Moves the parts inside the window. The window itself stays at the ItemPos the menu gave it.
  if (iconContainer) iconContainer->object.SetLocalPosition(style.bgPos);
  if (!label) return;
  label->object.SetLocalPosition(style.lblPosition);
  label->SetAlignment(style.txtAlign);
}

void ButtonPopupMenuItemWindow::OnShowItem() {
  WindowOf::OnShowItem();
  auto* data = dynamic_cast<const ButtonPopupMenuItemData*>(ItemData.get());
  // A beat that is already running goes on; a second one would pull at the same scale.
  if (!data || !data->needHintAnimation || !iconContainer || _sequence.IsActive()) return;
  Object& beating = iconContainer->object;
  beating.SetLocalScale(1);
  Sequence sequence(&beating);
  sequence.Append(ScaleTo(beating, 1.2f, 0.8f).SetEase(Ease::OutBounce)).Append(ScaleTo(beating, 1, 0.8f));
  // Repeats without end, 0.8 seconds up and 0.8 back, until ResetShowItemEffect kills it.
  sequence.SetLoops(-1);
  _sequence = sequence;
}

void ButtonPopupMenuItemWindow::OnHideItem() {
  // The beat would outlive the show otherwise, and the next user of the window would get an icon
  // stopped at some size between 1 and 1.2.
  ResetShowItemEffect();
  WindowOf::OnHideItem();
}

void ButtonPopupMenuItemWindow::ResetShowItemEffect() {
  _sequence.Kill();
  if (iconContainer) iconContainer->object.SetLocalScale(1);
}

void ButtonPopupMenuItemWindow::Dispose() {
  ResetShowItemEffect();
  _spriteWrapper.reset();
  WindowOf::Dispose();
}

// The one that attacks

void FightButtonPopupMenuItemWindow::SetTargetSource(TargetSource source) {
  *targetSource = std::move(source);
}

void FightButtonPopupMenuItemWindow::InitShow(Object* object) {
  WindowOf::InitShow(object);
  _powerIconWrapper.emplace(powerIcon, powerAtlases);
}

void FightButtonPopupMenuItemWindow::Dispose() {
  _powerIconWrapper.reset();
  WindowOf::Dispose();
}

// A row has its middle in the middle: as far as this button stands left of it, others stand right, and the card
// is below them, too.
void FightButtonPopupMenuItemWindow::UpdateShowStyle(const BtnItemPattern& style) {
  constexpr int32_t alone = 640;
  WindowOf::UpdateShowStyle(style);
  // At x = -93 the card is 640 + 186 = 826 wide; at 0 or right of it, it keeps 640.
  if (auto* ground = card ? card->Get<Widget>() : nullptr)
    ground->SetWidth(alone + static_cast<int32_t>(std::max(0.0f, -2 * style.bgPos.x)));
}

void FightButtonPopupMenuItemWindow::ShowData() {
  // Goes first because ShowTarget overwrites the caption it writes, and ShowArmy may replace its
  // icon.
  WindowOf::ShowData();
  auto* data = dynamic_cast<const FightButtonPopupMenuItemData*>(ItemData.get());
  if (!data) return;
  _powerIconWrapper->SetSpriteName(data->topRightIcon);
  ShowTarget(*data);
}

// The window has shown other targets before: what this one lacks is empty.
void FightButtonPopupMenuItemWindow::ShowTarget(const FightButtonPopupMenuItemData& data) {
  auto write = [](Label* label, const std::string& text) {
    if (label) label->SetText(text);
  };
  auto show = [](Object* object, bool isShown) {
    if (object && object->IsActive() != isShown) object->SetActive(isShown);
  };
  auto objectOf = [](Widget* part) { return part ? &part->object : nullptr; };
  target.reset();
  if (data.tile && *targetSource) target = (*targetSource)(*data.tile);
  // The order takes the place of the button's name, as in a visit without a fight.
  write(label, target && !target->order.empty() ? target->order : data.name);
  const bool isShort = !target && data.power >= 0;
  write(powerLabel,
        isShort ? CommonUtil::GetResourceString(data.power) : PowerText(target ? target->power : data.power));
  write(nameLvLabel, target ? target->name : "");
  write(rewardNum, target ? ToText(target->reward) : "");
  show(objectOf(rewardNum), target && target->reward > 0);
  show(guideFinger, target && target->showsFinger);
  if (head) head->SetSpriteName(target && !target->head.empty() ? target->head : "attack");
  show(goldIcon, false);
  Object* marks[] = {difficulty_1, difficulty_2, difficulty_3};
  // A difficulty of -1 equals no index and leaves all three marks hidden; 2 lights difficulty_3.
  for (int32_t i = 0; i < 3; i++) show(marks[i], target && i == target->difficulty);
  show(plate, !target);
  show(card, target.has_value());
  // ShowArmy reads the target without checking it, so it may be called only when there is one.
  if (target) ShowArmy();
}

// The heads stand closer the more there are.
void FightButtonPopupMenuItemWindow::ShowArmy() {
  const bool isFight = target->order.empty();
  // Does not stick to the window: the next ShowData sets the icon from its data again.
  if (!isFight) _spriteWrapper->SetSpriteName("button_icon_16");
  if (targetPower) {
    targetPower->SetText(PowerText(target->power));
    targetPower->object.SetActive(isFight);
  }
  if (story) story->SetText(target->story);
  if (!army) return;
  constexpr float usualStep = 52, room = 164;
  const std::vector<Object*>& heads = army->Children();
  // Sprites beyond the places in the prefab are left out, and places beyond the sprites are hidden
  // below.
  const size_t count = std::min(heads.size(), target->army.size());
  // Up to four heads stand 52 apart. Five would need 208, more than the room of 164, so they stand
  // 164 / 4 = 41 apart. One head needs no step, and skipping it avoids a division by zero.
  const float step = count > 1 ? std::min(usualStep, room / static_cast<float>(count - 1)) : 0;
  for (size_t i = 0; i < heads.size(); i++) {
    heads[i]->SetActive(i < count);
    if (i >= count) continue;
    heads[i]->SetLocalPosition({step * static_cast<float>(i), 0, 0});
    if (auto* picture = heads[i]->Get<SpriteWidget>()) picture->SetSpriteName(target->army[i]);
  }
}

}  // namespace HotFix_Project
