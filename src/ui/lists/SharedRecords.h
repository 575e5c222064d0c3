// Small things that screens and their assets share.
#pragma once

#include <memory>

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

// A value that remembers whether it was changed. Derive as  class Price : public BaseVO<Price>.
template <class Value>
class BaseVO {
 public:
  bool isDirty = false;

  // What it refers to is shared with the copy.
  std::shared_ptr<Value> Clone() const { return std::make_shared<Value>(static_cast<const Value&>(*this)); }
};

// Names the property that a skin is for.
class SkinPropertyBase : public Engine::DataAsset {
 public:
  std::string propName;
  void Read(const Engine::Json& data) override { propName = data["propName"].AsText(); }
};

// A colour and a speed for whoever looks for them on an object.
class SetPropies : public Engine::Component {
 public:
  Engine::Color m_color;
  float m_speed = 1;
  void Describe(Engine::Fields& fields) override {
    fields("m_color", m_color);
    fields("m_speed", m_speed);
  }
};

}  // namespace HotFix_Project
