// JSON that keeps the order of its keys, with Qt's texts as strings. Texts are read without the
// marks that turn the direction of writing, for what comes as JSON was mostly written by others.
#pragma once

#include <optional>

#include <nlohmann/json.hpp>
#include <QByteArray>
#include <QString>

#include "kit/text.h"

namespace kit {

using Json = nlohmann::ordered_json;

// None for anything that is not one whole JSON text, and for absurd nesting. Broken characters
// within texts are replaced.
std::optional<Json> parseJson(const QByteArray& bytes);
std::optional<Json> parseJson(const QString& text);

// Compact, without failing: bytes that are not UTF-8 are replaced.
QByteArray toJsonBytes(const Json& value);
QString toJsonText(const Json& value);

// The member of an object, or null when the value is no object or has no such member.
const Json* member(const Json& object, std::string_view key);

// A member of one type, none when it is absent, null or of another type.
std::optional<QString> textMember(const Json& object, std::string_view key);
std::optional<std::int64_t> integerMember(const Json& object, std::string_view key);
std::optional<bool> boolMember(const Json& object, std::string_view key);

}  // namespace kit

template <>
struct nlohmann::adl_serializer<QString> {
  static void to_json(kit::Json& json, const QString& text) { json = text.toStdString(); }
  static void from_json(const kit::Json& json, QString& text) {
    const auto& utf8 = json.get_ref<const std::string&>();
    text = kit::withoutTurns(QString::fromUtf8(utf8.data(), static_cast<qsizetype>(utf8.size())));
  }
};
