/*
 * Turns lists of things into OpenGL calls, for each camera and for the passes laid over its
 * picture. Begin makes one Shot for each camera; LookThrough then binds the target and sets
 * viewport, scissor and `view`, on which the later steps rely. DrawItems gathers its items into
 * batches, sends their vertices and triangles to two shared buffers and draws batch by batch, with
 * programs that are made on first use and kept by shader and variant. What is bound, `isQuick`,
 * `toShadow` and the use of depths stay set between calls, so the order of the steps matters.
 */
#include "engine/draw/ShotPainter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <cstddef>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Clock.h"
#include "engine/base/DriverMemory.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Material.h"
#include "engine/draw/SharedCalls.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

// The clip's area reaches from -1 to 1.
Matrix ToUnitClip(const Clip& clip) {
  // The lower bound keeps a clip without size from dividing by zero. With centre 10 and size 4
  // across, half is 2, so a point at 12 lands on 12 / 2 - 10 / 2 = 1, the right edge.
  Vector2 half = glm::max(clip.size / 2.0f, Vector2(1e-6f));
  Matrix scale(1);
  scale[0][0] = 1 / half.x;
  scale[1][1] = 1 / half.y;
  scale[3] = Vector4(-clip.center / half, 0, 1);
  return scale * clip.toClip;
}

void SetAttribute(VertexAttribute attribute, int size, size_t stride, size_t offset) {
  // The offset counts from the start of the buffer that is bound to GL_ARRAY_BUFFER at this
  // moment, so that buffer has to be bound first. A stride of 0 means that the values lie tightly
  // packed.
  glEnableVertexAttribArray(attribute);
  glVertexAttribPointer(attribute, size, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
}

void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

// Neighbouring viewports meet without a gap: both round the same edge.
PixelArea AreaOf(const Camera& camera, const RenderTexture& target) {
  // Edges are rounded, not sizes. On a target 101 pixels wide a left half ends at 50.5, rounded to
  // 51, and the right half starts at that same 51.
  auto edge = [](float share, int32_t whole) { return static_cast<int32_t>(std::lround(share * whole)); };
  const Rect& viewport = camera.viewport;
  return {edge(viewport.x, target.width), edge(viewport.y, target.height),
          edge(viewport.Right(), target.width), edge(viewport.Top(), target.height)};
}

void LimitTo(const PixelArea& area) {
  glEnable(GL_SCISSOR_TEST);
  // OpenGL wants a width and a height here, not the far corner. The scissor also limits glClear,
  // which is how the clearing methods keep to a part of the target.
  glScissor(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
}

bool HideAnything(std::span<const DrawItem* const> items) {
  // Remembers the material of the item before, so that the shader is looked up only where the
  // material changes.
  const Material* last = nullptr;
  return std::ranges::any_of(items, [&](const DrawItem* item) {
    const Material* material = item->material;
    return std::exchange(last, material) != material && material &&
           Shader::Find(material->shader).writesDepth;
  });
}

}  // namespace

ShotPainter::ShotPainter(ChipMemory& held, ChipFrames& drawnInto) : memory(held), frames(drawnInto) {
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &triangleBuffer);
  // This constant counts only while the attribute's array is off, which is why DrawBatch switches
  // the array off again after each batch.
  glVertexAttrib3f(NormalPart, 0, 1, 0);  // of meshes that have none
  // The trial is drawn only on a processor. It has to come after the buffers are made, since it
  // draws through them.
  batches.mayTint = memory.IsProcessor() && TintsRightly();
}

bool ShotPainter::TintsRightly() {
  constexpr int32_t side = 8;
  constexpr Color tint{0.2f, 0.8f, 0.4f, 1};
  DrawItem item;
  item.mesh = &Mesh::Quad();
  item.tint = tint;
  const DrawItem* const one[] = {&item};
  Ref<RenderTexture> probe = &RenderTexture::Create("Probe", side, side);
  // Tinting is switched on for the trial so that the way under test is taken; the constructor then
  // stores the verdict over it. `isQuick` and `view` keep the trial's values until they are set
  // for a picture.
  isQuick = batches.mayTint = true;
  view = {Vector2(side)};
  frames.DrawWithoutDepth(*probe);
  glViewport(0, 0, side, side);
  // The quad is one unit large, so at twice its size it fills the clip space from -1 to 1.
  DrawItems(glm::scale(Matrix(1), Vector3(2)), one);
  const Image drawn = frames.Read(*probe);
  DestroyAsset(probe);
  // The middle pixel is number 4 * 8 + 4 = 36, at byte 144. Its colour should be near 51, 204 and
  // 102; a difference below 3 in each passes, and alpha is not compared.
  const uint8_t* pixel = &drawn.pixels[4 * (side / 2 * side + side / 2)];
  const float wanted[] = {tint.r, tint.g, tint.b};
  return std::ranges::equal(std::span(pixel, 3), wanted,
                            [](uint8_t a, float b) { return std::abs(a - b * 255) < 3; });
}

