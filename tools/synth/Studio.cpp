/*
 * Makes the finished sound of a piece and writes it as a WAV file. Record lets each note add
 * itself to an empty sound, then either folds it to the exact length of its loop or leaves half a
 * second for the echo. Produce filters it and adds room and levelling; after that Loudness is
 * measured, and one gain brings the whole to its aim before Soften rounds the peaks. Filter, Room
 * and Leveller carry state from sample to sample, so they need the samples in order, and each
 * channel its own filters. Left and right must be equally long, as the loops count by the left
 * one.
 */
#include "tools/synth/Studio.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <numbers>
#include <stdexcept>

namespace {

constexpr double kEffectLoudness = -15, kMusicLoudness = -24.5;  // music stays in the background
constexpr float kPeak = 0.89f;

// One second-order filter (the usual shelves and passes).
class Filter {
 public:
  static Filter HighPass(double hertz) {
    double w = 2 * std::numbers::pi * hertz / kRate, alpha = std::sin(w) / std::sqrt(2), c = std::cos(w);
    return Filter((1 + c) / 2, -(1 + c), (1 + c) / 2, 1 + alpha, -2 * c, 1 - alpha);
  }
  static Filter HighShelf(double hertz, double decibels) {
    // This is the root of the lift: 3 dB gives about 1.19, and the highest tones leave 1.19 *
    // 1.19, about 1.41 times as strong.
    double a = std::pow(10, decibels / 40), w = 2 * std::numbers::pi * hertz / kRate, c = std::cos(w);
    double s = 2 * std::sqrt(a) * std::sin(w) / std::sqrt(2);
    return Filter(a * ((a + 1) + (a - 1) * c + s), -2 * a * ((a - 1) + (a + 1) * c),
                  a * ((a + 1) + (a - 1) * c - s), (a + 1) - (a - 1) * c + s, 2 * ((a - 1) - (a + 1) * c),
                  (a + 1) - (a - 1) * c - s);
  }
  float Pass(float in) {
    double out = b0 * in + first;
    first = b1 * in - a1 * out + second;
    second = b2 * in - a2 * out;
    return out;
  }

 private:
  Filter(double b0, double b1, double b2, double a0, double a1, double a2)
      : b0(b0 / a0), b1(b1 / a0), b2(b2 / a0), a1(a1 / a0), a2(a2 / a0) {}
  double b0, b1, b2, a1, a2, first = 0, second = 0;
};

// Four walls that send the sound to one another, the air taking its edge.
class Room {
 public:
  void Pass(float& left, float& right, float wet) {
    std::array<float, 4> out;
    float sum = 0;
    for (int i = 0; i < 4; i++) {
      auto& wall = walls[i];
      wall.air += 0.45f * (wall.delay[wall.place] - wall.air);
      sum += out[i] = wall.air;
    }
    // A second loop, since each wall gets something of all four outputs. Taking off half the sum
    // keeps the energy: 1, 0, 0, 0 becomes 0.5, -0.5, -0.5, -0.5, whose squares still add up to 1.
    // With kKeep below 1 the echo dies away.
    for (int i = 0; i < 4; i++) {
      auto& wall = walls[i];
      wall.delay[wall.place] = (i % 2 ? right : left) + kKeep * (out[i] - sum / 2);
      wall.place = (wall.place + 1) % wall.delay.size();
    }
    left += wet * (out[0] + out[2]);
    right += wet * (out[1] + out[3]);
  }

 private:
  static constexpr float kKeep = 0.72f;
  struct Wall {
    explicit Wall(int length) : delay(length) {}
    std::vector<float> delay;
    size_t place = 0;
    float air = 0;
  };
  // Delays in samples, about 25 to 42 ms. They are primes, so the echoes of different walls seldom
  // fall together.
  std::array<Wall, 4> walls{Wall(1123), Wall(1327), Wall(1559), Wall(1847)};
};

// Turns loud stretches down a little, slowly enough not to be noticed.
class Leveller {
 public:
  explicit Leveller(double threshold) : threshold(threshold) {}
  float Gain(float left, float right) {
    constexpr double kSlow = 1.0 / (0.08 * kRate), kRatio = 0.35;
    power += kSlow * ((left * left + right * right) / 2 - power);
    // 10 dB over the threshold give a gain of -3.5 dB. The small addend keeps log10 from 0. In a
    // silent sound 0 / 0 is no number, so the test below fails and the gain is 1.
    double over = 10 * std::log10(power / threshold + 1e-9);
    return over > 0 ? std::pow(10, -kRatio * over / 20) : 1;
  }

