#include "engine/draw/Look.h"

#include <string_view>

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
    number = (number ^ std::hash<std::string_view>()(text)) * 0x9E3779B97F4A7C15;
  }
  template <class... Values>
  void AddValues(const Values&... values) {
    (AddBytes(&values, sizeof values), ...);
  }

  void Add(const Texture* texture) {
    AddValues(texture ? texture->InstanceId() : 0);
    if (texture) AddValues(texture->smooth, texture->repeats, texture->HasChanged() ? Time().frame : 0);
  }
  void Add(const PropertyBlock& values) {
    for (const auto& [name, value] : values.vectors) AddValues(value);
    for (const auto& [name, value] : values.floats) AddValues(value);
    for (const auto& [name, value] : values.textures) Add(value.Get());
  }
  void Add(const Material& material) {
    const Shader& shader = Shader::Find(material.shader);
    AddValues(shader.InstanceId());
    if (shader.surface.find("time") != std::string::npos) AddValues(Time().now);
    Add(material.values);
  }
  void Add(const Mesh& mesh) {
    AddValues(mesh.InstanceId(), mesh.Version());
    // Small ones are written anew for each picture, whether somebody says that they changed or not.
    if (mesh.vertices.size() < 1024) AddBytes(mesh.vertices.data(), mesh.vertices.size() * sizeof(Vertex));
  }
  void Add(const DrawItem& item) {
    if (item.mesh) Add(*item.mesh);
    if (item.material) Add(*item.material);
    if (item.values) Add(*item.values);
    Add(item.texture);
    Add(item.lightMap);
    AddValues(item.toWorld, item.tint, item.layer, item.queue, item.sortingLayer, item.order, item.part,
              item.castsShadow, item.receivesShadow, item.lightMapArea);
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

}  // namespace

uint64_t LookOfScene(const std::vector<DrawItem>& items) {
  Look look;
  const Device& device = TheDevice();
  look.AddValues(device.screenWidth, device.screenHeight, device.antiAliasing, device.shadowResolution);
  const Lighting& light = SceneLighting();
  look.AddValues(light.ambient, light.sun, light.sunDirection);
  for (const Camera* camera : Camera::All()) look.Add(*camera);
  for (const DrawItem& item : items) look.Add(item);
  return look.number;
}

}  // namespace Engine
