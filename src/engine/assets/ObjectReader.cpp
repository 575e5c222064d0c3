/*
 * Turns XML text into object trees in two passes. The first creates objects, copies templates and
 * adds components; it sets the objects' own attributes at once but only notes each component with
 * its element. The second fills the noted components, when every object that a path may name
 * exists. A mistake is reported with its line, and reading goes on with the next attribute or
 * element. The notes point into the parsed document, so both passes run inside Read.
 */
#include "engine/assets/ObjectReader.h"

#include <pugixml.hpp>

#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<std::optional<std::vector<std::string>>> fieldsOfUnknownComponents;  // none: report these
constexpr int deepest = 100;
constexpr int most = 100'000;

// What an element says of its object, in the order in which it is applied.
struct Attributes {
  std::string name, tag;
  int32_t layer = 0;
  bool active = true;
  Vector3 position{0}, rotation{0}, scale{1};

  // Starts from what the object has now, so that an attribute the element leaves out changes
  // nothing, which matters for copies of templates.
  explicit Attributes(const Object& object)
      : name(object.name),
        tag(object.tag),
        layer(object.layer),
        active(object.IsActive()),
        position(object.LocalPosition()),
        rotation(object.LocalAngles()),
        scale(object.LocalScale()) {}
  Fields Describe() {
    Fields fields;
    fields("name", name);
    fields("tag", tag);
    fields("layer", layer);
    fields("active", active);
    fields("position", position);
    fields("rotation", rotation);
    fields("scale", scale);
    return fields;
  }
};

// Those of the tree that shared the layer of its top go with it; a model with a layer of its own keeps it.
void MoveLayer(Object& object, int32_t from, int32_t to) {
  // With the top going from 0 to 5, a child on 0 goes to 5 and a child on 3 stays. The walk still
  // goes on below that child, so its own children on 0 move too.
  if (object.layer == from) object.layer = to;
  for (Object* child : object.Children()) MoveLayer(*child, from, to);
}

int CountObjects(const Object& object) {
  int count = 1;
  for (const Object* child : object.Children()) count += CountObjects(*child);
  return count;
}

class ObjectReader {
 public:
  // The text is kept beside the buffer because the parser writes into the buffer, while lines are
  // counted in the untouched text.
  ObjectReader(std::string_view text, const std::string& file) : text(text), buffer(text), file(file) {}

  std::vector<Object*> Read() {
    pugi::xml_document document;
    // Parsing in place makes the names of nodes and attributes pointers into the buffer. LineOf
    // gets its offsets from that.
    pugi::xml_parse_result parsed = document.load_buffer_inplace(buffer.data(), buffer.size());
    if (!parsed) {
      Report(LineAt(parsed.offset), parsed.description());
      return {};
    }
    World::Sleep sleep;
    pugi::xml_node top = document.document_element();
    if (top.name() == std::string_view("scene")) {
      for (pugi::xml_node element : top) ReadTop(element);
    } else {
      ReadTop(top);
    }
    // References may lead forward, so every field waits until all objects are there.
    for (const Waiting& waiting : components) FillComponent(*waiting.component, waiting.element);
    for (const auto& [object, element] : skipped) FollowReferences(*object, element);
    return std::move(tops);
  }

 private:
  struct Waiting {
    Component* component;
    pugi::xml_node element;
  };

  // An unknown component, and who carries it.
  struct Skipped {
    const Object* object;
    pugi::xml_node element;
  };

  // Paths lead from one object: "Child/Grandchild", "../Sibling", "." for itself.
  class Source : public FieldSource {
   public:
    Source(const Object& from, const std::vector<Object*>& tops) : from(from), tops(tops) {}
    // Walks the path step by step. From "Panel/Body", "../Icon" goes up to Panel and then to its
    // child Icon. From a top object, "../Other" goes up to none and then looks for Other among the
    // tops. Where several share a name the first is taken. A path that ends above the tops gives
    // none, like one that leads nowhere.
    Object* FindObject(std::string_view path) const override {
      const Object* place = &from;  // none: where the tops stand
      for (const std::string& step : Split(path, "/")) {
        if (step == ".") continue;
        if (step == "..") {
          if (!place) return nullptr;
          place = place->Parent();
          continue;
        }
        const std::vector<Object*>& here = place ? place->Children() : tops;
        auto found =
            std::find_if(here.begin(), here.end(), [&](Object* child) { return child->name == step; });
        if (found == here.end()) return nullptr;
        place = *found;
      }
      return const_cast<Object*>(place);
    }
    Asset* FindAsset(std::string_view path, AssetTest fits) const override {
      return &Resources::Require(path, fits);
    }

