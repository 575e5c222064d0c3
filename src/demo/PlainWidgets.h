// The game's widgets in the client's plain style, for pages that code puts together. Each turns an empty object into
// one.
#pragma once

#include <string_view>

#include "Code/Framework/core/Names.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class UIInputLimitComponent;
class UIIntInputComponent;
class UIKeyValueTextComponent;
class UITextImageScaleComponent;

namespace Plain {

UITextImageScaleComponent& MakeButton(Engine::Object& object, std::string_view caption,
                                      bool isSecondary = false);
// With a picture of the interface's atlas in place of a caption.
UITextImageScaleComponent& MakeRoundButton(Engine::Object& object, std::string_view icon);
UIKeyValueTextComponent& MakeKeyValueText(Engine::Object& object, std::string_view caption);
UIIntInputComponent& MakeNumberPicker(Engine::Object& object);
UIInputLimitComponent& MakeLimitedInput(Engine::Object& object, std::string_view hint);

}  // namespace Plain

}  // namespace HotFix_Project
