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
    ++changes;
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
    if (next->second->IsEmpty()) SubNodes.erase(next);
    return;
  }
  auto last = std::find_if(Listeners.rbegin(), Listeners.rend(), [&](const DiffEventListener& registered) {
    return registered.HandleFunc == listener.HandleFunc;
  });
  if (last == Listeners.rend()) return;
  Listeners.erase(std::prev(last.base()));
  ++changes;
}

void DiffEventListenerTree::Node::DispatchEvent(const Path& path, DiffType diffType,
                                                const EventParam& eventParam) {
  if (path.size() == Level) return HandleEvent(path, diffType, eventParam);
  static const PathElement any = ModelsSchema::Any;
  for (const PathElement* element : {&path[Level], &any}) {
    auto found = SubNodes.find(*element);
    if (found == SubNodes.end()) continue;
    std::shared_ptr<Node> next = found->second;  // its last listener may remove itself
    next->DispatchEvent(path, diffType, eventParam);
  }
}

void DiffEventListenerTree::Node::HandleEvent(const Path& path, DiffType diffType,
                                              const EventParam& eventParam) {
  uint32_t before = changes;
  for (size_t i = 0; i < Listeners.size(); ++i) {
    if (Listeners[i].DiffType != diffType) continue;
    HandleFunc called = Listeners[i].HandleFunc;
    called(eventParam);
    if (changes != before)
      throw std::logic_error("The listeners of " + ToText(path) + " changed while they were being called");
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
  LISTENER_TREE->UnregisterListener({std::move(hierarchys), diffType, std::move(handleFunc)});
}

void DiffEventHandler::HandleDiffEvents(const DiffEvents& diffEvents) {
  for (const DiffEvent& event : diffEvents.Events) LISTENER_TREE->OnEvent(event);
}

}  // namespace Game::Protocols
