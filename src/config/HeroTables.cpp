/*
 * Builds the asset paths of soldiers' portraits and of hero templates. A portrait's path is put
 * together anew at each call, while the hero paths come from a fixed list of parts that is
 * expanded on the first request and then shared.
 */
#include "config/HeroTables.h"

#include "engine/base/Text.h"

namespace Game::Meta {

std::string MetaSoldier::PreviewAssetPath() const {
  return "Res/Shared/Materials/Head/Soldier/" + icon + ".asset";
}

namespace {

// "NAME" alone, or numbered from _001.
struct HeroParts {
  const char* name;
  // With 0 the name gets no number at all, so a part whose one file ends in _001 needs 1 here.
  int32_t count = 0;
};
// Names are relative to the hero folder and lack the extension. Their order is that of the
// finished list.
constexpr HeroParts heroParts[] = {
    {"Man_b/man_b"},
    {"Man_a/man_a"},
    {"Woman_a/woman_a"},
    {"hero_woman", 2},
    {"hero_man", 4},
    {"weapon_stick", 1},
    {"weapon_knife", 1},
    {"weapon_pistol", 1},
    {"weapon_machine", 1},
    {"weapon_shotgun", 1},
    {"Man_a/model_man_a_hair", 3},
    {"Man_a/model_man_a_head", 3},
    {"Man_a/model_man_a_upper", 3},
    {"Man_a/model_man_a_lower", 3},
    {"Man_b/Man_b_boyka/model_man_b_boyka_hair"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_hair1"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_hair2"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_head"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_head1"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_head2"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_upper"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_upper1"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_upper2"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_lower"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_lower1"},
    {"Man_b/Man_b_boyka/model_man_b_boyka_lower2"},
    {"Woman_a/model_woman_a_hair", 5},
    {"Woman_a/model_woman_a_head", 5},
    {"Woman_a/model_woman_a_upper", 5},
    {"Woman_a/model_woman_a_lower", 5},
    {"Woman_a/Woman_a_banniang/model_woman_a_banniang_hair"},
    {"Woman_a/Woman_a_banniang/model_woman_a_banniang_head"},
    {"Woman_a/Woman_a_banniang/model_woman_a_banniang_upper"},
    {"Woman_a/Woman_a_banniang/model_woman_a_banniang_lower"},
    {"Man_b/Man_b_wick/model_man_a_wick_hair"},
    {"Man_b/Man_b_wick/model_man_a_wick_head"},
    {"Man_b/Man_b_wick/model_man_a_wick_upper"},
    {"Man_b/Man_b_wick/model_man_a_wick_lower"},
};

std::vector<std::string> MakeHeroPaths() {
  std::vector<std::string> paths;
  for (const HeroParts& part : heroParts) {
    std::string path = std::string("Res/Prefabs/Character/Hero/") + part.name;
    if (part.count == 0) paths.push_back(path + ".template");
    // A count of 2 for "hero_woman" gives hero_woman_001.template and hero_woman_002.template. The
    // two zeros are fixed text, so numbers keep three digits up to a count of 9. With a count of 0
    // the loop does not run.
    for (int32_t i = 1; i <= part.count; i++) paths.push_back(path + "_00" + Engine::ToText(i) + ".template");
  }
  return paths;
}

}  // namespace

const std::vector<std::string>& MetaHeroItem::GetAllPath() {
  // Built once and kept until the program ends, so callers may hold on to the reference.
  static const std::vector<std::string> paths = MakeHeroPaths();
  return paths;
}

}  // namespace Game::Meta
