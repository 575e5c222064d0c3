/*
 * Keeps the one style that the interface takes its looks from, and reads it from XML. The first
 * use of the global runs the Loaded constructor, which hands the text of the asset to Style::Read;
 * if that fails, the built-in defaults stay. Read starts from those same defaults, describes the
 * members of a group as Fields and lets Fill set what the element's attributes name, so a style
 * needs to hold only what differs.
 */
#include "engine/kit/Style.h"

#include <pugixml.hpp>

#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

struct Loaded {
  Style style;
  Loaded() {
    // Without a content folder nothing is looked for, and the defaults serve.
    auto* text = Resources::Folder().empty() ? nullptr : Resources::Load<TextAsset>("style");
    if (!text) return;
    try {
      // Read throws before anything is assigned, so a mistake leaves the defaults whole instead of
      // a style half read.
      style = Style::Read(text->Text());
    } catch (const std::exception& mistake) {
      LogError(std::string("style.xml: ") + mistake.what());
    }
  }
};
constinit Global<Loaded> loaded;

// A style has no scene around it: a reference to an object comes out as null, one to an asset is
// looked up.
class OnlyAssets : public FieldSource {
 public:
  Object* FindObject(std::string_view) const override { return nullptr; }
  Asset* FindAsset(std::string_view path, AssetTest fits) const override {
    return Resources::LoadAny(path, fits);
  }
};

// Each element of the file, and its attributes.
struct Group {
  const char* name;
  void (*describe)(Style& style, Fields& fields);
};
// The member's own name becomes the attribute's, so renaming a member changes what the XML must
// say.
#define ATTRIBUTE(group, name) fields(#name, style.group.name);
constexpr Group groups[] = {
    {"frames",
     [](Style& style, Fields& fields) {
       ATTRIBUTE(frames, window)
       ATTRIBUTE(frames, row)
     }},
    {"colors", [](Style& style, Fields& fields) { ATTRIBUTE(colors, shade) }},
    {"parchment", [](Style& style, Fields& fields) { style.parchment.Describe(fields); }},
    {"dark", [](Style& style, Fields& fields) { style.dark.Describe(fields); }},
    {"sizes",
     [](Style& style, Fields& fields) {
       ATTRIBUTE(sizes, title)
       ATTRIBUTE(sizes, heading)
       ATTRIBUTE(sizes, name)
       ATTRIBUTE(sizes, value)
       ATTRIBUTE(sizes, text)
       ATTRIBUTE(sizes, hint)
       ATTRIBUTE(sizes, danger)
       ATTRIBUTE(sizes, count)
       ATTRIBUTE(sizes, button)
       ATTRIBUTE(sizes, small)
     }},
    {"distances",
     [](Style& style, Fields& fields) {
       ATTRIBUTE(distances, margin)
       ATTRIBUTE(distances, gap)
       ATTRIBUTE(distances, padding)
       ATTRIBUTE(distances, head)
       ATTRIBUTE(distances, touch)
     }},
};
#undef ATTRIBUTE

void Fill(const Fields& fields, pugi::xml_node element) {
  for (pugi::xml_attribute attribute : element.attributes()) {
    // With titel="40" in sizes this ends in "sizes.titel means nothing".
    const Field* field = fields.Find(attribute.name());
    std::string where = std::string(element.name()) + "." + attribute.name();
    if (!field) throw std::runtime_error(where + " means nothing");
    try {
      field->kind->read(*field, attribute.value(), OnlyAssets());
    } catch (const std::exception& mistake) {
      throw std::runtime_error(where + ": " + mistake.what());
    }
  }
}

}  // namespace

const Style& Style::Current() { return loaded->style; }
// Assigns into the same object that Current hands out, so references taken earlier show the new
// values.
void Style::Use(Style style) { loaded->style = std::move(style); }

Style Style::Read(std::string_view xml) {
  Style style;
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
  if (!parsed) throw std::runtime_error(parsed.description());
  pugi::xml_node top = document.document_element();
  Fields own;
  own("atlas", style.atlas);
  Fill(own, top);
  for (pugi::xml_node element : top) {
    auto group = std::ranges::find(groups, std::string_view(element.name()), &Group::name);
    if (group == std::end(groups))
      throw std::runtime_error("<" + std::string(element.name()) + "> means nothing");
    Fields fields;
    group->describe(style, fields);
    Fill(fields, element);
  }
  return style;
}

}  // namespace Engine
