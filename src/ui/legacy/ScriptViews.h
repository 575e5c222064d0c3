// The older views: code around a copy of a template, which finds its parts in a table on the template's root.
// The table is that of the newer windows under its older names, so either kind of window can stand on it.
#pragma once

#include <any>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/scene/Routine.h"
#include "ui/panel/WindowOf.h"

namespace Legacy {

class ScriptViewSkin : public HotFix_Project::UIObject {
 public:
  bool& messageDisabled = disableListenerEvent;

  bool isColliderEnabled() const { return UIEventListenerEnable(); }
  // The index only decides between several of one name.
  Engine::Object* GetSingleProperty(std::string_view propName, int32_t predicateIndex = -1) const {
    return GetSingleData(propName, predicateIndex);
  }
  std::vector<Engine::Object*> GetMultipleProperty(std::string_view propName,
                                                   int32_t predicateIndex = -1) const {
    return GetMultipleData(propName, predicateIndex);
  }
  void Describe(Engine::Fields& fields) override;
};

// Templates write it as "name=value".
template <class T>
struct SkinProperty {
  std::string propName;
  T propVal{};
};

// With numbers, texts and colours that tune the view. Where a template has none, it gets the value below.
class AdvancedScriptViewSkin : public ScriptViewSkin {
 public:
  std::vector<SkinProperty<int32_t>> singleIntPropList;
  std::vector<SkinProperty<float>> singleFloatPropList;
  std::vector<SkinProperty<bool>> singleBoolPropList;
  std::vector<SkinProperty<std::string>> singleStringPropList;
  std::vector<SkinProperty<Engine::Color>> singleColorPropList;

  int32_t GetSingleIntProperty(std::string_view name) const { return Find(singleIntPropList, name, -1); }
  float GetSingleFloatProperty(std::string_view name) const { return Find(singleFloatPropList, name, NAN); }
  bool GetSingleBoolProperty(std::string_view name) const { return Find(singleBoolPropList, name, false); }
  std::string GetSingleStringProperty(std::string_view name) const {
    return Find(singleStringPropList, name, std::string());
  }
  Engine::Color GetSingleColorProperty(std::string_view name) const {
    return Find(singleColorPropList, name, Engine::Color(0, 0, 0));
  }
  void Describe(Engine::Fields& fields) override;

 private:
  template <class T>
  static T Find(const std::vector<SkinProperty<T>>& list, std::string_view name, T usual) {
    auto found = std::ranges::find(list, name, &SkinProperty<T>::propName);
    return found == list.end() ? usual : found->propVal;
  }
};

// What the older views add to the newer windows of their kind. Without a table on its template a view can be
// neither enabled nor run routines; asking for that throws.
template <class Base>
class ScriptView : public Base {
 public:
  ScriptView() = default;
  explicit ScriptView(Engine::Object* viewObj) { ScriptView::InitShow(viewObj); }

  // Binds it, also anew: its table may have come since. Views that look for more parts override this.
  virtual void Replace(Engine::Object* viewObj) {
    this->go = nullptr;
    Base::InitShow(viewObj);
  }
  void InitShow(Engine::Object* object) override { Replace(object); }

  Engine::Object* sceneObject() const { return this->go; }
  const std::string& id() const { return this->go->name; }
  bool enabled() const { return this->uiObject->IsEnabled(); }
  void SetEnabled(bool isEnabled) { this->uiObject->SetEnabled(isEnabled); }

  // They end when the template is switched off.
  Engine::RoutineHandle StartRoutine(Engine::Routine routine) {
    return Engine::StartRoutine(&*this->uiObject, std::move(routine));
  }
  Engine::RoutineHandle StartRoutine_Auto(Engine::Routine routine) {
    return StartRoutine(std::move(routine));
  }
  Engine::RoutineHandle StartRoutine(const std::string& methodName, std::any value = {}) {
    std::erase_if(named, [](const auto& started) { return !started.second.IsRunning(); });
    return named.emplace_back(methodName, StartRoutine(MakeRoutine(methodName, std::move(value)))).second;
  }
  void StopRoutine(Engine::RoutineHandle routine) { routine.Stop(); }
  void StopRoutine(const std::string& methodName) {
    for (auto& [name, routine] : named)
      if (name == methodName) routine.Stop();
  }
  void StopAllRoutines() { Engine::StopRoutines(&*this->uiObject); }

 protected:
  // The view's own routine of this name.
  virtual Engine::Routine MakeRoutine(const std::string& methodName, std::any) {
    throw std::invalid_argument("There is no routine " + methodName);
  }

 private:
  std::vector<std::pair<std::string, Engine::RoutineHandle>> named;
};
using BaseScriptView = ScriptView<HotFix_Project::BasePanelWindow>;

// With the parts that a plain struct names, as those of WindowOf.
template <class Parts, class Base = BaseScriptView>
class ScriptViewOf : public Base, public Parts {
 public:
  void Replace(Engine::Object* viewObj) override {
    Base::Replace(viewObj);
    if (this->uiObject) Engine::BindParts(static_cast<Parts&>(*this), *this->uiObject);
  }
};

}  // namespace Legacy

template <class T>
struct Engine::Fields::Kind<Legacy::SkinProperty<T>> {
  using Property = Legacy::SkinProperty<T>;
  static const FieldKind& Get() {
    static constexpr FieldKind kind{[](const Field& field, std::string_view text, const FieldSource& source) {
                                      auto& property = *static_cast<Property*>(field.value);
                                      const size_t equals = text.find('=');
                                      if (equals == text.npos)
                                        throw std::runtime_error("Not a name=value: " + std::string(text));
                                      property.propName = Trim(text.substr(0, equals));
                                      Kind<T>::Get().read({field.name, nullptr, &property.propVal, {}},
                                                          Trim(text.substr(equals + 1)), source);
                                    },
                                    [](const Field& to, const Field& from, const FieldMapping&) {
                                      *static_cast<Property*>(to.value) =
                                          *static_cast<const Property*>(from.value);
                                    },
                                    [](const Field&, void (*)(Asset*, void*), void*) {}};
    return kind;
  }
};
