// Secrets of this user, kept by the desktop's Secret Service. Without one they are kept in memory
// for this run and never written anywhere.
//
// A locked service keeps what it was to forget. The names of such secrets are noted in a file: they
// count as forgotten in every run, and are removed once the service is open.
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>

#include <QMap>
#include <QStandardPaths>
#include <QStringList>

#include "kit/state/container.h"
#include "kit/tasks.h"

namespace platform {

// The Secret Service was there and has failed.
class CredentialError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class CredentialStore : public std::enable_shared_from_this<CredentialStore> {
 public:
  enum class Place { secretService, memory };
  explicit CredentialStore(Place place = Place::secretService, QString notesPath = {});

  // A written value is read back from the moment of the call, before the service has it.
  kit::Task<std::optional<QString>> read(QString key);
  kit::Task<> write(QString key, QString secret) { return change(key, secret); }
  kit::Task<> remove(QString key) { return change(key, std::nullopt); }

  Place place() const { return place_; }
  // Whether what is written now is still there after this run.
  bool keeps() const { return place_ != Place::memory && !refused_ && !savesNothingNew_; }

 private:
  kit::Task<> change(QString key, std::optional<QString> secret);
  kit::Task<> load(QString key);
  kit::Task<> save(QString key);
  kit::Task<> removeOutdated();
  void noteOutdated(const QString& key, bool outdated);
  void refused();
  void failed(const QString& operation, const QString& reason);

  Place place_;
  bool serviceAnswered_ = false;
  bool refused_ = false;
  bool savesNothingNew_ = false;
  QMap<QString, std::optional<QString>> known_;
  QString notesPath_;
  QStringList outdated_;  // what the service holds under these names counts no more
  kit::SerialQueue jobs_;
};

// In Qt's test mode the user's real secrets are left alone.
extern const kit::Provider<std::shared_ptr<CredentialStore>> credentialStoreProvider;

}  // namespace platform
