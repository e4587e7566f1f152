/*
 * Reads, writes and compares records through tables instead of code made for each record. A
 * RecordTable holds a name, a byte offset and a ValueType for each member; Read, Write and Same
 * add the offset to the record's address and leave the rest to that type. SequenceType does the
 * same over items a fixed size apart. The void pointers carry no type, so a table must only be
 * used with the record it was made for.
 */
#include "base/Record.h"

#include <charconv>

#include "base/Log.h"

namespace {

std::vector<std::string> SplitNames(std::string_view names) {
  std::vector<std::string> all;
  size_t at = 0;
  while ((at = names.find_first_not_of(" ,\n\t", at)) != names.npos) {
    size_t end = std::min(names.find_first_of(" ,\n\t", at), names.size());
    all.emplace_back(names.substr(at, end - at));
    at = end;
  }
  return all;
}

}  // namespace

RecordTable RecordTable::Make(std::string_view names,
                              std::initializer_list<std::pair<size_t, const ValueType*>> members) {
  RecordTable table;
  auto list = SplitNames(names);
  size_t i = 0;
  // Names and members are paired by position. The call to at throws when there are fewer names
  // than members.
  for (auto& [offset, type] : members) table.fields.push_back({list.at(i++), offset, type});
  return table;
}

RecordTable RecordTable::With(const RecordTable& base, size_t offset) const {
  RecordTable whole = base;
  // The base counted its offsets from its own start: a member at 4 in a base that lies at 16 is at
  // 20 here.
  for (auto& field : whole.fields) field.offset += offset;
  whole.fields.insert(whole.fields.end(), fields.begin(), fields.end());
  return whole;
}

bool RecordTable::Read(const Json& from, void* to) const {
  if (!from.IsObject()) return false;
  auto& members = from.Members();
  size_t expected = 0;  // most texts have the members in their declared order
  for (auto& [name, value] : members) {
    size_t i = expected;
    // With the fields a, b and c, a text that has a and c finds a at once, expects b, then
    // searches from the start for c. Unknown names are skipped.
    if (i >= fields.size() || fields[i].name != name)
      for (i = 0; i < fields.size() && fields[i].name != name; ++i) {
      }
    if (i == fields.size()) continue;
    expected = i + 1;
    auto& field = fields[i];
    // The member then keeps its value and the reading goes on. A null that the type refuses passes
    // without a warning.
    if (!field.type->Read(value, static_cast<char*>(to) + field.offset) && !value.IsNull())
      Log::Warning("JSON: {} has a value of the wrong kind", name);
  }
  return true;
}

Json RecordTable::Write(const void* from) const {
  Json object = Json::MakeObject();
  for (auto& field : fields) {
    const void* member = static_cast<const char*>(from) + field.offset;
    if (!field.type->IsAbsent(member)) object.Append(field.name, field.type->Write(member));
  }
  return object;
}

bool RecordTable::Same(const void* a, const void* b) const {
  for (auto& field : fields)
    if (!field.type->Same(static_cast<const char*>(a) + field.offset,
                          static_cast<const char*>(b) + field.offset))
      return false;
  return true;
}

bool ReadJson(std::string_view text, const RecordTable& table, void* into) {
  if (text.empty()) return false;  // nothing was kept yet
  std::string why;
  auto json = Json::Parse(text, &why);
  // Fails only when the text doesn't parse or isn't an object, and the record is untouched then.
  // Single members of the wrong kind still give true.
  if (json && table.Read(*json, into)) return true;
  Log::Warning("{} characters are no JSON object: {}", text.size(), json ? "another kind of value" : why);
  return false;
}

double ShortestDouble(float value) {
  char digits[32];
  double shortest = value;
  // 0.1f widened is 0.10000000149011612. Its shortest digits as a float are 0.1, and read as a
  // double they give 0.1.
  auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  std::from_chars(digits, end, shortest);
  return shortest;
}

bool PlainType<std::string>::Read(const Json& from, void* to) const {
  if (from.IsNull() || from.IsArray() || from.IsObject()) return false;
  *static_cast<std::string*>(to) = from.Text();
  return true;
}
Json PlainType<std::string>::Write(const void* from) const {
  return *static_cast<const std::string*>(from);
}
bool PlainType<std::string>::Same(const void* a, const void* b) const {
  return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
}

bool PlainType<Json>::Read(const Json& from, void* to) const {
  *static_cast<Json*>(to) = from;
  // Null is a value like others here, so it replaces what was there.
  return true;
}
Json PlainType<Json>::Write(const void* from) const {
  return *static_cast<const Json*>(from);
}
bool PlainType<Json>::Same(const void* a, const void* b) const {
  return *static_cast<const Json*>(a) == *static_cast<const Json*>(b);
}

bool SequenceType::Read(const Json& from, void* to) const {
  if (!from.IsArray()) return false;
  auto [first, count] = Renew(to, from.Size());
  // The result of each Read is ignored: an item of the wrong kind keeps its place and doesn't fail
  // the list.
  for (size_t i = 0; i < count; ++i) type.Read(from[i], static_cast<char*>(first) + i * size);
  return true;
}

Json SequenceType::Write(const void* from) const {
  Json list = Json::MakeArray();
  auto [first, count] = ItemsOf(const_cast<void*>(from));
  for (size_t i = 0; i < count; ++i) list.Add(type.Write(static_cast<char*>(first) + i * size));
  return list;
}

bool SequenceType::Same(const void* a, const void* b) const {
  auto [x, count] = ItemsOf(const_cast<void*>(a));
  auto [y, others] = ItemsOf(const_cast<void*>(b));
  if (count != others) return false;
  for (size_t i = 0; i < count; ++i)
    if (!type.Same(static_cast<char*>(x) + i * size, static_cast<char*>(y) + i * size)) return false;
  return true;
}

// A vector<bool> packs its items into bits that have no addresses, so it can't go through
// SequenceType's pointers.
bool PlainType<std::vector<bool>>::Read(const Json& from, void* to) const {
  if (!from.IsArray()) return false;
  auto& list = *static_cast<std::vector<bool>*>(to);
  list.clear();
  for (auto& item : from.Items()) list.push_back(item.Bool());
  return true;
}
Json PlainType<std::vector<bool>>::Write(const void* from) const {
  Json list = Json::MakeArray();
  for (bool item : *static_cast<const std::vector<bool>*>(from)) list.Add(item);
  return list;
}
bool PlainType<std::vector<bool>>::Same(const void* a, const void* b) const {
  return *static_cast<const std::vector<bool>*>(a) == *static_cast<const std::vector<bool>*>(b);
}

const std::string& EnumTable::Name(long value) const {
  static const std::string none;
  // When two names share a value, the first one declared is given.
  for (auto& [name, v] : values)
    if (v == value) return name;
  return none;
}

std::optional<long> EnumTable::Find(std::string_view wanted) const {
  for (auto& [name, value] : values)
    if (name == wanted) return value;
  return std::nullopt;
}

EnumTable EnumTable::Make(std::string_view names, std::initializer_list<long> values) {
  EnumTable table;
  auto list = SplitNames(names);
  size_t i = 0;
  for (long value : values) table.values.emplace_back(list.at(i++), value);
  return table;
}
