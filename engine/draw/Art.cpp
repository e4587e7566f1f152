/*
 * Finds pictures by name and keeps their pixels in memory only while needed. `SetFolder` reads a
 * text index that places pictures on pages, `Find` maps the pages of a picture when it is asked
 * for, and `Tidy` lets go of those nobody uses. Pictures made from a texture or from bytes bring
 * their own pixels and join the same store through `Add`. The store is shared by the whole process
 * and has no lock.
 */
#include "engine/draw/Art.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <set>
#include <sstream>

#include "base/Files.h"
#include "base/Log.h"

namespace {

struct Page {
  std::string file;
  int width = 0, height = 0;
  std::shared_ptr<const Texture> texture;
};
struct Entry {
  std::shared_ptr<Art> art;
  // For each of the art's copies, the number of its page, in the same order. Empty for pictures
  // that came through `Add`.
  std::vector<size_t> pages;
  int added = 0;  // how often, by those who will remove it
};
struct Store {
  std::string folder;
  std::vector<Page> pages;
  std::map<std::string, Entry, std::less<>> pictures;
  // Names already reported, so that a picture asked for in every frame is logged once.
  std::set<std::string, std::less<>> missing;
};
Store& All() {
  static Store store;
  return store;
}

std::shared_ptr<const Texture> Map(Page& page) {
  if (page.texture) return page.texture;
  std::string path = All().folder + "/" + page.file;
  size_t size = size_t(page.width) * size_t(page.height) * 4;
  int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat info {};
  // A page is bare pixels of 4 bytes: 1024 x 1024 needs exactly 4194304. Reading a mapping beyond
  // the end of a shorter file would kill the process, so the size is checked first.
  bool fits = file >= 0 && ::fstat(file, &info) == 0 && size_t(info.st_size) == size;
  void* bytes = fits ? ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
  // The mapping stays valid after its file is closed.
  if (file >= 0) ::close(file);
  if (bytes == MAP_FAILED) {
    Log::Error("the art page {} can't be used", path);
    return page.texture = std::make_shared<Texture>(page.width, page.height);
  }
  std::shared_ptr<void> keeps(bytes, [size](void* b) { ::munmap(b, size); });
  return page.texture =
             std::make_shared<Texture>(page.width, page.height, static_cast<const uint32_t*>(bytes), keeps);
}

}  // namespace

namespace {

std::vector<Art::Copy> CopiesOf(std::shared_ptr<const Texture> texture) {
  std::vector<Art::Copy> copies;
  for (float scale : {1.f, 0.5f, 0.25f}) {
    // Each copy is halved from the one before, not from the full picture.
    if (scale < 1) texture = texture->Halved();
    copies.push_back({texture, {}, {float(texture->width), float(texture->height)}, {}, scale});
  }
  return copies;
}

}  // namespace

const std::vector<Art::Copy>& Art::Copies() const {
  // Decoding waits until someone needs the pixels. The bytes are taken out first, so broken ones
  // are tried once and leave `copies` empty.
  if (!undecoded.empty())
    if (auto texture = Texture::FromBytes(std::exchange(undecoded, {}), name)) copies = CopiesOf(texture);
  return copies;
}

std::shared_ptr<Art> Art::From(std::shared_ptr<const Texture> texture, std::string name) {
  auto art = std::make_shared<Art>();
  art->name = std::move(name);
  art->size = {float(texture->width), float(texture->height)};
  art->copies = CopiesOf(std::move(texture));
  return art;
}

std::shared_ptr<Art> Art::FromBytes(const std::string& bytes, const std::string& name) {
  auto size = Texture::SizeOf(bytes);
  if (!size) {
    Log::Error("the picture {} can't be used", name);
    return nullptr;
  }
  auto art = std::make_shared<Art>();
  art->name = name;
  art->size = *size;
  art->undecoded = bytes;
  return art;
}

void ArtStore::SetFolder(const std::string& folder) {
  auto& store = All();
  if (store.folder == folder) return;
  // This drops added pictures too. The folder is remembered even when its index can't be read, so
  // the same call again does nothing.
  store = {folder, {}, {}, {}};
  auto index = Files::Read(folder + "/index.txt");
  if (!index) return Log::Error("there is no art in {}", folder);
  std::istringstream lines(*index);
  // Words are split at white space, so names can't contain any. Pages are numbered from 0 as they
  // appear and must come before the pictures on them.
  for (std::string kind; lines >> kind;) {
    if (kind == "page") {
      Page page;
      lines >> page.file >> page.width >> page.height;
      store.pages.push_back(page);
      continue;
    }
    auto art = std::make_shared<Art>();
    lines >> art->name >> art->size.x >> art->size.y;
    for (float& side : art->slice) lines >> side;
    Entry entry{art, {}};
    size_t copies = 0;
    lines >> art->turns >> art->rim >> copies;
    for (size_t i = 0; i < copies && lines; ++i) {
      Art::Copy copy;
      size_t page = 0;
      lines >> page >> copy.scale >> copy.corner.x >> copy.corner.y >> copy.size.x >> copy.size.y >>
          copy.left.x >> copy.left.y;
      // Skips the copy and its page number together, which keeps the two lists in step.
      if (page >= store.pages.size()) continue;
      art->copies.push_back(copy);
      entry.pages.push_back(page);
    }
    store.pictures[art->name] = std::move(entry);
  }
}

std::shared_ptr<const Art> ArtStore::Find(std::string_view name) {
  auto& store = All();
  auto found = store.pictures.find(name);
  if (found == store.pictures.end()) {
    if (!name.empty() && store.missing.emplace(name).second) Log::Error("there is no picture {}", name);
    return nullptr;
  }
  auto& [art, pages, added] = found->second;
  // Looking at the first copy is enough, because `Find` fills and `Tidy` empties all copies of a
  // picture together.
  if (!art->copies.empty() && !art->copies[0].page)
    for (size_t i = 0; i < pages.size(); ++i) art->copies[i].page = Map(store.pages[pages[i]]);
  return art;
}

void ArtStore::Tidy() {
  auto& store = All();
  for (auto& [name, entry] : store.pictures) {
    // A count of 1 is the store's own hold. Pictures without pages are passed over, as their
    // pixels couldn't be mapped again.
    if (entry.pages.empty() || entry.art.use_count() > 1) continue;
    for (auto& copy : entry.art->copies) copy.page.reset();
  }
  for (Page& page : store.pages) {
    // Works only after the loop above, since each copy there also holds its page. A page stays
    // while one picture on it is in use.
    if (page.texture.use_count() == 1) page.texture.reset();
  }
}

bool ArtStore::Has(std::string_view name) {
  return All().pictures.find(name) != All().pictures.end();
}

void ArtStore::Add(std::shared_ptr<Art> art) {
  All().missing.erase(art->name);
  auto& entry = All().pictures[art->name];
  // The newest picture takes the name and the count goes on: after two calls of `Add`, the first
  // `Remove` leaves it in place and the second erases it.
  entry = {art, {}, entry.added + 1};
}

void ArtStore::Remove(const std::string& name) {
  auto found = All().pictures.find(name);
  if (found != All().pictures.end() && --found->second.added <= 0) All().pictures.erase(found);
}
