#include "settings_choices.h"

#include "core/errors/error_texts.h"
#include "core/utils/meeting_time_zone.h"
#include "l10n/localization.h"
#include "providers/account/plan_limits.h"
#include "providers/account/user_settings.h"
#include "providers/choices/language.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::UserSettings;

QVariantMap option(const QVariant& value, const QString& text) {
  return {{u"value"_s, value}, {u"text"_s, text}};
}
QVariantMap option(const QVariant& value, const QString& text, bool offered, const QString& reason) {
  auto one = option(value, text);
  one[u"enabled"_s] = offered;
  if (!offered) one[u"reason"_s] = reason;
  return one;
}

// Each in its own script, whatever is spoken now.
const QMap<QString, QString> languageNames{
    {u"ar"_s, u"العربية"_s}, {u"bn"_s, u"বাংলা"_s},    {u"en"_s, u"English"_s}, {u"es"_s, u"Español"_s},
    {u"fr"_s, u"Français"_s}, {u"hi"_s, u"हिन्दी"_s}, {u"ru"_s, u"Русский"_s}};

// A value that somebody chose elsewhere has its place, too.
template <typename Text>
QVariantList numbers(QList<int> offered, int chosen, Text text) {
  if (chosen > 0 && !offered.contains(chosen)) {
    offered += chosen;
    std::ranges::sort(offered);
  }
  QVariantList options;
  for (const int number : offered) options += option(number, text(number));
  return options;
}

kit::Task<> tellRefusal(kit::Task<> change) {
  bool refused = false;
  try {
    co_await change;
  } catch (const std::exception&) {
    refused = true;
  }
  if (refused) showAppToast(l10n::texts().settings_saveFailed());
}

}  // namespace

void SettingsChoices::start() {
  lookAgain();
  follow(providers::userSettingsProvider, [this](const auto& settings) {
    loaded_ = settings.hasData();
    failure_ = loaded_ || !settings.hasError()
                   ? QString()
                   : core::apiErrorText(l10n::texts(), settings.error());
    settings_ = settings.data().value_or(UserSettings());
    Q_EMIT changed();
  });
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::localeProvider, again);
  follow(providers::planLimitsProvider, again);
}

void SettingsChoices::languageChanged() {
  Q_EMIT languageSpoken();
  Q_EMIT changed();
}

void SettingsChoices::reload() {
  if (!container().read(providers::userSettingsProvider).isLoading())
    container().invalidate(providers::userSettingsProvider);
}

void SettingsChoices::save(kit::Task<> change) { tellRefusal(std::move(change)).detach(); }

// --- Language and region ---

QString SettingsChoices::language() const { return container().read(providers::localeProvider); }

void SettingsChoices::setLanguage(const QString& code) {
  container().holder(providers::localeProvider)->setLocale(code);
}

QVariantList SettingsChoices::languages() const {
  QVariantList options{option(QString(), l10n::texts().settings_systemDefault())};
  for (const QString& code : l10n::AppLocalizations::supportedLocales())
    options += option(code, languageNames.value(code, code));
  return options;
}

void SettingsChoices::setTimeZone(const QString& id) {
  save(container()
           .holder(providers::userSettingsProvider)
           ->set(&UserSettings::timeZone, id.isEmpty() ? std::nullopt : std::optional(id)));
}

QVariantList SettingsChoices::timeZones() const {
  using core::MeetingTimeZone;
  const auto now = container().read(kit::clockProvider)->now();
  const QString own = MeetingTimeZone::label(MeetingTimeZone::deviceZone(), now);
  QVariantList options{option(QString(), l10n::texts().settings_timeZoneAuto() + u" — "_s + own)};
  const auto zones = MeetingTimeZone::pickerZones(now);
  // One that was chosen elsewhere has its place, too.
  if (const QString id = timeZone(); !id.isEmpty() && !zones.contains(id))
    options += option(id, MeetingTimeZone::isKnown(id) ? MeetingTimeZone::label(id, now) : id);
  for (const QString& id : zones) options += option(id, MeetingTimeZone::label(id, now));
  return options;
}

// --- What new meetings begin with ---

void SettingsChoices::setDuration(int minutes) {
  save(container()
           .holder(providers::userSettingsProvider)
           ->set(&UserSettings::defaultMeetingDurationMinutes, minutes));
}

QVariantList SettingsChoices::durations() const {
  return numbers({15, 30, 45, 60, 90, 120}, duration(),
                 [](int minutes) { return l10n::texts().settings_minutes(minutes); });
}

void SettingsChoices::setRecordingLocation(const QString& place) {
  save(container()
           .holder(providers::userSettingsProvider)
           ->set(&UserSettings::recordingLocation, place));
}

QVariantList SettingsChoices::recordingLocations() const {
  const auto texts = l10n::texts();
  return {option(u"CLOUD"_s, texts.settings_recordingCloud(),
                 container().read(providers::canRecordProvider),
                 texts.settings_recordingCloudUnavailable()),
          option(u"LOCAL"_s, texts.settings_recordingLocal(),
                 container().read(providers::planAllowsLocalRecordingProvider),
                 texts.settings_recordingLocalUnavailable())};
}

void SettingsChoices::setRetention(int days) {
  save(container()
           .holder(providers::userSettingsProvider)
           ->set(&UserSettings::retentionDays,
                 days == 0 ? std::nullopt : std::optional<std::int64_t>(days)));
}

QVariantList SettingsChoices::retentions() const {
  auto options = numbers({30, 60, 90, 180, 365}, retention(),
                         [](int days) { return l10n::texts().settings_retentionDays(days); });
  options.prepend(option(0, l10n::texts().settings_retentionForever()));
  return options;
}

void SettingsChoices::setWaitingRoomScope(const QString& scope) {
  save(container()
           .holder(providers::userSettingsProvider)
           ->set(&UserSettings::waitingRoomScope, scope));
}

QVariantList SettingsChoices::waitingRoomScopes() const {
  const auto texts = l10n::texts();
  return {option(u"EVERYONE"_s, texts.settings_waitingRoomEveryone()),
          option(u"EXTERNAL_ONLY"_s, texts.settings_waitingRoomExternalOnly())};
}

bool SettingsChoices::waitingRoom() const {
  return settings_.defaultWaitingRoom && container().read(providers::waitingRoomUiEnabledProvider);
}

}  // namespace ui
