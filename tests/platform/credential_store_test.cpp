#include "platform/credential_store.h"

#include <atomic>

#include <QCoreApplication>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QThread>

#include "locked_secrets.h"
#include "refusing_user.h"
#include "testing/testing.h"

using namespace platform;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

// A Secret Service that hangs.
class SilentSecrets : public QDBusVirtualObject {
 public:
  SilentSecrets() {
    bus_.registerVirtualObject(u"/org/freedesktop/secrets"_s, this, QDBusConnection::SubPath);
    bus_.registerService(u"org.freedesktop.secrets"_s);
  }
  ~SilentSecrets() override { QDBusConnection::disconnectFromBus(bus_.name()); }

  int calls = 0;
  bool seemedToAsk = false;

 private:
  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage&, const QDBusConnection&) override {
    seemedToAsk |= SecretsQuestion::isPossible();
    return ++calls;
  }

  QDBusConnection bus_ =
      QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"silent secrets"_s);
};

// KDE's own store, locked, and still starting when it is first asked.
class StartingWallet : public QDBusVirtualObject {
 public:
  StartingWallet() {
    bus_.registerVirtualObject(u"/modules/kwalletd5"_s, this);
    bus_.registerService(u"org.kde.kwalletd5"_s);
    moveToThread(&thread_);  // Who asks it may stand still meanwhile.
    thread_.start();
  }
  ~StartingWallet() override {
    QDBusConnection::disconnectFromBus(bus_.name());
    thread_.quit();
    thread_.wait();
  }

  std::atomic<bool> wasExpected = false;  // that it asks the user
  std::atomic<bool> seemedToAsk = false;

 private:
  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection&) override {
    if (!std::exchange(runs_, true)) {
      QThread::sleep(1);
      seemedToAsk = SecretsQuestion::isPossible();
    }
    return bus_.send(call.createReply(answerTo(call.member(), call.arguments())));
  }
  QVariant answerTo(const QString& method, const QVariantList& details) {
    const QString key = details.value(2).toString();
    if (method == u"networkWallet") return u"kdewallet"_s;
    if (method == u"isOpen") return isOpen_;
    if (method == u"open" && !std::exchange(isOpen_, true))
      wasExpected = SecretsQuestion::isPossible();
    if (method == u"entryType") return int(secrets_.contains(key));
    if (method == u"readPassword") return secrets_.value(key);
    if (method == u"writePassword") secrets_[key] = details.value(3).toString();
    return 0;
  }

  bool runs_ = false;
  bool isOpen_ = false;
  QMap<QString, QString> secrets_;
  QThread thread_;
  QDBusConnection bus_ = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"wallet"_s);
};

std::shared_ptr<CredentialStore> newStore() { return std::make_shared<CredentialStore>(); }

// This test talks to whatever bus it is started on; the ones below start it again on a bus of
// their own, so that no test touches the user's secrets.
TEST(CredentialStore, DISABLED_OnABusWithASecretService) {
  const auto first = newStore();
  await(first->write(u"token"_s, u"abc"_s));
  ASSERT_EQ(first->place(), CredentialStore::Place::secretService);
  EXPECT_TRUE(first->keeps());
  EXPECT_EQ(await(newStore()->read(u"token"_s)), u"abc"_s);

  auto removing = first->remove(u"token"_s);
  EXPECT_EQ(await(first->read(u"token"_s)), std::nullopt);
  await(std::move(removing));
  EXPECT_EQ(await(newStore()->read(u"token"_s)), std::nullopt);
}

TEST(CredentialStore, DISABLED_OnABusWithoutASecretService) {
  LogLines log;
  const auto store = newStore();
  EXPECT_EQ(await(store->read(u"token"_s)), std::nullopt);
  await(store->write(u"token"_s, u"abc"_s));
  EXPECT_EQ(await(store->read(u"token"_s)), u"abc"_s);
  EXPECT_EQ(store->place(), CredentialStore::Place::memory);
  EXPECT_FALSE(store->keeps());
  EXPECT_EQ(log.lines.size(), 1);
  EXPECT_TRUE(log.contain(u"No Secret Service"_s));
}

TEST(CredentialStore, DISABLED_OnABusWithLockedSecrets) {
  platform_test::LockedSecrets secrets;
  const auto store = newStore();
  EXPECT_EQ(await(store->read(u"token"_s)), std::nullopt);
  EXPECT_EQ(secrets.questions, 1);
  EXPECT_EQ(await(store->read(u"other"_s)), std::nullopt);
  await(store->write(u"token"_s, u"abc"_s));
  EXPECT_EQ(await(store->read(u"token"_s)), u"abc"_s);
  EXPECT_EQ(secrets.questions, 1);

  const auto writer = newStore();
  await(writer->write(u"token"_s, u"abc"_s));
  await(writer->write(u"other"_s, u"def"_s));
  EXPECT_EQ(secrets.questions, 2);
  EXPECT_TRUE(secrets.wereExpected);
  EXPECT_FALSE(SecretsQuestion::isPossible());

  // What is still in there is forgotten all the same, and nobody is asked for that.
  const QTemporaryDir folder;
  const auto newRun = [&] {
    return std::make_shared<CredentialStore>(CredentialStore::Place::secretService,
                                             folder.filePath(u"notes"_s));
  };
  await(newRun()->remove(u"token"_s));
  EXPECT_EQ(await(newRun()->read(u"token"_s)), std::nullopt);

  // Nobody would see the question.
  secrets.hasCollection = false;
  const auto early = newStore();
  await(early->write(u"token"_s, u"abc"_s));
  EXPECT_FALSE(early->keeps());
  EXPECT_EQ(secrets.questions, 2);
}

