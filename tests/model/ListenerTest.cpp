/*
 * Checks how listeners on paths of a changed model are found, called and removed. Listeners write
 * their names into one shared string, and Raise clears it before it sends a single change through
 * the handler, so the string shows who was called and in what order. Registrations are global and
 * outlive a listener's scope, which is why the fixture resets the globals after each test. The
 * later tests change the listeners while an event is under way, or let one of them throw.
 */
#include <gtest/gtest.h>

#include "engine/base/Global.h"
#include "model/DiffEventHandler.h"
#include "schema/records.h"

namespace Game::Protocols {
namespace {

using enum DiffType;
using Bag = ModelsSchema::Bag;
using Player = ModelsSchema::Player;

class Listeners : public testing::Test {
 protected:
  ~Listeners() override { Engine::ResetGlobals(); }

  void Listen(const std::string& name, DiffType kind, const Path& path) {
    DiffEventHandler::RegisterEventListener([this, name](const EventParam&) { heard += name + " "; }, kind,
                                            path);
  }
  std::string Raise(const Path& path, DiffType kind = Update) {
    // Cleared here, so the answer holds the calls of this one change alone.
    heard.clear();
    DiffEventHandler::HandleDiffEvents({{{path, kind, {}}}});
    return heard;
  }
  // Each call makes a new handler, but two made from the same object and method count as equal.
  // Unregistering depends on that.
  HandleFunc Method() { return {this, &Listeners::OnChange}; }
  void OnChange(const EventParam&) { heard += "method "; }

  std::string heard;
};

TEST_F(Listeners, HearTheirOwnPathAndKindExactBeforeAnyKey) {
  const char* any = "*";
  Listen("any-any", Update, {Player::bagModule, any, any});
  Listen("any-last", Update, {Player::bagModule, any, 5});
  Listen("first-any", Update, {Player::bagModule, 1, any});
  Listen("exact", Update, {Player::bagModule, 1, 5});
  Listen("again", Update, {Player::bagModule, 1, 5});
  Listen("add", Add, {Player::bagModule, 1, 5});
  Listen("shorter", Update, {Player::bagModule, 1});
  Listen("longer", Update, {Player::bagModule, 1, 5, any});
  // Keys match by type as well as by value: the int 5, the int64_t 5 and the text "5" are three
  // different keys.
  Listen("long", Update, {Player::bagModule, 1, int64_t{5}});
  Listen("text", Update, {Player::bagModule, 1, "5"});
  Listen("position", Update, {3, 1, 5});
  Listen("other record", Update, {Player::bagModule, Bag::bagType, 5});

  // The listeners were registered from the most general to the most exact, but are called the
  // other way round: the exact path, then any last key, then any middle key, then both. Equal
  // paths keep the order of registration. A path of another length is not heard.
  EXPECT_EQ(Raise({Player::bagModule, 1, 5}), "exact again first-any any-last any-any ");
  EXPECT_EQ(Raise({Player::bagModule, 1, 5}, Add), "add ");
  // "any-last" is silent here, because its last key is the int 5.
  EXPECT_EQ(Raise({Player::bagModule, 1, int64_t{5}}), "long first-any any-any ");
  EXPECT_EQ(Raise({Player::bagModule, 1, "5"}), "text first-any any-any ");
  EXPECT_EQ(Raise({Player::bagModule, Bag::bagType, 5}), "other record any-last any-any ");
  EXPECT_EQ(Raise({Player::heroModule, 1, 5}), "");
}

TEST_F(Listeners, LeaveOneRegistrationAtATime) {
  const Path path = {Player::heroModule, "*"};
  DiffEventHandler::RegisterEventListener(Method(), Add, path);
  DiffEventHandler::RegisterEventListener(Method(), Add, path);
  DiffEventHandler::RegisterEventListener(Method(), Update, path);
  EXPECT_EQ(Raise({Player::heroModule, "a"}, Add), "method method ");

  // To unregister, the path must be the one given at registration. These listeners stand under
  // "*", so naming "a" removes nothing, although a change at "a" does reach them.
  DiffEventHandler::UnregisterEventListener(Method(), Add, {Player::heroModule, "a"});
  DiffEventHandler::UnregisterEventListener(Method(), Add, path);
  EXPECT_EQ(Raise({Player::heroModule, "a"}, Update), "") << "the last one goes first, whatever its kind";
  DiffEventHandler::UnregisterEventListener(Method(), Add, path);
  EXPECT_EQ(Raise({Player::heroModule, "a"}, Add), "method ");
  DiffEventHandler::UnregisterEventListener(Method(), Add, path);
  // Nothing is left by now, and asking once more must do no harm.
  DiffEventHandler::UnregisterEventListener(Method(), Add, path);
  EXPECT_EQ(Raise({Player::heroModule, "a"}, Add), "");
}

TEST_F(Listeners, MayComeAndGoWhileTheyAreCalled) {
  // The new listener stands under "*", which is looked up after the exact path "a", so it is still
  // called for the change that brought it in.
  DiffEventHandler::RegisterEventListener(
      [this](const EventParam&) { Listen("added", Update, {Player::heroModule, "*"}); }, Update,
      {Player::heroModule, "a"});
  EXPECT_EQ(Raise({Player::heroModule, "a"}), "added ") << "a path that is yet to come in the same event";

  // The first one removes itself and the next one, and the last one is still called.
  const Path path = {Player::armyModule, "b"};
  // Declared before it is set, because the function needs its own handler to remove itself.
  HandleFunc once;
  once = [&](const EventParam&) {
    DiffEventHandler::UnregisterEventListener(once, Update, path);
    DiffEventHandler::UnregisterEventListener(Method(), Update, path);
  };
  DiffEventHandler::RegisterEventListener(once, Update, path);
  DiffEventHandler::RegisterEventListener(Method(), Update, path);
  Listen("last", Update, path);
  // The method was registered when the event began but is removed before its turn, so it is not
  // called. The second time shows that "last" is still there exactly once.
  EXPECT_EQ(Raise(path), "last ");
  EXPECT_EQ(Raise(path), "last ");
}

TEST_F(Listeners, AllHearEverythingWhateverOneOfThemThrows) {
  const Path path = {Player::heroModule}, other = {Player::armyModule};
  Listen("before", Update, path);
  DiffEventHandler::RegisterEventListener([](const EventParam&) { throw std::runtime_error("no hero"); },
                                          Update, path);
  Listen("after", Update, path);
  Listen("army", Update, other);
  // Two changes go out together and the first meets the listener that throws. The error reaches
  // the caller only after the remaining listeners and the second change have been served.
  EXPECT_THROW(DiffEventHandler::HandleDiffEvents({{{path, Update, {}}, {other, Update, {}}}}),
               std::runtime_error);
  EXPECT_EQ(heard, "before after army ");
}

}  // namespace
}  // namespace Game::Protocols
