#include "data/wire_value.h"

#include <algorithm>
#include <limits>

#include "kit/redact.h"

namespace data {

std::optional<std::int64_t> wholeNumber(const kit::Json& value) {
  if (value.is_number_float()) {
    const auto number = value.get<double>();
    if (!(number > -9.2e18 && number < 9.2e18)) return std::nullopt;
    return static_cast<std::int64_t>(number);
  }
  if (value.is_number_unsigned() &&
      value.get<std::uint64_t>() > std::uint64_t{std::numeric_limits<std::int64_t>::max()})
    return std::nullopt;
  if (!value.is_number()) return std::nullopt;
  return value.get<std::int64_t>();
}

void readValue(std::string_view key, const kit::Json& value, QString& out) {
  if (!value.is_string()) detail::failType(key, "a text");
  value.get_to(out);
}

void readValue(std::string_view key, const kit::Json& value, std::int64_t& out) {
  const auto number = wholeNumber(value);
  if (!number) detail::failType(key, "a number");
  out = *number;
}

void readValue(std::string_view key, const kit::Json& value, double& out) {
  if (!value.is_number()) detail::failType(key, "a number");
  out = value.get<double>();
}

void readValue(std::string_view key, const kit::Json& value, bool& out) {
  if (!value.is_boolean()) detail::failType(key, "true or false");
  out = value.get<bool>();
}

void readValue(std::string_view key, const kit::Json& value, kit::Instant& out) {
  const auto instant = value.is_string() ? kit::Instant::parse(value.get<QString>()) : std::nullopt;
  if (!instant) detail::failType(key, "a date");
  out = *instant;
}

void readValue(std::string_view key, const kit::Json& value, kit::Json& out) {
  if (!value.is_object()) detail::failType(key, "an object");
  out = value;
}

void readValue(std::string_view key, const kit::Json& value, QByteArray& out) {
  if (!value.is_string()) detail::failType(key, "a text");
  auto decoded = QByteArray::fromBase64Encoding(
      QByteArray::fromStdString(value.get_ref<const std::string&>()),
      QByteArray::Base64Encoding | QByteArray::AbortOnBase64DecodingErrors);
  if (!decoded) detail::failType(key, "Base64");
  out = std::move(*decoded);
}

QString valueText(const kit::Json& value) { return kit::toJsonText(kit::redactSecrets(value)); }

namespace detail {
namespace {

std::string joined(std::span<const std::string_view> names) {
  std::string text;
  for (const auto name : names) text.append(text.empty() ? "" : ", ").append(name);
  return text;
}

}  // namespace

std::size_t enumIndex(const kit::Json& value, std::span<const std::string_view> names) {
  if (value.is_string()) {
    const auto found =
        std::ranges::find(names, std::string_view(value.get_ref<const std::string&>()));
    if (found != names.end()) return static_cast<std::size_t>(found - names.begin());
  }
  const auto written =
      value.is_string() ? value.get<std::string>() : kit::toJsonBytes(value).toStdString();
  throw RecordError("`" + written + "` is not one of the supported values: " + joined(names));
}

void failMissingEnum(std::span<const std::string_view> names) {
  throw RecordError("A value must be provided. Supported values: " + joined(names));
}

void failMissing(std::string_view key) {
  throw RecordError("'" + std::string(key) + "' is missing");
}

void failType(std::string_view key, const char* expected) {
  throw RecordError("'" + std::string(key) + "' is not " + expected);
}

QString enumText(std::string_view type, std::string_view wireName) {
  const auto name = QString::fromUtf8(wireName.data(), static_cast<qsizetype>(wireName.size()));
  QString member;
  if (name != name.toUpper()) {
    member = name;  // written as it is called
  } else {
    for (const auto& word : name.split(u'_'))
      member += member.isEmpty() ? word.toLower() : word.left(1) + word.mid(1).toLower();
  }
  return QString::fromUtf8(type.data(), static_cast<qsizetype>(type.size())) + u'.' + member;
}

}  // namespace detail
}  // namespace data
