/*
 * Covers the island with blocks of cloud and sells them one at a time. Init queues those that were
 * not bought, and the queued actions call Add or Del in later frames. ClickFogBlock checks the
 * neighbours and shows the price; OnUnlockClick leads to UnlockLogic, which takes the block out of
 * the active ones and pays. The bought ids in the save decide the price, which blocks can be had
 * and how each one looks, so they must be up to date before ChooseLooks runs. The member render is
 * set while a price is open.
 */
#include "offline/island/MapSceneFogBlockController.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "config/OfflineTables.h"
#include "engine/device/Device.h"
#include "engine/input/Picker.h"
#include "map/bars/MapBars.h"
#include "map/data/MapManager.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneFogBlockRender.h"
#include "map/flow/MapFrameActionController.h"
#include "offline/SCommonUtils.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/sdk/SDK.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/panel/UICommonBgComponent.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project::VQD {

using Engine::Object;

namespace {

constexpr const char* fromPage = "MapSceneFogBlockRender";
constexpr const char* maskPath = "Res/Prefabs/UI/Common/Component/Mask.prefab";
constexpr int32_t belowPrice = -10;
// Ten rows of ten blocks, which makes 60 by 50 tiles.
constexpr int32_t blocks = 100, blockWidth = 6, blockHeight = 5;  // tiles

// A block may reach far beyond the screen; its price has to be seen whole, also beside the player's cards in
// the left upper corner.
Engine::Vector3 InSight(Engine::Vector3 place) {
  Engine::Camera* camera = UIManager::GetInst()->MainCamera();
  if (!camera) return place;
  const Engine::Device& device = Engine::TheDevice();
  const Engine::Vector2 screen(device.screenWidth, device.screenHeight);
  const Engine::Vector2 edge = Engine::Vector2(0.16f, 0.15f) * screen.y;  // as large as half of it
  const Engine::Vector2 aboveButtons(edge.x, screen.y * 0.27f);
  const Engine::Vector2 point(camera->WorldToScreen(place));
  // On a screen of 2000 by 1000 the price stays within 160 to 1840 across and 270 to 850 up. A
  // block at (100, 900) is first moved to (160, 850), which is still under the cards, and then to
  // the right, to (560, 850).
  Engine::Vector2 seen = glm::clamp(point, aboveButtons, screen - edge);
  const Engine::Vector2 cards(screen.y * 0.56f,
                              screen.y * 0.52f);  // their right lower corner, with room for half of it
  if (seen.x < cards.x && seen.y > cards.y) seen.x = cards.x;
  // A place that was in sight already is returned as it came, without the way through the screen
  // and back.
  return seen == point ? place : ::Frame::Utils::GameCameraUtils::GetWorldPos(*camera, seen);
}

const auto& BoughtBlocks() {
  return SimulationDataCenter::Instance().playerGameData->playerCacheData.unlockFogBlock;
}

}  // namespace

bool FogBlockUtils::CanUnLockFogBlock(int32_t id, const std::function<bool(int32_t id)>& isBought) {
  // Ids run on from row to row, so the column has to be checked: block 11 starts the second row,
  // and 10, though one less, lies at the far end of the first. Above the first row and below the
  // last the ids name no block, and isBought has to answer no to them.
  const int32_t column = (id - 1) % blocksPerRow;
  return (column > 0 && isBought(id - 1)) || (column < blocksPerRow - 1 && isBought(id + 1)) ||
         isBought(id - blocksPerRow) || isBought(id + blocksPerRow);
}

bool FogBlockUtils::IsNextToOpenLand(int32_t id, const std::function<bool(int32_t id)>& isBought) {
  const int32_t column = (id - 1) % blocksPerRow;
  // At an edge the side beyond it is left out: for block 11 it asks about 1, 2, 11, 12, 21 and 22.
  // The block itself is among them.
  for (int32_t row : {-blocksPerRow, 0, blocksPerRow})
    for (int32_t side = column > 0 ? -1 : 0; side <= (column < blocksPerRow - 1 ? 1 : 0); side++)
      if (isBought(id + row + side)) return true;
  return false;
}

std::vector<Engine::Vector2Int> FogBlockUtils::GetFogBlockSub(int32_t startY, int32_t startX, int32_t endY,
                                                              int32_t endX) {
  std::vector<Engine::Vector2Int> lands;
  // Rows go downwards, as y falls: from 10 to 5 outside gives the rows 10, 9, 8, 7 and 6.
  for (int32_t y = startY; y > endY; y--)
    for (int32_t x = startX; x < endX; x++) lands.emplace_back(x, y);
  return lands;
}

// The frame action controller has to exist already, as the queue comes from it.
MapSceneFogBlockController::MapSceneFogBlockController()
    : fogBlockLayer(MapManager::Instance().mapFrameActionCtrl->AddQueue()) {}

// Defined here and not in the header, because destroying the unique_ptrs needs the full type of
// the render, which the header only declares.
MapSceneFogBlockController::~MapSceneFogBlockController() = default;

