#include "storage/preferences.h"

#include <stdexcept>

#include <QFile>
#include <QSaveFile>

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

[[noreturn]] void fail(const QString& action, const QFileDevice& file) {
  throw std::runtime_error(
      (u"Settings cannot be "_s + action + u": "_s + file.errorString()).toStdString());
}

}  // namespace

void Preferences::open() {
  if (open_) return;
  QFile file(path_);
  if (!path_.isEmpty() && file.exists()) {
    if (!file.open(QIODevice::ReadOnly)) fail(u"read"_s, file);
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
  if (const auto* known = kit::member(values_, key.toStdString()); known && *known == value) return;
  kit::Json next = values_;
  next[key.toStdString()] = std::move(value);
  save(std::move(next));
}

void Preferences::remove(const QString& key) {
  open();
  kit::Json next = values_;
  if (next.erase(key.toStdString()) > 0) save(std::move(next));
}

// What could not be written is not set either, so that the next try writes again.
void Preferences::save(kit::Json next) {
  if (!path_.isEmpty()) {
    QSaveFile file(path_);
    if (!file.open(QIODevice::WriteOnly)) fail(u"written"_s, file);
    file.write(kit::toJsonBytes(next));
    if (!file.commit()) fail(u"written"_s, file);
  }
  values_ = std::move(next);
}

}  // namespace services
