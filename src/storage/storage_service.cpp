#include "storage/storage_service.h"

#include "data/models/background_effect.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

const QString accessToken = u"access_token"_s;
const QString refreshToken = u"refresh_token"_s;
const QString userData = u"user_data"_s;
const QString loginPassword = u"saved_login_password"_s;
const QString loginUsername = u"saved_login_username"_s;
const QString guestDisplayName = u"guest_display_name"_s;
const QString guestChatToken = u"guest_chat_token_"_s;
// The meetings whose chat tokens are the present guest's, one a line.
const QString guestChats = u"guest_chats"_s;
const QString recentMeetings = u"recent_meetings"_s;
const QString backgroundEffect = u"background_effect"_s;
constexpr qsizetype mostRecentMeetings = 20;

QStringList linesOf(const StorageService::Text& text) {
  return text.value_or(QString()).split(u'\n', Qt::SkipEmptyParts);
}

}  // namespace

using kit::Task;

StorageService::StorageService(std::shared_ptr<Preferences> preferences,
                               std::shared_ptr<platform::CredentialStore> credentials,
                               std::shared_ptr<kit::Random> random)
    : preferences_(std::move(preferences)),
      credentials_(std::move(credentials)),
      random_(std::move(random)) {}

std::shared_ptr<StorageService> StorageService::inMemory() {
  using platform::CredentialStore;
  return std::make_shared<StorageService>(
      std::make_shared<Preferences>(),
      std::make_shared<CredentialStore>(CredentialStore::Place::memory));
}

Task<> StorageService::saveAccessToken(QString token) {
  return credentials_->write(accessToken, token);
}
Task<> StorageService::saveRefreshToken(QString token) {
  return credentials_->write(refreshToken, token);
}

// Both are begun before either is awaited: nobody ever reads one session's access token with
// another's refresh token.
Task<> StorageService::saveTokens(QString access, QString refresh) {
  session_.next();
  const auto first = saveAccessToken(access);
  const auto second = saveRefreshToken(refresh);
  co_await first;
  co_await second;
}

Task<StorageService::Text> StorageService::getAccessToken() {
  return credentials_->read(accessToken);
}
Task<StorageService::Text> StorageService::getRefreshToken() {
  return credentials_->read(refreshToken);
}

Task<bool> StorageService::hasTokens() {
  const auto token = co_await getAccessToken();
  co_return token && !token->isEmpty();
}

Task<> StorageService::clearTokens() {
  session_.next();
  const auto first = credentials_->remove(accessToken);
  const auto second = credentials_->remove(refreshToken);
  co_await first;
  co_await second;
}

Task<> StorageService::saveUserData(kit::Json user) {
  return credentials_->write(userData, kit::toJsonText(user));
}

Task<std::optional<kit::Json>> StorageService::getUserData() {
  const auto text = co_await credentials_->read(userData);
  if (!text) co_return std::nullopt;
  const auto user = kit::parseJson(*text);
  if (!user || !user->is_object()) throw std::runtime_error("The stored user is not a JSON object");
  co_return user;
}

Task<> StorageService::clearUserData() { return credentials_->remove(userData); }

void StorageService::saveLoginUsername(const QString& name) { setString(loginUsername, name); }
StorageService::Text StorageService::getSavedLoginUsername() { return getString(loginUsername); }
Task<> StorageService::saveLoginPassword(QString password) {
  return credentials_->write(loginPassword, password);
}
Task<StorageService::Text> StorageService::getSavedLoginPassword() {
  return credentials_->read(loginPassword);
}

QString StorageService::getOrCreateId(const QString& key) {
  const auto stored = preferences_->text(key);
  if (stored && !stored->isEmpty()) return *stored;
  const QString created = random_->uuid();
  preferences_->set(key, created);
  return created;
}

QString StorageService::getOrCreateDeviceId() { return getOrCreateId(u"device_id"_s); }
QString StorageService::getOrCreateGuestParticipantId() {
  return getOrCreateId(u"guest_participant_id"_s);
}

Task<> StorageService::saveGuestChatToken(QString meetingId, QString token) {
  QStringList chats = linesOf(getString(guestChats));
  if (!chats.contains(meetingId)) setString(guestChats, (chats += meetingId).join(u'\n'));
  return credentials_->write(guestChatToken + meetingId, token);
}

