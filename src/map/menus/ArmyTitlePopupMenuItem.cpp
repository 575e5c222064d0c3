/*
 * Copies what the plate needs out of the army's record, so the window reads the copy and not the
 * army. ItemFactory ties the data to its window, whose ShowData hides the object when ItemData is
 * of another kind.
 */
#include "map/menus/ArmyTitlePopupMenuItem.h"

#include "map/data/MapNodeData.h"

namespace HotFix_Project {

ArmyTitlePopupMenuItemData::ArmyTitlePopupMenuItemData(const MapArmyNodeData& army,
                                                       std::vector<PopupMenuItemAnimationPtr> animations,
                                                       Engine::Vector3 position, std::string bg, bool active)
    : fullName(army.ownerName),
      head(army.head),
      country(army.country),
      endTime(army.startTime + army.totalTime),
      bg(std::move(bg)) {
  // These three belong to the base class, so they can't stand in the initializer list.
  ItemAnims = std::move(animations);
  ItemPos = position;
  Interactive = active;
}

const BasePopupMenuItemFactory& ArmyTitlePopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<ArmyTitlePopupMenuItemWindow>::Get();
}

void ArmyTitlePopupMenuItemWindow::ShowData() {
  const auto* army = dynamic_cast<const ArmyTitlePopupMenuItemData*>(ItemData.get());
  go->SetActive(army != nullptr);
  if (!army) return;
  SetHead("", false);
  if (otherName) otherName->SetText(army->fullName);
  if (bg && !army->bg.empty()) bg->SetSpriteName(army->bg);
}

// The two pictures exclude each other, and head is read only when isDefault is true.
void ArmyTitlePopupMenuItemWindow::SetHead(const std::string& head, bool isDefault) {
  if (defaultHead) {
    defaultHead->object.SetActive(isDefault);
    if (isDefault) defaultHead->SetSpriteName(head);
  }
  if (headTex) headTex->object.SetActive(!isDefault);
}

}  // namespace HotFix_Project
