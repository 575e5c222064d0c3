/*
 * Paints solid shapes as an inked picture by casting rays from an eye. Closeup.Paint casts one ray
 * for each pixel, adds more where shapes meet, finds the ink lines, gathers light at every other
 * pixel and at last mixes the samples of each pixel into a color. These steps share the arrays
 * seen, lines and reached, and each needs the ones before it to be finished. PaintModel sets up
 * eye and studio for a model's source and hands them to PaintCloseup, which can also be called
 * directly.
 */
#include "tools/content/Closeup.h"

#include <utility>

#include "tools/content/Art.h"
#include "tools/content/Chance.h"

namespace Content {

using namespace Engine;

namespace {

// Must be odd, so that one sample lies in the very middle of a pixel; Middle relies on it.
constexpr int fineness = 3;  // samples in a pixel, each way
constexpr int tile = 4;      // light is gathered by this many pixels each way together
const Vector3 ink = Vector3(0x3A, 0x2A, 0x1E) / 255.0f;

// What reaches a point of the lamp, the sky and the sun.
struct Reached {
  // Each is a share from 0 to 1: lamp is 0, 0.5 or 1 by its two rays, sky is 1 where nothing is
  // near, and sun is 0 or 1. Averages over pixels lie between.
  float lamp = 0, sky = 0, sun = 0;
  Reached& operator+=(const Reached& other) {
    lamp += other.lamp, sky += other.sky, sun += other.sun;
    return *this;
  }
  Reached operator/(float number) const { return {lamp / number, sky / number, sun / number}; }
};

// The order matters: Draw keeps the greater value, and ColorOf uses the value as an index into its
// strengths.
enum class Line : uint8_t { None, Corner, Edge, Around };

struct Glow {
  Vector3 place, color;
  float size;
};

class Closeup {
 public:
  // Members are set up in the order of their declaration, so width and height must be declared
  // before seen, and seen before lines. The factor size_t{1} keeps the products from overflowing
  // an int.
  Closeup(const Solids& solids, const Eye& eye, const Studio& studio)
      : solids(solids),
        eye(eye),
        studio(studio),
        width(eye.width * fineness),
        height(eye.height * fineness),
        seen(size_t{1} * width * height),
        reached(size_t{1} * eye.width * eye.height),
        lines(seen.size(), Line::None) {
    for (int i = 0; i < static_cast<int>(solids.Count()); i++)
      if (solids[i].skin == Skin::Glow)
        glows.push_back({TransformPoint(solids[i].place, {0, 0.5f, 0}), solids[i].color,
                         glm::length(Vector3(solids[i].place[1]))});
  }

  Image Paint() {
    // First one look for each pixel; where its neighbours see the same thing, so do all of its samples.
    InParallel(static_cast<size_t>(eye.height), [this](size_t y) {
      for (int x = 0; x < eye.width; x++) {
        const size_t at = Middle(x, static_cast<int>(y));
        seen[at] = Look(at);
      }
    });
    InParallel(static_cast<size_t>(eye.height), [this](size_t y) {
      for (int x = 0; x < eye.width; x++) LookCloser(x, static_cast<int>(y));
    });
    // Not parallel, because a dot reaches into the rows around it. It needs all samples, not just
    // the middle ones.
    FindLines();
    InParallel(static_cast<size_t>(eye.height), [this](size_t y) {
      // Takes the pixels where x + y is even, like the squares of one color on a chessboard.
      // LightNear reads just these.
      for (int x = static_cast<int>(y) % 2; x < eye.width; x += 2) {  // every other one is enough
        const size_t at = Middle(x, static_cast<int>(y));
        if (seen[at]) reached[y * eye.width + x] = Gather(seen[at], PointAt(at), x, static_cast<int>(y));
      }
    });
    Image image(eye.width, eye.height);
    InParallel(static_cast<size_t>(eye.height), [&](size_t y) {
      for (int x = 0; x < eye.width; x++) {
        const Vector4 sum = ColorOf(x, static_cast<int>(y));
        // sum.a counts the covered samples, so dividing by it keeps the color free of the empty
        // ones. With 3 of 9 samples covered, the color is the mean of those 3 and the opacity is
        // 1/3.
        const Vector3 color = sum.a > 0 ? Vector3(sum) / sum.a : ink;
        // Rows of the eye count upwards, those of the image the other way: with a height of 100,
        // row 0 goes to row 99.
        image.Set(x, eye.height - 1 - static_cast<int>(y),
                  {color.r, color.g, color.b, std::min(sum.a / (fineness * fineness), 1.0f)});
      }
    });
    return image;
  }

