// What the platform's account service says of an account, and whose token goes out with the next request.
#include "services/sdk/SDKAuth.h"
#include "tests/services/PlatformWorld.h"

using QVW::SDKAuth;

namespace {

TEST_F(PlatformWorld, AnAccountsTokenIsThatOfTheLastAnswer) {
  Boot();
  ASSERT_TRUE(AwaitGateway());
  SDKAuth::SetTmpAccessToken("the gateway's");
  const std::pair<const char*, const char*> answers[] = {
      {R"({"access_token":"his"})", "his"}, {"no JSON", "his"}, {"{}", ""}, {"null", "the gateway's"}};
  for (const auto& [answer, token] : answers) {
    platform.Answer("//authorize", StandIns::WebAnswer{.body = answer});
    bool isHeard = false;
    SDKAuth::Authorize(SDKAuth::Platform::Facebook, "Rosamund", "secret", "key",
                       [&](auto, const auto&, const auto&) { isHeard = true; });
    ASSERT_TRUE(Await([&] { return isHeard; })) << answer;
    EXPECT_EQ(SDKAuth::AccessToken(), token) << answer;
  }
}

}  // namespace
