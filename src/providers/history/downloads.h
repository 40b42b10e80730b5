// Files on their way from the service to this device. They go on when the page closes that asked
// for them, and end with the session.
#pragma once

#include <functional>
#include <memory>

#include <QMap>

#include "core/network/transfer.h"
#include "kit/state/notifier.h"
#include "kit/task.h"
#include "kit/tasks.h"

namespace providers {

struct DownloadProgress {
  qint64 received = 0;
  qint64 whole = -1;  // unknown

  // Whole per cent; none while nobody knows.
  std::optional<int> percent() const;
  friend bool operator==(const DownloadProgress&, const DownloadProgress&) = default;
};

// The value: what is on its way, by key.
class DownloadsNotifier : public kit::Notifier<QMap<QString, DownloadProgress>> {
 public:
  using Fetch = std::function<kit::Task<>(std::shared_ptr<core::Transfer>)>;

  // Brings a file into the downloads folder and gives its path; none when it was cancelled. Throws
  // when it does not come, whole. Who asks for a file that is on its way waits for the same one.
  kit::Task<std::optional<QString>> download(QString key, QString fileName, Fetch fetch);
  void cancel(const QString& key);

 protected:
  Value build() override;

 private:
  class ToDisk;
  struct Running {
    std::shared_ptr<ToDisk> transfer;
    kit::Completer<std::optional<QString>> end;
  };
  void show(const QString& key, const DownloadProgress& progress);
  void forget(const QString& key);
  void cancelAll();

  QMap<QString, Running> running_;
};

extern const kit::NotifierProvider<DownloadsNotifier> downloadsProvider;

}  // namespace providers
