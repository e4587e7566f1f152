/*
 * Keeps files in a cache folder under the SHA-256 of their content and fetches missing ones over
 * HTTP. Catalogues map keys to hashes, sizes and needs. `CheckCatalogues` fills `onServer`, so it
 * has to come before `UpdateCatalogues`, which replaces catalogues. `Download` turns a key and its
 * needs into a `Job`; jobs share one `Fetch` for each hash, and `End` checks, stores and reports.
 * `LoadAs` adds a last step that makes an object from the bytes.
 */
#include "engine/AssetStore.h"

#include <filesystem>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/core/Run.h"

namespace {

constexpr double kSecondsForCatalogue = 15, kSecondsForFile = 120;
constexpr double kSilence = 12;       // seconds without a word of any file: then all of them are given up
constexpr int kMostConnections = 32;  // a new phone fetches some 200 files
constexpr int64_t kLargestFile = 64 << 20;
constexpr const char* kVersions = "versions.json";

// Hashes name files in the cache, so nothing else may pass for one.
bool IsHash(std::string_view text) {
  // Sixty-four lowercase hex digits, the form of a SHA-256; no slash or dot fits, so such a name
  // can't lead out of the cache folder.
  return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

std::optional<AssetCatalogue> ReadCatalogue(const std::string& text) {
  AssetCatalogue catalogue;
  if (!ReadJson(text, catalogue)) return std::nullopt;
  // One bad entry refuses the whole catalogue. The size is checked here because it later limits
  // the download in `Begin`.
  for (auto& [key, entry] : catalogue.assets)
    if (!IsHash(entry.hash) || entry.size < 0 || entry.size > kLargestFile) return std::nullopt;
  return catalogue;
}

// Any other JSON, say of a network that wants a login first, would pass for a store that has become empty.
std::optional<AssetVersions> ReadVersions(const std::string& text) {
  auto json = Json::Parse(text);
  if (!json || !(*json)["catalogues"].IsObject()) return std::nullopt;
  return FromJson<AssetVersions>(*json);
}

std::string ProblemOf(const HttpReply& reply) {
  if (!reply.IsAnswered()) return reply.problem;
  return reply.status == 200 ? "" : fmt::format("the server answered {}", reply.status);
}

// What comes from the loop enters the run in which it was asked for, if there is one.
template <class F>
auto Within(F call) {
  return [run = Run::IsAny() ? &Run::Current() : nullptr, call](const auto&... with) {
    if (!run) return call(with...);
    run->Guard("an answer of the asset store", nullptr, [&] { call(with...); });
  };
}

std::string Encoded(const std::string& path) {
  return Replace(UrlEncode(path), "%2F", "/");
}

}  // namespace

// One wish for a key and what it needs.
struct AssetStore::Job {
  Done done;
  Progress onProgress;
  std::map<std::string, double> sizes, parts;  // by hash