 private:
  // What is met at a sample; it may be known already which shape that is.
  Solids::Hit Look(size_t at, int shape = -1) const {
    // The ray starts nothingBefore steps ahead, which skips whatever is nearer. The same amount is
    // added to the distance below, so that PointAt can measure from the eye.
    const Vector3 way = WayTo(at), from = eye.place + way * eye.nothingBefore;
    Solids::Hit hit;
    if (shape >= 0) hit = solids.CastOn(shape, from, way);
    // Also the way out when the guessed shape is missed at this sample.
    if (!hit) hit = solids.Cast(from, way, 1000);
    hit.distance += eye.nothingBefore;
    return hit;
  }
  void LookCloser(int x, int y) {
    const size_t middle = Middle(x, y);
    const int shape = seen[middle].shape;
    // Stays true only if the middles of all pixels around show the same shape, or all show
    // nothing. In the latter case the other samples keep their empty hits.
    bool isAlone = true;
    for (int v = std::max(y - 1, 0); v <= std::min(y + 1, eye.height - 1); v++)
      for (int u = std::max(x - 1, 0); u <= std::min(x + 1, eye.width - 1); u++)
        isAlone &= seen[Middle(u, v)].shape == shape;
    if (isAlone && shape < 0) return;
    for (int i = 0; i < fineness * fineness; i++) {
      const size_t at = SampleOf(x, y, i);
      // The middle is not written again: threads on the neighbouring rows read it at this time,
      // and it is known anyway.
      if (at != middle) seen[at] = Look(at, isAlone ? shape : -1);
    }
  }
  // Of the length that lies one step ahead.
  Vector3 WayTo(size_t at) const {
    // eye.pixels holds for one step ahead, so this is the width of a sample there. The 0.5f below
    // aims at the sample's middle.
    const float pixel = 1 / (eye.pixels * fineness);
    return eye.ahead + eye.right * (eye.low.x + (static_cast<float>(at % width) + 0.5f) * pixel) +
           eye.up * (eye.low.y + (static_cast<float>(at / width) + 0.5f) * pixel);
  }
  Vector3 PointAt(size_t at) const { return eye.place + WayTo(at) * seen[at].distance; }
  size_t SampleOf(int x, int y, int sample) const {
    // Samples count row by row within a pixel. For x = 2, y = 1, sample 5 and a width of 300
    // samples, this is row 3 + 1 and column 6 + 2, so 4 * 300 + 8 = 1208.
    return size_t{1} * (y * fineness + sample / fineness) * width + x * fineness + sample % fineness;
  }
  size_t Middle(int x, int y) const { return SampleOf(x, y, fineness * fineness / 2); }

  // Ink lies around everything, where one thing hides another, and, thinner, in corners.
  void FindLines() {
    const float line = studio.line * fineness;
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++) {
        const size_t at = size_t{1} * y * width + x;
        // Only the next column and the next row are compared, as the other two sides were met
        // earlier. At the border next is at itself, so the shapes are equal and nothing is drawn.
        for (size_t next : {at + (x + 1 < width ? 1 : 0), at + (y + 1 < height ? width : 0)}) {
          if (seen[next].shape == seen[at].shape) continue;
          if (!seen[next] || !seen[at]) {
            Draw(x, y, (studio.hasSky ? 0.8f : 1.3f) * line, Line::Around);
            continue;
          }
          // The gap is measured along both normals. On one even surface it is 0 however far the
          // samples lie apart; a large value means that one thing stands before the other.
          const Vector3 gap = PointAt(next) - PointAt(at);
          const float step =
              std::max(std::abs(glm::dot(seen[at].normal, gap)), std::abs(glm::dot(seen[next].normal, gap)));
          // Without a depth in the studio the limit grows with the distance, 0.12 at a distance of
          // 10, since samples lie further apart there.
          if (step > (studio.depth > 0 ? studio.depth : 0.012f * seen[at].distance)) {
            Draw(x, y, 0.6f * line, Line::Edge);
          } else if (glm::dot(seen[at].normal, seen[next].normal) < 0.6f) {
            Draw(x, y, 0.4f * line, Line::Corner);
          }
        }
      }
  }
  // A dot; stronger lines cover others.
  void Draw(int x, int y, float radius, Line line) {
    const int reach = static_cast<int>(radius);
    for (int v = std::max(y - reach, 0); v <= std::min(y + reach, height - 1); v++)
      for (int u = std::max(x - reach, 0); u <= std::min(x + reach, width - 1); u++) {
        const size_t at = size_t{1} * v * width + u;
        const bool isInside = static_cast<bool>(seen[at]);
        // Around goes only onto empty samples, the other lines only onto shapes. So ColorOf never
        // needs a strength for Around on a shape.
        if (isInside == (line == Line::Around)) continue;
        if (static_cast<float>((u - x) * (u - x) + (v - y) * (v - y)) <= radius * radius)
          lines[at] = std::max(lines[at], line);
      }
  }

