/*
 * Decodes a Theora film held in memory and shows it in a texture, at a pace set by game time. Play
 * starts reading the file in the background. Update waits for the bytes without blocking, builds a
 * Film from them, and from the next frame on adds the frame's delta to the time and has the Film
 * catch up with it. In the Film, data goes from Ogg pages to packets, from there through the
 * decoder to colour planes, and at last as RGBA pixels into the texture. When no packet is left,
 * Update stops playing and raises loopPointReached.
 */
#include "engine/video/VideoPlayer.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// The sums in ToPixels are scaled by 256. Brightness 235 gives 298 * 219 + 128 = 65390, and 65390
// >> 8 is 255; strong colours can leave the range on both sides, so the clamp comes before the
// cast.
uint8_t ToByte(int32_t value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); }

// Brightness from 16 to 235, colours about 128, one for four pixels.
void ToPixels(th_ycbcr_buffer planes, const th_info& info, Image& image) {
  // How often the colour planes are halved: 4:2:0 in both directions, 4:2:2 only across, 4:4:4 not
  // at all.
  int32_t shiftX = info.pixel_fmt == TH_PF_444 ? 0 : 1, shiftY = info.pixel_fmt == TH_PF_420 ? 1 : 0;
  for (int32_t y = 0; y < image.height; y++) {
    // The picture is a cut-out of the coded frame. Its offset has to be added before halving: with
    // pic_x 2, x 3 is column 5 and takes colour sample 2.
    int32_t row = y + static_cast<int32_t>(info.pic_y);
    const uint8_t* bright = planes[0].data + row * planes[0].stride + info.pic_x;
    const uint8_t* blue = planes[1].data + (row >> shiftY) * planes[1].stride;
    const uint8_t* red = planes[2].data + (row >> shiftY) * planes[2].stride;
    uint8_t* pixel = image.pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(image.width) * 4;
    for (int32_t x = 0; x < image.width; x++, pixel += 4) {
      int32_t column = (x + static_cast<int32_t>(info.pic_x)) >> shiftX;
      int32_t light = 298 * (bright[x] - 16) + 128, b = blue[column] - 128, r = red[column] - 128;
      pixel[0] = ToByte(light + 409 * r);
      pixel[1] = ToByte(light - 100 * b - 208 * r);
      pixel[2] = ToByte(light + 516 * b);
      pixel[3] = 255;
    }
  }
}

}  // namespace

// The decoder and what it reads from.
class VideoPlayer::Film {
 public:
  // Throws std::runtime_error for what is no film.
  explicit Film(const Bytes& file) {
    // These three come before anything that can fail, since Close clears all of them.
    th_info_init(&info);
    th_comment_init(&comment);
    ogg_sync_init(&sync);
    std::copy(file.begin(), file.end(), ogg_sync_buffer(&sync, static_cast<long>(file.size())));
    ogg_sync_wrote(&sync, static_cast<long>(file.size()));
    // A constructor that throws gets no destructor call, so what libogg and libtheora hold has to
    // be freed here.
    try {
      ReadHeaders();
    } catch (...) {
      Close();
      throw;
    }
    picture = Image(static_cast<int32_t>(info.pic_width), static_cast<int32_t>(info.pic_height));
    texture = &Texture::Create("Film", picture);
    texture->mipmaps = false;  // they would cost more than the film
  }
  ~Film() {
    Close();
    if (texture) DestroyAsset(texture);
  }

  // Goes on to the picture of that time. False when there is none any more.
  bool ShowAt(double time) {
    bool isNew = false;
    // shownUntil is the end of the decoded picture. At 25 pictures a second it is 0.12 after the
    // third; time 0.10 then decodes nothing, and 0.17 decodes two, up to 0.20. The skipped one
    // must still go through the decoder, because later pictures build on it, but only the last is
    // turned into pixels.
    while (shownUntil <= time) {
      ogg_packet packet;
      if (!NextPacket(packet)) return false;
      ogg_int64_t position = 0;
      if (th_decode_packetin(decoder, &packet, &position) < 0) continue;  // a broken one is left out
      shownUntil = th_granule_time(decoder, position);
      isNew = true;
    }
    if (!isNew) return true;
    th_ycbcr_buffer planes;
    th_decode_ycbcr_out(decoder, planes);
    ToPixels(planes, info, picture);
    texture->SetPixels(picture);
    return true;
  }

