#include "platform/credential_store.h"

#include <qt6keychain/keychain.h>

#include <QFile>

#include "kit/log.h"
#include "platform/folders.h"
#include "platform/replace_file.h"
#include "platform/secrets_lock.h"
#include "platform/secrets_question.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

const QString service = u"palvora"_s;

kit::Task<> finished(QKeychain::Job* job, QString key) {
  const kit::Completer<> done;
  job->setKey(key);
  QObject::connect(job, &QKeychain::Job::finished, job, [done] { done.complete(); });
  job->start();
  // The job deletes itself on the event loop's next turn, after its result has been read.
  co_await done;
}

}  // namespace

CredentialStore::CredentialStore(Place place, QString notesPath)
    : place_(place), notesPath_(std::move(notesPath)) {
  QFile notes(notesPath_);
  if (!notesPath_.isEmpty() && notes.open(QIODevice::ReadOnly))
    outdated_ = QString::fromUtf8(notes.readAll()).split(u'\n', Qt::SkipEmptyParts);
}

kit::Task<std::optional<QString>> CredentialStore::read(QString key) {
  const auto kept = shared_from_this();
  if (!known_.contains(key)) co_await jobs_.run([&] { return load(key); });
  co_return known_.value(key);
}

kit::Task<> CredentialStore::change(QString key, std::optional<QString> secret) {
  const auto kept = shared_from_this();
  known_[key] = std::move(secret);
  // The program may be gone before the service has answered, and it may not answer at all.
  noteOutdated(key, true);
  co_await jobs_.run([&] { return save(key); });
}

void CredentialStore::noteOutdated(const QString& key, bool outdated) {
  if (outdated_.contains(key) == outdated) return;
  if (outdated)
    outdated_ += key;
  else
    outdated_.removeAll(key);
  if (notesPath_.isEmpty()) return;
  const QString failure = platform::replaceFile(notesPath_, outdated_.join(u'\n').toUtf8());
  if (!failure.isEmpty()) kit::logError(u"Forgotten secrets cannot be noted: "_s + failure);
}

// Asks nobody: what is locked now is removed another time.
kit::Task<> CredentialStore::removeOutdated() {
  if (outdated_.isEmpty() || co_await areSecretsLocked(service)) co_return;
  for (const auto& key : QStringList(outdated_)) {
    auto* job = new QKeychain::DeletePasswordJob(service);
    co_await finished(job, key);
    const auto error = job->error();
    const bool gone = error == QKeychain::NoError || error == QKeychain::EntryNotFound;
    if (!gone && !serviceAnswered_) co_return failed(u"removing"_s, job->errorString());
    if (!gone) co_return kit::logWarning(u"A secret is not removed yet: "_s + job->errorString());
    serviceAnswered_ = true;
    noteOutdated(key, false);
  }
}

kit::Task<> CredentialStore::load(QString key) {
  if (place_ == Place::memory || refused_ || known_.contains(key)) co_return;
  if (outdated_.contains(key)) {
    known_[key] = std::nullopt;
    co_return co_await removeOutdated();
  }
  const bool open = co_await openSecrets(SecretsFor::reading, service);
  if (!open) co_return refused();
  auto* job = new QKeychain::ReadPasswordJob(service);
  co_await finished(job, key);
  const auto error = job->error();
  if (error != QKeychain::NoError && error != QKeychain::EntryNotFound)
    co_return failed(u"reading"_s, job->errorString());
  serviceAnswered_ = true;
  // Unless it was written meanwhile.
  if (!known_.contains(key))
    known_[key] = error == QKeychain::NoError ? std::optional(job->textData()) : std::nullopt;
  co_await removeOutdated();
}

kit::Task<> CredentialStore::save(QString key) {
  const auto secret = known_.value(key);
  if (place_ == Place::memory) co_return;
  if (!secret) co_return co_await removeOutdated();
  if (refused_ || savesNothingNew_) co_return;
  const bool open = co_await openSecrets(SecretsFor::writing, service);
  if (!open) co_return refused();
  // Where there is no keyring yet, it asks for the password of a new one.
  const SecretsQuestion question;
  auto* job = new QKeychain::WritePasswordJob(service);
  job->setTextData(*secret);
  co_await finished(job, key);
  if (job->error() == QKeychain::NoError) {
    serviceAnswered_ = true;
    if (known_.value(key) == secret) noteOutdated(key, false);
    co_return;
  }
  if (!serviceAnswered_) co_return failed(u"writing"_s, job->errorString());
  // Perhaps the user does not want a keyring: he would be asked for every secret.
  savesNothingNew_ = true;
  kit::logError(u"The Secret Service refuses "_s + key +
                u"; from now on secrets are kept for this run only: "_s + job->errorString());
}

// Whoever does not open his secrets is not asked again in this run.
void CredentialStore::refused() {
  refused_ = true;
  if (!serviceAnswered_) place_ = Place::memory;
  kit::logWarning(
      u"The secrets stay out of reach: sign-in and passwords are kept for this run only"_s);
}

void CredentialStore::failed(const QString& operation, const QString& reason) {
  if (serviceAnswered_)
    throw CredentialError(
        (u"The Secret Service failed while "_s + operation + u": "_s + reason).toStdString());
  place_ = Place::memory;
  kit::logWarning(
      u"No Secret Service (%1): sign-in and passwords are kept for this run only"_s.arg(reason));
}

const kit::Provider<std::shared_ptr<CredentialStore>> credentialStoreProvider{
    "credentialStore", [](kit::Ref) {
      if (QStandardPaths::isTestModeEnabled())
        return std::make_shared<CredentialStore>(CredentialStore::Place::memory);
      return std::make_shared<CredentialStore>(CredentialStore::Place::secretService,
                                               configFolder() + u"/forgotten-secrets"_s);
    }};

}  // namespace platform