  // Each pixel of a tile looks other ways; together they see all around.
  Reached Gather(const Solids::Hit& hit, Vector3 point, int x, int y) const {
    constexpr int ways = 7;
    // As 7 and 16 have no common divisor, the 16 pixels of a tile get 16 different places. For x =
    // 1, y = 1 it is 5 * 7 % 16 = 3, and turn is 3.5 / 16, about 0.22.
    const int place = ((x % tile) * tile + y % tile) * 7 % (tile * tile);
    const float turn = (static_cast<float>(place) + 0.5f) / (tile * tile);
    // Lifted a little off the surface, or the rays would meet it right at their start.
    const Vector3 start = point + hit.normal * 0.004f;
    // The helper axis must not be nearly parallel to the normal, as their cross product would then
    // be close to zero and have no direction.
    const Vector3 beside = std::abs(hit.normal.y) > 0.9f ? Vector3(1, 0, 0) : Vector3(0, 1, 0),
                  across = glm::normalize(glm::cross(beside, hit.normal)),
                  along = glm::cross(hit.normal, across);
    float hidden = 0;
    for (int i = 0; i < ways; i++) {
      // The root spreads the points evenly over a disc; lifting them onto the half sphere makes
      // more rays go along the normal than flat over the surface. All rays have length 1, so
      // distances compare with closeness.
      const float share = (static_cast<float>(i) + glm::fract(turn * 7)) / ways, radius = std::sqrt(share),
                  angle = (turn + static_cast<float>(i) * 0.381966f) * 2 * glm::pi<float>();
      const Vector3 way = across * (radius * std::cos(angle)) + along * (radius * std::sin(angle)) +
                          hit.normal * std::sqrt(1 - share);
      if (Solids::Hit other = solids.Cast(start, way, studio.closeness))
        hidden += 1 - other.distance / studio.closeness;
    }
    // The lamp is large, and the sun small: shadows have soft edges.
    auto towards = [&](Vector3 way, float width, float part) {
      const float angle = (turn * 5 + part) * 2 * glm::pi<float>();
      return glm::normalize(way + (across * std::cos(angle) + along * std::sin(angle)) *
                                      (width * std::sqrt(glm::fract(turn * 3 + part))));
    };
    Reached light{0, 1 - hidden / ways, 0};
    // The same bound as in Shade, where the lamp's share becomes 0 at -0.25; beyond it the rays
    // would be wasted.
    if (glm::dot(hit.normal, studio.toLight) > -0.25f)
      for (float part : {0.0f, 0.5f}) {
        Solids::Hit other = solids.Cast(start, towards(studio.toLight, 0.09f, part), studio.shadowLength);
        // A shape casts no lamp shadow on itself; surfaces turned slightly away would otherwise be
        // cut off hard, though Shade still lights them softly.
        light.lamp += other && other.shape != hit.shape ? 0 : 0.5f;
      }
    if (studio.toSun != Vector3(0) && glm::dot(hit.normal, studio.toSun) > 0) {
      Solids::Hit other = solids.Cast(start, towards(studio.toSun, 0.012f, 0), 100);
      // The sun counts only where the first thing met is glass. Meeting another skin, or nothing
      // at all within 100, leaves the point without it.
      light.sun = other && solids[other.shape].skin == Skin::Glass ? 1 : 0;
    }
    return light;
  }

  // What the pixels around have gathered on the same thing.
  Reached LightNear(const Solids::Hit& hit, Vector3 point, int x, int y) const {
    Reached sum;
    float count = 0;
    // Wherever this window lies, it holds each place of the tile's pattern once, so its gathered
    // pixels looked in different ways and the mean has little grain.
    for (int v = y - tile / 2; v < y + tile / 2; v++)
      for (int u = x - tile / 2; u < x + tile / 2; u++) {
        if (u < 0 || v < 0 || u >= eye.width || v >= eye.height || (u + v) % 2) continue;
        const Solids::Hit& other = seen[Middle(u, v)];
        // Other shapes, and sides of the same shape turned another way, have their own light,
        // which would leak over the edges here.
        if (other.shape != hit.shape || glm::dot(other.normal, hit.normal) < 0.6f) continue;
        sum += reached[size_t{1} * v * eye.width + u];
        count++;
      }
    // Small or thin things may have no gathered pixel nearby; then the light is gathered for this
    // point alone.
    return count > 0 ? sum / count : Gather(hit, point, x, y);
  }