 private:
  double threshold, power = 0;
};

// Lays what sounds beyond the end of a loop over its beginning.
void Fold(std::vector<float>& wave, size_t length) {
  // The remainder can wrap a long tail more than once: with a length of 100, sample 250 lands on
  // 50. A wave that is too short is filled up with silence below.
  for (size_t i = length; i < wave.size(); i++) wave[i % length] += wave[i];
  wave.resize(length);
}

double MeanPower(const Stereo& sound) {
  double power = 0;
  for (size_t i = 0; i < sound.left.size(); i++) {
    power += sound.left[i] * sound.left[i] + sound.right[i] * sound.right[i];
  }
  return power / 2 / std::max<size_t>(sound.left.size(), 1);
}

void Produce(Stereo& sound, const Piece& piece) {
  Filter lowLeft = Filter::HighPass(35), lowRight = lowLeft;
  Filter highLeft = Filter::HighShelf(2800, 3), highRight = highLeft;
  Room room;
  Leveller leveller(2 * MeanPower(sound));
  // The second round needs the input again after the first has overwritten the sound.
  Stereo dry = sound;
  // A loop is played twice, so that room and leveller come to its beginning from its end.
  for (int round = piece.loop > 0 ? 0 : 1; round < 2; round++) {
    for (size_t i = 0; i < dry.left.size(); i++) {
      float left = highLeft.Pass(lowLeft.Pass(dry.left[i])),
            right = highRight.Pass(lowRight.Pass(dry.right[i]));
      room.Pass(left, right, piece.isMusic ? 0.16f : 0.1f);
      float gain = leveller.Gain(left, right);
      sound.left[i] = gain * left;
      sound.right[i] = gain * right;
    }
  }
}

// Rounds off what would be cut.
float Soften(float value) {
  constexpr float kKnee = 0.6f, kRoom = kPeak - kKnee;
  float size = std::abs(value);
  // The curve leaves the knee with slope 1 and stays within kPeak: 1.0 becomes 0.6 + 0.29 *
  // tanh(1.38), about 0.86.
  return size < kKnee ? value : std::copysign(kKnee + kRoom * std::tanh((size - kKnee) / kRoom), value);
}

void Trim(Stereo& sound) {
  constexpr float kSilence = 0.0015f;
  constexpr size_t kFade = kRate / 50;
  size_t end = sound.left.size();
  // Stops at kFade, since the fade below needs that many samples; the echo time added by Record
  // makes sure there are more.
  while (end > kFade && std::max(std::abs(sound.left[end - 1]), std::abs(sound.right[end - 1])) < kSilence)
    end--;
  end = std::min(end + kFade, sound.left.size());
  sound.left.resize(end);
  sound.right.resize(end);
  for (size_t i = 0; i < kFade; i++) {
    float level = float(i) / kFade;
    sound.left[end - 1 - i] *= level;
    sound.right[end - 1 - i] *= level;
  }
}

}  // namespace

Stereo Record(const Piece& piece) {
  Stereo sound;
  for (const Note& note : piece.notes) Play(note, sound);
  if (sound.left.empty()) throw std::runtime_error(piece.name + " has no notes");
  if (piece.loop > 0) {
    size_t length = std::lround(piece.loop * kRate);
    Fold(sound.left, length);
    Fold(sound.right, length);
  } else {
    constexpr size_t kEcho = kRate / 2;
    sound.left.resize(sound.left.size() + kEcho);
    sound.right.resize(sound.right.size() + kEcho);
  }
  Produce(sound, piece);
  double aim = (piece.isMusic ? kMusicLoudness : kEffectLoudness) - piece.quieter;
  float gain = std::pow(10, (aim - Loudness(sound, piece.isMusic)) / 20);
  for (float& value : sound.left) value = Soften(gain * value);
  for (float& value : sound.right) value = Soften(gain * value);
  if (piece.loop == 0) Trim(sound);
  return sound;
}

double Loudness(const Stereo& sound, bool isMusic) {
  // A phone's speaker hardly gives the lowest tones, and the ear is keenest above 1500 Hz.
  std::vector<double> power(sound.left.size() + 1);
  Filter low[2] = {Filter::HighPass(200), Filter::HighPass(200)};
  Filter high[2] = {Filter::HighShelf(1500, 4), Filter::HighShelf(1500, 4)};
  // Running sums, so that the power of any window is one subtraction.
  for (size_t i = 0; i < sound.left.size(); i++) {
    float left = high[0].Pass(low[0].Pass(sound.left[i])), right = high[1].Pass(low[1].Pass(sound.right[i]));
    power[i + 1] = power[i] + left * left + right * right;
  }
  size_t window = isMusic ? sound.left.size() : kRate / 5;
  double most = 1e-12;
  for (size_t begin = 0; begin < sound.left.size(); begin += kRate / 50) {
    size_t end = std::min(begin + window, sound.left.size());
    // Divided by the full window even where the sound is shorter, so an effect of 0.1 s counts 3
    // dB less than an equally strong one that fills 0.2 s.
    most = std::max(most, (power[end] - power[begin]) / window);
    if (end == sound.left.size()) break;
  }
  return 10 * std::log10(most);
}

void WriteWav(const Stereo& sound, const std::string& path) {
  std::string bytes;
  // Copies the first bytes in memory, which are the low ones that WAV wants first only on a
  // little-endian machine.
  auto add = [&](uint32_t value, int size) { bytes.append(reinterpret_cast<char*>(&value), size); };
  uint32_t size = sound.left.size() * 4;
  bytes += "RIFF";
  add(size + 36, 4);
  bytes += "WAVEfmt ";
  add(16, 4), add(1, 2), add(2, 2), add(kRate, 4), add(kRate * 4, 4), add(4, 2), add(16, 2);
  bytes += "data";
  add(size, 4);
  for (size_t i = 0; i < sound.left.size(); i++) {
    add(std::lround(sound.left[i] * 32767), 2);
    add(std::lround(sound.right[i] * 32767), 2);
  }
  std::ofstream file(path, std::ios::binary);
  // The flush brings out a failure such as a full disk while it can still be reported.
  if (!file.write(bytes.data(), bytes.size()).flush()) throw std::runtime_error(path + " can't be written");
}
