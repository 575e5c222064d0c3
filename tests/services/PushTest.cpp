// Push messages: one check of the phone's library for two services, a token that comes on a thread of its
// own, and its registration at the platform.
#include "services/analytics/FirebaseAnalyticsProxy.h"
#include "services/sdk/SDK.h"
#include "tests/services/PlatformWorld.h"

using QVW::FirebasePort;

namespace {

// Answers nothing by itself: it keeps the callbacks, so that a test picks the moment and the
// thread of each answer.
struct Library : FirebasePort {
  int checks = 0;
  bool isBroken = false;
  std::function<void(int32_t)> answer;
  Listener listener;
  void CheckDependencies(std::function<void(int32_t)> waiting) override {
    checks++;
    answer = std::move(waiting);
  }
  // Throws before the listener is kept, so after a failed start the listener's functions are still
  // empty.
  void StartMessaging(const Listener& from, bool) override {
    if (isBroken) throw std::runtime_error("no messages on this phone");
    listener = from;
  }
};

class PushMessages : public PlatformWorld {
 protected:
  // The library goes in before the boot, so that what starts there finds this one.
  PushMessages() {
    QVW::PhoneService<FirebasePort>::Install(library);
    Boot();
    EXPECT_TRUE(AwaitGateway());
  }
  // The join means that the action is over on return, but whatever it handed to the main thread
  // still waits for a frame.
  static void OnAThread(const std::function<void()>& action) { std::thread(action).join(); }
  void Register() { Logic::SDK::UploadPushToken("7", "Rosamund", "1001"); }

  std::shared_ptr<Library> library = std::make_shared<Library>();
  Engine::LogCapture log;
};

TEST_F(PushMessages, ReachTheDeviceOnceThePlatformKnowsItsToken) {
  // Without a token the call leaves a line in the log; it has to be made again once the token is
  // there.
  Register();
  EXPECT_TRUE(log.Contains("UploadPushToken m_DevicePushToken IsNullOrEmpty "));
  OnAThread([&] { library->answer(0); });
  ASSERT_TRUE(Await([&] { return library->listener.tokenReceived != nullptr; }));
  EXPECT_EQ(library->checks, 1) << "for events and for messages";
  OnAThread([&] { library->listener.tokenReceived("secret token"); });
  // The token came on another thread; this frame lets the main thread take it over before the
  // second registration.
  Engine::Loop().RunFrame();
  Register();
  ASSERT_TRUE(Await([&] { return log.Contains("upload token success!"); }));
  StandIns::WebRequest request = platform.Requests("/device/register/aws").at(0);
  // The body is form encoded, so the space in the token has to arrive as %20.
  EXPECT_EQ(
      request.body,
      "access_token=&device_type=fcm&device_token=secret%20token&user_id=7&for_user=1001&user_name=Rosamund"
      "&language=EN");
  EXPECT_FALSE(log.Contains("secret token"));

  // True is a value, not a text.
  platform.Answer("/device/register/aws",
                  StandIns::WebAnswer{.body = R"({"status":"true","error_msg":"later"})"});
  // The status comes in quotes this time, so the answer counts as a refusal and its error_msg ends
  // up in the log.
  Register();
  EXPECT_TRUE(Await([&] { return log.Contains("upload token failed:later"); }));
}

TEST_F(PushMessages, AreMissedOnlyInTheLogWhereTheLibraryLacksSomething) {
  OnAThread([&] { library->answer(3); });
  EXPECT_TRUE(Await([&] { return log.Contains("SDKPush FM Init Faild! e = UnavilableMissing"); }));
  // An answer other than 0 must not lead to StartMessaging, which would have filled the listener.
  EXPECT_FALSE(library->listener.tokenReceived);
}

TEST_F(PushMessages, AreReadyBeforeTheyBeginAndNotWhenThatFails) {
  library->isBroken = true;
  OnAThread([&] { library->answer(0); });
  ASSERT_TRUE(Await([&] { return log.Contains("SDKPush FM Init Faild! e = Available"); }));
  // One run gives both lines: the answer 0 is a success, and the exception from StartMessaging is
  // then told as a failure with the name of that same answer.
  EXPECT_TRUE(log.Contains("SDKPush FM Init Success!"));
  EXPECT_TRUE(log.Contains("Exception: no messages on this phone"));
}

}  // namespace
