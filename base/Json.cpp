/*
 * Turns JSON text into a tree of Json values and back. Parsing runs through parser events: Builder
 * keeps the containers that are still open on a stack and moves each finished one into its parent,
 * so the last to close becomes the result. Dump walks the tree recursively into one string.
 * Lookups hand out references into the tree or to shared empty values, and the conversions between
 * kinds build on one another, Bool and Int leaning on Number.
 */
#include "base/Json.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

constexpr size_t kDeepest = 200, kLongest = 256 << 20;

// Builds the tree while the text is read, without a second one in between.
class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Json top;
  std::string error;

  bool null() override { return Put({}); }
  bool boolean(bool v) override { return Put(v); }
  bool number_integer(number_integer_t v) override { return Put(Json(int64_t(v))); }
  bool number_unsigned(number_unsigned_t v) override {
    // The parser reports whole numbers without a minus sign here. Those above 9223372036854775807
    // don't fit int64_t and become the nearest double instead of wrapping to a negative number.
    return v > uint64_t(std::numeric_limits<int64_t>::max()) ? Put(double(v)) : Put(Json(int64_t(v)));
  }
  bool number_float(number_float_t v, const string_t&) override { return Put(v); }
  bool string(string_t& v) override { return Put(std::move(v)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(Json::MakeObject()); }
  bool end_object() override { return Close(); }
  bool start_array(size_t) override { return Open(Json::MakeArray()); }
  bool end_array() override { return Close(); }
  bool key(string_t& v) override {
    // Names the next value in the innermost open object. Each key overwrites the slot, so one for
    // each open container is enough.
    names.back() = std::move(v);
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& e) override {
    error = e.what();
    if (size_t kind = error.find("] "); kind != error.npos) error.erase(0, kind + 2);
    return false;
  }

 private:
  bool Put(Json v) {
    if (open.empty())
      top = std::move(v);
    else if (open.back().IsArray())
      open.back().Add(std::move(v));
    else
      open.back().Append(std::move(names.back()), std::move(v));
    return true;
  }
  bool Open(Json v) {
    // Returning false stops the parser. 200 open containers are allowed and the next one fails,
    // which also bounds how deep Write recurses for a parsed tree.
    if (open.size() >= kDeepest) {
      error = "nested too deeply";
      return false;
    }
    open.push_back(std::move(v));
    names.emplace_back();
    return true;
  }
  bool Close() {
    // The container leaves both stacks before Put, which then sees its parent. In {"a":[1]} the
    // closing array finds "a" as the last name again and is appended under it.
    Json done = std::move(open.back());
    open.pop_back();
    names.pop_back();
    return Put(std::move(done));
  }
  std::vector<Json> open;
  std::vector<std::string> names;
};

void Quote(std::string& to, std::string_view text) {
  to += '"';
  // Unsigned, since a signed char would make the bytes of UTF-8 beyond ASCII negative and catch
  // them as control characters. They pass through unchanged.
  for (unsigned char c : text) {
    if (c == '"' || c == '\\') {
      to += '\\';
      to += char(c);
    } else if (c == '\n') {
      to += "\\n";
    } else if (c < 0x20) {
      constexpr char hex[] = "0123456789abcdef";
      to += "\\u00";
      to += hex[c >> 4];
      to += hex[c & 15];
    } else {
      to += char(c);
    }
  }
  to += '"';
}

void Write(std::string& to, const Json& json, int indent, int depth) {
  auto line = [&](int d) {
    if (indent < 0) return;
    to += '\n';
    to.append(size_t(indent * d), ' ');
  };
  if (json.IsNull()) {
    to += "null";
  } else if (json.IsBool()) {
    to += json.Bool() ? "true" : "false";
  } else if (json.IsText()) {
    Quote(to, json.Text());
  } else if (json.IsNumber()) {
    // Infinity and NaN have no form in JSON, so Text falls back to null for them.
    to += json.Text("null");
  } else if (json.IsArray()) {
    to += '[';
    for (size_t i = 0; i < json.Size(); ++i) {
      if (i) to += ',';
      line(depth + 1);
      Write(to, json[i], indent, depth + 1);
    }
    if (json.Size()) line(depth);
    to += ']';
  } else {
    to += '{';
    bool first = true;
    for (auto& [name, value] : json.Members()) {
      if (!std::exchange(first, false)) to += ',';
      line(depth + 1);
      Quote(to, name);
      to += indent < 0 ? ":" : ": ";
      Write(to, value, indent, depth + 1);
    }
    if (json.Size()) line(depth);
    to += '}';
  }
}

const Json kNull;

}  // namespace

