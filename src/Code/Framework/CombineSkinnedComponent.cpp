/*
 * Moves the skinned parts of a figure into one renderer on its skeleton and, where `combine` is
 * set, lets them share one material. For that the parts' textures are laid out in rows and painted
 * into one picture, and copies of the meshes get texture places that point into it. The shared
 * texture, the material and the meshes made here are listed in `made`, which Dispose empties
 * before each new combination.
 */
#include "Code/Framework/CombineSkinnedComponent.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Object.h"

namespace Frame {

using namespace Engine;

namespace {

// Gives white where there is no material or texture, so that every material still gets an area and
// the indices of both lists agree.
Texture& TextureOf(const Material* material) {
  Ref<Texture> texture = material ? material->values.textures.Get("mainTexture") : nullptr;
  return texture ? *texture : Texture::White();
}

// Pictures side by side in rows, every one `shrink` times smaller than it is. Gives the height that takes.
int32_t Arrange(const std::vector<Texture*>& textures, int32_t shrink, std::vector<Rect>& areas) {
  int32_t x = 0, y = 0, rowHeight = 0;
  areas.clear();
  for (const Texture* texture : textures) {
    int32_t width = std::max(texture->width / shrink, 1), height = std::max(texture->height / shrink, 1);
    // Were the limit 1024, pictures 512, 512 and 256 wide would lie at x 0, 512 and, one row
    // lower, 0.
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

}  // namespace

SkinnedMeshRenderer& CombineSkinnedComponent::CombineObject(Object& skeleton,
                                                            std::span<SkinnedMeshRenderer* const> parts) {
  Dispose();
  SkinnedMeshRenderer& body = skeleton.GetOrAdd<SkinnedMeshRenderer>();
  body.Clear();
  for (const SkinnedMeshRenderer* part : parts)
    if (part) body.Adopt(*part, skeleton);
  if (combine) ShareMaterial(body);
  return body;
}

void CombineSkinnedComponent::ShareMaterial(SkinnedMeshRenderer& body) {
  std::vector<Texture*> textures;
  for (const Ref<Material>& material : body.sharedMaterials) textures.push_back(&TextureOf(material));
  std::vector<Rect> areas;
  // Each doubling halves the pictures both ways, and narrower ones also fit more to a row.
  int32_t shrink = 1, height;
  while ((height = Arrange(textures, shrink, areas)) > COMBINE_TEXTURE_MAX) shrink *= 2;

  Image picture(COMBINE_TEXTURE_MAX, height);
  for (size_t i = 0; i < areas.size(); i++) {
    const Image& from = textures[i]->Pixels();
    auto left = static_cast<int32_t>(areas[i].x), top = static_cast<int32_t>(areas[i].y);
    // Takes one pixel of every `shrink` each way, without blending: at 2, a row of 5 gives pixels
    // 0 and 2.
    for (int32_t y = 0; y < static_cast<int32_t>(areas[i].height); y++)
      for (int32_t x = 0; x < static_cast<int32_t>(areas[i].width); x++)
        picture.Set(left + x, top + y, from.At(x * shrink, y * shrink));
  }
  Texture& shared = Texture::Create("Hero", std::move(picture));
  const Material* original = Resources::Load<Material>(MaterialPath);
  // A copy, because the loaded material would otherwise get this figure's texture.
  Material& material = original ? Material::Copy(*original) : Material::Create("Lit");
  material.values.textures.Set("mainTexture", &shared);
  made = {&shared, &material};

  for (size_t i = 0; i < areas.size(); i++) {
    body.sharedMaterials[i] = &material;
    if (!body.meshes[i]) continue;
    // The part's own mesh must keep its texture places, so only this copy is changed.
    Mesh& mesh = Mesh::Create(body.meshes[i]->name);
    mesh.vertices = body.meshes[i]->vertices;
    mesh.triangles = body.meshes[i]->triangles;
    mesh.normals = body.meshes[i]->normals;
    mesh.bones = body.meshes[i]->bones;
    mesh.boneOfVertex = body.meshes[i]->boneOfVertex;
    const Rect& area = areas[i];
    for (Vertex& vertex : mesh.vertices) {
      // Pixels are counted from the top, places on a texture from the bottom.
      vertex.texture.x = (area.x + vertex.texture.x * area.width) / static_cast<float>(shared.width);
      // For an area at y 0 and 512 high in a picture of 1024, 1 stays 1 and 0 becomes 0.5: the
      // upper half.
      vertex.texture.y =
          1 - (area.y + (1 - vertex.texture.y) * area.height) / static_cast<float>(shared.height);
    }
    made.emplace_back(&mesh);
    body.meshes[i] = &mesh;
  }
}

void CombineSkinnedComponent::Dispose() {
  // The list is emptied first, so a second call finds nothing to destroy.
  for (const Ref<Asset>& asset : std::exchange(made, {})) DestroyAsset(asset);
}

}  // namespace Frame
