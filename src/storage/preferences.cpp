#include "storage/preferences.h"

#include <stdexcept>

#include <QFile>

#include "kit/log.h"
#include "platform/replace_file.h"

using namespace Qt::StringLiterals;

namespace services {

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

void Preferences::save() {
  if (path_.isEmpty()) return;
  const QString failure = platform::replaceFile(path_, kit::toJsonBytes(values_));
  saved_ = failure.isEmpty();
  if (!saved_) kit::logError(u"Settings cannot be written: "_s + failure);
}

}  // namespace services
