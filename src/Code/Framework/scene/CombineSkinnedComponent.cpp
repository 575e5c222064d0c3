/*
 * Gathers the meshes of several parts in one renderer on the skeleton and, if asked, gives them
 * one material. For that, Arrange lays out an area for each part, Join paints the textures of each
 * slot into those areas, and ShareMaterial moves the texture coordinates to match. All slots share
 * one layout, so one set of coordinates serves them all. What is created on the way is recorded in
 * made, which Dispose empties.
 */
#include "Code/Framework/scene/CombineSkinnedComponent.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Object.h"

namespace Frame {

using namespace Engine;

namespace {

struct Slot {
  const char* name;
  Color ofNone;  // what a part without such a texture has in its place
};
// The first entry must stay the main texture, because Arrange takes the size of each area from it.
constexpr Slot slots[] = {
    {"mainTexture", {1, 1, 1, 1}}, {"_MetallicGlossMap", {0, 0, 0, 1}}, {"_BumpMap", {0.5f, 0.5f, 1, 1}}};

Texture* TextureOf(const Material* material, const Slot& slot) {
  return material ? material->values.textures.Get(slot.name).Get() : nullptr;
}

// Pictures side by side in rows, every one `shrink` times smaller than it is. Gives the height that takes.
int32_t Arrange(const std::vector<Ref<Material>>& materials, int32_t shrink, std::vector<Rect>& areas) {
  int32_t x = 0, y = 0, rowHeight = 0;
  areas.clear();
  for (const Ref<Material>& material : materials) {
    const Texture* texture = TextureOf(material, slots[0]);
    // A part without a main texture still gets one pixel, so areas and materials keep the same
    // indices.
    int32_t width = texture ? std::max(texture->width / shrink, 1) : 1;
    int32_t height = texture ? std::max(texture->height / shrink, 1) : 1;
    // A picture that no longer fits starts a new row below the tallest of the last one. With three
    // of 1024 by 1024, the third would end at 3072, so it goes to x 0, y 1024.
    if (x + width > CombineSkinnedComponent::COMBINE_TEXTURE_MAX) {
      x = 0;
      y += std::exchange(rowHeight, 0);
    }
    areas.push_back({static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                     static_cast<float>(height)});
    x += width;
    rowHeight = std::max(rowHeight, height);
  }
  return y + rowHeight;
}

// The parts' textures of one slot in one picture, each filling its area.
Texture& Join(const std::vector<Ref<Material>>& materials, const Slot& slot, const std::vector<Rect>& areas,
              int32_t wholeHeight) {
  Image picture(CombineSkinnedComponent::COMBINE_TEXTURE_MAX, wholeHeight);
  for (size_t i = 0; i < areas.size(); i++) {
    const Texture* texture = TextureOf(materials[i], slot);
    auto left = static_cast<int32_t>(areas[i].x), top = static_cast<int32_t>(areas[i].y);
    auto width = static_cast<int32_t>(areas[i].width), height = static_cast<int32_t>(areas[i].height);
    // Each pixel of the area takes the nearest lower one of the texture, so sizes may differ: 1024
    // pixels on an area 512 wide give every second one.
    for (int32_t y = 0; y < height; y++)
      for (int32_t x = 0; x < width; x++)
        picture.Set(left + x, top + y,
                    texture ? texture->Pixels().At(x * texture->width / width, y * texture->height / height)
                            : slot.ofNone);
  }
  return Texture::Create("Hero", std::move(picture));
}

}  // namespace

SkinnedMeshRenderer& CombineSkinnedComponent::CombineObject(Object& skeleton,
                                                            std::span<SkinnedMeshRenderer* const> parts) {
  // Ends what an earlier call made, so one instance serves one combined body at a time.
  Dispose();
  SkinnedMeshRenderer& body = skeleton.GetOrAdd<SkinnedMeshRenderer>();
  body.Clear();
  for (const SkinnedMeshRenderer* part : parts)
    if (part) body.Adopt(*part, skeleton);
  if (combine) ShareMaterial(body);
  return body;
}

void CombineSkinnedComponent::ShareMaterial(SkinnedMeshRenderer& body) {
  const std::vector<Ref<Material>> materials = body.sharedMaterials;
  std::vector<Rect> areas;
  // Halves all pictures until the rows fit. Five of 2048 by 1024 need a height of 5120; at half
  // size two share a row, and three rows need 1536.
  int32_t shrink = 1, height;
  while ((height = Arrange(materials, shrink, areas)) > COMBINE_TEXTURE_MAX) shrink *= 2;

  const Material* original = Resources::Load<Material>(MaterialPath);
  // A copy is changed and later destroyed, never the loaded material itself.
  Material& material = original ? Material::Copy(*original) : Material::Create("Lit");
  material.queue = static_cast<int32_t>(RenderQueue::AlphaTest);
  made.emplace_back(&material);
  for (const Slot& slot : slots) {
    auto hasOne = [&](const Ref<Material>& part) { return TextureOf(part, slot) != nullptr; };
    // When no part has a texture for this slot, the material keeps what it came with.
    if (std::ranges::none_of(materials, hasOne)) continue;
    Texture& joined = Join(materials, slot, areas, height);
    material.values.textures.Set(slot.name, &joined);
    made.emplace_back(&joined);
  }

  for (size_t i = 0; i < areas.size(); i++) {
    body.sharedMaterials[i] = &material;
    if (!body.meshes[i]) continue;
    // The coordinates are changed in a new mesh, so the part's own mesh stays as it was.
    Mesh& mesh = Mesh::Create(body.meshes[i]->name);
    mesh.vertices = body.meshes[i]->vertices;
    mesh.triangles = body.meshes[i]->triangles;
    mesh.normals = body.meshes[i]->normals;
    mesh.bones = body.meshes[i]->bones;
    mesh.boneOfVertex = body.meshes[i]->boneOfVertex;
    const Rect& area = areas[i];
    for (Vertex& vertex : mesh.vertices) {
      // Pixels are counted from the top, places on a texture from the bottom.
      vertex.texture.x = (area.x + vertex.texture.x * area.width) / COMBINE_TEXTURE_MAX;
      // Both coordinates must lie from 0 to 1, or they reach into a neighbour's area. For an area
      // at y 1024, 512 high, in a whole of 1536, 0 becomes 0 and 1 becomes a third.
      vertex.texture.y = 1 - (area.y + (1 - vertex.texture.y) * area.height) / static_cast<float>(height);
    }
    made.emplace_back(&mesh);
    body.meshes[i] = &mesh;
  }
}

void CombineSkinnedComponent::Dispose() {
  // The list is emptied before anything is destroyed, so a second call, such as the destructor's,
  // finds nothing left to do.
  for (const Ref<Asset>& asset : std::exchange(made, {})) DestroyAsset(asset);
}

}  // namespace Frame
