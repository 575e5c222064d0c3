/*
 * Checks the module frame, the event manager and the state machine by the trace they leave in one
 * string. Processors, modules and states append a word to it whenever they are called, and Told
 * hands the text over and empties it, so each expectation sees just what happened since the last
 * one. The order of the words is what most of these tests are about: processors go before their
 * module, and events reach the processors in the order in which they were listed. The string is
 * shared by all tests here, so the fixture clears it first.
 */
#include <gtest/gtest.h>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/StateMachine.h"
#include "engine/base/Text.h"

namespace HotFix_Project {
namespace {

std::string story;

struct ME_City : ModuleEvent {
  int32_t level = 0;
};
struct ME_GreatCity : ME_City {};
struct ME_Land : ModuleEvent {};
struct ME_Nobody : ModuleEvent {};

class Teller : public Processor {
 public:
  void OnInit() override { Tell("init"); }
  void OnRegister() override { Tell("register"); }
  void OnRemove() override { Tell("remove"); }

 protected:
  void Tell(const std::string& what) {
    // Keeps what follows the last dot of the key. Without a dot rfind gives npos, and npos + 1 is
    // 0, so the whole key is kept.
    story += OwnerKey().substr(OwnerKey().rfind('.') + 1) + "." + what + " ";
  }
};

class MayorProcessor : public Teller {
 public:
  // A handler that takes the event names its class by its parameter. OnLand takes nothing, so On
  // has to be told the class.
  ListeningTable ListenModuleEvents() override {
    return {{this, &MayorProcessor::OnCity}, On<ME_Land>(this, &MayorProcessor::OnLand)};
  }
  // The level picks what happens in the middle of a dispatch: 2 raises another event, 3 fails, 4
  // removes the processors of this module, this one included. The word is told first, so the trace
  // shows the call even when it throws.
  void OnCity(const ME_City& event) {
    Tell("city" + Engine::ToText(event.level));
    if (event.level == 2) GameFrame::DispatchEvent(ME_Land());
    if (event.level == 3) throw std::runtime_error("no more");
    if (event.level == 4) module->RemoveProcessors();
  }
  void OnLand() { Tell("land"); }
};

class FarmerProcessor : public Teller {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &FarmerProcessor::OnLand}, {this, &FarmerProcessor::OnCity}};
  }
  void OnLand(const ME_Land&) { Tell("land"); }
  void OnCity(const ME_City&) { Tell("city"); }
};

class TownModule : public Module {
 public:
  void OnInit() override { story += "Town.init "; }
  void OnRegister() override { story += "Town.register "; }
  void OnRemove() override { story += "Town.remove "; }
  // The order of this list is the order of init, register and event calls in the traces below.
  ProcessorList ListProcessors() override { return New<MayorProcessor, FarmerProcessor>(); }
};
class EmptyModule : public Module {
  void OnRegister() override { story += "Empty.register "; }
};
class TwinsModule : public Module {
  ProcessorList ListProcessors() override { return New<MayorProcessor, MayorProcessor>(); }
};

class Village : public GameFrame {
  Modules ListModules() override { return New<TownModule, EmptyModule>(); }
};
// The twins come before the town, so the failure falls between the init of the town and its
// registering.
class TwinVillage : public GameFrame {
  Modules ListModules() override { return New<EmptyModule, EmptyModule, TownModule>(); }
};

