// Films of still pictures, over which the view wanders. A recipe has a line for each picture: for how many
// seconds it is there, its file in the folder beside the recipe, and what is seen at first and at last, each
// as the left top corner and the width. Pictures fade into one another.
//
//   3 island 0 0 1280 to 160 90 960
#include <theora/theoraenc.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "tools/content/Art.h"

namespace Content {

using namespace Engine;

namespace {

// Theora works in blocks of 16 by 16 pixels, so Film rounds these sizes up: 800 stays as it is and
// 450 becomes 464, with the rows below the picture left black.
constexpr int32_t width = 800, height = 450, rate = 12;
constexpr float fade = 0.7f;  // seconds
constexpr int quality = 34;   // of 63

struct Shot {
  float seconds = 0;
  std::string picture;
  Vector3 from{0}, to{0};
};

// Blank lines and remarks give no shot but still count, so that a mistake names the line an editor
// shows. A recipe without any shot is refused, too.
std::vector<Shot> ReadShots(const Source& source) {
  std::vector<Shot> shots;
  int line = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    line++;
    std::vector<std::string> words = Split(text, " \t\r", true);
    if (words.empty() || words[0][0] == '#') continue;
    std::vector<float> numbers;
    // Words 1 and 5, the picture's name and the "to", are left out, which leaves the seconds and
    // two views of three numbers. None may be negative.
    for (size_t word : {0, 2, 3, 4, 6, 7, 8}) {
      auto number = word < words.size() ? ParseDouble(words[word]) : std::nullopt;
      if (!number || *number < 0 || words.size() != 9)
        throw Mistake(source, line, "this is not \"SECONDS PICTURE X Y WIDTH to X Y WIDTH\"");
      numbers.push_back(static_cast<float>(*number));
    }
    shots.push_back(
        {numbers[0], words[1], {numbers[1], numbers[2], numbers[3]}, {numbers[4], numbers[5], numbers[6]}});
  }
  if (shots.empty()) throw Mistake(source, line, "there is nothing to see");
  return shots;
}

// A film has many pictures: they are mixed in whole numbers, 256 standing for one.
using Pixels = std::vector<uint8_t>;  // red, green and blue of each

// Puts what the view shows of an image over the picture.
void Project(const Image& image, Vector3 view, int32_t opacity, Pixels& picture) {
  struct Place {
    int32_t first, share;
  };
  // For each column or row of the film this finds the first of two neighbouring image pixels and
  // the second one's share in 256ths. Both directions step by view.z / width, so a view 1280 wide
  // is 720 high. The clamp stops at size - 1.01 because the next pixel is read as well: with 1280
  // pixels, 1278.99 gives 1278 and its neighbour 1279. An image must therefore have at least two
  // pixels each way.
  auto placesOf = [&](int32_t count, float start, int32_t size) {
    std::vector<Place> places;
    for (int32_t i = 0; i < count; i++) {
      float at =
          std::clamp(start + static_cast<float>(i) * view.z / width, 0.0f, static_cast<float>(size) - 1.01f);
      places.push_back({static_cast<int32_t>(at), static_cast<int32_t>((at - std::floor(at)) * 256)});
    }
    return places;
  };
  const std::vector<Place> columns = placesOf(width, view.x, image.width),
                           rows = placesOf(height, view.y, image.height);
  const size_t line = static_cast<size_t>(image.width) * 4;
  uint8_t* to = picture.data();
  for (auto [row, down] : rows) {
    const uint8_t* start = image.pixels.data() + static_cast<size_t>(row) * line;
    for (auto [column, right] : columns) {
      const uint8_t* from = start + column * 4;
      for (int color = 0; color < 3; color++, from++, to++) {
        // An image pixel has four bytes, so from[4] is the same colour one pixel to the right and
        // from[line] the one below. Both shares multiply the value by 256, which the shift by 16
        // takes away again. An opacity of 256 replaces the old value entirely, and 0 keeps it.
        int32_t above = from[0] * (256 - right) + from[4] * right;
        int32_t below = from[line] * (256 - right) + from[line + 4] * right;
        int32_t seen = (above * (256 - down) + below * down) >> 16;
        *to = static_cast<uint8_t>(*to + (((seen - *to) * opacity) >> 8));
      }
    }
  }
}

// Encodes pictures one after another into an Ogg stream that grows in file. It owns the encoder
// and the stream and frees them at its end, so it must not be copied.
class Film {
 public:
  Film() {
    th_info_init(&info);
    info.frame_width = (width + 15) / 16 * 16;
    info.frame_height = (height + 15) / 16 * 16;
    info.pic_width = width;
    info.pic_height = height;
    info.fps_numerator = rate;
    info.fps_denominator = 1;
    info.pixel_fmt = TH_PF_420;
    info.quality = quality;
    encoder = th_encode_alloc(&info);
    if (!encoder) throw std::runtime_error("The film's encoder can't be made");
    int fastest = 0;
    // The highest speed level depends on the library, so it is asked for before it is set.
    th_encode_ctl(encoder, TH_ENCCTL_GET_SPLEVEL_MAX, &fastest, sizeof(fastest));
    th_encode_ctl(encoder, TH_ENCCTL_SET_SPLEVEL, &fastest, sizeof(fastest));
    ogg_stream_init(&stream, 1);
    th_comment comment;
    th_comment_init(&comment);
    ogg_packet packet;
    while (th_encode_flushheader(encoder, &comment, &packet) > 0) ogg_stream_packetin(&stream, &packet);
    th_comment_clear(&comment);
    // The headers are flushed into pages of their own, since a player needs them complete before
    // the first frame's data.
    ogg_page page;
    while (ogg_stream_flush(&stream, &page)) Write(page);
  }
  ~Film() {
    th_encode_free(encoder);
    th_info_clear(&info);
    ogg_stream_clear(&stream);
  }

