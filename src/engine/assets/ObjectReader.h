// Builds object trees from the XML text in which people write templates and scenes:
//
//   <object name="Panel" position="0 20 0">
//     <SpriteRenderer sprite="Res/UI/panel" color="#FFCC00"/>
//     <Follower target="Body/Icon"/>
//     <object name="Body" active="false"> ... </object>
//     <template path="Res/Templates/UI/Button" name="ok">
//       <object name="Label"> <Label text="Accept"/> </object>
//     </template>
//   </object>
//
// An `object` may have name, tag, layer, active, position, rotation (three angles) and scale. An element with
// a capital is a component, registered by RegisterComponent; its attributes are its fields, and `enabled`.
// References are paths from their object, "../Other" too, and may lead to anything in the same file. A
// `template` is a copy of another one: what it has already is changed, what it lacks is added. Several
// objects stand in a `scene`.
//
// Every mistake is one line with file and line number; the rest is still built.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Object;

// The objects at the top of the text, asleep: see World::Wake. None when the text is no XML.
std::vector<Object*> ReadObjects(std::string_view text, const std::string& file);

// For tools that read the client's files without its components: those they don't know are no mistake. But where
// one of these fields stands on them, it has to lead to objects: "Row", or a list like "okButton=Row/Ok; stars=A,B".
void SkipUnknownComponents(std::vector<std::string> referringFields);

}  // namespace Engine
