#include "platform/credential_store.h"

#include <qt6keychain/keychain.h>

#include "kit/log.h"
#include "platform/secrets_lock.h"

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

kit::Task<std::optional<QString>> CredentialStore::read(QString key) {
  const auto kept = shared_from_this();
  if (!known_.contains(key)) co_await jobs_.run([&] { return load(key); });
  co_return known_.value(key);
}

kit::Task<> CredentialStore::change(QString key, std::optional<QString> secret) {
  const auto kept = shared_from_this();
  known_[key] = std::move(secret);
  co_await jobs_.run([&] { return save(key); });
}

kit::Task<> CredentialStore::load(QString key) {
  if (place_ == Place::memory || refused_ || known_.contains(key)) co_return;
  const bool open = co_await openSecrets(SecretsFor::reading, service);
  if (!open) co_return refused();
  auto* job = new QKeychain::ReadPasswordJob(service);
  co_await finished(job, key);
  const auto error = job->error();
  if (error != QKeychain::NoError && error != QKeychain::EntryNotFound)
    co_return failed(u"reading"_s, job->errorString());
  serviceAnswered_ = true;
  if (known_.contains(key)) co_return;  // written meanwhile
  known_[key] = error == QKeychain::NoError ? std::optional(job->textData()) : std::nullopt;
}

kit::Task<> CredentialStore::save(QString key) {
  const auto secret = known_.value(key);
  if (place_ == Place::memory || (secret && (refused_ || savesNothingNew_))) co_return;
  if (secret) {
    const bool open = co_await openSecrets(SecretsFor::writing, service);
    if (!open) co_return refused();
  }
  QKeychain::Job* job = nullptr;
  if (secret) {
    auto* write = new QKeychain::WritePasswordJob(service);
    write->setTextData(*secret);
    job = write;
  } else {
    job = new QKeychain::DeletePasswordJob(service);
  }
  co_await finished(job, key);
  const auto error = job->error();
  const bool done = error == QKeychain::NoError || error == QKeychain::EntryNotFound;
  if (!done && secret && serviceAnswered_) {
    // Perhaps the user does not want a keyring: he would be asked for every secret.
    savesNothingNew_ = true;
    kit::logError(u"The Secret Service refuses "_s + key +
                  u"; from now on secrets are kept for this run only: "_s + job->errorString());
    co_return;
  }
  if (!done) co_return failed(secret ? u"writing"_s : u"removing"_s, job->errorString());
  serviceAnswered_ = true;
}

// Whoever does not open his secrets is not asked again in this run, except to forget what was
// saved.
void CredentialStore::refused() {
  refused_ = true;
  if (!serviceAnswered_) place_ = Place::memory;
  kit::logWarning(u"The secrets stay locked: sign-in and passwords are kept for this run only"_s);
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
      return std::make_shared<CredentialStore>(QStandardPaths::isTestModeEnabled()
                                                   ? CredentialStore::Place::memory
                                                   : CredentialStore::Place::secretService);
    }};

}  // namespace platform
