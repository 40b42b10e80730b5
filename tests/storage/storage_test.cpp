#include <csignal>

#include <sys/resource.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include "storage/storage_service.h"
#include "testing/testing.h"

using namespace services;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using platform::CredentialStore;

namespace {

// No file can grow while this lives.
class FullDisk {
 public:
  FullDisk() : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit none{0, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, handler_);
  }

 private:
  void (*handler_)(int);
  rlimit before_{};
};

class StorageOnDisk : public testing::Test {
 protected:
  // As after a new start of the program.
  std::shared_ptr<StorageService> newStorage() const {
    return std::make_shared<StorageService>(
        std::make_shared<Preferences>(path),
        std::make_shared<CredentialStore>(CredentialStore::Place::memory));
  }
  void write(const QByteArray& bytes) const {
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(bytes);
  }

  QTemporaryDir folder;
  QString path = folder.filePath(u"preferences.json"_s);
};

TEST_F(StorageOnDisk, SettingsOutliveTheRun) {
  const auto storage = newStorage();
  const QString device = storage->getOrCreateDeviceId();
  EXPECT_EQ(device.size(), 36);
  EXPECT_TRUE(storage->getBool(u"notifications_enabled"_s));
  storage->setBool(u"notifications_enabled"_s, false);
  storage->setString(u"locale_code"_s, u"es"_s);

  const auto later = newStorage();
  EXPECT_EQ(later->getOrCreateDeviceId(), device);
  EXPECT_FALSE(later->getBool(u"notifications_enabled"_s));
  EXPECT_EQ(later->getString(u"locale_code"_s), u"es"_s);
}

TEST_F(StorageOnDisk, WhatCannotBeSavedHoldsForThisRunAndIsTriedAgain) {
  const auto storage = newStorage();
  storage->setBool(u"notifications_enabled"_s, true);
  ASSERT_TRUE(QFile::remove(path) && QDir().mkpath(path + u"/in the way"_s));
  {
    LogLines log;
    storage->setBool(u"notifications_enabled"_s, false);
    EXPECT_TRUE(log.contain(u"cannot be written"_s));
  }
  EXPECT_FALSE(storage->getBool(u"notifications_enabled"_s));
  ASSERT_TRUE(QDir(path).removeRecursively());
  storage->setBool(u"notifications_enabled"_s, false);
  EXPECT_FALSE(newStorage()->getBool(u"notifications_enabled"_s));
}

TEST_F(StorageOnDisk, AFullDiskLeavesTheSettingsThatAreThere) {
  auto storage = newStorage();
  storage->setString(u"locale_code"_s, u"es"_s);
  const auto owner = QFile::ReadOwner | QFile::WriteOwner | QFile::ReadUser | QFile::WriteUser;
  EXPECT_EQ(QFile::permissions(path), owner) << "others on this machine may read them";
  LogLines log;
  {
    const FullDisk full;
    storage->setString(u"locale_code"_s, u"fr"_s);
  }
  EXPECT_TRUE(log.contain(u"cannot be written"_s));
  EXPECT_EQ(newStorage()->getString(u"locale_code"_s), u"es"_s);
  storage.reset();
  EXPECT_EQ(newStorage()->getString(u"locale_code"_s), u"fr"_s) << "there is room again";
}

TEST_F(StorageOnDisk, AnEmptyIdIsReplaced) {
  write(R"({"device_id": ""})");
  const QString created = newStorage()->getOrCreateDeviceId();
  EXPECT_FALSE(created.isEmpty());
  EXPECT_EQ(newStorage()->getOrCreateDeviceId(), created);
}

TEST_F(StorageOnDisk, ADamagedFileIsKeptAsideAndSaidSo) {
  write(R"({"locale_code": "es)");
  LogLines log;
  EXPECT_EQ(newStorage()->getString(u"locale_code"_s), std::nullopt);
  EXPECT_TRUE(log.contain(u"damaged"_s));
  EXPECT_TRUE(QFile::exists(path + u".damaged"_s));
}

TEST_F(StorageOnDisk, SettingsThatCannotBeOpenedFailTheStart) {
  ASSERT_TRUE(QDir(folder.path()).mkdir(u"preferences.json"_s));
  EXPECT_THROW(newStorage()->init(), std::runtime_error);
}

