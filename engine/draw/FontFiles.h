#pragma once

#include <SDL2/SDL_ttf.h>

#include <string>

// The opened fonts, for those who set and draw text.
namespace FontFiles {

// The order in which fonts are asked for a character.
int First(bool header, char32_t character);
bool IsEmoji(int font);
// In that size in pixels, with an outline of that many pixels, until the file is asked for in another; null
// when it is missing.
TTF_Font* Open(int font, int pixels, int outline);
// Tells the font how the next text runs.
void Direct(TTF_Font* font, bool rightToLeft, const char* script);

}  // namespace FontFiles