  Vector3 Sky(Vector3 way) const {
    constexpr Vector3 colors[][2] = {// over the horizon, and above
                                     {{1, 0.95f, 0.8f}, {0.56f, 0.78f, 0.82f}},
                                     {{1, 0.8f, 0.5f}, {0.62f, 0.68f, 0.72f}},
                                     {{0.2f, 0.3f, 0.36f}, {0.05f, 0.1f, 0.15f}},
                                     {{0.82f, 0.84f, 0.84f}, {0.55f, 0.62f, 0.66f}}};
    // The rows are chosen by the value of studio.sky, so their order must follow that of its type.
    const auto& [near, above] = colors[static_cast<int>(studio.sky)];
    return Mix(near, above, SmoothStep(-0.03f, 0.2f, glm::normalize(way).y));
  }

  Vector3 Shade(const Solids::Hit& hit, Vector3 point, const Reached& light) const {
    const ModelShape& shape = solids[hit.shape];
    const Vector3 normal = hit.normal, way = glm::normalize(point - eye.place);
    // Glowing things need no light from outside: they are brightest where they face the eye, 1.35
    // times their color, and 0.95 times at their rim.
    if (shape.skin == Skin::Glow)
      return glm::min(shape.color * Mix(0.95f, 1.35f, -glm::dot(normal, way)), Vector3(1));
    if (shape.skin == Skin::Glass) return Sky(way);
    Vector3 color = solids.ColorAt(hit.shape, point) *
                    PaintSkin(shape.skin, solids.PlaceAt(hit.shape, normal, point) / studio.skinSize,
                              point / studio.skinSize);
    const float toLamp = SmoothStep(-0.25f, 1, glm::dot(normal, studio.toLight)) * light.lamp;
    const Vector3 mirrored = glm::reflect(way, normal);
    // Light from around depends on how far the surface faces up. Even a fully closed corner keeps
    // 0.3 of it, so nothing gets black.
    Vector3 bright = Mix(Vector3(0.52f, 0.44f, 0.42f), Vector3(0.68f, 0.7f, 0.76f), normal.y * 0.5f + 0.5f) *
                         Mix(0.3f, 1.0f, light.sky) +
                     Vector3(0.58f, 0.53f, 0.44f) * toLamp;
    if (shape.skin == Skin::Metal)  // it shows the bright sky over a dark horizon
      bright *= Mix(0.64f, 1.12f, SmoothStep(-0.55f, 0.0f, mirrored.y)) *
                Mix(1.0f, 0.85f, SmoothStep(0.3f, 0.9f, mirrored.y));
    if (light.sun > 0)
      bright += Vector3(0.85f, 0.66f, 0.36f) * (light.sun * std::max(0.0f, glm::dot(normal, studio.toSun)));
    bright *= studio.strength;
    for (const Glow& glow : glows) {
      const Vector3 away = glow.place - point;
      const float distance = glm::length(away);
      // No ray is cast for a glow's shadow; light.sky dims it in corners instead. The 0.3f keeps
      // it bounded close by, and the 0.25f lets it reach somewhat around the shape.
      bright += glow.color * (std::max(0.0f, glm::dot(normal, away / distance) * 0.75f + 0.25f) * light.sky *
                              glow.size * 2 / (0.3f + distance * distance));
    }
    if (shape.skin == Skin::Water) {
      // 0 when looking straight down onto the water, 1 when looking along it. Halfway, at 0.5, the
      // mirrored sky has a share of 0.75 * 0.125, about 0.09.
      const float flat = 1 + glm::dot(way, normal);  // how much one looks along it
      color = Mix(color * bright, Sky(mirrored), 0.75f * flat * flat * flat);
      // The light is already in the color, and must not be multiplied in again below.
      bright = Vector3(1);
    }
    const float shine = shape.skin == Skin::Metal ? 0.3f : 0.09f,
                sharp = shape.skin == Skin::Metal ? 50.0f : 22.0f;
    const float spark = std::pow(std::max(0.0f, glm::dot(mirrored, studio.toLight)), sharp) * light.lamp;
    color = glm::min(color * bright + shine * spark, Vector3(1));
    if (!studio.hasSky) return color;
    // Haze begins 12 away from the eye; at 82 the color keeps exp(-1), about 0.37, and the sky
    // behind makes up the rest.
    return Mix(Sky(way), color, std::exp(-std::max(0.0f, glm::distance(point, eye.place) - 12) / 70));
  }

