// What the animators of characters can play, by name.
#pragma once

namespace HotFix_Project {

struct AnimationConfig {
  static constexpr const char *ANIM_RUN = "run", *ANIM_WALK = "walk", *ANIM_IDLE = "idle",
                              *ANIM_ATTACK = "attack", *ANIM_DIE = "die", *ANIM_WIN = "win",
                              *ANIM_XIAO_DONG_ZUO = "xiaodongzuo";  // fidgets a little
};

}  // namespace HotFix_Project
