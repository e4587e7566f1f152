#include "tools/world/Things.h"

#include <cctype>
#include <stdexcept>

#include "tools/world/Lines.h"
#include "tools/world/Pen.h"

namespace {

constexpr double kOutline = 3;
constexpr double kSizeOfCoded = 100;

// How many numbers stand behind a shape's letter; a path has as many as it likes.
size_t NumbersOf(char kind) {
  switch (std::tolower(kind)) {
    case 'o':
      return 3;
    case 'e':
      return 4;
    case 'r':
      return 5;
    default:
      return 0;
  }
}

std::string Joined(const std::vector<std::string>& words, size_t from, size_t to) {
  std::string all;
  for (size_t i = from; i < to; ++i) all += words[i] + " ";
  return all;
}

}  // namespace

Things::Things(const std::string& file, const Colours& colours) {
  Thing* thing = nullptr;
  for (auto& [text, where] : ReadLines(file)) {
    std::string_view sentences = text;
    if (text[0] != ' ') {
      size_t colon = std::min(text.size(), text.find(':'));
      auto head = Words(text.substr(0, colon));
      if (head.empty() || Has(head[0])) Fail(where, "a thing needs a name of its own");
      thing = &things[head[0]];
      if (head.size() > 1) thing->size = Number(head[1]);
      sentences.remove_prefix(std::min(text.size(), colon + 1));
    }
    if (!thing) Fail(where, "a thing begins with its name");
    for (auto& sentence : Pieces(sentences, ';')) thing->shapes.push_back(Read(sentence, where));
  }
  // Finds every unknown colour and thing before anything is written.
  for (auto& [name, made] : things) {
    Pen pen(colours, *this);
    pen.Thing(name);
  }
}

Things::Shape Things::Read(const std::string& sentence, const std::string& where) {
  auto words = Words(sentence);
  Shape shape{where, words[0][0], {}, {}, {}};
  size_t end = words.size(), numbers = NumbersOf(shape.kind);
  try {
    if (words[0].size() > 1) throw std::invalid_argument("no shape is called '" + words[0] + "'");
    switch (shape.kind) {
      case '+':
        shape.word = words.at(1);
        shape.numbers = {0, 0, 100, 0};  // x, y, size and turn
        for (size_t i = 2; i < end; ++i) shape.numbers.at(i - 2) = Number(words[i]);
        break;
      case 'l':
        shape.numbers = {Number(words.back())};
        shape.word = words.at(end - 2);
        shape.path = Path::From(Joined(words, 1, end - 2));
        break;
      case 's':
      case 'd':
        shape.path = Path::From(Joined(words, 1, end));
        break;
      case 'p':
      case 'P':
        shape.word = words.at(end - 1);
        shape.path = Path::From(Joined(words, 1, end - 1));
        break;
      default:
        if (numbers == 0) throw std::invalid_argument("no shape is called '" + words[0] + "'");
        if (end != numbers + 2) throw std::invalid_argument("wrong number of values");
        for (size_t i = 1; i <= numbers; ++i) shape.numbers.push_back(Number(words[i]));
        shape.word = words.back();
    }
  } catch (const std::logic_error& error) {
    Fail(where, "can't read '" + sentence + "': " + error.what());
  }
  return shape;
}

bool Things::Has(std::string_view name) const {
  return things.contains(name) || CodedThings().contains(name);
}

std::vector<std::string> Things::Names() const {
  std::vector<std::string> names;
  for (auto& [name, thing] : things) names.push_back(name);
  for (auto& [name, draw] : CodedThings()) names.push_back(name);
  return names;
}

double Things::SizeOnMap(std::string_view name) const {
  auto found = things.find(name);
  return found == things.end() ? kSizeOfCoded : found->second.size;
}

void Things::Draw(Pen& pen, const std::string& name) const {
  if (auto coded = CodedThings().find(name); coded != CodedThings().end()) return coded->second(pen);
  auto found = things.find(name);
  if (found == things.end()) throw std::invalid_argument("there is no thing called '" + name + "'");
  for (auto& shape : found->second.shapes) try {
      Draw(pen, shape);
    } catch (const std::invalid_argument& error) {
      Fail(shape.where, error.what());
    }
}

void Things::Draw(Pen& pen, const Shape& shape) {
  constexpr double kSheen = .45, kShade = .16;
  auto& n = shape.numbers;
  double outline = std::isupper(static_cast<unsigned char>(shape.kind)) ? kOutline : 0;
  switch (std::tolower(shape.kind)) {
    case 'o':
      return pen.Oval(n[0], n[1], n[2], n[2], shape.word, outline);
    case 'e':
      return pen.Oval(n[0], n[1], n[2], n[3], shape.word, outline);
    case 'r':
      return pen.Block(n[0], n[1], n[2], n[3], n[4], shape.word, outline);
    case 'p':
      return pen.Draw(shape.path, shape.word, outline);
    case 'l':
      return pen.Draw(shape.path, NONE, n[0], shape.word);
    case 's':
      return pen.Draw(shape.path, WHITE, 0, INK, kSheen);
    case 'd':
      return pen.Draw(shape.path, SHADE, 0, INK, kShade);
    case '+':
      return pen.Thing(shape.word, n[0], n[1], n[2], n[3]);
  }
}
