/*
 * Reads PNG and JPEG bytes into pixels, halves pictures and writes them as PNG. Reading takes the
 * size from the header first, so that a picture beyond the limit is refused before SDL_image
 * unpacks it. The rest is then brought to one format and its colours multiplied by the opacity.
 * Halving works on these multiplied values, while writing divides the opacity out again, since PNG
 * keeps plain colours.
 */
#include "engine/draw/Texture.h"

#include <SDL2/SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <cstring>

#include "base/Log.h"

using namespace std::literals;

namespace {

// Opacity is the top byte. Adding 127 rounds to the nearest: 200 at opacity 128 becomes 25727 /
// 255 = 100.
uint32_t Multiplied(uint32_t c) {
  uint32_t a = c >> 24;
  auto part = [&](int shift) { return ((c >> shift & 255) * a + 127) / 255 << shift; };
  return part(0) | part(8) | part(16) | a << 24;
}

// The length counts the data alone, but the checksum covers the type too, so `begin` is taken
// between length and type.
void Chunk(std::string& png, const char* type, const std::string& data) {
  auto number = [&](uint32_t n) {
    for (int shift = 24; shift >= 0; shift -= 8) png += char(n >> shift & 255);
  };
  number(uint32_t(data.size()));
  size_t begin = png.size();
  png += type;
  png += data;
  number(uint32_t(crc32(0, reinterpret_cast<const Bytef*>(png.data() + begin), uInt(png.size() - begin))));
}

}  // namespace

std::optional<Vec2> Texture::SizeOf(std::string_view bytes) {
  // The highest byte comes first. Past the end it yields 0, which `usable` refuses.
  auto number = [&](size_t at, size_t length) {
    uint32_t n = 0;
    for (char c : bytes.substr(std::min(at, bytes.size()), length)) n = n << 8 | uint8_t(c);
    return n;
  };
  auto usable = [](uint32_t width, uint32_t height) {
    bool fits = width > 0 && height > 0 && std::max(width, height) <= kLargest;
    return fits ? std::optional(Vec2{float(width), float(height)}) : std::nullopt;
  };
  if (bytes.starts_with("\x89PNG\r\n\x1a\n\0\0\0\rIHDR"sv)) return usable(number(16, 4), number(20, 4));
  if (!bytes.starts_with("\xFF\xD8")) return std::nullopt;
  // A JPEG's parts have a kind and a length each, up to the one that begins a frame.
  for (size_t at = 2; at + 9 <= bytes.size(); at += 2 + number(at + 2, 2)) {
    uint32_t kind = number(at, 2);
    // 0xFFC4 and 0xFFCC lie within the range tested for frames below, so they must be passed over
    // first.
    bool isTable = kind == 0xFFC4 || kind == 0xFFCC || kind == 0xFFDB || kind == 0xFFDD;
    bool isRemark = kind >= 0xFFE0 && kind <= 0xFFFE;
    if (isTable || isRemark) continue;
    // A frame gives its height before its width.
    return kind >= 0xFFC0 && kind <= 0xFFCF ? usable(number(at + 7, 2), number(at + 5, 2)) : std::nullopt;
  }
  return std::nullopt;
}

std::shared_ptr<Texture> Texture::FromBytes(const std::string& bytes, const std::string& name) {
  SDL_Surface* read =
      SizeOf(bytes) ? IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1) : nullptr;
  SDL_Surface* surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(read);
  if (!surface) {
    Log::Error("the picture {} is damaged, too large or of another kind", name);
    return nullptr;
  }
  auto texture = std::make_shared<Texture>(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y) {
    // Rows are found by the pitch, as a surface may pad them.
    auto row =
        reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    for (int x = 0; x < surface->w; ++x) texture->Own()[y * surface->w + x] = Multiplied(row[x]);
  }
  SDL_FreeSurface(surface);
  return texture;
}

std::shared_ptr<Texture> Texture::Halved() const {
  // Rounds up, so 5 columns become 3, and the last one reads column 4 twice.
  auto half = std::make_shared<Texture>((width + 1) / 2, (height + 1) / 2);
  uint32_t* to = half->Own();
  for (int y = 0; y < half->height; ++y)
    for (int x = 0; x < half->width; ++x) {
      // Starting at 2 rounds the mean: a sum of 10 gives 12 / 4 = 3.
      uint32_t sum[4] = {2, 2, 2, 2};
      for (int k = 0; k < 4; ++k) {
        int column = std::min(width - 1, 2 * x + k % 2), row = std::min(height - 1, 2 * y + k / 2);
        uint32_t c = pixels[size_t(row) * size_t(width) + size_t(column)];
        for (int part = 0; part < 4; ++part) sum[part] += c >> 8 * part & 255;
      }
      *to++ = sum[0] / 4 | sum[1] / 4 << 8 | sum[2] / 4 << 16 | sum[3] / 4 << 24;
    }
  return half;
}

std::string Texture::ToPng() const {
  // Rows as differences from the one above, lightly packed: quick to write, and small for drawn pictures.
  std::string raw;
  raw.reserve(size_t(height) * (size_t(width) * 4 + 1));
  std::vector<uint8_t> before(size_t(width) * 4), row(size_t(width) * 4);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      uint32_t c = pixels[y * width + x], a = c >> 24;
      // Rounding can lose a step: 200 at opacity 128 was kept as 100 and returns as 199.
      for (int k = 0; k < 3; ++k)
        row[size_t(x * 4 + k)] = a ? uint8_t(std::min(255u, ((c >> 8 * k & 255) * 255 + a / 2) / a)) : 0;
      row[size_t(x * 4 + 3)] = uint8_t(a);
    }
    // PNG's mark for a row stored as differences from the one above. The first row is measured
    // against zeros.
    raw += char(2);
    for (size_t i = 0; i < row.size(); ++i) raw += char(row[i] - before[i]);
    before.swap(row);
  }
  // Room for the worst case; `compress2` then sets `size` to what it used.
  uLongf size = compressBound(raw.size());
  std::string packed(size, '\0');
  compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(raw.data()),
            raw.size(), 1);
  packed.resize(size);

  std::string header;
  for (int n : {width, height})
    for (int shift = 24; shift >= 0; shift -= 8) header += char(n >> shift & 255);
  // The length is given because the text would otherwise end at its first zero.
  header += std::string("\x08\x06\0\0\0", 5);
  std::string png = "\x89PNG\r\n\x1a\n";
  Chunk(png, "IHDR", header);
  Chunk(png, "IDAT", packed);
  Chunk(png, "IEND", "");
  return png;
}
