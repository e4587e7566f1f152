#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/draw/Texture.h"

// One picture, at full, half and quarter size.
struct Art {
  std::string name;  // "icons/coin"
  Vec2 size;         // in reference units
  // How much of each side keeps its size when the picture is stretched: left, top, right, bottom.
  float slice[4] = {};
  bool turns = false;  // an arrow, which points the other way in a right-to-left language
  // How far it may reach beyond its rectangle on each side: the ears of a dice, the wings of a frame. Only
  // what is drawn whole, without round corners, shows them.
  float rim = 0;
  bool IsSliced() const { return slice[0] + slice[1] + slice[2] + slice[3] > 0; }

  // A copy lies somewhere in a page; its clear border is left out.
  struct Copy {
    std::shared_ptr<const Texture> page;
    Vec2 corner, size;  // in the page
    Vec2 left;          // how much was left out at the left and the top, in pixels of the copy
    float scale = 1;    // pixels for each reference unit
  };
  // The largest first.
  const std::vector<Copy>& Copies() const;

  // A whole texture as a picture.
  static std::shared_ptr<Art> From(std::shared_ptr<const Texture> texture, std::string name);
  // A PNG or JPEG, which is decoded when it is first drawn; null when it is neither.
  static std::shared_ptr<Art> FromBytes(const std::string& bytes, const std::string& name);

  mutable std::vector<Copy> copies;
  mutable std::string undecoded;
};

// The baked pictures. A page is mapped when one of its pictures is asked for.
class ArtStore {
 public:
  static void SetFolder(const std::string& folder);
  // Null, and a line in the log at the first time, when there is none of this name.
  static std::shared_ptr<const Art> Find(std::string_view name);
  static bool Has(std::string_view name);
  // Gives pages back whose pictures nobody holds any more. Not while something is drawn.
  static void Tidy();
  // Pictures that didn't come with the app, by their own names. One that several add is there until the last
  // of them removes it.
  static void Add(std::shared_ptr<Art> art);
  static void Remove(const std::string& name);
};
