#pragma once

#include <string>
#include <string_view>
#include <vector>

// A line of one of the world's texts, without its comment, and where it stands: "things.txt:12".
struct TextLine {
  std::string text, where;
};
// Those with something in them. "# " begins a comment.
std::vector<TextLine> ReadLines(const std::string& file);

std::vector<std::string> Words(std::string_view text);
// The pieces between marks, without the spaces around them; empty ones are left out.
std::vector<std::string> Pieces(std::string_view text, char mark);
double Number(const std::string& word);  // throws when it is none