  // Weighs files by size: with 300 bytes half here and 100 bytes not begun, it tells 150 / 400 =
  // 0.375.
  void Tell() const {
    double all = 0, here = 0;
    for (auto& [hash, size] : sizes) {
      all += size;
      here += size * parts.at(hash);
    }
    if (onProgress && done) onProgress(all > 0 ? here / all : 1);
  }
  void End(const std::string& problem) {
    // `done` is emptied before it is called, so a job reports once, however many of its files
    // fail.
    if (auto tell = std::exchange(done, nullptr)) tell(problem);
  }
};

// One file on its way, for all who wait for it.
struct AssetStore::Fetch {
  HttpClient::Call call;
  std::vector<std::shared_ptr<Job>> jobs;
};

AssetStore::AssetStore(Loop& loop, std::string cache)
    : loop(loop), cacheFolder(std::move(cache)), client(loop, kMostConnections) {
  auto stored = Files::Load<AssetVersions>(cacheFolder + "/" + kVersions);
  if (!stored) return;
  for (auto& [name, hash] : stored->catalogues) {
    // A catalogue whose file is missing, damaged or unreadable is left out of `versions` too, so
    // `CheckCatalogues` names it again if the server lists it.
    auto text = IsHash(hash) ? ReadChecked(hash) : std::nullopt;
    auto catalogue = text ? ReadCatalogue(*text) : std::nullopt;
    if (!catalogue) continue;
    catalogues[name] = std::move(*catalogue);
    versions.catalogues[name] = hash;
  }
}

void AssetStore::Ask(const std::string& path, std::function<void(const HttpReply&)> done) {
  std::erase_if(questions, [](auto& call) { return call.IsDone(); });
  HttpRequest request{"GET", address + "/" + Encoded(path)};
  request.seconds = kSecondsForCatalogue;
  questions.push_back(client.Send(std::move(request), Within(std::move(done))));
}

// Lets the caller return before it hears the result, and drops the call if `alive` has gone by
// then.
void AssetStore::Soon(std::function<void()> call) {
  loop.Post([still = std::weak_ptr(alive), entering = Within(std::move(call))] {
    if (!still.expired()) entering();
  });
}

void AssetStore::CheckCatalogues(
    std::function<void(const std::string& problem, std::vector<std::string> names)> done) {
  Ask(kVersions, [this, done](const HttpReply& reply) {
    std::string problem = ProblemOf(reply);
    auto now = ReadVersions(reply.body);
    if (problem.empty() && !now) problem = "the list of catalogues can't be read";
    if (!problem.empty()) return done(problem, {});
    onServer = *now;
    std::vector<std::string> names;
    for (auto& [name, hash] : onServer.catalogues)
      if (auto own = versions.catalogues.find(name); own == versions.catalogues.end() || own->second != hash)
        names.push_back(name);
    for (auto& [name, hash] : versions.catalogues)
      if (!onServer.catalogues.contains(name)) names.push_back(name);
    done("", names);
  });
}

void AssetStore::UpdateCatalogues(std::vector<std::string> names, Done done) {
  struct Update {
    std::map<std::string, std::string> texts;
    size_t left = 0;
    Done done;
  };
  // Texts are gathered here and taken over together after the last one, so one that fails leaves
  // the catalogues in use as they were.
  auto update = std::make_shared<Update>();
  update->done = std::move(done);
  for (auto& name : names) update->texts[name];  // one that the server has no more stays empty
  std::erase_if(names, [this](auto& name) { return !onServer.catalogues.contains(name); });
  update->left = names.size();
  auto finish = [this, update] {
    TakeOver(update->texts);
    if (auto tell = std::exchange(update->done, nullptr)) tell("");
  };
  // There may still be names to remove, so `finish` runs even with nothing to fetch.
  if (names.empty()) return Soon(finish);
  for (auto& name : names)
    Ask(name + ".json", [this, update, name, finish](const HttpReply& reply) {
      if (!update->done) return;
      std::string problem = ProblemOf(reply);
      bool isListed = ToHex(Sha256(reply.body)) == onServer.catalogues[name];
      if (problem.empty() && !(isListed && ReadCatalogue(reply.body))) problem = "it can't be read";
      if (!problem.empty())
        return std::exchange(update->done, nullptr)(fmt::format("catalogue {}: {}", name, problem));
      update->texts[name] = reply.body;
      if (--update->left == 0) finish();
    });
}

void AssetStore::TakeOver(const std::map<std::string, std::string>& texts) {
  for (auto& [name, text] : texts) {
    catalogues.erase(name);
    versions.catalogues.erase(name);
    if (text.empty()) continue;
    std::string hash = ToHex(Sha256(text));
    Files::Write(PlaceOf(hash), text);
    // Relies on `UpdateCatalogues`: a text that isn't empty has been read there once with success.
    catalogues[name] = *ReadCatalogue(text);
    versions.catalogues[name] = hash;
  }
  // The list is saved after the files it names are written, and unused files go last, when the new
  // catalogues no longer name them.
  Files::Save(cacheFolder + "/" + kVersions, versions);
  DropUnused();
}

void AssetStore::DropUnused() const {
  std::set<std::string> used;
  for (auto& [name, hash] : versions.catalogues) used.insert(hash);
  for (auto& [name, catalogue] : catalogues)
    for (auto& [key, entry] : catalogue.assets) used.insert(entry.hash);
  for (auto& file : Files::List(cacheFolder))
    if (IsHash(file) && !used.contains(file)) Files::Remove(PlaceOf(file));
}

// The first catalogue that has the key wins. The result points into it, so don't keep it across
// `TakeOver`.
const AssetEntry* AssetStore::Find(std::string_view key, std::string* in) const {
  for (auto& [name, catalogue] : catalogues)
    if (auto found = catalogue.assets.find(std::string(key)); found != catalogue.assets.end()) {
      if (in) *in = name;
      return &found->second;
    }
  return nullptr;
}

std::set<std::string> AssetStore::WithNeeds(std::string_view key) const {
  std::set<std::string> keys;
  std::vector<std::string> next{std::string(key)};
  while (!next.empty()) {
    std::string one = std::move(next.back());
    next.pop_back();
    const AssetEntry* entry = Find(one);
    // `insert` succeeds once for a key, which ends circles: if A needs B and B needs A, the result
    // is both. Needs that no catalogue knows are left out, so callers can use `Find` on each key
    // without a check.
    if (entry && keys.insert(one).second) next.insert(next.end(), entry->needs.begin(), entry->needs.end());
  }
  return keys;
}

std::optional<std::string> AssetStore::Read(std::string_view key) {
  const AssetEntry* entry = Find(key);
  return entry ? ReadChecked(entry->hash) : std::nullopt;
}

std::optional<std::string> AssetStore::ReadChecked(const std::string& hash) {
  auto bytes = Files::Read(PlaceOf(hash));
  if (bytes && ToHex(Sha256(*bytes)) == hash) {
    whole.insert(hash);
    return bytes;
  }
  whole.erase(hash);
  if (bytes) Log::Warning("a stored asset was damaged and is fetched anew");
  return std::nullopt;
}

bool AssetStore::IsWhole(const std::string& hash) {
  // A file once found whole is only looked for afterwards, which saves reading it again;
  // `ReadChecked` still hashes it each time.
  return whole.contains(hash) ? Files::Has(PlaceOf(hash)) : ReadChecked(hash).has_value();
}

bool AssetStore::IsHere(std::string_view key) {
  auto keys = WithNeeds(key);
  // For an unknown key the set is empty, and `all_of` alone would call that complete.
  return !keys.empty() &&
         std::all_of(keys.begin(), keys.end(), [this](auto& one) { return IsWhole(Find(one)->hash); });
}

bool AssetStore::Download(std::string_view key, Done done, Progress onProgress) {
  // In this case `done` is not called; the return value is the only answer.
  if (!Knows(key)) return false;
  auto job = std::make_shared<Job>();
  // `Tell` takes a job without `done` for an ended one, so a missing one is replaced by an empty
  // function.
  job->done = done ? std::move(done) : [](const std::string&) {};
  job->onProgress = std::move(onProgress);
  std::vector<std::string> missing;
  for (auto& one : WithNeeds(key)) {
    const AssetEntry& entry = *Find(one);
    bool here = IsWhole(entry.hash);
    job->sizes[entry.hash] = double(entry.size);
    job->parts[entry.hash] = here ? 1 : 0;
    if (!here) missing.push_back(one);
  }
  for (auto& one : missing) Begin(one, job);
  if (missing.empty())
    Soon([job] {
      job->Tell();
      job->End("");
    });
  return true;
}

void AssetStore::Begin(const std::string& key, const std::shared_ptr<Job>& job) {
  std::string catalogue;
  const AssetEntry& entry = *Find(key, &catalogue);
  std::string hash = entry.hash;
  auto& fetch = fetches[hash];
  if (fetch) {
    fetch->jobs.push_back(job);
    return;
  }
  fetch = std::make_shared<Fetch>();
  fetch->jobs.push_back(job);
  HttpRequest request{"GET", address + "/" + Encoded(catalogue + "/" + entry.file)};
  request.seconds = kSecondsForFile;
  request.largest = size_t(entry.size);
  request.onProgress = Within([this, weak = std::weak_ptr(fetch), hash](double part) {
    auto on = weak.lock();
    if (!on) return;
    WaitForMore();
    for (auto& waiting : on->jobs) {
      waiting->parts[hash] = part;
      waiting->Tell();
    }
  });
  fetch->call =
      client.Send(std::move(request), Within([this, hash](const HttpReply& reply) { End(hash, reply); }));
  WaitForMore();
}

void AssetStore::WaitForMore() {
  silence = loop.After(kSilence, Within([this] {
                         // Goes through a copy, because `End` takes entries out of `fetches` and
                         // its callbacks may begin or end others; hence the second look.
                         for (auto waiting = fetches; auto& [hash, fetch] : waiting)
                           if (fetches.contains(hash)) End(hash, {0, "no answer in time"});
                       }));
}

// What can be fetched again leaves the last of the disk to the player's progress.
bool AssetStore::Store(const std::string& hash, const std::string& bytes) const {
  constexpr uintmax_t kForProgress = 4 << 20;
  std::error_code error;
  auto room = std::filesystem::space(cacheFolder, error).available;
  // A file of 1 MiB needs more than 5 MiB free. Where the space can't be measured, writing is
  // tried all the same.
  return (error || room > bytes.size() + kForProgress) && Files::Write(PlaceOf(hash), bytes);
}

void AssetStore::End(const std::string& hash, const HttpReply& reply) {
  // The hash must be in `fetches`. It is taken out before any callback, so one that asks for the
  // file again starts a new fetch instead of joining this one.
  auto fetch = fetches.extract(hash).mapped();
  WaitForMore();
  std::string problem = ProblemOf(reply);
  if (problem.empty() && ToHex(Sha256(reply.body)) != hash) problem = "what came isn't what was asked for";
  if (problem.empty() && !Store(hash, reply.body)) problem = kNoRoom;
  if (problem.empty()) whole.insert(hash);
  for (auto& job : fetch->jobs) {
    // A part of 1 doesn't yet mean complete, as progress may reach it before the bytes are
    // checked; so the test below asks `whole`.
    job->parts[hash] = 1;
    if (!problem.empty()) {
      // One lost file ends the job; its other fetches go on, and what they bring is kept for the
      // next attempt.
      job->End(problem);
    } else if (std::all_of(job->parts.begin(), job->parts.end(),
                           [this](auto& part) { return whole.contains(part.first); })) {
      job->Tell();
      job->End("");
    }
  }
}

bool AssetStore::LoadAs(std::type_index kind, std::string_view key, Loaded done) {
  return Download(key, [this, kind, key = std::string(key), done](std::string problem) {
    auto made = problem.empty() ? Make(kind, key, problem) : nullptr;
    done(made, problem);
  });
}

std::shared_ptr<void> AssetStore::Make(std::type_index kind, const std::string& key, std::string& problem) {
  const AssetEntry* entry = Find(key);
  auto maker = makers.find(kind);
  // The catalogues may have been replaced while the file was on its way.
  if (!entry) problem = "the catalogues hold it no more";
  if (maker == makers.end()) problem = "nobody knows how to make assets of this kind";
  if (!problem.empty()) return nullptr;
  // Weak pointers let users share an object while one of them holds it. The hash in the key gives
  // changed content an object of its own.
  auto& kept = held[{kind, key + " " + entry->hash}];
  if (auto made = kept.lock()) return made;
  auto bytes = ReadChecked(entry->hash);
  if (!bytes) {
    problem = "the stored file is damaged";
    return nullptr;
  }
  auto made = maker->second(key, *bytes);
  kept = made;
  return made;
}
