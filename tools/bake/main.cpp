// varnel-bake FROM TO: turns the drawings below FROM into the pages of pixels and the index that the game
// maps.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <thread>

#include "base/Files.h"
#include "base/Text.h"
#include "engine/draw/Texture.h"
#include "tools/raster/Rasterise.h"

namespace fs = std::filesystem;

namespace {

// A page is kPage wide and at most as high, unless one picture needs more. The gutter lies on each
// side of a copy, so two neighbours are four pixels apart.
constexpr int kPage = 2048, kGutter = 2;

// A drawing at one size, without its clear border.
struct Copy {
  // The page counts within its room until the index is written; x and y are where the pixels
  // begin, behind the gutter. What Trim cut away is in left and top, from which main takes the
  // rim, so they can be negative.
  int page = 0, x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
  float scale = 1;
  std::vector<uint32_t> pixels;
};
struct Drawing {
  std::string name, file, slice = "0 0 0 0";
  bool turns = false;  // with the direction of the language
  int rim = 0;         // how far it reaches beyond its rectangle
  int width = 0, height = 0;
  std::vector<Copy> copies;
};

std::string Attribute(const std::string& svg, const std::string& name) {
  // The space in front keeps a longer name with the same ending from matching. The first match
  // anywhere in the text counts, not only one in the outermost element; without any the result is
  // empty.
  size_t at = svg.find(" " + name + "=\"");
  if (at == svg.npos) return {};
  at += name.size() + 3;
  return svg.substr(at, svg.find('"', at) - at);
}

Copy Trim(const Texture& picture, float scale, bool keepBorder) {
  const uint32_t* pixels = picture.Pixels();
  int width = picture.width, height = picture.height;
  // Right and bottom lie one past the last visible pixel, so that differences are sizes. If
  // columns 10 to 19 of a wide picture are visible, this gives 10 and 20, then 9 and 21 with the
  // clear pixel, and a width of 12.
  int left = width, right = 0, top = height, bottom = 0;
  // The top byte of a pixel is its alpha, and whatever isn't 0 there counts as visible. With
  // keepBorder each pixel counts, so nothing is cut off.
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      if (keepBorder || pixels[size_t(y * width + x)] >> 24) {
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
      }
  // Nothing was visible, so the copy becomes empty. Main gives it no place on a page but still
  // lists it in the index.
  if (left > right) left = right = top = bottom = 0;
  // One clear pixel stays around it, in which the edges of a turned picture fade.
  if (right > left) {
    left = std::max(left - 1, 0), right = std::min(right + 1, width);
    top = std::max(top - 1, 0), bottom = std::min(bottom + 1, height);
  }
  Copy copy{0, 0, 0, right - left, bottom - top, left, top, scale, {}};
  for (int y = top; y < bottom; ++y)
    copy.pixels.insert(copy.pixels.end(), pixels + y * width + left, pixels + y * width + right);
  return copy;
}

struct Page {
  int width = 0, height = 0;
};

// Fills pages with shelves of pictures, the highest first. What is larger than a page gets one of its own.
std::vector<Page> Pack(std::vector<Copy*> copies) {
  // Equal heights keep the order they came in, which main has made by name, so the same drawings
  // land in the same places again. Only this list of pointers is sorted; the places are written
  // into the caller's copies.
  std::stable_sort(copies.begin(), copies.end(), [](auto a, auto b) { return a->height > b->height; });
  std::vector<Page> pages;
  int current = -1, x = 0, y = 0, shelf = 0;
  for (auto copy : copies) {
    int w = copy->width + 2 * kGutter, h = copy->height + 2 * kGutter;
    copy->x = copy->y = kGutter;
    // The current page stays open, so smaller pictures go on filling it after a large one.
    if (std::max(w, h) > kPage) {
      copy->page = int(pages.size());
      pages.push_back({w, h});
      continue;
    }
    // The shelf is full: y has to grow by its height before that is reset. At x = 2000 a copy that
    // takes 104 would end at 2104, past 2048, and so begins the next shelf.
    if (x + w > kPage) x = 0, y += shelf, shelf = 0;
    if (current < 0 || y + h > kPage) {
      current = int(pages.size());
      pages.push_back({kPage, 0});
      x = y = shelf = 0;
    }
    copy->page = current;
    copy->x += x;
    copy->y += y;
    x += w;
    shelf = std::max(shelf, h);
    // A page starts with no height and grows with its shelves, so the last one is no higher than
    // it needs to be.
    pages[size_t(current)].height = std::max(pages[size_t(current)].height, y + shelf);
  }
  return pages;
}

// With the edge repeated into the gutter, so that stretching never brings in a neighbour.
void Place(std::vector<uint32_t>& page, int pageWidth, const Copy& copy) {
  for (int y = -kGutter; y < copy.height + kGutter; ++y)
    for (int x = -kGutter; x < copy.width + kGutter; ++x) {
      // Places outside the copy take its nearest pixel, and the corners of the gutter its corner
      // pixel. The copy must not be empty, for there would be nothing to clamp to; main leaves
      // such copies out.
      int sx = std::clamp(x, 0, copy.width - 1), sy = std::clamp(y, 0, copy.height - 1);
      page[size_t((copy.y + y) * pageWidth + copy.x + x)] = copy.pixels[size_t(sy * copy.width + sx)];
    }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "varnel-bake FROM TO\n");
    return 2;
  }
  std::string from = arguments[1], to = arguments[2], drawn = to + "/drawn";
  Files::MakeFolder(drawn);
  std::vector<Drawing> drawings;
  for (auto& entry : fs::recursive_directory_iterator(from))
    if (entry.path().extension() == ".svg")
      drawings.push_back(
          {fs::relative(entry.path(), from).replace_extension().string(), entry.path().string()});
  // A folder is listed in no certain order, so sorting makes the output repeatable. It has to be
  // done before the rooms keep pointers into this vector.
  std::sort(drawings.begin(), drawings.end(), [](auto& a, auto& b) { return a.name < b.name; });
  std::vector<SvgFile> files;
  for (auto& d : drawings) files.push_back({d.file, drawn + "/" + Replace(d.name, "/", "_") + ".png"});
  // The number of threads may be reported as 0 when it isn't known, hence at least two.
  if (!Rasterise(files, std::max(2u, std::thread::hardware_concurrency()))) return 1;

  std::map<std::string, std::vector<Drawing*>> rooms;  // each folder has pages of its own
  for (auto& d : drawings) {
    auto svg = Files::Read(d.file);
    if (auto slice = Attribute(*svg, "data-slice"); !slice.empty()) d.slice = slice;
    d.turns = !Attribute(*svg, "data-turns").empty();
    d.rim = std::atoi(Attribute(*svg, "data-rim").c_str());
    auto png = Files::Read(drawn + "/" + Replace(d.name, "/", "_") + ".png");
    std::shared_ptr<const Texture> picture = png ? Texture::FromBytes(*png, d.name) : nullptr;
    if (!picture) return 1;
    // The picture has the rim on both sides: at 120 wide with a rim of 10 the drawing itself is
    // 100.
    d.width = picture->width - 2 * d.rim;
    d.height = picture->height - 2 * d.rim;
    // Each size is halved from the one before, so the scales must stay in this order, each half of
    // the last.
    for (float scale : {1.f, 0.5f, 0.25f}) {
      if (scale < 1) picture = picture->Halved();
      Copy copy = Trim(*picture, scale, d.slice != "0 0 0 0");
      // Turns the offset from the picture's corner into one from the rectangle's: at half size, 3
      // with a rim of 10 becomes -2.
      copy.left -= int(float(d.rim) * scale);
      copy.top -= int(float(d.rim) * scale);
      d.copies.push_back(std::move(copy));
    }
    // The room is what stands before the first slash; a drawing directly in FROM has none and gets
    // a room by its own name.
    rooms[d.name.substr(0, d.name.find('/'))].push_back(&d);
  }

  std::string pages, pictures;
  int firstPage = 0;
  for (auto& [room, members] : rooms) {
    std::vector<Copy*> copies;
    for (auto d : members)
      for (auto& copy : d->copies)
        if (copy.width > 0) copies.push_back(&copy);
    auto sizes = Pack(copies);
    for (size_t i = 0; i < sizes.size(); ++i) {
      auto [width, height] = sizes[i];
      std::vector<uint32_t> page(size_t(width) * size_t(height));
      for (auto copy : copies)
        if (copy->page == int(i)) Place(page, width, *copy);
      std::string file = room + "-" + std::to_string(i) + ".pixels";
      if (!Files::Write(to + "/" + file, {reinterpret_cast<const char*>(page.data()), page.size() * 4}))
        return 1;
      pages += Fill("page {0} {1} {2}\n", file, width, height);
    }
    for (auto d : members) {
      pictures += Fill("picture {0} {1} {2} {3}", d->name, d->width, d->height, d->slice) +
                  Fill(" {0} {1} {2}", int(d->turns), d->rim, d->copies.size());
      for (auto& c : d->copies)
        pictures += Fill(" {0} {1} {2} {3}", c.page + firstPage, c.scale, c.x, c.y) +
                    Fill(" {0} {1} {2} {3}", c.width, c.height, c.left, c.top);
      pictures += "\n";
    }
    // Makes page numbers run on through all rooms: after a room with three pages, the next one's
    // page 0 is 3 in the index.
    firstPage += int(sizes.size());
  }
  return Files::Write(to + "/index.txt", pages + pictures) ? 0 : 1;
}
