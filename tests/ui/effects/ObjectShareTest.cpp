/*
 * Checks how long a shared thing lives once its users are gone. Users are counted by
 * InstallShareData and UnInstallShareData, and a time without users, run off by frames of a manual
 * clock, ends in Destroy. Adding a key twice or giving back more than was taken throws.
 */
#include "ui/effects/ObjectShare.h"

#include <gtest/gtest.h>

namespace HotFix_Project {

namespace {

struct Atlas : IShare {
  explicit Atlas(bool& destroyed) : destroyed(destroyed) {}
  void Destroy() override { destroyed = true; }
  bool& destroyed;
};

}  // namespace

TEST(ObjectShare, KeepsAThingUntilNobodyHasNeededItForHalfAMinute) {
  Engine::Time().UseManual();
  auto pass = [](double seconds) {
    for (int32_t i = 0; i < 700; i++) {
      Engine::Time().Advance(seconds / 700);
      Engine::Loop().RunFrame();
    }
  };
  bool destroyed = false;
  using Atlases = ObjectShare<Atlas>;
  EXPECT_FALSE(Atlases::InstallShareData("heroes"));
  Atlases::AddShareData("heroes", std::make_shared<Atlas>(destroyed));
  EXPECT_THROW(Atlases::AddShareData("heroes", std::make_shared<Atlas>(destroyed)), std::logic_error);
  Atlases::InstallShareData("heroes");
  pass(60);
  Atlases::UnInstallShareData("heroes");
  EXPECT_THROW(Atlases::UnInstallShareData("heroes"), std::logic_error);
  pass(20);
  Atlases::InstallShareData("heroes");  // somebody comes back in time
  pass(20);
  Atlases::UnInstallShareData("heroes");
  pass(20);
  EXPECT_FALSE(destroyed);
  // The stay in between started the wait anew: 20 seconds were not enough, 40 are.
  pass(20);
  EXPECT_TRUE(destroyed);
  EXPECT_FALSE(Atlases::HasShareData("heroes"));
  Engine::ResetGlobals();
}

}  // namespace HotFix_Project
