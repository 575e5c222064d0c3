/*
 * Adds echoes to a finished sound, measures how loud it is and encodes it as Ogg Opus in memory.
 * The three steps share no state, and only the room changes the sound: it works in place and makes
 * it longer, so a measurement that should count the echoes has to come after it. Measuring applies
 * no gain. All of them take their length from the left channel, so the right one must be as long.
 */
#include "tools/content/Mastering.h"

#include <opusenc.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numbers>
#include <stdexcept>
#include <utility>

namespace Content {

namespace {

struct Filter {
  double b0, b1, b2, a1, a2;
  double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

  // The last two inputs and outputs stay in the filter, so each channel needs a fresh one.
  double Step(double x) {
    double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = std::exchange(x1, x);
    y2 = std::exchange(y1, y);
    return y;
  }
};

// The weights of ITU-R BS.1770: a head, and an ear that hardly hears the lowest tones.
Filter Head() {
  double k = std::tan(std::numbers::pi * 1681.974450955533 / soundRate), q = 0.7071752369554196;
  double high = std::pow(10, 3.999843853973347 / 20), middle = std::pow(high, 0.4996667741545416);
  double whole = 1 + k / q + k * k;
  return {(high + middle * k / q + k * k) / whole, 2 * (k * k - high) / whole,
          (high - middle * k / q + k * k) / whole, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole};
}
Filter Ear() {
  double k = std::tan(std::numbers::pi * 38.13547087602444 / soundRate), q = 0.5003270373238773;
  double whole = 1 + k / q + k * k;
  return {1, -2, 1, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole};
}

// The floor keeps the logarithm finite: silence gives about -120.7.
double Lufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

}  // namespace

void AddRoom(double seconds, double share, Stereo& sound) {
  // Walls at eight distances; each gives what reaches it back to all others.
  constexpr std::array<size_t, 8> distances{1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
  constexpr size_t way = 800;  // until the first wall answers
  constexpr double dullness = 0.35;
  std::array<std::vector<double>, 8> walls;
  std::array<double, 8> kept{}, answer{}, fall{};
  for (size_t i = 0; i < 8; i++) {
    walls[i].resize(distances[i]);
    // Each pass through a wall costs its share of a fall by 60 dB in the given seconds: for 2
    // seconds and 1433 samples, 0.001^(1433/96000), about 0.90.
    fall[i] = std::pow(0.001, static_cast<double>(distances[i]) / (seconds * soundRate));
  }
  // The loop reads 800 samples behind where it writes, so without a copy the echoes would enter
  // the walls again.
  const Stereo dry = sound;
  const size_t count = dry.left.size();
  sound.Reach(count + static_cast<size_t>(seconds * soundRate));
  for (size_t now = way; now < sound.left.size(); now++) {
    size_t then = now - way;
    double left = then < count ? dry.left[then] : 0, right = then < count ? dry.right[then] : 0, sum = 0;
    for (size_t i = 0; i < 8; i++) {
      double heard = walls[i][now % distances[i]];
      // High tones are smoothed away a little on each pass, so they die sooner than low ones.
      kept[i] += (1 - dullness) * (heard - kept[i]);
      answer[i] = kept[i] * fall[i];
      sum += answer[i];
    }
    // All answers must be summed before any wall is overwritten. Taking off a quarter of the sum,
    // 2/8 for eight walls, mixes them without changing their total energy, so only the fall and
    // the dullness make the room fade.
    for (size_t i = 0; i < 8; i++)
      walls[i][now % distances[i]] = answer[i] - sum / 4 + (i % 2 == 0 ? left : right);
    sound.left[now] += static_cast<float>(share * (answer[0] - answer[2] + answer[4] - answer[6]));
    sound.right[now] += static_cast<float>(share * (answer[1] - answer[3] + answer[5] - answer[7]));
  }
}

double MeasureLoudness(const Stereo& sound) {
  // The power of each tenth of a second; four of them are what an ear takes in at once.
  constexpr size_t tenth = soundRate / 10;
  // At least four tenths, so that even an empty sound has one moment; a shorter one is averaged
  // with silence.
  std::vector<double> tenths(std::max<size_t>(4, (sound.left.size() + tenth - 1) / tenth));
  for (const std::vector<float>* channel : {&sound.left, &sound.right}) {
    Filter head = Head(), ear = Ear();
    for (size_t i = 0; i < channel->size(); i++) {
      double heard = ear.Step(head.Step((*channel)[i]));
      tenths[i / tenth] += heard * heard / tenth;
    }
  }
  std::vector<double> moments;
  for (size_t i = 0; i + 4 <= tenths.size(); i++)
    moments.push_back((tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / 4);
  constexpr size_t longCall = 80;  // tenths
  if (moments.size() < longCall) return Lufs(*std::ranges::max_element(moments));
  auto mean = [&](double least) {
    double sum = 0, count = 0;
    for (double power : moments)
      if (Lufs(power) > least) sum += power, count++;
    return Lufs(count > 0 ? sum / count : 0);
  };
  // Moments above -70 set a first mean; the result is the mean of those less than 10 below it, so
  // rests don't count.
  return mean(mean(-70) - 10);
}

Engine::Bytes WriteOgg(const Stereo& sound, int bitrate) {
  const int channels = sound.left == sound.right ? 1 : 2;
  Engine::Bytes file;
  const OpusEncCallbacks callbacks{[](void* to, const unsigned char* bytes, opus_int32 size) {
                                     auto& written = *static_cast<Engine::Bytes*>(to);
                                     written.insert(written.end(), bytes, bytes + size);
                                     return 0;
                                   },
                                   [](void*) { return 0; }};
  std::unique_ptr<OggOpusComments, void (*)(OggOpusComments*)> comments(ope_comments_create(),
                                                                        ope_comments_destroy);
  std::unique_ptr<OggOpusEnc, void (*)(OggOpusEnc*)> encoder(
      ope_encoder_create_callbacks(&callbacks, &file, comments.get(), soundRate, channels, 0, nullptr),
      ope_encoder_destroy);
  if (!encoder) throw std::runtime_error("the sound can't be written");
  ope_encoder_ctl(encoder.get(), OPE_SET_SERIALNO(1));  // the same file every time
  ope_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(bitrate));
  ope_encoder_ctl(encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_MUSIC));
  std::vector<float> samples;
  for (size_t i = 0; i < sound.left.size(); i++) {
    samples.push_back(sound.left[i]);
    if (channels == 2) samples.push_back(sound.right[i]);
  }
  ope_encoder_write_float(encoder.get(), samples.data(), static_cast<int>(sound.left.size()));
  // The encoder still holds back the end of the sound; this writes it to the file before that is
  // returned.
  ope_encoder_drain(encoder.get());
  return file;
}

}  // namespace Content
