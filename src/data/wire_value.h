// How single values stand in JSON and in the text forms of records.
#pragma once

#include <array>
#include <stdexcept>
#include <string_view>
#include <type_traits>

#include <QList>

#include "kit/instant.h"
#include "kit/json.h"

namespace data {

// JSON that is not the record it should be.
class RecordError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The name of a type or of a member, as written in the source.
template <typename T>
consteval std::string_view typeName();
template <auto Member>
consteval std::string_view memberName();

// Any number, its fraction cut off; none for anything else.
std::optional<std::int64_t> wholeNumber(const kit::Json& value);

// Reading is strict: a value of another type throws RecordError.
void readValue(std::string_view key, const kit::Json& value, QString& out);
void readValue(std::string_view key, const kit::Json& value, std::int64_t& out);
void readValue(std::string_view key, const kit::Json& value, double& out);
void readValue(std::string_view key, const kit::Json& value, bool& out);
void readValue(std::string_view key, const kit::Json& value, kit::Instant& out);
void readValue(std::string_view key, const kit::Json& value, kit::Json& out);   // an object
void readValue(std::string_view key, const kit::Json& value, QByteArray& out);  // Base64

inline kit::Json writeValue(const QString& value) { return value; }
inline kit::Json writeValue(std::int64_t value) { return value; }
inline kit::Json writeValue(double value) { return value; }
inline kit::Json writeValue(bool value) { return value; }
inline kit::Json writeValue(kit::Instant value) { return value.toIso8601(); }
inline kit::Json writeValue(const kit::Json& value) { return value; }
inline kit::Json writeValue(const QByteArray& value) { return value.toBase64().toStdString(); }

inline QString valueText(const QString& value) { return value; }
inline QString valueText(std::int64_t value) { return QString::number(value); }
inline QString valueText(double value) { return QString::number(value); }
inline QString valueText(bool value) { return value ? "true" : "false"; }
inline QString valueText(kit::Instant value) { return value.toIso8601(); }
inline QString valueText(const QByteArray& value) {
  return QString::number(value.size()) + " bytes";
}
QString valueText(const kit::Json& value);

// An enumeration that travels says beside itself how its members are written, in their order:
//   constexpr std::array<std::string_view, 2> wireNames(Colour) { return {"RED", "DARK_BLUE"}; }
template <typename T>
concept WireEnum = std::is_enum_v<T> && requires(T value) {
  wireNames(value);
};

namespace detail {

std::size_t enumIndex(const kit::Json& value, std::span<const std::string_view> names);
[[noreturn]] void failMissingEnum(std::span<const std::string_view> names);
[[noreturn]] void failMissing(std::string_view key);
[[noreturn]] void failType(std::string_view key, const char* expected);
QString enumText(std::string_view type, std::string_view wireName);

template <auto Member>
consteval std::string_view signatureOf() {
  return __PRETTY_FUNCTION__;
}
template <typename T>
consteval std::string_view signatureOf() {
  return __PRETTY_FUNCTION__;
}
// "… [with auto Member = &Person::id; …]" to "id".
consteval std::string_view lastName(std::string_view signature) {
  signature = signature.substr(signature.find(" = ") + 3);
  signature = signature.substr(0, signature.find_first_of(";]"));
  return signature.substr(signature.rfind(':') + 1);
}

}  // namespace detail

template <typename T>
consteval std::string_view typeName() {
  return detail::lastName(detail::signatureOf<T>());
}
template <auto Member>
consteval std::string_view memberName() {
  return detail::lastName(detail::signatureOf<Member>());
}

template <WireEnum E>
void readValue(std::string_view, const kit::Json& value, E& out) {
  out = static_cast<E>(detail::enumIndex(value, wireNames(out)));
}
template <WireEnum E>
std::string_view wireName(E value) {
  return wireNames(value)[static_cast<std::size_t>(value)];
}
template <WireEnum E>
kit::Json writeValue(E value) {
  return std::string(wireName(value));
}
// "Colour.darkBlue"
template <WireEnum E>
QString valueText(E value) {
  return detail::enumText(typeName<E>(), wireName(value));
}

// Records inside records.
template <typename T>
requires requires(const kit::Json& json) { T::fromJson(json); }
void readValue(std::string_view, const kit::Json& value, T& out) { out = T::fromJson(value); }
template <typename T>
requires requires(const T& record) { record.toJson(); }
kit::Json writeValue(const T& value) { return value.toJson(); }
template <typename T>
requires requires(const T& record) { record.toText(); }
QString valueText(const T& value) { return value.toText(); }

template <typename T>
void readValue(std::string_view key, const kit::Json& value, QList<T>& out) {
  if (!value.is_array()) detail::failType(key, "a list");
  out.clear();
  out.reserve(static_cast<qsizetype>(value.size()));
  for (const auto& item : value) readValue(key, item, out.emplace_back());
}
template <typename T>
requires requires(const T& item) { writeValue(item); }
kit::Json writeValue(const QList<T>& list) {
  kit::Json json = kit::Json::array();
  for (const auto& item : list) json.push_back(writeValue(item));
  return json;
}
template <typename T>
requires requires(const T& item) { valueText(item); }
QString valueText(const QList<T>& list) {
  QStringList texts;
  for (const auto& item : list) texts += valueText(item);
  return '[' + texts.join(", ") + ']';
}

template <typename T>
void readValue(std::string_view key, const kit::Json& value, std::optional<T>& out) {
  readValue(key, value, out.emplace());
}
template <typename T>
requires requires(const T& item) { writeValue(item); }
kit::Json writeValue(const std::optional<T>& value) {
  return value ? writeValue(*value) : kit::Json();
}
template <typename T>
requires requires(const T& item) { valueText(item); }
QString valueText(const std::optional<T>& value) {
  return value ? valueText(*value) : QString("none");
}

}  // namespace data
