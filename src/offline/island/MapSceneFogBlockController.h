// The clouds over the island, which the player buys away block by block, each for more than the last one.
// Blocks are numbered from 1, ten in a row.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaWarFog;
}

namespace HotFix_Project {
class MapFogUnlockWindow;
class PopupMask;
class MapSceneFogBlockRender;
enum class CloudLook : int32_t;
struct MapFogBlockData;
enum class MapSceneDataChangeType : int32_t;
}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

struct FogBlockUtils {
  static constexpr int32_t blocksPerRow = 10;
  // One of the blocks on its four sides has been bought.
  static bool CanUnLockFogBlock(int32_t id, const std::function<bool(int32_t id)>& isBought);
  // The same with those at its corners.
  static bool IsNextToOpenLand(int32_t id, const std::function<bool(int32_t id)>& isBought);
  // The tiles of a block: row by row down to endY, and in each to the right up to endX, both outside.
  static std::vector<Engine::Vector2Int> GetFogBlockSub(int32_t startY, int32_t startX, int32_t endY,
                                                        int32_t endX);
};

class MapSceneFogBlockController : public IMapController {
 public:
  MapSceneFogBlockController();
  ~MapSceneFogBlockController() override;
  void Init(Engine::Vector2Int city);  // covers the island around it with what was not bought yet
  void Dispose() override;

  // It appears or goes in one of the next frames.
  void FogBlockDataChange(const MapFogBlockData& data, MapSceneDataChangeType type);
  void Add(const MapFogBlockData& data);
  void Del(int32_t id);

  void ClickFogBlock(int32_t id);  // shows what it costs, and a button that buys it
  void OnUnlockClick();            // that button
  void ClosePrice();
  bool IsPriceShown() const;
  // The same with a dialog instead of the button.
  static void UnlockFogBlock(const Game::Meta::MetaWarFog& meta, std::function<void()> okBtnCallBack,
                             std::function<void()> cancelCallBack);
  void SwitchShowState();
  // All of them the same for a while: a haze for who sees the island from high above, mist for who flies over
  // it.
  void ShowAllAs(std::optional<CloudLook> look);

  int32_t BlockAt(Engine::Vector2Int tile) const;  // its id, or 0 outside the island
  bool IsUnderCloud(int32_t id) const { return _activeFogBlockDic.Contains(id); }
  bool IsUnderCloud(Engine::Vector2Int tile) const { return IsUnderCloud(BlockAt(tile)); }

 private:
  void ChooseLooks();
  void MaskLogic();
  void UnlockLogic(MapSceneFogBlockRender& block, const Game::Meta::MetaWarFog& price);

  Engine::OrderedMap<int32_t, std::unique_ptr<MapSceneFogBlockRender>> _activeFogBlockDic;
  std::vector<std::unique_ptr<MapSceneFogBlockRender>> boughtBlocks;  // they drift away by themselves
  int32_t fogBlockLayer = 0;
  Engine::Vector2Int corner{0};  // the left upper tile of the first block
  std::optional<CloudLook> lookOfAll;
  std::shared_ptr<MapFogUnlockWindow> mapFogUnlockWindow;
  Engine::Ref<MapSceneFogBlockRender> render;  // of the block tapped last
  int32_t curClickFogBlockId = 0;
  const Game::Meta::MetaWarFog* curUnLockMeta = nullptr;
  Engine::Ref<PopupMask> mask;  // over the map, while a price is shown
};

}  // namespace HotFix_Project::VQD
