// Tells screens and data holders about changes of the player's state. A listener names a path, with "*" for
// any key, and one kind of change:
//
//   using namespace Game::Protocols;
//   DiffEventHandler::RegisterEventListener({this, &ResourceBar::OnAmount}, DiffType::Update,
//       {ModelsSchema::Player::currencyModule, ModelsSchema::CurrencyModule::currencyMap,
//        ModelsSchema::Any});
//
// It hears changes at exactly that path: neither deeper ones nor those of what is around. The state has all
// changes of a diff by the time the first listener is called.
#pragma once

#include <unordered_map>

#include "engine/base/Event.h"
#include "engine/base/Round.h"
#include "model/DiffEvents.h"

namespace Game::Protocols {

using HandleFunc = Engine::Callback<const EventParam&>;

struct DiffEventListener {
  Path Hierarchys;
  Protocols::DiffType DiffType;
  Protocols::HandleFunc HandleFunc;
  uint64_t number = 0;  // of its registration
};

class DiffEventListenerTree {
 public:
  struct Node {
    size_t Level = 0;  // steps from the root to here
    std::unordered_map<PathElement, std::shared_ptr<Node>, PathElement::Hash> SubNodes;
    std::vector<DiffEventListener> Listeners;

    bool IsEmpty() const { return Listeners.empty() && SubNodes.empty(); }
    void AddListener(DiffEventListener listener);
    void RemoveListener(const DiffEventListener& listener);
    void DispatchEvent(const Path& path, DiffType diffType, const EventParam& eventParam,
                       Engine::Round& round);
    void HandleEvent(DiffType diffType, const EventParam& eventParam, Engine::Round& round);
  };

  void RegisterListener(DiffEventListener listener) {
    listener.number = ++lastNumber;
    root.AddListener(std::move(listener));
  }
  void UnregisterListener(const DiffEventListener& listener) { root.RemoveListener(listener); }
  void OnEvent(const DiffEvent& event, Engine::Round& round) {
    root.DispatchEvent(event.Hierarchys, event.DiffType, event.Param, round);
  }
  // None when no listener's path leads there; an empty path leads to the root.
  const Node* GetNode(const Path& hierarchys) const;

 private:
  Node root;
  uint64_t lastNumber = 0;
};

class DiffEventHandler {
 public:
  static void RegisterEventListener(HandleFunc handleFunc, DiffType diffType, Path hierarchys);
  // Takes away the last registration of this handler at this path, of whatever kind it is.
  static void UnregisterEventListener(HandleFunc handleFunc, DiffType diffType, Path hierarchys);

  // Calls the listeners of each change in turn: of an exact path before those with "*", and in the order in
  // which they registered. Everyone hears everything, whatever another one throws; the first exception
  // reaches the caller then.
  //
  // A listener may register and remove others and itself: who is removed hears nothing any more, and who
  // comes to the very path that is being called hears the next change.
  static void HandleDiffEvents(const DiffEvents& diffEvents);
};

}  // namespace Game::Protocols
