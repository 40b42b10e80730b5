#include "providers/history/downloads.h"

#include "platform/new_file.h"

namespace providers {
namespace {

constexpr qint64 stepWithoutSize = 1024 * 1024;

}  // namespace

std::optional<int> DownloadProgress::percent() const {
  if (whole <= 0) return std::nullopt;
  return static_cast<int>(std::min<qint64>(100, received * 100 / whole));
}

// The file is begun with its first bytes: what is refused leaves no trace.
class DownloadsNotifier::ToDisk final : public core::Transfer {
 public:
  using Show = std::function<void(const DownloadProgress&)>;
  ToDisk(QString fileName, Show show) : fileName_(std::move(fileName)), show_(std::move(show)) {}

  void take(const QByteArray& piece, qint64 whole) override {
    if (!file_) file_ = std::make_unique<platform::NewFile>(fileName_);
    file_->write(piece);
    const DownloadProgress next{.received = now_.received + piece.size(), .whole = whole};
    const bool isStep = now_.percent() != next.percent() ||
                        now_.received / stepWithoutSize != next.received / stepWithoutSize;
    now_ = next;
    if (isStep) show_(now_);
  }
  QString finish() {
    if (!file_) throw std::runtime_error("The file is empty");
    const QString path = file_->finish();
    file_.reset();
    return path;
  }
  void discard() { file_.reset(); }

 private:
  QString fileName_;
  Show show_;
  DownloadProgress now_;
  std::unique_ptr<platform::NewFile> file_;
};

DownloadsNotifier::Value DownloadsNotifier::build() {
  ref().onDispose([this] { cancelAll(); });
  return {};
}

kit::Task<std::optional<QString>> DownloadsNotifier::download(QString key, QString fileName,
                                                              Fetch fetch) {
  const auto kept = self();
  if (const auto same = running_.constFind(key); same != running_.cend()) {
    const auto end = same->end;
    co_return co_await end;
  }
  const auto progress = [this, key](const DownloadProgress& now) { show(key, now); };
  const Running mine{std::make_shared<ToDisk>(fileName, progress), {}};
  running_.insert(key, mine);
  show(key, {});

  std::optional<QString> path;
  std::exception_ptr failure;
  try {
    co_await fetch(mine.transfer);
    path = mine.transfer->finish();
  } catch (...) {
    if (!mine.transfer->isCancelled()) failure = std::current_exception();
  }
  mine.transfer->discard();
  if (running_.value(key).transfer == mine.transfer) forget(key);
  if (failure) {
    mine.end.fail(failure);
    std::rethrow_exception(failure);
  }
  mine.end.complete(path);
  co_return path;
}

void DownloadsNotifier::cancel(const QString& key) {
  const auto transfer = running_.value(key).transfer;
  if (!transfer) return;
  // It may still stand in line: for the user it is over now.
  forget(key);
  transfer->cancel();
}

void DownloadsNotifier::cancelAll() {
  for (const QString& key : running_.keys()) cancel(key);
}

void DownloadsNotifier::show(const QString& key, const DownloadProgress& progress) {
  if (!alive() || !running_.contains(key)) return;
  auto next = state();
  next.insert(key, progress);
  setState(std::move(next));
}

void DownloadsNotifier::forget(const QString& key) {
  running_.remove(key);
  if (!alive()) return;
  auto next = state();
  next.remove(key);
  setState(std::move(next));
}

const kit::NotifierProvider<DownloadsNotifier> downloadsProvider{"downloads"};

}  // namespace providers