Task<StorageService::Text> StorageService::getGuestChatToken(QString meetingId) {
  const auto chats = getString(guestChats);
  // Without a list it is an earlier version's, which knew of no other guests.
  if (chats && !linesOf(chats).contains(meetingId)) co_return std::nullopt;
  co_return co_await credentials_->read(guestChatToken + meetingId);
}

bool StorageService::hasGuestChats() { return !linesOf(getString(guestChats)).isEmpty(); }

// --- Persons ---

QString StorageService::guestName() { return getString(guestDisplayName).value_or(QString()); }

bool StorageService::becomeAccount(const QString& accountId) {
  const QStringList chats = linesOf(getString(guestChats));
  const auto background = getString(backgroundEffect);
  const bool isOther = preferences_->changePerson(accountId);
  keepRoomHidden(background);
  if (!isOther) return false;
  forgetGuest(chats);
  return true;
}

bool StorageService::becomeGuest(const QString& name) {
  const QString before = guestName();
  if (before == name) return false;
  const bool isOther = !before.isEmpty();
  if (isOther) {
    const QStringList chats = linesOf(getString(guestChats));
    const auto background = getString(backgroundEffect);
    preferences_->beginAnew();
    keepRoomHidden(background);
    forgetGuest(chats);
  }
  renameGuest(name);
  return isOther;
}

void StorageService::renameGuest(const QString& name) { setString(guestDisplayName, name); }

void StorageService::keepRoomHidden(const Text& before) {
  if (getString(backgroundEffect)) return;
  if (data::BackgroundEffect::fromEncoded(before).type != data::BackgroundEffectType::none)
    setString(backgroundEffect, data::BackgroundEffect::blurred().encode());
}

void StorageService::forgetGuest(const QStringList& chats) {
  clearRecentMeetings();
  setString(guestChats, QString());
  for (const auto& meeting : chats)
    kit::spawn(credentials_->remove(guestChatToken + meeting), u"[guest] forgetting a chat"_s);
}

StorageService::RecentMeetings StorageService::recentMeetingsFor(const QString& accountId) {
  const auto text = preferences_->text(recentMeetings).value_or(QString());
  RecentMeetings result;
  try {
    if (!text.isEmpty())
      for (const auto& meeting : data::RecentMeeting::decodeList(text)) {
        // An account's meeting of before there were owners belongs to nobody.
        const bool owned = meeting.wasGuest || meeting.accountId;
        const bool isOwn = owned && meeting.accountId.value_or(QString()) == accountId;
        if (owned) (isOwn ? result.own : result.others) += meeting;
      }
  } catch (const std::exception&) {
    return {};
  }
  return result;
}

void StorageService::saveRecentMeetings(const RecentMeetings& meetings) {
  preferences_->set(recentMeetings,
                    data::RecentMeeting::encodeList(meetings.own + meetings.others));
}

QList<data::RecentMeeting> StorageService::getRecentMeetings(const QString& accountId) {
  return recentMeetingsFor(accountId).own;
}

void StorageService::addRecentMeeting(data::RecentMeeting meeting) {
  auto meetings = recentMeetingsFor(meeting.accountId.value_or(QString()));
  auto& own = meetings.own;
  own.removeIf([&](const auto& known) { return known.meetingUuid == meeting.meetingUuid; });
  own.prepend(std::move(meeting));
  if (own.size() > mostRecentMeetings) own.resize(mostRecentMeetings);
  saveRecentMeetings(meetings);
}

void StorageService::clearRecentMeetings(const QString& accountId) {
  saveRecentMeetings({{}, recentMeetingsFor(accountId).others});
}

StorageService::Text StorageService::getString(const QString& key) {
  return preferences_->text(key);
}
void StorageService::setString(const QString& key, const QString& text) {
  preferences_->set(key, text);
}
bool StorageService::getBool(const QString& key) { return preferences_->flag(key).value_or(true); }
void StorageService::setBool(const QString& key, bool value) { preferences_->set(key, value); }

const kit::Provider<std::shared_ptr<Preferences>> preferencesProvider{
    "preferences", [](kit::Ref) {
      return std::make_shared<Preferences>(platform::configFolder() +
                                           QStringLiteral("/preferences.json"));
    }};
const kit::Provider<std::shared_ptr<StorageService>> storageServiceProvider{
    "storageService", [](kit::Ref ref) {
      return std::make_shared<StorageService>(ref.read(preferencesProvider),
                                              ref.read(platform::credentialStoreProvider),
                                              ref.read(kit::randomProvider));
    }};

}  // namespace services
