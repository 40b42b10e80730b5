#include "kit/json.h"

#include <cmath>

namespace kit {
std::optional<Json> parseJson(const QByteArray& bytes) {
  Json value = Json::parse(bytes.begin(), bytes.end(), nullptr, false);
  if (value.is_discarded()) return std::nullopt;
  return value;
}

std::optional<Json> parseJson(const QString& text) { return parseJson(text.toUtf8()); }

QByteArray toJsonBytes(const Json& value) {
  return QByteArray::fromStdString(value.dump(-1, ' ', false, Json::error_handler_t::replace));
}

QString toJsonText(const Json& value) { return QString::fromUtf8(toJsonBytes(value)); }

const Json* member(const Json& object, std::string_view key) {
  if (!object.is_object()) return nullptr;
  const auto found = object.find(key);
  return found == object.end() ? nullptr : &*found;
}

std::optional<QString> textMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_string()) return std::nullopt;
  return value->get<QString>();
}

std::optional<std::int64_t> integerMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_number()) return std::nullopt;
  if (value->is_number_float()) {
    const double number = value->get<double>();
    if (!(std::abs(number) < 9e18)) return std::nullopt;
    return static_cast<std::int64_t>(number);
  }
  return value->get<std::int64_t>();
}

std::optional<bool> boolMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_boolean()) return std::nullopt;
  return value->get<bool>();
}

}  // namespace kit
