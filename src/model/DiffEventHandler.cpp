/*
 * Keeps listeners in a tree whose branches are the elements of their paths, and leads each change
 * of a diff down to those that match it. A listener rests in the node as deep as its path is long,
 * so an empty path means the root. Listeners may alter the tree while it is being walked, which is
 * why dispatching holds on to nodes and works on copies.
 */
#include "model/DiffEventHandler.h"

#include "engine/base/Global.h"
#include "schema/records.h"

namespace Game::Protocols {
namespace {

constinit Engine::Global<DiffEventListenerTree> LISTENER_TREE;

}  // namespace

void DiffEventListenerTree::Node::AddListener(DiffEventListener listener) {
  if (listener.Hierarchys.size() == Level) {
    Listeners.push_back(std::move(listener));
    return;
  }
  std::shared_ptr<Node>& next = SubNodes[listener.Hierarchys[Level]];
  if (!next) next = std::make_shared<Node>(Node{.Level = Level + 1});
  next->AddListener(std::move(listener));
}

void DiffEventListenerTree::Node::RemoveListener(const DiffEventListener& listener) {
  if (listener.Hierarchys.size() != Level) {
    auto next = SubNodes.find(listener.Hierarchys[Level]);
    if (next == SubNodes.end()) return;
    next->second->RemoveListener(listener);
    // Emptied nodes are pruned on the way back up, so a whole branch can vanish with its last
    // listener.
    if (next->second->IsEmpty()) SubNodes.erase(next);
    return;
  }
  auto last = std::find_if(Listeners.rbegin(), Listeners.rend(), [&](const DiffEventListener& registered) {
    return registered.HandleFunc == listener.HandleFunc;
  });
  if (last == Listeners.rend()) return;
  // The base of a reverse iterator points one past its element: for a match at index 2 of 3 it is
  // the end, and one back is index 2.
  Listeners.erase(std::prev(last.base()));
}

void DiffEventListenerTree::Node::DispatchEvent(const Path& path, DiffType diffType,
                                                const EventParam& eventParam, Engine::Round& round) {
  if (path.size() == Level) return HandleEvent(diffType, eventParam, round);
  static const PathElement any = ModelsSchema::Any;
  for (const PathElement* element : {&path[Level], &any}) {
    auto found = SubNodes.find(*element);
    if (found == SubNodes.end()) continue;
    std::shared_ptr<Node> next = found->second;  // its last listener may remove itself
    next->DispatchEvent(path, diffType, eventParam, round);
  }
}

void DiffEventListenerTree::Node::HandleEvent(DiffType diffType, const EventParam& eventParam,
                                              Engine::Round& round) {
  // The copy keeps the loop valid when a listener adds or removes others. Its number is then
  // sought in the living list, so one removed meanwhile is passed over, even if the same handler
  // has registered again under a new number.
  for (const DiffEventListener& listener : std::vector(Listeners)) {
    bool isThere =
        std::ranges::find(Listeners, listener.number, &DiffEventListener::number) != Listeners.end();
    if (isThere && listener.DiffType == diffType) round.Call([&] { listener.HandleFunc(eventParam); });
  }
}

const DiffEventListenerTree::Node* DiffEventListenerTree::GetNode(const Path& hierarchys) const {
  const Node* node = &root;
  for (const PathElement& element : hierarchys) {
    auto next = node->SubNodes.find(element);
    if (next == node->SubNodes.end()) return nullptr;
    node = next->second.get();
  }
  return node;
}

void DiffEventHandler::RegisterEventListener(HandleFunc handleFunc, DiffType diffType, Path hierarchys) {
  LISTENER_TREE->RegisterListener({std::move(hierarchys), diffType, std::move(handleFunc)});
}

void DiffEventHandler::UnregisterEventListener(HandleFunc handleFunc, DiffType diffType, Path hierarchys) {
  // The number stays 0, because removal goes by path and handler alone.
  LISTENER_TREE->UnregisterListener({std::move(hierarchys), diffType, std::move(handleFunc)});
}

void DiffEventHandler::HandleDiffEvents(const DiffEvents& diffEvents) {
  Engine::Round round;
  for (const DiffEvent& event : diffEvents.Events) LISTENER_TREE->OnEvent(event, round);
  round.End();
}

}  // namespace Game::Protocols