ShotPainter::~ShotPainter() {
  for (const GLuint* buffer : {&vertexBuffer, &triangleBuffer}) glDeleteBuffers(1, buffer);
  for (const auto& [key, program] : programs) program.Delete();
}

bool ShotPainter::Rehearse(const std::vector<DrawItem>& items, RenderTexture& screen) {
  const Material* last = nullptr;
  for (const DrawItem& item : items) {
    if (!item.material || std::exchange(last, item.material) == item.material) continue;
    const Shader& shader = Shader::Find(item.material->shader);
    // The insertion comes last in the condition, so a shader is noted only when it is about to be
    // drawn here. The next call passes over it and gets to the next one.
    if (shader.surface.empty() || shader.lit || !rehearsed.insert(shader.InstanceId()).second) continue;
    isQuick = memory.IsProcessor();
    frames.DrawInto(&screen);
    DrawUnseen(item);
    return false;
  }
  RehearsePages(items, screen);
  return true;
}

// They come later, with lists that are clipped and buttons that are grey. No picture has to wait for these.
void ShotPainter::RehearsePages(const std::vector<DrawItem>& items, RenderTexture& screen) {
  // At 0 the clipped variant is still due, at 1 the grey one, and at 2 both are done. While no
  // fitting item turns up the count stays as it is, and a later call looks again.
  if (rehearsedForPages == 2) return;
  const auto plain = std::ranges::find_if(items, [](const DrawItem& item) {
    const Shader* shader = item.material ? &Shader::Find(item.material->shader) : nullptr;
    return item.texture && item.clips.empty() && shader && shader->surface.empty() && !shader->lit &&
           shader->blend == Shader::Blend::Normal;
  });
  if (plain == items.end()) return;
  const Clip clip{.size = {1, 1}};
  PropertyBlock grey;
  grey.floats["grey"] = 1;
  // A copy, so that the caller's item keeps its own clips and values. It points at `clip` and
  // `grey`, which have to live until DrawUnseen is through.
  DrawItem item = *plain;
  if (rehearsedForPages++ == 0) {
    item.clips = {&clip, 1};
  } else {
    item.values = &grey;
  }
  isQuick = memory.IsProcessor();
  frames.DrawWithoutDepth(screen);
  DrawUnseen(item);
}

void ShotPainter::DrawUnseen(const DrawItem& item) {
  // An empty scissor lets no pixel through, yet DrawBatch still makes the program and the draw
  // call. Going past DrawBatches keeps this out of `drawCalls` and leaves the choice of frame
  // alone.
  LimitTo({});
  const DrawItem* const one[] = {&item};
  batches.Gather(one);
  SendGathered();
  for (const Batch& batch : batches.All()) DrawBatch(batch, Matrix(1));
}

