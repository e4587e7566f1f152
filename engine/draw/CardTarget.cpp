/*
 * Collects convex polygons and sends them to SDL in few calls without changing what lies on top.
 * Fill cuts a shape to the clip, has OnCard put its texture on a page at first use, lets GroupFor
 * pick a group and appends triangles there; they are drawn only in Finish. The numbers in `last`
 * point into `groups`, so both are emptied together, while pages stay as long as something holds
 * them.
 */
#include "engine/draw/CardTarget.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kShared = 1024, kLargestShared = 256;  // the sides of a shared page, and of what goes there

// What lies on the inner side of a line: where `axis` of a corner, times `sign`, isn't below `limit`.
std::vector<Corner> Cut(const std::vector<Corner>& shape, float Vec2::*axis, float sign, float limit) {
  // A negative sign turns the test over. For a right edge at 100 the limit is -100: x = 90 gives
  // 10 and x = 130 gives -30, so the cut lies at 10 / 40 of the way. The texel is cut at the same
  // part, which keeps the picture in place.
  std::vector<Corner> kept;
  for (size_t i = 0; i < shape.size(); ++i) {
    const Corner &p = shape[i], &q = shape[(i + 1) % shape.size()];
    float a = p.at.*axis * sign - limit, b = q.at.*axis * sign - limit;
    if (a >= 0) kept.push_back(p);
    if ((a > 0 && b < 0) || (a < 0 && b > 0))
      kept.push_back({Between(p.at, q.at, a / (a - b)), Between(p.texel, q.texel, a / (a - b))});
  }
  return kept;
}

}  // namespace

CardTarget::CardTarget(SDL_Renderer* renderer) : renderer(renderer) {
  // Adds the source as it is and keeps 1 - alpha of what is there, which fits colors already
  // multiplied by alpha.
  blend = SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                     SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                     SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
  white.Own()[0] = 0xFFFFFFFF;
}

SDL_Point CardTarget::Size() const {
  SDL_Point size{};
  SDL_GetRendererOutputSize(renderer, &size.x, &size.y);
  return size;
}

CardTarget::Page CardTarget::MakePage(int width, int height) const {
  SDL_Texture* made =
      SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!made) return nullptr;
  SDL_SetTextureBlendMode(made, blend);
  SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
  // After the renderer's end its textures are gone already.
  return {made, [alive = alive](SDL_Texture* t) {
            if (*alive) SDL_DestroyTexture(t);
          }};
}

const CardTarget::Place* CardTarget::OnCard(const Texture& texture) {
  // A texture is uploaded once; pixels that change later don't reach the card while onCard is set.
  // A failure isn't stored, so the next Fill tries again.
  if (texture.onCard) return static_cast<Place*>(texture.onCard.get());
  int width = texture.width, height = texture.height;
  auto place = std::make_shared<Place>();
  if (std::max(width, height) > kLargestShared) {
    *place = {MakePage(width, height), {}, {float(width), float(height)}};
    if (!place->page) return nullptr;
    SDL_UpdateTexture(place->page.get(), nullptr, texture.Pixels(), width * 4);
  } else {
    // Its edge is repeated around it, so that it never mixes with its neighbours.
    std::vector<uint32_t> framed;
    for (int y = -1; y <= height; ++y)
      for (int x = -1; x <= width; ++x)
        framed.push_back(
            texture.Pixels()[std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1)]);
    SDL_Rect room{nextX, nextY, width + 2, height + 2};
    // The next row begins below the tallest room of this one: at nextX = 900, a room of 202 would
    // pass 1024. When the page is full too, a new one replaces it, and the old one lives on
    // through its places.
    if (room.x + room.w > kShared) room.x = 0, room.y += std::exchange(rowHeight, 0);
    if (!shared || room.y + room.h > kShared) {
      shared = MakePage(kShared, kShared);
      room.x = room.y = rowHeight = 0;
    }
    if (!shared) return nullptr;
    SDL_UpdateTexture(shared.get(), &room, framed.data(), room.w * 4);
    nextX = room.x + room.w;
    nextY = room.y;
    rowHeight = std::max(rowHeight, room.h);
    *place = {shared, {float(room.x + 1), float(room.y + 1)}, {kShared, kShared}};
  }
  texture.onCard = place;
  return place.get();
}