// The program does not start before it knows whether somebody is signed in.
TEST(CredentialStore, DISABLED_OnABusWithSilentSecrets) {
  const SilentSecrets secrets;
  const auto store = newStore();
  EXPECT_EQ(await(store->read(u"token"_s)), std::nullopt);
  await(store->write(u"token"_s, u"abc"_s));
  EXPECT_EQ(await(store->read(u"token"_s)), u"abc"_s);
  EXPECT_EQ(secrets.calls, 1) << "it is waited for once";
  EXPECT_FALSE(secrets.seemedToAsk) << "the user would look for its window";
}

TEST(CredentialStore, DISABLED_OnABusWithoutAKeyring) {
  platform_test::RefusingUser user;
  const auto store = newStore();
  EXPECT_EQ(await(store->read(u"token"_s)), std::nullopt);
  for (const auto& key : {u"token"_s, u"other"_s}) {
    await(store->write(key, u"abc"_s));
    EXPECT_EQ(await(store->read(key)), u"abc"_s);
    EXPECT_EQ(user.questions, 1);
  }
}

// Debian 13 has GNOME's store beside it.
TEST(CredentialStore, DISABLED_OnABusWithAStartingWallet) {
  qputenv("XDG_CURRENT_DESKTOP", "KDE");
  qputenv("KDE_SESSION_VERSION", "5");
  const platform_test::LockedSecrets others;
  const StartingWallet wallet;
  await(newStore()->write(u"token"_s, u"abc"_s));
  EXPECT_EQ(await(newStore()->read(u"token"_s)), u"abc"_s);
  EXPECT_EQ(others.questions, 0);
  EXPECT_TRUE(wallet.wasExpected);
  EXPECT_FALSE(wallet.seemedToAsk);
}

// Runs one of the above in a home folder of its own.
int runApart(const QString& program, const QStringList& arguments) {
  const QTemporaryDir home;
  QProcess process;
  auto environment = QProcessEnvironment::systemEnvironment();
  environment.insert(u"HOME"_s, home.path());
  environment.insert(u"XDG_DATA_HOME"_s, home.path());
  environment.insert(u"XDG_RUNTIME_DIR"_s, home.path());
  environment.insert(u"DBUS_SESSION_BUS_ADDRESS"_s, u"unix:path=/nowhere"_s);
  environment.insert(u"GTEST_ALSO_RUN_DISABLED_TESTS"_s, u"1"_s);
  process.setProcessEnvironment(environment);
  process.setProcessChannelMode(QProcess::ForwardedChannels);
  process.start(program, arguments);
  return process.waitForFinished(60000) ? process.exitCode() : -1;
}

int runBesideAKeyring(const QString& daemon, const QString& tests) {
  const QString script =
      daemon + u" --components=secrets >/dev/null && exec \"$0\" --gtest_filter="_s + tests;
  return runApart(u"dbus-run-session"_s,
                  {u"--"_s, u"sh"_s, u"-c"_s, script, QCoreApplication::applicationFilePath()});
}

TEST(CredentialStore, SecretsOutliveTheRunInTheSecretService) {
  if (QStandardPaths::findExecutable(u"gnome-keyring-daemon"_s).isEmpty())
    GTEST_SKIP() << "no gnome-keyring here";
  EXPECT_EQ(runBesideAKeyring(u"echo -n test | gnome-keyring-daemon --unlock"_s,
                              u"*OnABusWithASecretService"_s),
            0);
}

TEST(CredentialStore, ASilentSecretServiceIsWaitedForOnce) {
  EXPECT_EQ(runApart(u"dbus-run-session"_s, {u"--"_s, QCoreApplication::applicationFilePath(),
                                             u"--gtest_filter=*OnABusWithSilentSecrets"_s}),
            0);
}

TEST(CredentialStore, WhoClosesTheQuestionForThePasswordIsNotAskedAgain) {
  EXPECT_EQ(runApart(u"dbus-run-session"_s, {u"--"_s, QCoreApplication::applicationFilePath(),
                                             u"--gtest_filter=*OnABusWithLockedSecrets"_s}),
            0);
}

TEST(CredentialStore, KdeKeepsSecretsInItsWalletAlsoWhenThatStartsLate) {
  EXPECT_EQ(runApart(u"dbus-run-session"_s, {u"--"_s, QCoreApplication::applicationFilePath(),
                                             u"--gtest_filter=*OnABusWithAStartingWallet"_s}),
            0);
}

TEST(CredentialStore, WhoDoesNotWantAKeyringIsNotAskedAgain) {
  if (QStandardPaths::findExecutable(u"gnome-keyring-daemon"_s).isEmpty())
    GTEST_SKIP() << "no gnome-keyring here";
  EXPECT_EQ(runBesideAKeyring(u"gnome-keyring-daemon --start"_s, u"*OnABusWithoutAKeyring"_s), 0);
}

TEST(CredentialStore, WithoutASecretServiceSecretsStayInMemory) {
  EXPECT_EQ(runApart(QCoreApplication::applicationFilePath(),
                     {u"--gtest_filter=*OnABusWithoutASecretService"_s}),
            0);
}

}  // namespace