// The shots hold bare pointers to cameras, targets and items, so they are good only as long as
// these live and stay in place.
std::vector<Shot> ShotPainter::Begin(const std::vector<DrawItem>& items, RenderTexture& screen,
                                     bool quickly) {
  isQuick = quickly;
  memory.DropWhatIsGone();
  // A program whose shader is gone is deleted by hand before its entry leaves the map, as the
  // destructor does for those that remain.
  std::erase_if(programs, [](const auto& entry) {
    if (entry.second.shader) return false;
    entry.second.Delete();
    return true;
  });
  drawCalls = 0;
  frames.SetTopFirst(screen, isQuick);
  std::vector<Shot> shots;
  for (const Camera* camera : Camera::All()) {
    Shot& shot = shots.emplace_back();
    shot.camera = camera;
    shot.target = camera->target ? camera->target.Get() : &screen;
    shot.view = AreaOf(*camera, *shot.target);
    shot.toPicture = camera->Projection() * camera->View();
    if (isQuick && shot.target == &screen) {
      // Drawn quickly, the screen has its first row at the top, so the view is measured from the
      // other end. On a screen 100 high, a view from 0 to 30 becomes one from 70 to 100, and the
      // matrix below turns its content over to match.
      shot.view = {shot.view.left, screen.height - shot.view.top, shot.view.right,
                   screen.height - shot.view.bottom};
      shot.toPicture = glm::scale(Matrix(1), Vector3(1, -1, 1)) * shot.toPicture;
    }
    shot.items = SortDrawItems(items, *camera);
    // A camera that clears nothing may meet depths that were drawn before it, so it counts as
    // having them even if none of its own shaders writes any.
    shot.hasDepths = camera->clear == Camera::Clear::Nothing || HideAnything(shot.items);
    if (memory.CanShadow()) shot.shadows = FindShadowView(*camera, shot.items);
  }
  if (shadowMap.IsThere() &&
      std::ranges::none_of(shots, [](const Shot& shot) { return shot.shadows.has_value(); }))
    shadowMap.Drop();
  return shots;
}