// The first group of this page that draws after everything that lies there already.
CardTarget::Group& CardTarget::GroupFor(const Page& page, Box where) {
  auto cell = [](int pixel) { return std::clamp(pixel / kCell, 0, kCells - 1); };
  int left = cell(where.left), right = cell(where.right), top = cell(where.top), bottom = cell(where.bottom);
  // A shape may not go into a group before the highest one in its cells, or it would slip under
  // what lies there. With page A in group 0 and B in group 1, another shape of A joins 0 where B
  // hasn't drawn, but gets group 2 over B. Pixels beyond the last cell count as in it, which can
  // cost calls but keeps the order.
  int group = 0;
  for (int y = top; y <= bottom; ++y)
    group = std::max(group, *std::max_element(last[y] + left, last[y] + right + 1));
  while (group < int(groups.size()) && groups[size_t(group)].page != page) ++group;
  if (group == int(groups.size())) groups.push_back({page, {}, {}});
  for (int y = top; y <= bottom; ++y) std::fill(last[y] + left, last[y] + right + 1, group);
  return groups[size_t(group)];
}

void CardTarget::Fill(const Texture* texture, const Corner* corners, int count, Color tint) {
  if (count < 3 || clip.IsEmpty()) return;
  Vec2 low = corners[0].at, high = low;
  for (int i = 1; i < count; ++i) {
    low = {std::min(low.x, corners[i].at.x), std::min(low.y, corners[i].at.y)};
    high = {std::max(high.x, corners[i].at.x), std::max(high.y, corners[i].at.y)};
  }
  float left = float(clip.left), top = float(clip.top), right = float(clip.right),
        bottom = float(clip.bottom);
  if (!(low.x < right && high.x > left && low.y < bottom && high.y > top)) return;
  std::vector<Corner> cut;
  if (low.x < left || low.y < top || high.x > right || high.y > bottom) {
    cut = Cut(Cut({corners, corners + count}, &Vec2::x, 1, left), &Vec2::x, -1, -right);
    cut = Cut(Cut(cut, &Vec2::y, 1, top), &Vec2::y, -1, -bottom);
    corners = cut.data();
    count = int(cut.size());
  }

  const Place* place = OnCard(texture ? *texture : white);
  if (!place) return;
  auto& [page, vertices, indices] =
      GroupFor(place->page, {int(std::max(low.x, left)), int(std::max(low.y, top)),
                             int(std::min(high.x, right)), int(std::min(high.y, bottom))});
  auto part = [](float p) { return std::clamp(p, 0.f, 1.f); };  // SDL refuses a group with any other
  auto byte = [&](float p) { return Uint8(part(p) * 255 + 0.5f); };
  SDL_Color color{byte(tint.r), byte(tint.g), byte(tint.b), byte(tint.a)};
  // Indices count from the start of the group, so they begin after what it holds. Five corners
  // give the triangles 0 1 2, 0 2 3 and 0 3 4, which fits convex shapes only.
  int first = int(vertices.size());
  for (int i = 0; i < count; ++i) {
    Vec2 texel = place->corner + (texture ? corners[i].texel : Vec2{});
    vertices.push_back({{corners[i].at.x, corners[i].at.y},
                        color,
                        {part(texel.x / place->pageSize.x), part(texel.y / place->pageSize.y)}});
    if (i >= 2) indices.insert(indices.end(), {first, first + i - 1, first + i});
  }
}

void CardTarget::Finish() {
  for (auto& group : groups)
    SDL_RenderGeometry(renderer, group.page.get(), group.vertices.data(), int(group.vertices.size()),
                       group.indices.data(), int(group.indices.size()));
  groups.clear();
  std::fill(&last[0][0], &last[0][0] + kCells * kCells, 0);
}
