/*
 * Fetches catalogues and assets through GameAssets in coroutines that retry. A request for a key
 * joins the waiting list in its DownloadData; the first one starts DownloadAsset, which lets a
 * running catalogue update finish, loads, and then tells all who wait. Await builds on this: what
 * failed goes into missing and is asked for again when the socket connects. Assets load only while
 * downloadStatusForCatalogs is Downloaded, so DownloadCatalogs has to succeed first.
 */
#include "app/AddressableDownloadController.h"

#include <optional>

#include "base/Log.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "net/CSocketHandler.h"

COMPONENT(AddressableDownloadController);

namespace {

constexpr int MAX_RETRY_COUNT = 3;
constexpr double RETRY_DELAY = 5, RETRY_DELAY_FOR_CATALOGS = 0.5;
constexpr const char* kUnknown = "Key is not valid";

// What the store answers to one question. It may come after whoever asked has gone.
class Answer {
 public:
  bool IsDone() const { return problem->has_value(); }
  const std::string& Problem() const { return **problem; }
  AssetStore::Done Taker() const {
    return [problem = problem](const std::string& said) { *problem = said; };
  }

 private:
  // Shared with the function that Taker hands out, so a late answer still has a place to write to.
  // No value means no answer yet; an empty string means success.
  std::shared_ptr<std::optional<std::string>> problem = std::make_shared<std::optional<std::string>>();
};

}  // namespace

void AddressableDownloadController::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &AddressableDownloadController::OnSocket);
}

void AddressableDownloadController::OnSocket(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  // The list is emptied before the calls run, because an Await that fails again puts itself back
  // into missing.
  for (auto& again : std::exchange(missing, {})) again();
}

void AddressableDownloadController::ShowPicture(const std::string& key, Image& into) {
  auto show = [&into](const DownloadData& data) {
    into.SetPicture(std::any_cast<std::shared_ptr<Art>>(data.result));
  };
  // The handler names the image as its owner, and Await repeats a failed request only while the
  // handler is alive.
  Await<Art>(key, {&into, show});
}

void AddressableDownloadController::DownloadCatalogs(HandlerOf<> updated) {
  if (updated.IsAlive()) {
    // Taking the handler out before adding it keeps one that asks twice from being told twice.
    onUpdateCatalogs -= updated;
    onUpdateCatalogs += updated;
  }
  // The run in progress serves this asker too, since the handler is already on the event.
  if (downloadCatalogsCoroutine.IsRunning()) return;
  // Nobody takes the last failure for this one's.
  if (downloadStatusForCatalogs == DownloadStatus::Failed)
    downloadStatusForCatalogs = DownloadStatus::Retrying;
  downloadCatalogsCoroutine = CheckForCatalogsUpdateCoroutine();
}

Routine AddressableDownloadController::CheckForCatalogsUpdateCoroutine() {
  co_await Until([this] { return isReadyToDownload; });
  Asking check = [this](const AssetStore::Done& done) {
    Of<GameAssets>().CheckCatalogues(
        [this, done](const std::string& problem, std::vector<std::string> names) {
          catalogsToUpdate = std::move(names);
          done(problem);
        });
  };
  Asking update = [this](const AssetStore::Done& done) {
    Of<GameAssets>().UpdateCatalogues(catalogsToUpdate, done);
  };
  // The check gets four attempts and the update three. No update is asked for when the check
  // brought no names.
  co_await AskForCatalogs(check, MAX_RETRY_COUNT + 1);
  if (downloadStatusForCatalogs != DownloadStatus::Failed && !catalogsToUpdate.empty())
    co_await AskForCatalogs(update, MAX_RETRY_COUNT);
  // After a failure nobody is told; the handlers stay on the event for the next run that succeeds.
  if (downloadStatusForCatalogs == DownloadStatus::Failed) co_return;
  Log::Info("AddressableDownloadController : Updated All Catalogs");
  downloadStatusForCatalogs = DownloadStatus::Downloaded;
  onUpdateCatalogs();
}

