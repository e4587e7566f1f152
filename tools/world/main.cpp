#include <fmt/format.h>

#include <cstdlib>
#include <filesystem>
#include <set>

#include "base/Files.h"
#include "tools/raster/Rasterise.h"
#include "tools/world/CityLayers.h"
#include "tools/world/Store.h"

namespace fs = std::filesystem;

namespace {

// Leaves a file alone that says the same already, so that nothing is drawn again for it.
void Write(const std::string& path, const std::string& text) {
  if (Files::Read(path) != text && !Files::Write(path, text))
    throw std::runtime_error(path + " can't be written");
}

// What the texts no longer speak of.
void RemoveOthers(const std::string& store, const std::set<std::string>& known) {
  std::vector<fs::path> others;
  for (auto& entry : fs::recursive_directory_iterator(store))
    if (entry.is_regular_file() && !known.contains(fs::relative(entry, store).string()))
      others.push_back(entry);
  for (auto& other : others) fs::remove(other);
}

}  // namespace

// varnel-world ASSETS DRAWINGS STORE SHARE SHARES: draws a share of the world's pictures into the asset
// store. The first one also writes the templates there, and each city's map as data beside the drawings.
int main(int count, char** arguments) {
  if (count != 6) {
    fmt::print(stderr, "varnel-world ASSETS DRAWINGS STORE SHARE SHARES\n");
    return 2;
  }
  try {
    std::string assets = arguments[1], drawings = arguments[2], folder = arguments[3];
    size_t share = std::strtoul(arguments[4], nullptr, 10), shares = std::strtoul(arguments[5], nullptr, 10);
    World world(assets);
    Store store(world, assets + "/world/templates");
    std::vector<SvgFile> files;
    std::set<std::string> known;
    for (size_t i = 0; i < store.pictures.size(); ++i) {
      auto& picture = store.pictures[i];
      known.insert(picture.key + ".png");
      known.insert(picture.key + ".png" + kUnfinished);  // another share may be drawing it
      if (i % shares != share - 1) continue;
      files.push_back({drawings + "/" + picture.key + ".svg", folder + "/" + picture.key + ".png"});
      Write(files.back().svg, picture.Svg(world));
      fs::create_directories(fs::path(files.back().png).parent_path());
    }
    if (share == 1) {
      for (auto& text : store.texts) {
        known.insert(text.file);
        Write(folder + "/" + text.file, text.text);
      }
      RemoveOthers(folder, known);
      for (auto& city : world.cities.cities) {
        std::string map = drawings + "/City_" + city.slug;
        Write(map + "/metacity.txt", CreateJsonInfoForMetacity(world, city));
        Write(map + "/metacityGridData.txt", AreasAsData(world));
        Write(map + "/cityMovingObjects.txt",
              TrafficAsData(*Files::Read(assets + "/world/templates/City.xml")));
      }
    }
    return Rasterise(files, 1) ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