void ShotPainter::Clear(RenderTexture& target, const PixelArea& area) {
  frames.DrawInto(&target);
  LimitTo(area);
  // glClear obeys the depth mask, and DrawBatch leaves that off after a shader that writes no
  // depth. Without this line the old depths would stay.
  glDepthMask(GL_TRUE);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void ShotPainter::DrawShot(const Shot& shot) {
  // LookThrough comes first because clearing and drawing use the frame and scissor that it sets.
  // The passes come last, since they work on the finished picture.
  if (!LookThrough(shot, *shot.target, AreaOf(*shot.target))) return;
  ClearView(*shot.camera);
  DrawItems(shot.toPicture, shot.items);
  DrawPasses(shot);
}

void ShotPainter::DrawPasses(const Shot& shot) {
  for (const Material* pass : shot.camera->passes)
    if (pass) DrawPass(*pass, *shot.target, shot.view);
}

bool ShotPainter::LookThrough(const Shot& shot, RenderTexture& target, const PixelArea& area) {
  const PixelArea& seen = shot.view;
  if (!seen.Meets(area)) return false;
  // Has to come before the target is bound, because the shadow map is drawn somewhere else. It
  // also settles `toShadow`, by which UseProgram chooses the variant.
  DrawShadows(shot);
  drawnOn = &target;
  hasDepths = shot.hasDepths;
  // Drawn quickly, a shot in which nothing can be hidden starts without depths, and ChooseFrame
  // may change that between batches. Otherwise the depths stay in use.
  usesDepths = hasDepths || !isQuick;
  usesDepths ? frames.DrawInto(&target) : frames.DrawWithoutDepth(target);
  const Vector2 start(seen.left, seen.bottom), size = Vector2(seen.right, seen.top) - start;
  const PixelArea part = seen.Within(area);
  // The corners of the part are given in the view's clip space. In a view 200 pixels wide, a part
  // that begins 50 pixels in starts at 50 / 200 * 2 - 1 = -0.5.
  view = {size, (Vector2(part.left, part.bottom) - start) / size * 2.0f - 1.0f,
          (Vector2(part.right, part.top) - start) / size * 2.0f - 1.0f};
  // The viewport spans the whole view even when only a part is drawn, so things keep their places.
  // The cutting is left to the scissor.
  glViewport(seen.left, seen.bottom, seen.right - seen.left, seen.top - seen.bottom);
  LimitTo(part);
  turnToEye = glm::mat3(shot.camera->View());
  // glm keeps columns, so this negates the third row of the matrix: the eye's z axis is turned
  // round, while x and y stay.
  for (int i = 0; i < 3; i++) turnToEye[i].z *= -1;
  return true;
}

void ShotPainter::LookDown(RenderTexture& target, Vector2Int corner, Vector2Int size, const PixelArea& part,
                           const Color& background) {
  frames.DropDepth(target);
  frames.DrawInto(&target);
  // Without a target here DrawBatches does not call ChooseFrame, and the frame stays the one bound
  // above.
  drawnOn = nullptr;
  view = {Vector2(size)};
  glViewport(corner.x, corner.y, size.x, size.y);
  LimitTo(part);
  glClearColor(background.r, background.g, background.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

void ShotPainter::ClearView(const Camera& camera) {
  if (camera.clear == Camera::Clear::Nothing) return;
  const Color& color = camera.background;
  // Multiplied by alpha like the other colours: (1, 0.5, 0) at alpha 0.5 is stored as (0.5, 0.25,
  // 0, 0.5).
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glDepthMask(GL_TRUE);
  // Depths are cleared even when the colours are to stay. Where the frame has no depths, OpenGL
  // ignores that bit.
  glClear(GL_DEPTH_BUFFER_BIT | (camera.clear == Camera::Clear::Color ? GL_COLOR_BUFFER_BIT : 0));
}

// The scissor that was set last still holds, so depths outside it are kept.
void ShotPainter::ClearDepths(RenderTexture& target) {
  frames.DrawInto(&target);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

void ShotPainter::DrawItems(const Matrix& toPicture, std::span<const DrawItem* const> items) {
  const std::vector<const DrawItem*> together = BringTogether(items, toPicture);
  // The quick way reads `view`, so LookThrough or LookDown has to come before. In either case the
  // gathered lists replace those of the call before.
  isQuick ? batches.GatherQuickly(together, toPicture, view) : batches.Gather(together);
  SendGathered();
  DrawBatches(toPicture);
}

void ShotPainter::DrawPass(const Material& material, RenderTexture& target, const PixelArea& area) {
  // A texture cannot be read while it is drawn into, so the pass reads a copy of what is there so
  // far.
  frames.Finish(&target);
  if (!beforePass) beforePass = &RenderTexture::Create("Before a pass", 1, 1);
  memory.Use(MainUnit, beforePass);
  // Copies from the frame bound for reading into the texture that Use has just bound. The call
  // gives the texture the size of the area anew, which is why it could be created with 1 by 1.
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, area.left, area.bottom, area.right - area.left,
                   area.top - area.bottom, 0);
  frames.DrawInto(&target);
  glEnable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  Spread(*beforePass, material);
}

void ShotPainter::Show(const RenderTexture& picture) {
  frames.DrawInto(nullptr);
  // A scissor left from the last shot would otherwise cut the picture.
  glDisable(GL_SCISSOR_TEST);
  glViewport(0, 0, picture.width, picture.height);
  Spread(picture, Material::Shared("Copied"));
}

void ShotPainter::Spread(const Texture& picture, const Material& material) {
  DrawItem item;
  item.mesh = &Mesh::Quad();
  item.material = &material;
  item.texture = &picture;
  const DrawItem* const one[] = {&item};
  batches.Gather(one);
  SendGathered();
  // Matrix(2) puts 2 on the whole diagonal, the last element included. Without the next line w
  // would be 2 as well, and the quad's corner at 0.5 would end up at 0.5 instead of 1.
  Matrix toPicture(2);  // the quad is one unit large, the picture two
  toPicture[3] = {0, 0, 0, 1};
  DrawBatches(toPicture);
}

void ShotPainter::DrawShadows(const Shot& shot) {
  toShadow.reset();  // the map cannot be read while it is drawn
  if (!shot.shadows) return;
  // The map is 1024, 2048 or 4096 wide for a resolution of 0, 1 or 2. Numbers outside that range
  // are clamped, and the quick way stays at 1024.
  const int32_t side = 1024 << (isQuick ? 0 : std::clamp(TheDevice().shadowResolution, 0, 2));
  if (shadowMap.BeginDrawing(side, shot.shadows->look)) {
    std::vector<const DrawItem*> casting;
    std::ranges::copy_if(shot.items, std::back_inserter(casting),
                         [](auto* item) { return CastsShadow(*item); });
    batches.Gather(casting);
    SendGathered();
    // Moves the casters a little away from the light in the map, so that a surface does not throw
    // a shadow on itself.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1, 4);
    // `toMap` yields places from 0 to 1, as a texture is read, while drawing needs -1 to 1. So
    // 0.25 becomes 0.25 * 2 - 1 = -0.5.
    const Matrix toPicture =
        glm::scale(glm::translate(Matrix(1), Vector3(-1)), Vector3(2)) * shot.shadows->toMap;
    for (const Batch& batch : batches.All()) DrawBatch(batch, toPicture);
    glDisable(GL_POLYGON_OFFSET_FILL);
  }
  // Set even if BeginDrawing wanted nothing drawn, as the map is then used as it stands.
  toShadow = shot.shadows->toMap;
}

// Has to run between gathering and drawing, because `first` of a batch without a mesh counts into
// the triangles sent here. glBufferData replaces the whole content, and calls made earlier still
// draw from the old one.
void ShotPainter::SendGathered() {
  auto send = [](GLenum kind, uint32_t buffer, const auto& parts) {
    glBindBuffer(kind, buffer);
    glBufferData(kind, parts.size() * sizeof parts[0], parts.data(), GL_STREAM_DRAW);
  };
  send(GL_ARRAY_BUFFER, vertexBuffer, batches.Vertices());
  send(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer, batches.Triangles());
}

void ShotPainter::DrawBatches(const Matrix& toPicture) {
  const std::vector<Batch>& all = batches.All();
  // A driver that has a thread of its own is waited for with each new mesh. So they go before it has much to do.
  for (const Batch& batch : all)
    if (batch.mesh && isQuick) memory.Use(*batch.mesh);
  for (size_t i = 0; i < all.size(); i++) {
    // Gets the rest of the list, not just this batch, since a change of frame has to pay for
    // itself over the batches that follow.
    if (isQuick && drawnOn) ChooseFrame(std::span(all).subspan(i));
    // Where something turned lies, the driver has no fast way for all that it draws at once.
    if (i > 0 && all[i].state.isTurned != all[i - 1].state.isTurned) ChipFrames::AwaitDriver();
    DrawBatch(all[i], toPicture);
  }
  drawCalls += static_cast<int32_t>(all.size());
}

void ShotPainter::ChooseFrame(std::span<const Batch> next) {
  // A shader that only tests depths needs them only if the shot has some; against an empty depth
  // buffer its test would hide nothing.
  auto needsDepths = [&](const Batch& batch) {
    return batch.state.shader->writesDepth || (batch.state.shader->testsDepth && hasDepths);
  };
  if (needsDepths(next[0])) {
    if (!std::exchange(usesDepths, true)) frames.DrawInto(drawnOn);
    return;
  }
  if (!usesDepths) return;
  float pixels = 0;
  // Adds up the pixels as far as the next batch that needs depths. If they come to too few, the
  // frame stays, because it would soon have to be changed back.
  for (const Batch& batch : next) {
    if (needsDepths(batch)) break;
    pixels += batch.pixels;
  }
  if (pixels < Batches::worthAChange) return;
  usesDepths = false;
  frames.DrawWithoutDepth(*drawnOn);
}

void ShotPainter::DrawBatch(const Batch& batch, const Matrix& toScreen) {
  DRIVER_KEEPS_MEMORY;
  const BatchState& state = batch.state;
  const Shader& shader = *state.shader;
  // The vertices of such a batch are already in the picture's coordinates, so the camera must not
  // be applied again.
  const Matrix toPicture = state.isOnPicture ? Matrix(1) : toScreen;
  const SurfaceProgram& program = UseProgram(batch);
  glUniformMatrix4fv(program.toWorld, 1, GL_FALSE, &batch.toWorld[0][0]);
  glUniformMatrix4fv(program.toPicture, 1, GL_FALSE, &toPicture[0][0]);
  glUniform4fv(program.tint, 1, &batch.tint.r);
  glUniform4fv(program.textureArea, 1, &state.textureArea.x);
  glUniform4fv(program.lightMapArea, 1, &state.lightMapArea.x);
  glUniform1f(program.grey, state.grey);
  glUniform1f(program.highlight, state.highlight);
  glUniform1f(program.cutoff, state.cutoff);
  glUniform1f(program.opacity, shader.blend == Shader::Blend::Add ? 0.0f : 1.0f);
  glUniform1f(program.time, static_cast<float>(Time().now));
  if (shader.lit) SetLight(program, batch.toWorld);
  SetClips(program, state.clips);
  SetOwnValues(program, state);
  memory.Use(MainUnit, state.texture, state.isBare);
  if (state.alphaTexture) memory.Use(AlphaUnit, state.alphaTexture);
  if (state.lightMap) memory.Use(LightMapUnit, state.lightMap);

  const bool isOpaque = shader.blend == Shader::Blend::None || shader.blend == Shader::Blend::Copy;
  // Clips need blending even with an opaque shader, or their soft edges could not fade.
  Switch(GL_BLEND, !isOpaque || !state.clips.empty());
  // With GL_ONE the result is source + picture * (1 - alpha), as fits colours already multiplied:
  // 0.25 at alpha 0.25 over 0.8 gives 0.25 + 0.6 = 0.85. Adding needs alpha 0 for this; a bare
  // picture gets factors of its own below, which add the colour and leave the picture's alpha
  // alone.
  glBlendFunc(shader.blend == Shader::Blend::Multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  if (state.isBare && shader.blend == Shader::Blend::Add)
    glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
  Switch(GL_CULL_FACE, !shader.twoSided);
  glFrontFace(GL_CW);
  // A mirrored mesh shows its triangles the other way round, and so does a picture that stands on its head.
  const bool isMirrored =
      (glm::determinant(glm::mat3(batch.toWorld)) < 0) != (glm::determinant(toPicture) < 0);
  // Only unequal signs count as mirrored, so a mirrored mesh in a picture that is turned over is
  // culled like a plain one.
  glCullFace(isMirrored ? GL_FRONT : GL_BACK);
  // Stays on even for shaders that do not test, because OpenGL writes no depths while the test is
  // off. GL_ALWAYS stands for no test.
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(shader.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(shader.writesDepth);

  if (batch.mesh) {
    const Mesh& mesh = *batch.mesh;
    memory.Use(mesh);
    // A mesh's buffer holds its vertices, then its normals, then its second texture places. With
    // 100 vertices the normals begin at 100 * sizeof(Vertex) and the second places 100 *
    // sizeof(Vector3) after that.
    size_t end = mesh.vertices.size() * sizeof(Vertex);
    if (!mesh.normals.empty()) SetAttribute(NormalPart, 3, 0, end);
    end += mesh.normals.size() * sizeof(Vector3);
    if (!mesh.secondTexture.empty()) SetAttribute(SecondTexturePart, 2, 0, end);
  } else {
    // The batch before may have left a mesh's buffers bound, and the offsets below count from
    // whatever is bound.
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer);
  }
  SetAttribute(PositionPart, 3, sizeof(Vertex), offsetof(Vertex, position));
  SetAttribute(TexturePart, 2, sizeof(Vertex), offsetof(Vertex, texture));
  // A light map lies as the texture does, unless the mesh says more.
  if (state.lightMap && (!batch.mesh || batch.mesh->secondTexture.empty()))
    SetAttribute(SecondTexturePart, 2, sizeof(Vertex), offsetof(Vertex, texture));
  SetAttribute(ColorPart, 4, sizeof(Vertex), offsetof(Vertex, color));
  // A driver that looks for rectangles loses them where it cuts a long list by itself.
  constexpr uint32_t mostCorners = 170 * 6;
  for (uint32_t done = 0; done < batch.count;) {
    // 1020 corners are 170 whole rectangles, so no triangle is cut either: 2500 corners go out as
    // 1020, 1020 and 460. Not drawn quickly, the first round takes them all.
    const uint32_t count = isQuick ? std::min(batch.count - done, mostCorners) : batch.count;
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t{batch.first + done} * sizeof(uint32_t)));
    done += count;
  }
  glDisableVertexAttribArray(NormalPart);
  glDisableVertexAttribArray(SecondTexturePart);
}

const SurfaceProgram& ShotPainter::UseProgram(const Batch& batch) {
  const BatchState& state = batch.state;
  const Shader& shader = *state.shader;
  // The variant is half of the key. A property that changes the program's text but were missing
  // here would let unlike batches share one program.
  SurfaceVariant variant;
  variant.clips = static_cast<int32_t>(state.clips.size());
  variant.alphaTexture = state.alphaTexture != nullptr;
  variant.lightMap = state.lightMap != nullptr;
  variant.cutoff = state.cutoff > 0;
  variant.lit = shader.lit;
  variant.shadowed = shader.lit && state.receivesShadow && toShadow;
  variant.quick = variant.shadowed && isQuick;
  variant.toned = state.grey != 0 || state.highlight != 0;
  variant.fills = shader.blend == Shader::Blend::None;
  variant.bare = state.isBare;
  variant.tinted = state.isBare && batch.isTinted;
  // All shaders without a text of their own share their programs.
  const Shader& owner = shader.surface.empty() ? Shader::Find("Sprite") : shader;
  std::pair key(owner.InstanceId(), variant);
  auto found = programs.find(key);
  if (found == programs.end()) {
    // The first batch of a kind waits here for its program. References into a std::map stay good
    // when others are added, so the caller may keep the result while it draws.
    found = programs.emplace(key, SurfaceProgram(owner, variant, memory.IsProcessor())).first;
    memory.compiledAt = Time().unscaledNow;
  }
  found->second.Use();
  return found->second;
}

void ShotPainter::SetLight(const SurfaceProgram& program, const Matrix& toWorld) {
  // A mesh that is stretched in one direction turns its sides the other way.
  glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(toWorld)));
  // For a mesh stretched to twice its width the normal (1, 1, 0) becomes (0.5, 1, 0). That is
  // still at right angles to the edge (1, -1, 0), which has become (2, -1, 0).
  glUniformMatrix3fv(program.turnNormal, 1, GL_FALSE, &turn[0][0]);
  glUniformMatrix3fv(program.turnToEye, 1, GL_FALSE, &turnToEye[0][0]);
  const Lighting& light = SceneLighting();
  Vector3 direction = Normalized(light.sunDirection);
  glUniform3fv(program.sunDirection, 1, &direction.x);
  glUniform3fv(program.sun, 1, &light.sun.r);
  glUniform3fv(program.ambient, 1, &light.ambient.r);
  if (toShadow) shadowMap.Use(program, *toShadow);
}

