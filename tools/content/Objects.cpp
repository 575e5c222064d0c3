// Templates, scenes, materials and animations are served as they were written; their first element tells
// which they are. templates/UI/X.xml is the screen X, by both names under which the client asks for it.
#include <pugixml.hpp>

#include "tools/content/Plan.h"

namespace Content {

namespace {

constexpr std::string_view screens = "templates/UI/";

}  // namespace

bool PlanObjects(Plan& plan, const Source& source) {
  if (source.Ending() != "xml") return false;
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(source.bytes.data(), source.bytes.size());
  if (!parsed) throw Mistake(source, source.LineAt(parsed.offset), parsed.description());
  std::string_view first = document.document_element().name();
  bool namesItsKind = first == "scene" || first == "material" || first == "animations";
  std::string kind = first == "object" || first == "template" ? "template"
                     : namesItsKind                           ? std::string(first)
                                                              : "text";
  plan.Copy(source, kind);
  if (source.name.starts_with(screens)) {
    std::string name = source.Stem().substr(screens.size());
    plan.products.back().paths = {"Res/Templates/UI/" + name, "Res/Prefabs/UI/" + name};
  }
  return true;
}

}  // namespace Content
