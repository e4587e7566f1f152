#pragma once

#include <SDL2/SDL.h>

#include <memory>
#include <vector>

#include "engine/draw/DrawTarget.h"
#include "engine/draw/Texture.h"

// Draws with the graphics card, in few calls: shapes that share a texture go there together as long as
// nothing else lies between them, and words and other small textures share pages.
class CardTarget : public DrawTarget {
 public:
  explicit CardTarget(SDL_Renderer* renderer);
  ~CardTarget() override { *alive = false; }

  void Fill(const Texture* texture, const Corner* corners, int count, Color tint) override;
  void SetClip(int left, int top, int right, int bottom) override { clip = {left, top, right, bottom}; }
  int Width() const override { return Size().x; }
  int Height() const override { return Size().y; }
  // Draws all that was filled since the last time.
  void Finish();

 private:
  using Page = std::shared_ptr<SDL_Texture>;
  // Where a texture lies on the card.
  struct Place {
    Page page;
    Vec2 corner, pageSize;
  };
  struct Group {
    Page page;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
  };
  SDL_Point Size() const;
  Page MakePage(int width, int height) const;
  const Place* OnCard(const Texture& texture);
  Group& GroupFor(const Page& page, Box where);

  SDL_Renderer* renderer;
  SDL_BlendMode blend;
  Texture white{1, 1};
  std::shared_ptr<bool> alive = std::make_shared<bool>(true);
  Box clip;

  std::vector<Group> groups;
  // The last group that draws in each cell of the screen.
  static constexpr int kCell = 32, kCells = 128;
  int last[kCells][kCells] = {};

  // The page that is being filled, row by row.
  Page shared;
  int nextX = 0, nextY = 0, rowHeight = 0;
};
