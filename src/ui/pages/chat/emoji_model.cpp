#include "emoji_model.h"

#include <QFile>

#include "kit/json.h"

namespace ui {

const QVariantList& Emoji::groups() {
  static const QVariantList all = [] {
    QVariantList groups;
    QFile file(QStringLiteral(":/palvora/chat/emoji.json"));
    if (!file.open(QIODevice::ReadOnly)) qFatal("the emoji are missing");
    const auto json = kit::parseJson(file.readAll());
    for (const auto& group : *json) {
      QStringList emoji;
      for (const auto& one : group["emoji"]) emoji += one.get<QString>();
      groups += QVariant(emoji);
    }
    return groups;
  }();
  return all;
}

}  // namespace ui