TEST_F(StorageOnDisk, NoSecretReachesTheSettingsFile) {
  const auto storage = newStorage();
  await(storage->saveTokens(u"secret-1"_s, u"secret-2"_s));
  await(storage->saveLoginPassword(u"secret-3"_s));
  await(storage->saveGuestChatToken(u"m1"_s, u"secret-4"_s));
  await(storage->saveUserData({{"name", "secret-5"}}));
  storage->saveLoginUsername(u"ada"_s);
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::ReadOnly));
  const auto bytes = file.readAll();
  EXPECT_TRUE(bytes.contains("ada"));
  EXPECT_FALSE(bytes.contains("secret-"));
}

// Whoever comes finds what he left himself: an account always, a guest until another person comes.
TEST_F(StorageOnDisk, EverybodyFindsOnlyHisOwnSettings) {
  struct Step {
    QString account, guest, finds;
  };
  const Step steps[] = {{u"1"_s, {}, {}},         {u"2"_s, {}, {}},    {{}, u"Ada"_s, {}},
                        {{}, u"Ada"_s, u"Ada"_s}, {{}, u"Bo"_s, {}},   {u"1"_s, {}, u"1"_s},
                        {{}, u"Bo"_s, {}},        {u"2"_s, {}, u"2"_s}};
  const QString device = newStorage()->getOrCreateDeviceId();
  QSet<QString> guestIds;
  for (const auto& [account, guest, finds] : steps) {
    const QString who = account + guest;
    const auto storage = newStorage();  // each comes in a run of his own
    storage->becomeAccount(account);
    if (!guest.isEmpty()) storage->becomeGuest(guest);
    const bool known = !finds.isEmpty();
    EXPECT_EQ(storage->getString(u"display_prefs"_s).value_or(QString()), finds)
        << who.toStdString();
    EXPECT_EQ(storage->getBool(u"notifications_enabled"_s), !known) << who.toStdString();
    EXPECT_EQ(storage->getOrCreateDeviceId(), device);
    storage->setString(u"display_prefs"_s, who);
    storage->setBool(u"notifications_enabled"_s, false);
    if (guest.isEmpty()) continue;
    EXPECT_EQ(storage->guestName(), guest);
    const QString id = storage->getOrCreateGuestParticipantId();
    EXPECT_EQ(guestIds.contains(id), known) << who.toStdString();
    EXPECT_EQ(storage->getRecentMeetings().isEmpty(), !known) << who.toStdString();
    guestIds += id;
    storage->addRecentMeeting({.meetingUuid = u"m1"_s});
  }
}

TEST_F(StorageOnDisk, SettingsOfAnotherKindThanExpectedAreNobodys) {
  for (const char* others : {R"("x")", R"({"1": "x"})"}) {
    write(QByteArray(R"({"present_person": "2", "absent_people": )") + others + "}");
    EXPECT_TRUE(newStorage()->becomeAccount(u"1"_s)) << others;
  }
}

TEST(StorageService, AGuestsPrivateChatIsNotTheNextGuests) {
  const auto storage = StorageService::inMemory();
  storage->becomeAccount({});
  storage->becomeGuest(u"Ada"_s);
  await(storage->saveGuestChatToken(u"m1"_s, u"hers"_s));
  EXPECT_FALSE(storage->becomeGuest(u"Ada"_s));
  storage->renameGuest(u"Ada K."_s);  // in the meeting
  EXPECT_FALSE(storage->becomeGuest(u"Ada K."_s));
  EXPECT_EQ(await(storage->getGuestChatToken(u"m1"_s)), u"hers"_s);
  EXPECT_TRUE(storage->becomeGuest(u"Ada"_s)) << "a name that only resembles hers";
  EXPECT_EQ(await(storage->getGuestChatToken(u"m1"_s)), std::nullopt);
}

