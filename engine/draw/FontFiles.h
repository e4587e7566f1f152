#pragma once

#include <SDL2/SDL_ttf.h>

#include <string>

// The opened fonts, for those who set and draw text.
namespace FontFiles {

// The order in which fonts are asked for a character.
int First(bool header, char32_t character);
bool IsEmoji(int font);
// Opened in that size in pixels, with an outline of that many pixels; null when the file is missing.
TTF_Font* Open(int font, int pixels, int outline);
// Tells the font how the next text runs.
void Direct(TTF_Font* font, bool rightToLeft, const char* script);

}  // namespace FontFiles