void ShotPainter::SetClips(const SurfaceProgram& program, std::span<const Clip> clips) {
  if (clips.empty()) return;
  // There is room for four clips, and a caller must not bring more.
  Matrix toClip[4];
  Vector2 sharpness[4];
  for (size_t i = 0; i < clips.size(); i++) {
    toClip[i] = ToUnitClip(clips[i]);
    Vector2 half = clips[i].size / 2.0f;
    // Sharpness is how many soft borders fit into half the clip: half 50 and softness 10 give 5.
    // With softness 0 the lower bound makes it about 10000, a hard edge, and keeps the division
    // finite.
    sharpness[i] = half / glm::max(clips[i].softness, half * 1e-4f + 1e-9f);
  }
  GLsizei count = static_cast<GLsizei>(clips.size());
  glUniformMatrix4fv(program.toClip, count, GL_FALSE, &toClip[0][0][0]);
  glUniform2fv(program.clipSharpness, count, &sharpness[0].x);
}

void ShotPainter::SetOwnValues(const SurfaceProgram& program, const BatchState& state) {
  if (!state.materialValues) return;
  auto find = [&](auto PropertyBlock::* kind, const std::string& name, const auto& otherwise) {
    // The item's own values go before those of the material, and the shader's default comes last.
    if (state.values)
      if (auto* value = (state.values->*kind).Find(name)) return *value;
    if (auto* value = (state.materialValues->*kind).Find(name)) return *value;
    return otherwise;
  };
  const PropertyBlock& values = state.shader->values;
  // The program's locations are matched by position, so they have to be in the order in which the
  // shader's values are walked here.
  for (size_t i = 0; const auto& [name, otherwise] : values.vectors) {
    Vector4 value = find(&PropertyBlock::vectors, name, otherwise);
    if (i < program.vectors.size()) glUniform4fv(program.vectors[i++], 1, &value.x);
  }
  for (size_t i = 0; const auto& [name, otherwise] : values.floats) {
    float value = find(&PropertyBlock::floats, name, otherwise);
    if (i < program.floats.size()) glUniform1f(program.floats[i++], value);
  }
  // Textures take the units from FirstOwnUnit upwards, one for each name, whether the value was
  // found or is the default.
  for (int32_t unit = FirstOwnUnit; const auto& [name, otherwise] : values.textures)
    memory.Use(unit++, find(&PropertyBlock::textures, name, otherwise));
}

}  // namespace Engine