  void Add(const Pixels& picture, bool isLast) {
    size_t wide = info.frame_width, high = info.frame_height;
    // Filled with black, which is 16 for brightness and 128 for both colours, so that the rows
    // added below the picture are dark and not green.
    std::vector<uint8_t> bright(wide * high, 16), blue(wide * high / 4, 128), red(wide * high / 4, 128);
    const uint8_t* pixel = picture.data();
    for (size_t y = 0; y < height; y++) {
      for (size_t x = 0; x < width; x++, pixel += 3) {
        int32_t r = pixel[0], g = pixel[1], b = pixel[2];
        // Brightness goes from 16 to 235: for white, 220 * 255 + 128 is 56228, a shift by 8 makes
        // it 219, and 16 is added. Any grey gives 128 in both colours, as their factors sum to 0.
        bright[y * wide + x] = static_cast<uint8_t>(16 + ((66 * r + 129 * g + 25 * b + 128) >> 8));
        // The colours have half the size each way, and the left top pixel of each two by two
        // stands for all four.
        if (x % 2 || y % 2) continue;
        size_t at = y / 2 * (wide / 2) + x / 2;
        blue[at] = static_cast<uint8_t>(128 + ((-38 * r - 74 * g + 112 * b + 128) >> 8));
        red[at] = static_cast<uint8_t>(128 + ((112 * r - 94 * g - 18 * b + 128) >> 8));
      }
    }
    auto plane = [](size_t w, size_t h, std::vector<uint8_t>& data) {
      return th_img_plane{static_cast<int>(w), static_cast<int>(h), static_cast<int>(w), data.data()};
    };
    th_ycbcr_buffer planes{plane(wide, high, bright), plane(wide / 2, high / 2, blue),
                           plane(wide / 2, high / 2, red)};
    th_encode_ycbcr_in(encoder, planes);
    ogg_packet packet;
    while (th_encode_packetout(encoder, isLast, &packet) > 0) ogg_stream_packetin(&stream, &packet);
    // Before the last frame only full pages are taken, which keeps their overhead small. The last
    // one flushes, or the rest of the data would stay in the stream.
    ogg_page page;
    while (isLast ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) Write(page);
  }

  Bytes file;

 private:
  void Write(const ogg_page& page) {
    file.insert(file.end(), page.header, page.header + page.header_len);
    file.insert(file.end(), page.body, page.body + page.body_len);
  }

  th_info info;
  th_enc_ctx* encoder;
  ogg_stream_state stream;
};

// Each shot has its image at the same index. The picture is kept from frame to frame: an earlier
// shot is painted first and a later one over it, and the first shot comes out of the black the
// picture starts with.
Bytes Shoot(const std::vector<Shot>& shots, const std::vector<Image>& pictures) {
  float length = 0;
  for (const Shot& shot : shots) length += shot.seconds;
  int32_t frames = static_cast<int32_t>(length * rate);
  Film film;
  Pixels picture(3 * width * height);
  for (int32_t frame = 0; frame < frames; frame++) {
    float time = static_cast<float>(frame) / rate, start = 0;
    for (size_t i = 0; i < shots.size(); start += shots[i++].seconds) {
      // It comes in while the one before is still there.
      const Shot& shot = shots[i];
      // A shot stays for the fade after its own seconds, and its view moves on through that time.
      // One of 3 seconds is seen for 3.7, while the next begins at 3.
      float since = time - start, end = shot.seconds + fade;
      if (since < 0 || since >= end) continue;
      int32_t opacity = static_cast<int32_t>(std::min(since / fade, 1.0f) * 256);
      Project(pictures[i], Mix(shot.from, shot.to, since / end), opacity, picture);
    }
    film.Add(picture, frame == frames - 1);
  }
  // A member of a local object isn't moved by itself on return, so without this the whole film
  // would be copied.
  return std::move(film.file);
}

}  // namespace

// True means that the source is dealt with here, whether or not it gives a product. The recipe is
// read and its pictures are looked up at once, so mistakes in it show while planning and not while
// painting.
bool PlanFilm(Plan& plan, const Source& source) {
  // Its pictures are nothing by themselves.
  if (source.Ending() != "film") return source.name.starts_with("films/") && source.Ending() == "svg";
  std::vector<Shot> shots = ReadShots(source);
  std::vector<const Source*> sources{&source};
  std::vector<std::function<Image()>> pictures;
  for (const Shot& shot : shots) {
    const Source* picture = plan.Find(source.Stem() + "/" + shot.picture + ".svg");
    if (!picture) throw Mistake(source, 1, "there is no picture \"" + shot.picture + "\"");
    Shown shown = ShowPicture(plan, *picture);
    sources.insert(sources.end(), shown.sources.begin(), shown.sources.end());
    pictures.push_back(std::move(shown.paint));
  }
  // Shots and painters are captured by value because this runs after PlanFilm has returned. Each
  // shot's image is painted once, before the first frame, and then used for all of them.
  auto make = [shots, pictures](const Product&) {
    std::vector<Image> images;
    for (const auto& paint : pictures) images.push_back(paint());
    return Shoot(shots, images);
  };
  plan.products.push_back({"streaming/" + source.Title() + ".ogv", sources, make, "", {}});
  return true;
}

}  // namespace Content