  // The sum of a pixel's samples.
  Vector4 ColorOf(int x, int y) const {
    Vector4 sum(0);
    Reached light;
    int lit = -1;
    for (int i = 0; i < fineness * fineness; i++) {
      const size_t at = SampleOf(x, y, i);
      if (!seen[at]) {
        if (lines[at] == Line::Around) {
          // The color is multiplied by its weight, as Paint divides by the sum of weights.
          sum += Vector4(ink * 0.95f, 0.95f);
        } else if (studio.hasSky) {
          sum += Vector4(Sky(WayTo(at)), 1);
        }
        continue;
      }
      const Vector3 point = PointAt(at);
      // Light is looked up only when the shape changes from one covered sample to the next, since
      // it is the costly part; samples of one shape that follow each other share it.
      if (std::exchange(lit, seen[at].shape) != seen[at].shape) light = LightNear(seen[at], point, x, y);
      constexpr float strengths[] = {0, 0.4f, 0.8f};
      sum += Vector4(Mix(Shade(seen[at], point, light), ink, strengths[static_cast<int>(lines[at])]), 1);
    }
    return sum;
  }

  const Solids& solids;
  const Eye& eye;
  const Studio& studio;
  const int width, height;  // in samples
  std::vector<Solids::Hit> seen;
  std::vector<Reached> reached;  // by pixel
  std::vector<Line> lines;       // by sample
  std::vector<Glow> glows;
};

}  // namespace

// The size is meant at the target's distance, while low and pixels are kept for one step ahead.
// With distance 10, size 4 and 50 pixels a unit, low is -0.2, pixels is 500 and the width is 200.
// The place must differ from the target and not lie straight above or below it, or right has no
// direction.
Eye Eye::Towards(Vector3 place, Vector3 target, Vector2 size, float pixels) {
  const Vector3 ahead = glm::normalize(target - place),
                right = glm::normalize(glm::cross(Vector3(0, 1, 0), ahead));
  const float distance = glm::distance(place, target);
  return {place,
          right,
          glm::cross(ahead, right),
          ahead,
          size / (-2 * distance),
          pixels * distance,
          static_cast<int>(std::ceil(size.x * pixels)),
          static_cast<int>(std::ceil(size.y * pixels))};
}

Image PaintModel(const Source& model, const Source* shared, const Sight& sight) {
  Eye eye = Eye::Towards(sight.eye, sight.target, Vector2(sight.size) / sight.pixels, sight.pixels);
  // Set again from the whole numbers, since dividing and multiplying above may round up to one
  // pixel more.
  eye.width = sight.size.x, eye.height = sight.size.y;
  // Moves the frame up or down without tilting the eye, so that middle rather than the target's
  // height comes to the picture's middle.
  eye.low.y += (sight.middle - sight.target.y) / glm::distance(eye.place, sight.target);
  Studio studio{glm::normalize(Vector3(0.45f, 0.6f, 0.85f))};
  // Lines grow with the scale within bounds: up to 320 pixels a unit it is 1, at 400 it is 1.25,
  // from 512 on 1.6.
  studio.line = std::clamp(sight.pixels / 320, 1.0f, 1.6f);
  studio.hasSky = sight.isScene;
  studio.sky = sight.sky;
  studio.strength = sight.strength;
  if (sight.toSun != Vector3(0)) {  // the hall's own light comes from everywhere
    studio.toSun = glm::normalize(sight.toSun);
    studio.toLight = glm::normalize(Vector3(-0.42f, 0.78f, 0.5f));
    studio.shadowLength = 1.8f;
    studio.closeness = 1.5f;
    studio.skinSize = 2.2f;
  }
  // Closeup keeps only references; the temporary Solids lives until this statement ends, which is
  // long enough, as the image is returned by value.
  return PaintCloseup(Solids(ReadShapes(model, shared)), eye, studio);
}

Image PaintCloseup(const Solids& solids, const Eye& eye, const Studio& studio) {
  return Closeup(solids, eye, studio).Paint();
}

}  // namespace Content
