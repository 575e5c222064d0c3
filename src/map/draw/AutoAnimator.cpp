/*
 * Plays a character's pictures as a flip-book, twelve a second. OnEnable sorts the sprites by name
 * into a list for each direction and state that has any; SwitchState points m_arrCurrentSprite at
 * one of the lists, and Update shows its pictures in a loop. SwitchState begins again at the first
 * picture, so calling it in each frame would hold the animation there.
 */
#include "map/draw/AutoAnimator.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Game::Sprite {

using ::Frame::Debug;

namespace {

constexpr float frameTime = 1.0f / 12;
constexpr int32_t mostFrames = 10;

// One set of pictures serves east and west: the character is turned over.
constexpr std::pair<SpriteDirectionEnum, const char*> directions[] = {
    {SpriteDirectionEnum::E, "left"},    {SpriteDirectionEnum::SE, "leftdown"},
    {SpriteDirectionEnum::NE, "leftup"}, {SpriteDirectionEnum::N, "up"},
    {SpriteDirectionEnum::W, "left"},    {SpriteDirectionEnum::SW, "leftdown"},
    {SpriteDirectionEnum::NW, "leftup"}, {SpriteDirectionEnum::S, "down"}};
constexpr std::pair<SpriteAnimStateEnum, const char*> states[] = {{SpriteAnimStateEnum::ANIM_MOVE, "move"},
                                                                  {SpriteAnimStateEnum::ANIM_ATTACK, "fight"},
                                                                  {SpriteAnimStateEnum::ANIM_STAND, "idle"},
                                                                  {SpriteAnimStateEnum::ANIM_SWING, "swing"}};

}  // namespace

void AutoAnimator::Describe(Engine::Fields& fields) { fields("sprites", m_arrSubSprite); }

void AutoAnimator::OnEnable() {
  m_arrSprite.clear();
  m_arrCurrentSprite = nullptr;
  const Engine::Object* parent = object.Parent();
  // The character's name comes from the object two levels up. Without one the table stays empty
  // and Update draws nothing.
  if (!parent || !parent->Parent())
    return Debug::LogError("AutoAnimator  gameObject.transform.parent is null!");
  std::string character = Engine::Replace(parent->Parent()->name, "(Clone)", "");
  if (!character.starts_with("character_")) Debug::LogError("AutoAnimator get name error!");

  std::map<std::string, Engine::Ref<Engine::Sprite>> byName;
  for (const auto& sprite : m_arrSubSprite)
    if (sprite) byName.emplace(sprite->name, sprite);
  for (const auto& [direction, directionWord] : directions) {
    for (const auto& [state, stateWord] : states) {
      Pictures pictures;
      for (int32_t number = 1; number <= mostFrames; number++) {
        // A number without a picture is skipped and doesn't end the list: 1, 2 and 4 make three
        // frames.
        auto found =
            byName.find(Engine::Format("{0}_{1}_{2}_{3}", {character, stateWord, directionWord, number}));
        if (found != byName.end()) pictures.push_back(found->second);
      }
      // Empty lists are not stored, so Update can index the current list and divide by its size.
      if (!pictures.empty()) m_arrSprite.emplace(Key(direction, state), std::move(pictures));
    }
  }
  SwitchState(SpriteAnimStateEnum::ANIM_MOVE, SpriteDirectionEnum::E);
}

void AutoAnimator::SwitchState(SpriteAnimStateEnum animState, SpriteDirectionEnum animDirection) {
  auto found = m_arrSprite.find({animDirection, animState});
  // Points into m_arrSprite, so it must be dropped whenever that table is cleared, as OnEnable
  // does. With none, Update leaves the last picture standing.
  m_arrCurrentSprite = found == m_arrSprite.end() ? nullptr : &found->second;
  m_nSpriteIndex = 0;
  m_fElapseTime = 0;
  if (m_arrCurrentSprite) return;
  Debug::LogError("SwitchState =========not find key  animState={0},animDirection={1}",
                  static_cast<int32_t>(animState), static_cast<int32_t>(animDirection));
}

bool AutoAnimator::HasState(SpriteAnimStateEnum animState, SpriteDirectionEnum animDirection) const {
  return m_arrSprite.contains({animDirection, animState});
}

void AutoAnimator::Update() {
  auto* renderer = object.Get<Engine::SpriteRenderer>();
  if (!m_arrCurrentSprite || !renderer) return;
  renderer->sprite = (*m_arrCurrentSprite)[m_nSpriteIndex];
  m_fElapseTime += Engine::Time().delta;
  if (m_fElapseTime < frameTime) return;
  // Keeps the remainder so that the pace doesn't drift, but moves on by one picture however long
  // the frame was: of 0.2 seconds, about 0.033 stay.
  m_fElapseTime = std::fmod(m_fElapseTime, frameTime);
  m_nSpriteIndex = (m_nSpriteIndex + 1) % m_arrCurrentSprite->size();
}

}  // namespace Game::Sprite
