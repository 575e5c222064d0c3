// Templates, scenes, materials, animations and render textures are served as they were written; their first
// element tells which they are. templates/UI/X.xml is the screen X, by both names under which the client asks
// for it; effects and others likewise.
#include <pugixml.hpp>

#include "tools/content/Plan.h"

namespace Content {

namespace {

constexpr std::string_view templates = "templates/";

std::string KindOf(std::string_view element) {
  if (element == "object") return "template";
  for (const char* kind : {"template", "scene", "material", "animations", "renderTexture"})
    if (element == kind) return kind;
  return "text";
}

// Texts of the screens look by their role, tone and ground, so that all screens agree.
void RequireRoles(const Source& source, const pugi::xml_document& document) {
  const pugi::xpath_node own =
      document.select_node("//Label[@fontSize|@fontStyle|@color|@effectStyle|@effectColor|@effectDistance]");
  if (own)
    throw Mistake(source, source.LineAt(own.node().offset_debug()),
                  "a label has a role (content/STYLE.md), no letters and colours of its own");
}

}  // namespace

bool PlanObjects(Plan& plan, const Source& source) {
  if (source.Ending() != "xml") return false;
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(source.bytes.data(), source.bytes.size());
  if (!parsed) throw Mistake(source, source.LineAt(parsed.offset), parsed.description());
  if (source.name.starts_with("templates/UI/")) RequireRoles(source, document);
  plan.Copy(source, KindOf(document.document_element().name()));
  if (source.name.starts_with(templates)) {
    std::string name = source.Stem().substr(templates.size());
    plan.products.back().paths = {"Res/Templates/" + name, "Res/Prefabs/" + name};
  }
  return true;
}

}  // namespace Content