Json::Json() noexcept = default;
Json::Json(bool value) : value(value) {}
Json::Json(long long value) : value(int64_t(value)) {}
Json::Json(double value) : value(value) {}
Json::Json(std::string_view text) : value(std::string(text)) {}
Json::Json(std::string text) : value(std::move(text)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json::~Json() = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
bool Json::operator==(const Json&) const = default;

Json Json::MakeArray(Array items) {
  Json json;
  json.value = std::move(items);
  return json;
}

Json Json::MakeObject(std::initializer_list<Member> members) {
  Json json;
  json.value = Object(members);
  return json;
}

std::optional<Json> Json::Parse(std::string_view text, std::string* whyNot) {
  Builder builder;
  // The length is checked before the parser starts, so an empty error afterwards stands for too
  // long a text.
  bool fine = text.size() <= kLongest && nlohmann::json::sax_parse(text.begin(), text.end(), &builder);
  if (fine) return std::move(builder.top);
  if (whyNot) *whyNot = builder.error.empty() ? "too long" : builder.error;
  return std::nullopt;
}

std::string Json::Dump(int indent) const {
  std::string text;
  Write(text, *this, indent, 0);
  return text;
}

bool Json::Bool(bool fallback) const {
  if (auto b = std::get_if<bool>(&value)) return *b;
  if (IsNumber()) return Number() != 0;
  if (IsText()) return Text() == "true" || Text() == "1" || (Text() != "false" && Text() != "0" && fallback);
  return fallback;
}

int64_t Json::Int(int64_t fallback) const {
  if (auto i = std::get_if<int64_t>(&value)) return *i;
  if (auto b = std::get_if<bool>(&value)) return *b;
  if (!std::holds_alternative<double>(value) && !IsText()) return fallback;
  if (auto t = std::get_if<std::string>(&value)) {
    int64_t whole = 0;
    // Read as a whole number first: by way of a double, 9007199254740993 would become
    // 9007199254740992. All of the text must be used up, so 12px fails here and in Number.
    auto [end, error] = std::from_chars(t->data(), t->data() + t->size(), whole);
    if (error == std::errc() && end == t->data() + t->size()) return whole;
  }
  double number = Number(NAN);
  // NAN fails the comparison and so leads to the fallback. The limit lies just below 2^63, from
  // where the cast is undefined. Fractions are cut off: 2.9 gives 2 and -2.9 gives -2.
  return std::abs(number) < 9.2e18 ? int64_t(number) : fallback;
}

double Json::Number(double fallback) const {
  if (auto i = std::get_if<int64_t>(&value)) return double(*i);
  if (auto d = std::get_if<double>(&value)) return *d;
  if (auto t = std::get_if<std::string>(&value)) {
    double number = 0;
    auto [end, error] = std::from_chars(t->data(), t->data() + t->size(), number);
    if (error == std::errc() && end == t->data() + t->size()) return number;
  }
  return fallback;
}

std::string Json::Text(std::string fallback) const {
  if (auto t = std::get_if<std::string>(&value)) return *t;
  if (auto b = std::get_if<bool>(&value)) return *b ? "true" : "false";
  char digits[40];
  std::to_chars_result end{};
  // A double gets the fewest digits that read back the same. 3.0 becomes 3, which Parse then makes
  // an int64_t, so the two values no longer compare equal.
  if (auto i = std::get_if<int64_t>(&value))
    end = std::to_chars(digits, digits + sizeof digits, *i);
  else if (auto d = std::get_if<double>(&value); d && std::isfinite(*d))
    end = std::to_chars(digits, digits + sizeof digits, *d);
  else
    return fallback;
  return std::string(digits, end.ptr);
}

const Json& Json::operator[](std::string_view name) const {
  auto& members = Members();
  // Append and Parse can leave several members with one name; searching from the back finds the
  // latest.
  for (size_t i = members.size(); i-- > 0;)
    if (members[i].first == name) return members[i].second;
  return kNull;
}

const Json& Json::operator[](size_t index) const {
  // The int overload turns -1 into a huge size_t, which ends here as null too.
  return index < Items().size() ? Items()[index] : kNull;
}

bool Json::Has(std::string_view name) const {
  // A member that holds null counts as there, which operator[] can't tell.
  for (auto& [n, v] : Members())
    if (n == name) return true;
  return false;
}

size_t Json::Size() const {
  return IsObject() ? Members().size() : Items().size();
}

const Json::Array& Json::Items() const {
  static const Array none;
  auto items = std::get_if<Array>(&value);
  return items ? *items : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  auto members = std::get_if<Object>(&value);
  return members ? *members : none;
}

Json& Json::Set(std::string_view name, Json to) {
  // Whatever isn't an object is dropped here, text and lists as well as null. The new value is
  // held by value, so it may have been copied from this very one.
  if (!IsObject()) value = Object();
  auto& members = std::get<Object>(value);
  for (auto& [n, v] : members)
    if (n == name) {
      v = std::move(to);
      return *this;
    }
  return Append(std::string(name), std::move(to));
}

Json& Json::Append(std::string name, Json to) {
  if (!IsObject()) value = Object();
  std::get<Object>(value).emplace_back(std::move(name), std::move(to));
  return *this;
}

Json& Json::Add(Json item) {
  if (!IsArray()) value = Array();
  std::get<Array>(value).push_back(std::move(item));
  return *this;
}