  Ref<Texture> texture;

 private:
  void ReadHeaders() {
    th_setup_info* setup = nullptr;
    ogg_packet packet;
    int left = 1;
    // th_decode_headerin gives more than 0 for a header, 0 for the first packet of picture data
    // and less than 0 for an error. If the packets run out first, left stays above 0 and no
    // decoder is made.
    while (left > 0) {
      if (!NextPacket(packet)) break;
      left = th_decode_headerin(&info, &comment, &setup, &packet);
    }
    // The packet that ended the headers is the first picture.
    if (left == 0 && info.pic_width > 0 && info.pic_width <= 4096 && info.pic_height <= 4096) {
      decoder = th_decode_alloc(&info, setup);
      held = packet;
      isHeld = true;
    }
    th_setup_free(setup);
    if (!decoder) throw std::runtime_error("The file is no film");
  }

  bool NextPacket(ogg_packet& packet) {
    if (std::exchange(isHeld, false)) {
      packet = held;
      return true;
    }
    // A page can hold several packets or only a part of one, so pages are fed in until a whole
    // packet comes out. The first page decides the serial number of the stream; libogg turns away
    // pages with another one.
    while (!hasStream || ogg_stream_packetout(&stream, &packet) != 1) {
      ogg_page page;
      if (ogg_sync_pageout(&sync, &page) != 1) return false;
      if (!hasStream) hasStream = ogg_stream_init(&stream, ogg_page_serialno(&page)) == 0;
      ogg_stream_pagein(&stream, &page);
    }
    return true;
  }

  void Close() {
    if (decoder) th_decode_free(decoder);
    // The stream is only set up with the first page, so without one there is nothing to clear.
    if (hasStream) ogg_stream_clear(&stream);
    ogg_sync_clear(&sync);
    th_comment_clear(&comment);
    th_info_clear(&info);
  }

  th_info info;
  th_comment comment;
  th_dec_ctx* decoder = nullptr;
  ogg_sync_state sync;
  ogg_stream_state stream;
  bool hasStream = false;
  ogg_packet held;
  bool isHeld = false;
  double shownUntil = 0;
  Image picture;
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Describe(Fields& fields) { fields("url", url); }

void VideoPlayer::Play() {
  // Drops the old film and its time first, so a second Play starts from 0.
  Stop();
  isPlaying = true;
  reading = InBackground([file = url] { return ReadFile(file); });
}

void VideoPlayer::Stop() {
  isPlaying = false;
  time = 0;
  film = nullptr;
  reading = {};
}

double VideoPlayer::Time() const { return time; }
Texture* VideoPlayer::Picture() const { return film ? film->texture.Get() : nullptr; }

void VideoPlayer::Update() {
  if (!isPlaying) return;
  if (!film) {
    // Waiting for zero seconds only asks whether the read is done. get() then leaves the future
    // invalid, so a film that failed is reported once and later frames return here.
    if (!reading.valid() || reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    try {
      std::optional<Bytes> file = reading.get();
      if (!file) throw std::runtime_error("it is missing");
      film = std::make_unique<Film>(*file);
    } catch (const std::exception& error) {
      return LogError("The film " + url + " can't be played: " + error.what());
    }
  } else {
    time += Engine::Time().delta;
  }
  if (film->ShowAt(time)) return;
  // Set before the event, so that a handler may call Play again without having it undone. The film
  // is kept, and its picture with it.
  isPlaying = false;
  loopPointReached(*this);
}

}  // namespace Engine