// Success leaves the status at Downloading, because a finished check may still be followed by an
// update; the caller sets Downloaded. Only when all attempts are used up does it become Failed.
Routine AddressableDownloadController::AskForCatalogs(Asking ask, int attempts) {
  for (int attempt = 1; attempt <= attempts; ++attempt) {
    downloadStatusForCatalogs = DownloadStatus::Downloading;
    Answer answer;
    ask(answer.Taker());
    co_await answer;
    if (answer.Problem().empty()) co_return;
    Log::Info("AddressableDownloadController : Retrying to Download Catalogs : {}", answer.Problem());
    downloadStatusForCatalogs = DownloadStatus::Retrying;
    co_await Seconds(RETRY_DELAY_FOR_CATALOGS);
  }
  Log::Warning("AddressableDownloadController : Failed to Download Catalogs");
  downloadStatusForCatalogs = DownloadStatus::Failed;
}

void AddressableDownloadController::Begin(const std::string& key, Loading load,
                                          HandlerOf<const DownloadData&> ended) {
  auto& data = allDownloadData[key];
  // An asset that is already here is answered within the call, before the asker is put on the
  // list.
  if (data.downloadStatus == DownloadStatus::Downloaded) return ended(data);
  data.waiting.push_back(std::move(ended));
  // In these two states a download is under way and will empty the list. None and Failed go on to
  // a fresh one.
  if (data.downloadStatus == DownloadStatus::Downloading || data.downloadStatus == DownloadStatus::Retrying)
    return;
  DownloadAsset(key, std::move(load));
}

Routine AddressableDownloadController::DownloadAsset(std::string key, Loading load) {
  // The reference outlasts the waits below: a std::map keeps its elements in place when other keys
  // are added, and entries aren't erased.
  auto& data = allDownloadData[key];
  data.downloadStatus = DownloadStatus::Downloading;
  co_await Until([this] { return !downloadCatalogsCoroutine.IsRunning(); });
  std::string problem;
  for (int retryCount = 0; retryCount <= MAX_RETRY_COUNT; ++retryCount) {
    if (retryCount > 0) {
      Log::Info("AddressableDownloadController : Retrying Key : {}, Reason : {}", key, problem);
      data.downloadStatus = DownloadStatus::Retrying;
      co_await Seconds(RETRY_DELAY);
    }
    problem = "the catalogues aren't up to date";
    // This uses up an attempt as well. If the catalogues stay out of date, three retries at 5
    // seconds each pass and the key fails after about 15 seconds.
    if (downloadStatusForCatalogs != DownloadStatus::Downloaded) continue;
    data.downloadStatus = DownloadStatus::Downloading;
    Answer answer;
    // False means that no answer is to be awaited. It is treated as an unknown key, which another
    // attempt wouldn't help, so the loop ends at once.
    if (!load(data.result, answer.Taker())) {
      problem = kUnknown;
      break;
    }
    co_await answer;
    problem = answer.Problem();
    hasRoom = problem != AssetStore::kNoRoom;
    if (problem.empty()) break;
  }
  // The result decides and not the problem: an answer that names no problem but brings no asset
  // counts as failed.
  bool isHere = data.result.has_value();
  // Without a connection it is nobody's fault.
  bool isFault = problem.empty() || problem == kUnknown;
  if (!isHere)
    Log::Write(isFault ? Log::Level::Error : Log::Level::Warning,
               fmt::format("AddressableDownloadController : Download Failed for Key : {}, Reason : {}", key,
                           problem.empty() ? "Asset is Null" : problem));
  data.downloadStatus = isHere ? DownloadStatus::Downloaded : DownloadStatus::Failed;
  // The status is final and the list is empty before anyone is told, so a handler may ask for the
  // same key again: Begin then answers at once or starts anew.
  for (auto& ended : std::exchange(data.waiting, {})) ended(data);
}

DownloadStatus AddressableDownloadController::GetDownloadStatus(const std::string& key) const {
  auto found = allDownloadData.find(key);
  return found == allDownloadData.end() ? DownloadStatus::None : found->second.downloadStatus;
}