class ModuleFrame : public testing::Test {
 protected:
  ModuleFrame() { story.clear(); }
  ~ModuleFrame() override { Engine::ResetGlobals(); }
  static std::string Told() { return std::exchange(story, ""); }
  // Gives the message of what was thrown, or an empty text if nothing was. Exceptions that do not
  // derive from std::exception pass through and fail the test.
  template <class Call>
  static std::string ErrorOf(Call call) {
    try {
      call();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "";
  }
};

TEST_F(ModuleFrame, LifeAndEventsKeepTheirOrder) {
  GameFrame& frame = GameFrame::Create<Village>();
  // All of the inits come before the first register, so a module can count on the others being
  // initialised when it registers.
  EXPECT_EQ(Told(),
            "MayorProcessor.init FarmerProcessor.init Town.init "
            "MayorProcessor.register FarmerProcessor.register Town.register Empty.register ");
  EXPECT_EQ(&frame, &GameFrame::Instance());

  GameFrame::DispatchEvent(ME_City{.level = 1});
  EXPECT_EQ(Told(), "MayorProcessor.city1 FarmerProcessor.city ");
  GameFrame::DispatchEvent(ME_City{.level = 2});  // an event raised by a handler runs to its end inside it
  EXPECT_EQ(Told(), "MayorProcessor.city2 MayorProcessor.land FarmerProcessor.land FarmerProcessor.city ");
  // The exception leaves DispatchEvent only after the farmer, who comes later, has heard the event
  // too.
  EXPECT_EQ(ErrorOf([] { GameFrame::DispatchEvent(ME_City{.level = 3}); }), "no more");
  EXPECT_EQ(Told(), "MayorProcessor.city3 FarmerProcessor.city ") << "one that fails silences nobody";
  GameFrame::DispatchEvent(ME_GreatCity());  // only its own class counts
  GameFrame::DispatchEvent(ME_Nobody());
  EXPECT_EQ(Told(), "");

  TownModule& town = *frame.GetModule<TownModule>();
  GameFrame::DispatchEvent(ME_City{.level = 4});  // removes both while the event is on its way
  // There is no FarmerProcessor.city here: a processor removed during a dispatch is not called any
  // more, though its turn was still to come.
  EXPECT_EQ(Told(), "MayorProcessor.city4 MayorProcessor.remove FarmerProcessor.remove ");
  EXPECT_TRUE(town.GetAllRegisterProcessor().empty());
  // Removing a module does not destroy it, so the reference stays good and the same module can be
  // registered again. The second time there is a register but no init.
  EXPECT_EQ(frame.RemoveModule<TownModule>(), &town);
  EXPECT_EQ(frame.GetModule<TownModule>(), nullptr);
  frame.RegisterModule(town);
  EXPECT_EQ(Told(), "Town.remove MayorProcessor.register FarmerProcessor.register Town.register ");
  GameFrame::DispatchEvent(ME_Land());
  EXPECT_EQ(Told(), "MayorProcessor.land FarmerProcessor.land ");

  // This module is already registered, so a processor added now goes through init and register
  // within the call.
  frame.GetModule<EmptyModule>()->RegisterProcessor(std::make_unique<FarmerProcessor>());
  EXPECT_EQ(Told(), "FarmerProcessor.init FarmerProcessor.register ");
}

TEST_F(ModuleFrame, ObserversComeAndGoByOwner) {
  using Frame::ModuleEventManager, Frame::Notification;
  auto tell = [](const char* name) {
    // The body has to hold exactly an int; any_cast throws for any other type.
    return [=](const Notification& heard) { story += name + std::to_string(std::any_cast<int>(heard.body)); };
  };
  ModuleEventManager::AddEvent(7, tell("a"), "ann");
  ModuleEventManager::AddEvent(7, tell("b"), "bob");
  ModuleEventManager::AddEvent(8, tell("c"), "ann");
  // This observer adds another one to the event that is just being sent. It belongs to ann, but
  // what it adds belongs to "new" and so outlives her removal.
  ModuleEventManager::AddEvent(
      7, [&](const Notification&) { ModuleEventManager::AddEvent(7, tell("n"), "new"); }, "ann");
  ModuleEventManager::DispatchEvent(7, 1);
  EXPECT_EQ(Told(), "a1b1");  // the new one hears the next event
  // Takes all three observers of ann, on both events. Event 8 then has nobody left, and n speaks
  // only once in the next trace because its adder ran a single time.
  ModuleEventManager::RemoveEventByOwner("ann");
  ModuleEventManager::DispatchEvent(7, 2);
  ModuleEventManager::DispatchEvent(8, 2);
  EXPECT_EQ(Told(), "b2n2");
  ModuleEventManager::RemoveEvent(7, "bob");
  ModuleEventManager::DispatchEvent(7, 3);
  EXPECT_EQ(Told(), "n3");
}

TEST_F(ModuleFrame, ALaterHandlerReplacesTheFirst) {
  GameFrame::Create<Village>();
  MayorProcessor& mayor = *GameFrame::Instance().GetModule<TownModule>()->GetProcessor<MayorProcessor>();
  mayor.RegisterEvent(On<ME_Land>([] { story += "later "; }));
  // Throws away the trace of the creation, which is not the matter here.
  Told();
  GameFrame::DispatchEvent(ME_Land());
  // The mayor is reached twice, at his old place before the farmer and at a new one after him, and
  // both calls run the new handler. OnLand is not called at all.
  EXPECT_EQ(Told(), "later FarmerProcessor.land later ");
}

TEST_F(ModuleFrame, RefusesTwins) {
  EXPECT_EQ(ErrorOf([] { GameFrame::Create<TwinVillage>(); }), "不能注册两个相同的Module");
  // Town got its init, as inits run for the whole list first, but no register: the second
  // EmptyModule threw before its turn came.
  EXPECT_EQ(Told(), "MayorProcessor.init FarmerProcessor.init Town.init Empty.register ");
  EXPECT_FALSE(GameFrame::Exists()) << "a frame that could not be made is not the one";

  // With no frame in existence Instance makes a plain one, and that one then bars Create until it
  // is disposed of.
  GameFrame& bare = GameFrame::Instance();
  EXPECT_EQ(ErrorOf([] { GameFrame::Create<Village>(); }), "HotFix_Project.Frame.GameFrame单例！");
  EXPECT_EQ(&bare, &GameFrame::Instance());
  bare.Dispose();
  EXPECT_NE(&GameFrame::Create<Village>(), &bare);
}

// States

struct Road {
  int32_t length = 0;
};
// Tells every call of its life under its own name. The states below are classes of their own
// because the machine finds a state by its type.
class Step : public Frame::IState<Road> {
 public:
  explicit Step(std::string name) : name(std::move(name)) {}
  void OnEnter() override { Tell(".enter "); }
  void OnExit() override { Tell(".exit "); }
  void OnUpdate() override { Tell(".update "); }
  void OnDestroy() override { Tell(".destroy "); }