void MapSceneFogBlockController::Init(Engine::Vector2Int city) {
  corner = city + Engine::Vector2Int(-SPlayerData::mapRangeMin.x, SPlayerData::mapRangeMax.y - 1);
  for (int32_t id = 1; id <= blocks; id++) {
    // The save keeps the ids as text, so each lookup has to turn the number into text as well.
    if (BoughtBlocks().Contains(Engine::ToText(id))) continue;
    // Block 13 gets row 1 and column 2, so its left upper tile lies 12 to the right of the corner
    // and 5 below it. BlockAt is the reverse and has to change along with this.
    const int32_t row = (id - 1) / FogBlockUtils::blocksPerRow,
                  column = (id - 1) % FogBlockUtils::blocksPerRow;
    const int32_t top = corner.y - row * blockHeight, left = corner.x + column * blockWidth;
    FogBlockDataChange({id, FogBlockUtils::GetFogBlockSub(top, left, top - blockHeight, left + blockWidth)},
                       MapSceneDataChangeType::Add);
  }
}

int32_t MapSceneFogBlockController::BlockAt(Engine::Vector2Int tile) const {
  const int32_t row = (corner.y - tile.y) / blockHeight, column = (tile.x - corner.x) / blockWidth;
  // Division rounds towards zero, so a tile just left of the corner or just above it would still
  // come out as column or row 0. That is why the tile itself is compared, too.
  const bool isOnIsland = tile.x >= corner.x && tile.y <= corner.y && column < FogBlockUtils::blocksPerRow;
  return isOnIsland ? row * FogBlockUtils::blocksPerRow + column + 1 : 0;
}

void MapSceneFogBlockController::Dispose() {
  // Comes first, while the block that it deselects still exists.
  ClosePrice();
  for (auto& [id, block] : _activeFogBlockDic) block->OnDispose();
  for (auto& block : boughtBlocks) block->OnDispose();
  _activeFogBlockDic.Clear();
  boughtBlocks.clear();
}

void MapSceneFogBlockController::FogBlockDataChange(const MapFogBlockData& data,
                                                    MapSceneDataChangeType type) {
  const bool isNew = type == MapSceneDataChangeType::Add;
  if (!isNew && type != MapSceneDataChangeType::Del) return;
  // The lambda copies the data, tiles included, since it runs in a later frame.
  MapManager::Instance().mapFrameActionCtrl->AddAction(
      fogBlockLayer,
      MapFrameAction::Get(data.id,
                          isNew ? MapFrameActionType::AddFogBlockTile : MapFrameActionType::DelFogBlockTile,
                          [this, isNew, data](MapFrameAction&) { isNew ? Add(data) : Del(data.id); }));
}

void MapSceneFogBlockController::Add(const MapFogBlockData& data) {
  // A second Add of the same id is ignored, so the render that is there stays.
  if (data.id < 1 || _activeFogBlockDic.Contains(data.id)) return;
  _activeFogBlockDic.Add(data.id, std::make_unique<MapSceneFogBlockRender>())->Init(data);
  // Needs the new block to be initialised and in the table, as it goes through all of them.
  ChooseLooks();
}

void MapSceneFogBlockController::ChooseLooks() {
  auto isBought = [&](int32_t id) { return BoughtBlocks().Contains(Engine::ToText(id)); };
  for (auto& [id, block] : _activeFogBlockDic) {
    const bool isEdge = FogBlockUtils::IsNextToOpenLand(id, isBought);
    // A look set by ShowAllAs wins over both. Once that is emptied, blocks next to bought ones
    // turn to mist again and the rest to heaps.
    block->SetLook(lookOfAll.value_or(isEdge ? CloudLook::Mist : CloudLook::Heaps));
  }
}

void MapSceneFogBlockController::ShowAllAs(std::optional<CloudLook> look) {
  lookOfAll = look;
  ChooseLooks();
}

void MapSceneFogBlockController::Del(int32_t id) {
  // Before the removal, which destroys the render along with its unique_ptr.
  if (auto* block = _activeFogBlockDic.Find(id)) (*block)->OnDispose();
  _activeFogBlockDic.Remove(id);
}

void MapSceneFogBlockController::SwitchShowState() {
  for (auto& [id, block] : _activeFogBlockDic) block->SwitchShowState();
}

