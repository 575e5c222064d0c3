/*
 * Boils cameras and draw items down to hashes, so that two frames can be compared without drawing
 * them. LookOfScene starts each camera from the values of device and light, then gives each item a
 * number for its shape and one for its surface. AddDrawnTextures afterwards folds what texture
 * cameras see into the items that show those textures. The total comes last, over the finished
 * lists.
 */
#include "engine/draw/Look.h"

#include <string_view>
#include <unordered_map>

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

class Look {
 public:
  uint64_t number = 0;

  void AddBytes(const void* bytes, size_t size) {
    std::string_view text(static_cast<const char*>(bytes), size);
    // The multiplication after each step makes the order count: the same values added the other
    // way round generally give another number.
    number = (number ^ std::hash<std::string_view>()(text)) * 0x9E3779B97F4A7C15;
  }
  // Hashes values as they lie in memory, so pass plain ones without padding; a pointer would count
  // by its address, not by what it points to.
  template <class... Values>
  void AddValues(const Values&... values) {
    (AddBytes(&values, sizeof values), ...);
  }

  void Add(const Texture* texture) {
    AddValues(texture ? texture->InstanceId() : 0);
    // A texture that reports a change brings in the frame's number, which differs from frame to
    // frame; an unchanged one adds a steady 0.
    if (texture) AddValues(texture->smooth, texture->repeats, texture->HasChanged() ? Time().frame : 0);
  }
  void Add(const PropertyBlock& values, bool texturesGrow = false) {
    for (const auto& [name, value] : values.vectors) AddValues(value);
    for (const auto& [name, value] : values.floats) AddValues(value);
    for (const auto& [name, value] : values.textures)
      texturesGrow ? AddValues(value ? value->InstanceId() : 0) : Add(value.Get());
  }
  void Add(const Material& material) {
    const Shader& shader = Shader::Find(material.shader);
    AddValues(shader.InstanceId());
    // A shader whose text mentions time may look different at any moment, so the clock goes in and
    // moves the number along.
    if (shader.surface.find("time") != std::string::npos) AddValues(Time().now);
    Add(shader.values);
    // New pieces of such textures lie where nobody has looked yet.
    Add(material.values, material.HasKeyword("GROWING"));
  }
  void Add(const Mesh& mesh) {
    AddValues(mesh.InstanceId(), mesh.Version());
    // Small ones are written anew for each picture, whether somebody says that they changed or not.
    if (mesh.vertices.size() < 1024) AddBytes(mesh.vertices.data(), mesh.vertices.size() * sizeof(Vertex));
  }
  void Add(const DrawItem& item) {
    if (item.material) Add(*item.material);
    if (item.values) Add(*item.values);
    Add(item.texture);
    Add(item.lightMap);
    AddValues(item.tint, item.layer, item.queue, item.sortingLayer, item.order, item.castsShadow,
              item.receivesShadow, item.lightMapArea);
    AddBytes(item.clips.data(), item.clips.size_bytes());
  }
  void Add(const Camera& camera) {
    AddValues(camera.View(), camera.Projection(), camera.viewport, camera.clear, camera.background,
              camera.cullingMask, camera.isInterface);
    Add(camera.target.Get());
    for (const Material* pass : camera.passes)
      if (pass) Add(*pass);
  }
};

// Pictures that cameras draw have the look of what those cameras see.
void AddDrawnTextures(SceneLook& scene, const std::vector<DrawItem>& items,
                      const std::vector<Camera*>& cameras) {
  std::unordered_map<const Texture*, uint64_t> drawn;
  for (size_t i = 0; i < cameras.size(); i++) {
    if (!cameras[i]->target) continue;
    // Goes on from the camera's own number, so that its settings count as well as the items on
    // layers it sees. Cameras without a target keep the number of their settings alone.
    Look look{scene.cameras[i]};
    for (size_t k = 0; k < items.size(); k++)
      if (cameras[i]->Sees(items[k].layer)) look.AddValues(scene.items[k].Whole());
    drawn[cameras[i]->target.Get()] = scene.cameras[i] = look.number;
  }
  if (drawn.empty()) return;
  for (size_t k = 0; k < items.size(); k++) {
    // Starts from the number the item already has, so one that shows none of the drawn textures
    // keeps it.
    Look look{scene.items[k].surface};
    auto add = [&](const Texture* texture) {
      if (auto found = drawn.find(texture); found != drawn.end()) look.AddValues(found->second);
    };
    auto addAll = [&](const PropertyBlock& block) {
      for (const auto& [name, texture] : block.textures) add(texture);
    };
    add(items[k].texture);
    if (items[k].values) addAll(*items[k].values);
    if (items[k].material) addAll(items[k].material->values);
    scene.items[k].surface = look.number;
  }
}

}  // namespace

SceneLook LookOfScene(const std::vector<DrawItem>& items) {
  SceneLook scene;
  Look common;
  const Device& device = TheDevice();
  common.AddValues(device.screenWidth, device.screenHeight, device.antiAliasing, device.shadowResolution);
  const Lighting& light = SceneLighting();
  common.AddValues(light.ambient, light.sun, light.sunDirection);
  const std::vector<Camera*> cameras = Camera::All();
  for (const Camera* camera : cameras) {
    Look look = common;
    look.Add(*camera);
    scene.cameras.push_back(look.number);
  }
  for (const DrawItem& item : items) {
    Look shape, surface;
    if (item.mesh) shape.Add(*item.mesh);
    shape.AddValues(item.toWorld, item.part);
    surface.Add(item);
    scene.items.push_back({shape.number, surface.number});
  }
  // Has to come before the total, since it rewrites numbers in both lists.
  AddDrawnTextures(scene, items, cameras);
  Look all;
  all.AddBytes(scene.cameras.data(), scene.cameras.size() * sizeof(uint64_t));
  all.AddBytes(scene.items.data(), scene.items.size() * sizeof(ItemLook));
  scene.number = all.number;
  return scene;
}

}  // namespace Engine
