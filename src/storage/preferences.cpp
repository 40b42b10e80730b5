#include "storage/preferences.h"

#include <algorithm>
#include <stdexcept>

#include <QFile>

#include "kit/log.h"
#include "platform/replace_file.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

// Everything else is somebody's.
constexpr std::string_view ofDevice[] = {
    "device_id",
    "locale_code",
    "server_config",
    "app_update_dismissed_version",
    "browser_notification_prompt_dismissed",
    "saved_login_username",
    "recent_meetings",  // each names its account
};

// Whose the settings are (nobody's name for a guest), and those of the accounts that are away.
constexpr auto present = "present_person";
constexpr auto away = "absent_people";
// Versions that knew of no persons kept one set for all, until an account takes it over.
const QString notKnown = u"?"_s;

bool isPersonal(const std::string& key) {
  return key != present && key != away && std::ranges::find(ofDevice, key) == std::end(ofDevice);
}

}  // namespace

void Preferences::open() {
  if (open_) return;
  QFile file(path_);
  if (!path_.isEmpty() && file.exists()) {
    if (!file.open(QIODevice::ReadOnly))
      throw std::runtime_error((u"Settings cannot be read: "_s + file.errorString()).toStdString());
    const auto json = kit::parseJson(file.readAll());
    if (json && json->is_object()) {
      values_ = *json;
    } else {
      const QString aside = path_ + u".damaged"_s;
      kit::logError(u"The settings file is damaged; it is kept as "_s + aside);
      QFile::remove(aside);
      file.rename(aside);
    }
  }
  open_ = true;
}

std::optional<QString> Preferences::text(const QString& key) {
  open();
  return kit::textMember(values_, key.toStdString());
}

std::optional<bool> Preferences::flag(const QString& key) {
  open();
  return kit::boolMember(values_, key.toStdString());
}

void Preferences::set(const QString& key, kit::Json value) {
  open();
  const auto* known = kit::member(values_, key.toStdString());
  if (known && *known == value && saved_) return;
  values_[key.toStdString()] = std::move(value);
  save();
}

void Preferences::remove(const QString& key) {
  open();
  if (values_.erase(key.toStdString()) > 0 || !saved_) save();
}

kit::Json Preferences::takePersonal() {
  kit::Json taken = kit::Json::object(), kept = kit::Json::object();
  for (const auto& [key, value] : values_.items()) (isPersonal(key) ? taken : kept)[key] = value;
  values_ = std::move(kept);
  return taken;
}

bool Preferences::changePerson(const QString& accountId) {
  open();
  const auto before = kit::textMember(values_, present);
  if (before == accountId || (before == notKnown && accountId.isEmpty())) return false;
  kit::Json personal = takePersonal();
  const bool isOld = before ? before == notKnown : !personal.empty();
  if (isOld) {
    // A picture is worth hiding from whoever comes first; only who never left is sure to own it.
    if (before || accountId.isEmpty()) personal.erase("background_effect");
    values_.update(personal);
  } else {
    const auto* known = kit::member(values_, away);
    kit::Json others = known && known->is_object() ? *known : kit::Json::object();
    if (before && !before->isEmpty()) others[before->toStdString()] = std::move(personal);
    const auto* own = kit::member(others, accountId.toStdString());
    if (own && own->is_object()) values_.update(*own);
    others.erase(accountId.toStdString());
    values_[away] = std::move(others);
  }
  values_[present] = isOld && accountId.isEmpty() ? notKnown : accountId;
  save();
  return before.has_value();
}

void Preferences::beginAnew() {
  open();
  takePersonal();
  values_[present] = QString();
  save();
}

bool Preferences::mention(const QString& text) {
  open();
  return kit::toJsonBytes(values_).contains(text.toUtf8());
}

void Preferences::save() {
  if (path_.isEmpty()) return;
  const QString failure = platform::replaceFile(path_, kit::toJsonBytes(values_));
  saved_ = failure.isEmpty();
  if (!saved_) kit::logError(u"Settings cannot be written: "_s + failure);
}

}  // namespace services
