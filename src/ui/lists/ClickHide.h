// What the button that folds a row of a list carries, so that one handler serves all rows:
//
//   ClickHide fold{&row.body->object, row.Index(), row.arrow, row.Obj()};
//   TouchEvents::Of(row.arrow->object).Click.Set([this, fold](Object&) { ShowItemWidget(fold); });
#pragma once

#include "engine/base/Ref.h"

namespace Engine {
class Object;
class SpriteWidget;
}  // namespace Engine

namespace HotFix_Project {

struct ClickHide {
  Engine::Ref<Engine::Object> hideWidget;  // the part of the row that folds
  int32_t dataIndex = 0;                   // in the screen's list
  Engine::Ref<Engine::SpriteWidget> btnSpr;
  Engine::Ref<Engine::Object> go;  // the row
};

}  // namespace HotFix_Project
