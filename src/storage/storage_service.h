// What the program keeps on this machine: secrets in the credential store, which takes a while, the
// rest as settings, which are there at once.
#pragma once

#include "data/models/recent_meeting.h"
#include "kit/state/basics.h"
#include "platform/credential_store.h"
#include "platform/folders.h"
#include "storage/preferences.h"

namespace services {

class StorageService {
 public:
  using Text = std::optional<QString>;

  StorageService(std::shared_ptr<Preferences> preferences,
                 std::shared_ptr<platform::CredentialStore> credentials,
                 std::shared_ptr<kit::Random> random = std::make_shared<kit::SystemRandom>());

  // Keeps nothing beyond its own life; for tests.
  static std::shared_ptr<StorageService> inMemory();

  // Opens the settings now instead of with their first use; throws when they cannot be read.
  void init() { preferences_->open(); }

  kit::Task<> saveAccessToken(QString token);
  kit::Task<> saveRefreshToken(QString token);
  // Begins a session, as clearTokens ends one.
  kit::Task<> saveTokens(QString accessToken, QString refreshToken);
  kit::Task<Text> getAccessToken();
  kit::Task<Text> getRefreshToken();
  kit::Task<bool> hasTokens();
  kit::Task<> clearTokens();
  // Tells whether the tokens are still those of the session in which something was begun.
  kit::Generation::Token session() const { return session_.current(); }

  kit::Task<> saveUserData(kit::Json user);
  // Throws when the stored text is no JSON object.
  kit::Task<std::optional<kit::Json>> getUserData();
  kit::Task<> clearUserData();

  // Whose the settings are from now on; an empty id is a guest's. False when it is the person of
  // before, also of an earlier run: then all stays as it is. What a guest leaves is forgotten.
  bool becomeAccount(const QString& accountId);
  // A guest's id, chats, meetings and choices belong to one name: another one begins anew.
  bool becomeGuest(const QString& name);
  QString guestName();
  // The present guest is called so from now on.
  void renameGuest(const QString& name);

  // False where nothing keeps secrets beyond this run.
  bool keepsSecrets() const { return credentials_->keeps(); }

  void saveLoginUsername(const QString& name);
  Text getSavedLoginUsername();
  kit::Task<> saveLoginPassword(QString password);
  kit::Task<Text> getSavedLoginPassword();

  QString getOrCreateDeviceId();
  QString getOrCreateGuestParticipantId();
  kit::Task<> saveGuestChatToken(QString meetingId, QString token);
  kit::Task<Text> getGuestChatToken(QString meetingId);
  // Whether the present guest has been in a meeting.
  bool hasGuestChats();

  // Those of an account, or of all guests for an empty one, newest first. A list that cannot be
  // read counts as empty.
  QList<data::RecentMeeting> getRecentMeetings(const QString& accountId = {});
  // Moves a known meeting to the front; the oldest of more than twenty is forgotten.
  void addRecentMeeting(data::RecentMeeting meeting);
  void clearRecentMeetings(const QString& accountId = {});

  // Settings that others own. They are the person's unless preferences.cpp says otherwise.
  Text getString(const QString& key);
  void setString(const QString& key, const QString& text);
  // True when it was never set.
  bool getBool(const QString& key);
  void setBool(const QString& key, bool value);
  // Whether the settings of anybody contain this text.
  bool isMentioned(const QString& text) { return preferences_->mention(text); }

 private:
  struct RecentMeetings {
    QList<data::RecentMeeting> own, others;
  };
  RecentMeetings recentMeetingsFor(const QString& accountId);
  void saveRecentMeetings(const RecentMeetings& meetings);
  QString getOrCreateId(const QString& key);
  void forgetGuest(const QStringList& chats);
  // Whoever comes after somebody with a background, and has not chosen yet, may be the same one,
  // signed out or under another name: he begins with a blur.
  void keepRoomHidden(const Text& before);

  std::shared_ptr<Preferences> preferences_;
  std::shared_ptr<platform::CredentialStore> credentials_;
  std::shared_ptr<kit::Random> random_;
  kit::Generation session_;
};

extern const kit::Provider<std::shared_ptr<Preferences>> preferencesProvider;

extern const kit::Provider<std::shared_ptr<StorageService>> storageServiceProvider;

}  // namespace services
