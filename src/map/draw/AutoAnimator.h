// Plays a character whose pictures are drawn one by one: for each thing that it does, and each way that it
// faces, up to ten sprites named like "character_archer_move_leftdown_3". It stands on the sprite, two levels
// below the character's object, which has the name that the sprites begin with.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/scene/Component.h"

namespace Game::Sprite {

enum class SpriteDirectionEnum : int32_t { N, NW, W, SW, S, SE, E, NE };
enum class SpriteAnimStateEnum : int32_t { ANIM_STAND, ANIM_MOVE, ANIM_SWING, ANIM_DIE, ANIM_ATTACK };

class AutoAnimator : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Sprite>> m_arrSubSprite;  // all of the character's

  // Without pictures for it, the one that is shown stays.
  void SwitchState(SpriteAnimStateEnum animState, SpriteDirectionEnum animDirection);
  bool HasState(SpriteAnimStateEnum animState, SpriteDirectionEnum animDirection) const;

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;  // it begins to move, to the east
  void Update() override;

 private:
  using Pictures = std::vector<Engine::Ref<Engine::Sprite>>;
  using Key = std::pair<SpriteDirectionEnum, SpriteAnimStateEnum>;

  std::map<Key, Pictures> m_arrSprite;
  const Pictures* m_arrCurrentSprite = nullptr;
  size_t m_nSpriteIndex = 0;
  float m_fElapseTime = 0;
};

}  // namespace Game::Sprite
