// The older popups over the shared stack.
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "tests/ui/panel/PanelScreen.h"
#include "ui/legacy/PopupActions.h"

namespace Legacy {
using namespace HotFix_Project;
using namespace Engine;

class Popups : public PanelScreen {
 protected:
  // Tells its life in four signs after its label: "+" before it enters, "!" when it is there, "-"
  // before it leaves and "." when it is gone.
  struct View : BaseGamePopupView {
    using BaseGamePopupView::BaseGamePopupView;
    std::string label;
    void DoBeforeEnter() override { story += label + "+ "; }
    void DoAfterEnter() override { story += label + "! "; }
    void DoBeforeExit() override {
      story += label + "- ";
      // Thrown after the "-" is written, so the story shows how far a failing popup gets.
      if (fails) throw std::runtime_error("no");
    }
    void DoAfterExit() override { story += label + ". "; }
    std::unique_ptr<BasePanelAnimation> MakePanelAnim() const override {
      return std::make_unique<PanelZoomAnimation>(PanelAnimationTypeEnum::OpenAndClose, 0.3f);
    }
    bool fails = false;
  };
  // Builds a popup with a panel at depth 3 and an inner one at 7. The manager moves both together,
  // so the difference of 4 has to stay.
  std::shared_ptr<View> Make(const char* label) {
    Object& object = Object::Create(label);
    object.Add<DrawPanel>().SetDepth(3);
    object.Add<UIObject>();
    Object::Create("Inner", &object).Add<DrawPanel>().SetDepth(7);
    auto view = std::make_shared<View>(&object);
    view->label = label;
    return view;
  }
  static Vector3 Place(View& view) { return view.go->LocalPosition(); }
  static int32_t Depth(View& view) { return view.go->Get<DrawPanel>()->Depth(); }
  // The highest of the 32 mode bits, hence the unsigned 1. As a key for parameters it is cast to
  // int32_t and becomes negative.
  static constexpr uint32_t animated = 1u << 31;
  DefaultPopupManagerImplement manager{*UIManager::GetInst()->popLayer, {}, animated};
};

TEST_F(Popups, StandBehindOneAnother) {
  auto a = Make("a"), b = Make("b"), c = Make("c");
  manager.AddPopup(a, 0, PopupQueueMode::NoQueue, {});
  manager.AddPopup(b, 0, PopupQueueMode::NoQueue, {});
  // The outer panel goes from 3 to 10012 and the inner one from 7 to 10016, still 4 apart.
  EXPECT_EQ(Depth(*a), 10012);
  EXPECT_EQ(a->go->FindChild("Inner")->Get<DrawPanel>()->Depth(), 10016);
  EXPECT_EQ(Place(*a).z, 3600);
  // The later popup stands nearer, with a z that is smaller by 1500.
  EXPECT_EQ(Place(*b).z, 2100);
  EXPECT_THROW(manager.AddPopup(a, 0, PopupQueueMode::NoQueue, {}), std::invalid_argument);
  EXPECT_EQ(Story(), "a+ b+ ");
  Frame();
  EXPECT_EQ(Story(), "");  // 0.02 s
  Frame();
  EXPECT_EQ(Story(), "a! b! ");
  manager.RemovePopup(a.get(), false);
  // A second removal while the popup is still leaving is accepted and told no twice. Once it is
  // gone, removing it is an error, as the end of the test shows.
  manager.RemovePopup(a.get(), false);
  Frame(2);
  EXPECT_EQ(Story(), "a- a. ");
  EXPECT_EQ(Place(*b).z, 5100);
  manager.AddPopup(c, 0, PopupQueueMode::NoQueue, {});
  EXPECT_EQ(Depth(*c), 10032);
  EXPECT_EQ(Place(*c).z, 2100);
  EXPECT_THROW(manager.RemovePopup(a.get(), false), std::invalid_argument);
}

TEST_F(Popups, Wait) {
  auto plain = Make("p"), a = Make("a"), b = Make("b"), c = Make("c");
  manager.AddPopup(plain, 0, PopupQueueMode::NoQueue, {});  // nobody waits for it
  manager.AddPopup(a, 0, PopupQueueMode::QueueBack, {});
  // Waits because "a" holds the queue, but counts as present already.
  manager.AddPopup(b, 0, PopupQueueMode::QueueBack, {});
  EXPECT_EQ(Story(), "p+ a+ ");
  EXPECT_TRUE(manager.HasPopup(*b, false));
  Frame(2);
  Story();
  // Pushes in front: "a" has to leave first, and "c" enters when that is done. Afterwards "a"
  // comes back before "b", which has waited all along.
  manager.AddPopup(c, 0, PopupQueueMode::QueueFrontShow, {});
  EXPECT_EQ(Story(), "a- ");
  Frame(2);
  EXPECT_EQ(Story(), "a. c+ ");
  Frame(2);
  manager.RemovePopup(c.get(), false);
  Frame(2);
  EXPECT_EQ(Story(), "c! c- c. a+ ");
  Frame(2);
  // It has not entered yet, so it leaves the queue without a word in the story.
  manager.RemovePopup(b.get(), false);  // while it waits
  EXPECT_FALSE(manager.HasPopup(*b, true));
  // Takes down everything within the call, without waiting for a frame, and frees the queue for
  // "b" below.
  manager.RemoveAllPopup();
  manager.AddPopup(b, 0, PopupQueueMode::QueueBack, {});  // the way is free again
  EXPECT_EQ(Story(), "a! p- p. a- a. b+ ");
  EXPECT_EQ(Place(*b).z, 3600);
  manager.AddPopup(c, 0, PopupQueueMode::QueueBack, {});
  // Also destroys the objects, both of the popup on show and of the one in the queue.
  manager.Clear();
  EXPECT_FALSE(b->go || c->go) << "nobody is left who waited";
}

TEST_F(Popups, AreAnimatedByTheirOwnersBit) {
  auto a = Make("a"), b = Make("b");
  // The mode bit switches the animation on, and the parameter under the same bit replaces the
  // view's own 0.3 s by 0.1 s. So five frames are enough for "a!".
  manager.AddPopup(a, animated, PopupQueueMode::NoQueue, {{int32_t(animated), PopupAnimationDTO{0.1f}}});
  EXPECT_EQ(a->go->LocalScale().x, 0.85f);
  Frame(5);
  EXPECT_EQ(Story(), "a+ a! ");
  EXPECT_TRUE(manager.IsTopView(a.get()));
  manager.RemovePopup(a.get(), false);
  EXPECT_FALSE(manager.IsTopView(a.get()));
  // While it closes, a popup is neither the top one nor present in this sense; with true as the
  // second argument those that are leaving count, too.
  EXPECT_FALSE(manager.HasPopup(*a, false));
  // Ends the closing at once, so "a." comes without another frame.
  manager.ForceRemoveHidingPanel(*a, true);
  EXPECT_EQ(Story(), "a- a. ");
  manager.AddPopup(a, animated, PopupQueueMode::NoQueue, {});
  manager.RemovePopup(a.get(), true);  // without its animation
  Frame(2);
  EXPECT_EQ(Story(), "a+ a- a. ");
  // The exception from leaving must not stop Clear: "a" is still told as gone, and "b" is taken
  // down after it.
  a->fails = true;
  manager.AddPopup(a, 0, PopupQueueMode::NoQueue, {});
  manager.AddPopup(b, 0, PopupQueueMode::NoQueue, {});
  manager.Clear();
  EXPECT_EQ(Story(), "a+ b+ a- a. b- b. ");
  EXPECT_FALSE(manager.HasAnyPopup());
  EXPECT_FALSE(b->go);
}

TEST_F(Popups, HaveTheirOwnMasksAndTime) {
  DefaultPopupManagerImplement::Handles actions;
  const std::string masks = "Res/Prefabs/UI/Common/Component/";
  // Each action has a mode bit, here 1, 2 and 4, and takes part only for popups whose mode
  // contains it.
  actions.push_back(std::make_unique<AddMaskPopupAction>(1, masks + "Mask.prefab"));
  actions.push_back(std::make_unique<AddBlackMaskPopupAction>(2, masks + "BlackMask.prefab"));
  actions.push_back(std::make_unique<AutoHidePopupAction>(4));
  DefaultPopupManagerImplement own{*UIManager::GetInst()->popLayer, std::move(actions), animated};
  auto a = Make("a");
  a->OnClickMask.Add([&] { story += "tap "; });
  for (uint32_t mode : {1, 2}) {
    a->MaskInteractive = false;
    own.AddPopup(a, mode, PopupQueueMode::NoQueue, {});
    Frame(3);
    Object* mask = a->go->FindChild(mode == 1 ? "PopupMaskAction" : "PopupBlackMaskPath");
    ASSERT_TRUE(mask);
    Story();
    Tap(besideWindows);
    EXPECT_EQ(Story(), mode == 1 ? "tap " : "");
    own.RemovePopup(a.get(), true);
    // Read right after the removal, before any frame: the plain mask is still on, while the black
    // one is already off.
    EXPECT_EQ(mask->IsActive(), mode == 1);
    Frame(3);
    Story();
  }
  // The parameter under bit 4 is the time on show. After 0.5 s the popup is still there, and a few
  // frames later it has left without anybody removing it.
  own.AddPopup(a, 4, PopupQueueMode::NoQueue, {{4, 0.5f}});
  Pass(0.5);
  EXPECT_EQ(Story(), "a+ a! ");
  Frame(5);
  EXPECT_EQ(Story(), "a- a. ");
}

TEST_F(Popups, LeaveMasksThatMayBeTouched) {
  auto a = Make("a");
  a->OnClickMask.Add([&] { story += "tap "; });
  auto make = [] {
    DefaultPopupManagerImplement::Handles actions;
    actions.push_back(std::make_unique<AddMaskPopupAction>(1, "Res/Prefabs/UI/Common/Component/Mask.prefab"));
    return std::make_unique<DefaultPopupManagerImplement>(*UIManager::GetInst()->popLayer, std::move(actions),
                                                          animated);
  };
  PopupManager::SetPopupImplement(make());
  PopupManager::instance()->AddPopup(a, 1, PopupQueueMode::NoQueue, {});
  Frame(3);
  // The first manager is replaced while its popup and mask are still on the screen. A tap on that
  // mask must no longer reach the view.
  PopupManager::SetPopupImplement(make());
  Story();
  Tap(besideWindows);
  EXPECT_EQ(Story(), "") << "nobody shows it any more";
}

TEST_F(Popups, MayHaveActionsOfOnesOwn) {
  // Keeps a running sum for each popup. The start value is copied from the external parameter
  // before the show, and each refresh adds the new external value to it.
  struct Counting : BasePopupAction {
    using BasePopupAction::BasePopupAction;
    void ExecuteBeforeShow(Object*, IPopupView&, PopupParam& param) override {
      param.SetInternalParamMap(mode(), param.GetExternalParam(mode()));
    }
    void Refresh(IPopupView&, PopupParam& param) override {
      // The cast needs exactly an int32_t inside; a parameter given as another number type would
      // throw here.
      int32_t sum = std::any_cast<int32_t>(param.GetInternalParam(mode())) +
                    std::any_cast<int32_t>(param.GetExternalParam(mode()));
      param.SetInternalParamMap(mode(), sum);
      story += std::to_string(sum) + " ";
    }
    void ExecuteAfterHide(Object*, IPopupView& view, PopupParam&) override {
      story += popupManagerDelegate->HasPopup(view, true) ? "hides " : "gone ";
    }
  };
  DefaultPopupManagerImplement::Handles actions;
  actions.push_back(std::make_unique<Counting>(8));
  DefaultPopupManagerImplement own{*UIManager::GetInst()->popLayer, std::move(actions), animated};
  auto a = Make("a"), b = Make("b");
  // Bit 1 has no action in this manager and is simply passed over.
  own.AddPopup(a, 8 | 1, PopupQueueMode::NoQueue, {{8, 100}});
  own.AddPopup(b, 8, PopupQueueMode::NoQueue, {{8, 200}});
  Frame(2);
  Story();
  own.RefreshPopupAction(*a, 8, 1);
  own.RefreshPopupAction(*a, 8, 2);
  own.RefreshPopupAction(*b, 8, 1);
  own.RefreshPopupAction(*b, 4, 1);  // nobody's
  // 100 + 1 is 101 and 101 + 2 is 103, while the other popup counts from its own 200. One action
  // object serves both, so the sum has to live in the parameter and not in the action.
  EXPECT_EQ(Story(), "101 103 201 ");
  own.RemovePopup(a.get(), true);
  Frame(2);
  // The action runs between "a-" and "a.", when the manager still knows the popup as one that is
  // leaving.
  EXPECT_EQ(Story(), "a- hides a. ");
}

TEST_F(Popups, LeaveByTheTop) {
  auto a = Make("a"), b = Make("b"), c = Make("c"), d = Make("d");
  a->OnClickMask.Add([&] { story += "tap "; });
  manager.AddPopup(b, 0, PopupQueueMode::NoQueue, {});
  manager.AddPopup(a, 0, PopupQueueMode::NoQueue, {});
  EXPECT_FALSE(manager.CloseTopView(nullptr));  // both are still coming
  Frame(2);
  Story();
  // Without a view the top one is only told of a tap on its mask and stays open.
  EXPECT_TRUE(manager.CloseTopView(nullptr));
  EXPECT_EQ(Story(), "tap ");
  // The view passed in is left out, so the one below it, "b", is closed.
  EXPECT_TRUE(manager.CloseTopView(a.get()));
  EXPECT_EQ(Story(), "b- ");
  Frame(2);
  manager.Clear();
  // On the layer "UI3D" a popup has no z.
  c->go->SetLayerBelow(LayerUtils::LAYER_UI3D);
  manager.AddPopup(c, 0, PopupQueueMode::NoQueue, {});
  EXPECT_EQ(Place(*c).z, 0);
  EXPECT_EQ(Depth(*c), 10012);
  manager.RemoveAllPopup();
  Story();
  // Out of sight an animation is over at once.
  UIManager::GetInst()->popLayer->object.SetActive(false);
  // No frame runs between the call and the check: with the layer switched off, both ways of the
  // animation end within the call.
  manager.AddPopup(d, animated, PopupQueueMode::QueueBack, {});
  EXPECT_EQ(Story(), "d+ d! ");
  manager.RemovePopup(d.get(), false);
  EXPECT_EQ(Story(), "d- d. ");
  UIManager::GetInst()->popLayer->object.SetActive(true);
  // While the current one closes by its animation, the next one simply waits.
  manager.AddPopup(d, animated, PopupQueueMode::QueueBack, {});
  Frame(20);
  manager.RemovePopup(d.get(), false);
  Frame(5);
  // The front mode would send the current popup away, but "d" is already leaving. It must not be
  // told to leave twice, and "c" enters when its animation is over.
  manager.AddPopup(c, 0, PopupQueueMode::QueueFrontShow, {});
  EXPECT_EQ(Story(), "d+ d! d- ");
  Frame(15);
  EXPECT_EQ(Story(), "d. c+ c! ");
}
}  // namespace Legacy