// Settings were once kept for all together.
TEST_F(StorageOnDisk, AnUpdateFindsTheSettingsOfBefore) {
  struct Case {
    const char* what;
    QStringList comers;  // after the update, one a run; empty for nobody
    bool choices, picture;
  };
  const Case cases[] = {
      {"who never left has everything", {u"1"_s}, true, true},
      {"who signs in at every start has his choices", {{}, u"1"_s}, true, false},
      {"but nobody else has them", {u"1"_s, {}}, false, false},
      {"nor the next account", {u"1"_s, {}, u"2"_s}, false, false},
      {"and they wait for him", {u"1"_s, {}, u"2"_s, u"1"_s}, true, true},
  };
  for (const auto& [what, comers, choices, picture] : cases) {
    write(R"({"locale_code": "es", "gallery_page_size": "30", "background_effect": "{}"})");
    for (const auto& comer : comers) newStorage()->becomeAccount(comer);
    const auto storage = newStorage();
    EXPECT_EQ(storage->getString(u"gallery_page_size"_s).has_value(), choices) << what;
    EXPECT_EQ(storage->getString(u"background_effect"_s).has_value(), picture) << what;
    EXPECT_EQ(storage->getString(u"locale_code"_s), u"es"_s) << what;
  }
}

TEST(StorageService, KeepsSecretsApart) {
  const auto storage = StorageService::inMemory();
  await(storage->saveGuestChatToken(u"m1"_s, u"one"_s));
  await(storage->saveGuestChatToken(u"m2"_s, u"two"_s));
  EXPECT_EQ(await(storage->getGuestChatToken(u"m1"_s)), u"one"_s);

  EXPECT_FALSE(await(storage->hasTokens()));
  await(storage->saveAccessToken(QString()));
  EXPECT_FALSE(await(storage->hasTokens()));
  await(storage->saveTokens(u"a"_s, u"r"_s));
  const auto session = storage->session();
  await(storage->saveAccessToken(u"renewed"_s));
  EXPECT_TRUE(session.current());
  await(storage->clearTokens());
  EXPECT_FALSE(session.current());
  EXPECT_EQ(await(storage->getRefreshToken()), std::nullopt);
}

TEST(StorageService, RemembersTheTwentyNewestMeetingsOnce) {
  const auto storage = StorageService::inMemory();
  storage->setString(u"recent_meetings"_s, u"[{"_s);
  EXPECT_TRUE(storage->getRecentMeetings().isEmpty());
  const auto add = [&](int number, const QString& title) {
    data::RecentMeeting meeting;
    meeting.meetingUuid = QString::number(number);
    meeting.title = title;
    storage->addRecentMeeting(meeting);
  };
  for (int i = 0; i < 21; ++i) add(i, u"Stand-up"_s);
  add(5, u"Renamed"_s);
  const auto meetings = storage->getRecentMeetings();
  ASSERT_EQ(meetings.size(), 20);
  EXPECT_EQ(meetings[0].title, u"Renamed"_s);
  EXPECT_EQ(meetings[1].meetingUuid, u"20"_s);
  EXPECT_EQ(meetings.last().meetingUuid, u"1"_s);
}

TEST(StorageService, ShowsNobodyTheMeetingsOfSomebodyElse) {
  const auto storage = StorageService::inMemory();
  storage->setString(
      u"recent_meetings"_s,
      uR"([{"meetingUuid": "old", "joinedAt": "2026-01-05T09:00:00", "wasGuest": false}])"_s);
  const auto seenBy = [&](const QString& account) {
    QStringList ids;
    for (const auto& meeting : storage->getRecentMeetings(account)) ids += meeting.meetingUuid;
    return ids.join(u' ');
  };
  for (const auto& account : {u"1"_s, u"2"_s})
    for (const auto& id : {u"shared"_s, u"of "_s + account})
      storage->addRecentMeeting({.meetingUuid = id, .wasGuest = false, .accountId = account});
  storage->addRecentMeeting({.meetingUuid = u"shared"_s});
  EXPECT_EQ(seenBy(u"1"_s), u"of 1 shared"_s);
  EXPECT_EQ(seenBy({}), u"shared"_s);
  storage->clearRecentMeetings(u"1"_s);
  EXPECT_EQ(seenBy(u"1"_s), QString());
  EXPECT_EQ(seenBy(u"2"_s), u"of 2 shared"_s);
}

}  // namespace