   private:
    const Object& from;
    const std::vector<Object*>& tops;
  };

  int LineAt(ptrdiff_t offset) const {
    // An offset outside the text is moved to its nearest end.
    size_t end = std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(text.size()));
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + end, '\n'));
  }
  // Names still stand where the text has them.
  int LineOf(pugi::xml_attribute attribute) const { return LineAt(attribute.name() - buffer.data()); }
  // A text has no name in the buffer, so it gets the line of the element around it.
  int LineOf(pugi::xml_node node) const {
    while (node.type() != pugi::node_element) node = node.parent();
    return LineAt(node.name() - buffer.data());
  }
  void Report(int line, const std::string& mistake) { LogError(file + ":" + ToText(line) + ": " + mistake); }

  void ReadTop(pugi::xml_node element) {
    if (Object* object = ReadObject(element, nullptr, false, 0)) tops.push_back(object);
  }

  // Below a template, an object of a name that is there already is that one.
  Object* ReadObject(pugi::xml_node element, Object* parent, bool changing, int depth) {
    // Texts that stand directly in a scene come here too and are passed over without a report.
    if (element.type() != pugi::node_element) return nullptr;
    std::string_view kind = element.name();
    if (kind != "object" && kind != "template") {
      Report(LineOf(element), "<" + std::string(kind) + "> is neither an object nor a template");
      return nullptr;
    }
    // Bounds the recursion and with it the use of the stack. A top has depth 0, so 101 levels are
    // read.
    if (depth > deepest) {
      Report(LineOf(element), "Objects are nested too deep");
      return nullptr;
    }
    Object* object = nullptr;
    // Whether the object came with content of its own, from a template. It is handed on to the
    // children and components below, where it means: look for an existing one first, and create
    // only what is not there.
    bool isCopy = kind == "template";
    if (isCopy) {
      object = CopyTemplate(element, parent);
      if (!object) return nullptr;
    } else if (changing) {
      // Only elements below another object are read as changing, so there is a parent here.
      object = parent->FindChild(element.attribute("name").value());
      isCopy = object != nullptr;
    }
    if (!object) object = &Object::Create("Object", parent);
    // Done before the children are read, so a layer given here moves what a template brought
    // along, but not what the elements below add.
    FillObject(*object, element);
    for (pugi::xml_node child : element) {
      std::string_view name = child.name();
      if (!name.empty() && name[0] >= 'A' && name[0] <= 'Z') {
        ReadComponent(*object, child, isCopy);
      } else if (child.type() == pugi::node_element) {
        ReadObject(child, object, isCopy, depth + 1);
      } else {
        Report(LineOf(element), "A text has no place here: \"" + std::string(Trim(child.value())) + "\"");
      }
    }
    return object;
  }

  Object* CopyTemplate(pugi::xml_node element, Object* parent) {
    const Template* original;
    try {
      original =
          &static_cast<Template&>(Resources::Require(element.attribute("path").value(), IsOfType<Template>));
    } catch (const std::exception& mistake) {
      Report(LineOf(element), mistake.what());
      return nullptr;
    }
    if (!original->original) return nullptr;  // someone has destroyed it
    // Templates of templates can grow beyond all bounds in a few lines.
    count += CountObjects(*original->original);
    // Tested before the clone is made, so nothing beyond the bound is built. The count runs over
    // all template copies of this text; plain objects are not in it. In a chain of six templates,
    // each with ten copies of the one before, the last would come to a million.
    if (count > most) {
      Report(LineOf(element), "These are more than " + ToText(most) + " objects");
      return nullptr;
    }
    Object& copy = Object::Clone(*original->original, parent);
    // Paths and elements find the copy by the original's name, unless a name attribute changes it
    // in FillObject.
    copy.name = original->original->name;
    // FillObject runs after this, so a layer attribute on the template element wins over the
    // parent's layer.
    if (parent) MoveLayer(copy, copy.layer, parent->layer);
    return &copy;
  }

  // An attribute without a field is a mistake, but for the one that `other` names.
  void Fill(const Fields& fields, pugi::xml_node element, const FieldSource& source, std::string_view other) {
    for (pugi::xml_attribute attribute : element.attributes()) {
      const Field* field = fields.Find(attribute.name());
      // Only a template passes "path" as this name; on an object or a component it is reported
      // like any unknown field.
      if (!field && attribute.name() == other) continue;
      // Each attribute has its own try, so one bad value does not keep the others from being read.
      try {
        if (!field) throw std::runtime_error("There is no such field");
        field->kind->read(*field, attribute.value(), source);
      } catch (const std::exception& mistake) {
        // A skipped component may be of the kind that is missed.
        const Object* target = skipped.empty() ? nullptr : source.FindObject(attribute.value());
        // The value is followed once more as a path. If it leads to an object that carries a
        // skipped component, the failure is let pass.
        if (target && std::ranges::find(skipped, target, &Skipped::object) != skipped.end()) continue;
        Report(LineOf(attribute),
               std::string(element.name()) + "." + attribute.name() + ": " + mistake.what());
      }
    }
  }

  void FillObject(Object& object, pugi::xml_node element) {
    // Read into a separate copy, so that the layer can be checked before the object gets it.
    Attributes said(object);
    Fill(said.Describe(), element, Source(object, tops),
         element.name() == std::string_view("template") ? "path" : "");
    object.name = said.name;
    object.tag = said.tag;
    // Outside the range the object keeps the layer it had.
    if (said.layer < 0 || said.layer > 31) {
      Report(LineOf(element), "Layers run from 0 to 31");
    } else if (said.layer != object.layer) {
      // The old layer goes in by value: MoveLayer overwrites this very member first and still
      // compares the children with the old number.
      MoveLayer(object, object.layer, said.layer);
    }
    object.SetActive(said.active);
    object.SetLocalPosition(said.position);
    // Unlike the other values, which are written back even if the element does not name them, the
    // rotation is touched only when it is given.
    if (element.attribute("rotation")) object.SetLocalAngles(said.rotation);
    object.SetLocalScale(said.scale);
  }

  void ReadComponent(Object& object, pugi::xml_node element, bool changing) {
    const ComponentType* type = FindComponentType(element.name());
    if (!type) {
      // Set by SkipUnknownComponents. The component is then kept for FollowReferences instead of
      // being reported.
      if (*fieldsOfUnknownComponents) {
        skipped.push_back({&object, element});
      } else {
        Report(LineOf(element), "There is no component <" + std::string(element.name()) + ">");
      }
      return;
    }
    Component* component = nullptr;
    // In a copy the element changes the component of its type that is already there, the last one
    // if there are several. Elsewhere each element adds a component, so two of one type give two.
    if (changing)
      for (Component* held : object.Components())
        if (&held->Type() == type) component = held;
    if (!component) component = &object.Add(*type);
    components.push_back({component, element});
  }

  void FillComponent(Component& component, pugi::xml_node element) {
    Fields fields;
    component.Describe(fields);
    bool enabled = component.IsEnabled();
    // A component need not describe "enabled" itself. The attribute lands in the local variable
    // and is applied only after the other fields are filled.
    if (!fields.Find("enabled")) fields("enabled", enabled);
    Fill(fields, element, Source(component.object, tops), "");
    component.SetEnabled(enabled);
    for (pugi::xml_node child : element)
      Report(LineOf(child), "A component has fields only, no elements inside");
  }

  void FollowReferences(const Object& object, pugi::xml_node element) {
    for (const std::string& field : **fieldsOfUnknownComponents) {
      pugi::xml_attribute attribute = element.attribute(field.c_str());
      // "okButton=Row/Ok; stars=A,B" is cut into two parts, and what follows each "=" gives the
      // paths Row/Ok, A and B. In a plain "Row" the search for "=" yields npos, which plus 1 wraps
      // to 0, so the whole part is the path.
      for (const std::string& part : Split(attribute.value(), ";", true))
        for (const std::string& path : Split(part.substr(part.find('=') + 1), ",", true))
          if (!Source(object, tops).FindObject(Trim(path)))
            Report(LineOf(attribute), std::string(element.name()) + "." + field + ": There is no object \"" +
                                          std::string(Trim(path)) + "\"");
    }
  }

  std::string_view text;
  std::string buffer;
  // Only a reference: the caller's string has to outlive the reader.
  const std::string& file;
  std::vector<Object*> tops;
  std::vector<Waiting> components;
  std::vector<Skipped> skipped;
  int count = 0;
};

}  // namespace

std::vector<Object*> ReadObjects(std::string_view text, const std::string& file) {
  return ObjectReader(text, file).Read();
}

void SkipUnknownComponents(std::vector<std::string> referringFields) {
  *fieldsOfUnknownComponents = std::move(referringFields);
}

}  // namespace Engine