 private:
  void Tell(const char* what) { story += name + what; }
  std::string name;
};
struct Walk : Step {
  Walk() : Step("walk") {}
};
struct Rest : Step {
  Rest() : Step("rest") {}
};
// Never added to the machine, so it stands for the unknown state.
struct Swim : Step {
  Swim() : Step("swim") {}
};

class States : public ModuleFrame {
 protected:
  States() {
    machine.AddState(std::make_shared<Walk>());
    machine.AddState(std::make_shared<Rest>());
  }
  // Must stay above the machine, which is built from it: members are made in the order of their
  // declaration.
  Road road;
  Frame::StateMachine<Road> machine{road};
};

TEST_F(States, ChangeAtTheNextUpdate) {
  machine.ChangeState<Walk>();
  machine.ChangeState<Rest>();
  EXPECT_EQ(Told(), "");
  machine.Update();
  // Both changes wait for the update and are then carried out one after the other. Walk is entered
  // and left again, not skipped, and only the last state is updated.
  EXPECT_EQ(Told(), "walk.enter walk.exit rest.enter rest.update ");
  // A waiting change to the state that is already current does nothing: no exit, no enter.
  machine.ChangeState<Rest>();
  machine.Update();
  EXPECT_EQ(Told(), "rest.update ");
  machine.Destroy();
  machine.Update();
  // Destroy goes through the states in the order they were added, without an exit. Rest stays
  // current, so a later update still reaches it.
  EXPECT_EQ(Told(), "walk.destroy rest.destroy rest.update ");
}

TEST_F(States, ChangeAtOnce) {
  machine.changeType = Frame::StateChangeType::Immediately;
  machine.stateChange = [](auto&) { story += "changed "; };
  machine.ChangeState<Walk>();
  machine.ChangeState<Walk>();
  // At once, a change to the current state counts as a real one: it is left and entered again. The
  // callback runs after the enter.
  EXPECT_EQ(Told(), "walk.enter changed walk.exit walk.enter changed ");
  EXPECT_EQ(&machine.PeekState<Walk>(), machine.CurrentState().get());
}

TEST_F(States, RefuseWhatTheyDoNotKnow) {
  EXPECT_EQ(ErrorOf([&] { machine.AddState(std::make_shared<Walk>()); }), "状态已经存在");
  std::string name = Engine::FullName<Swim>();
  // The two refusals differ in their text: a space before the name here, a colon in the next.
  EXPECT_EQ(ErrorOf([&] { machine.ChangeState<Swim>(); }), "Can't Find State " + name);
  EXPECT_EQ(ErrorOf([&] { machine.PeekState<Swim>(); }), "Can't Find State:" + name);
}

}  // namespace
}  // namespace HotFix_Project