void MapSceneFogBlockController::ClickFogBlock(int32_t id) {
  BILog::UserClick("MapSceneFogBlock.ClickFogBlock", fromPage, "", {"id=" + Engine::ToText(id)});
  // Closes the price of another block first, so at most one block is selected and one cover lies
  // over the map.
  ClosePrice();
  const auto* block = _activeFogBlockDic.Find(id);
  if (!block) return;
  const auto& bought = BoughtBlocks();
  const int32_t boughtCount = static_cast<int32_t>(bought.Count());
  auto isBought = [&](int32_t other) { return bought.Contains(Engine::ToText(other)); };
  // The first block may be any of them; from the second on it has to share a side with a bought
  // one. A corner is enough for the misty look but not for buying.
  if (boughtCount > 0 && !FogBlockUtils::CanUnLockFogBlock(id, isBought))
    return SCommonUtils::Refuse("tipsLandCantClick");
  // The price depends on how many blocks were bought, not on which one is tapped: after three, it
  // comes from row 4.
  curUnLockMeta = MetaWarFog::Get(boughtCount + 1);
  if (!curUnLockMeta) return Debug::LogError("not find MetaWarFog data by id = {0}", boughtCount + 1);

  render = block->get();
  curClickFogBlockId = id;
  MaskLogic();
  // The window is kept and only hidden by ClosePrice, so the button gets its handler once. Adding
  // it with each tap would run the purchase several times for one click.
  if (!mapFogUnlockWindow) {
    mapFogUnlockWindow = MapResController::GetFogUnlockBarWindow();
    if (mapFogUnlockWindow && mapFogUnlockWindow->unlockBtn)
      Engine::TouchEvents::Of(*mapFogUnlockWindow->unlockBtn).Click.Add([this](Object&) { OnUnlockClick(); });
  }
  if (mapFogUnlockWindow) {
    if (Object* anchor = mapFogUnlockWindow->Anchor()) anchor->SetPosition(InSight(render->centerPos));
    mapFogUnlockWindow->SetData(curUnLockMeta->cost);
    mapFogUnlockWindow->go->SetActive(true);
  }
  render->Select(true);
}

// A tap or a drag beside the price closes it, and does nothing else.
void MapSceneFogBlockController::MaskLogic() {
  Object* cover = ResourcesManager::LoadSceneObject(maskPath, true);
  mask = cover ? cover->Get<PopupMask>() : nullptr;
  // Without a usable cover the price is still shown; the button or the next tap on a block then
  // closes it.
  if (!mask) return Engine::Destroy(cover);
  UIManager::AddSceneChild(*cover, false);
  auto& area = *cover->Get<Engine::Widget>();
  area.SetAnchor(cover->Parent());
  area.SetDepth(belowPrice);
  mask->onTap = {this, &MapSceneFogBlockController::ClosePrice};
  mask->takesDrags = true;
}

bool MapSceneFogBlockController::IsPriceShown() const { return render; }
void MapSceneFogBlockController::ClosePrice() {
  if (mapFogUnlockWindow && mapFogUnlockWindow->go) mapFogUnlockWindow->go->SetActive(false);
  if (render) render->Select(false);
  render = nullptr;
  // The member is emptied before the cover is taken down, so calling this again does nothing more.
  // The tap handler is cleared as well, since it points to this object.
  if (PopupMask* cover = std::exchange(mask, nullptr)) {
    cover->onTap = {};
    cover->takesDrags = false;
    ResourcesManager::Unload(maskPath, &cover->object, true);
  }
}

void MapSceneFogBlockController::OnUnlockClick() {
  if (render && curUnLockMeta) UnlockLogic(*render, *curUnLockMeta);
  // Also after a purchase or a refusal for lack of gold. After a purchase render is already empty,
  // so only the window and the cover are left to put away.
  ClosePrice();
}

void MapSceneFogBlockController::UnlockFogBlock(const MetaWarFog& meta, std::function<void()> okBtnCallBack,
                                                std::function<void()> cancelCallBack) {
  // Only asks; what a yes or no leads to is up to the two callbacks.
  ShowDialog<ME_AlertPopup>({.content = Engine::Format("消耗金币{0} 解锁吗", {meta.cost}),
                             .onOk = std::move(okBtnCallBack),
                             .onClose = std::move(cancelCallBack)});
}

void MapSceneFogBlockController::UnlockLogic(MapSceneFogBlockRender& block, const MetaWarFog& price) {
  const int32_t id = curClickFogBlockId;
  const std::string idArgument = "id=" + Engine::ToText(id);
  const int64_t gold = SaveUtils::ShownGold();
  // Refused before anything has changed, so the block stays active and can be tapped again.
  if (gold < price.cost) {
    BILog::UserClick(
        "MapSceneFogBlock.ClickFogBlockNoGold", fromPage, "",
        {idArgument, "cost=" + Engine::ToText(price.cost), "curDollarCount=" + Engine::ToText(gold)});
    return SCommonUtils::TipNoGold();
  }
  BILog::UserClick("MapSceneFogBlock.ClickFogBlockOK", fromPage, "", {idArgument});
  SCommonUtils::PlaySound(SAudioConst::FogUnlock);
  FloatLabelUtils::ShowGoldLabel1(price.cost, block.centerPos);
  render = nullptr;  // it goes by itself now
  // Moving the unique_ptr leaves the render where it is, so the reference to block stays valid for
  // UnLock below. Erasing it from the table without this move would destroy the cloud before it
  // could drift away. From here on IsUnderCloud says no for it, and boughtBlocks keeps it until
  // Dispose.
  boughtBlocks.push_back(std::move(*_activeFogBlockDic.Find(id)));
  _activeFogBlockDic.Remove(id);
  block.UnLock();
  SaveUtils::FogBlockUnlock(price.cost);
  SaveUtils::AddFogBlock(Engine::ToText(id), price.id);
  // Last, as it reads the bought ids: the neighbours of this block turn to mist only once its id
  // is among them.
  ChooseLooks();
}

}  // namespace HotFix_Project::VQD
