// Records that travel as JSON are plain structs. One table of a record's members, in the order of
// the wire, gives its reader, its writer and its text form; a member's name is its key:
//
//   constexpr Field<Guest> guestFields[] = {
//       required<&Guest::id>,              // fails when absent, null or of another type
//       field<&Guest::name>,               // absent or null keeps the member's initial value
//       count<&Guest::visits>,             // the same for a number of things: never below none
//       serverTime<&Guest::joinedAt>,      // a time stamp of the service; never fails
//       lenient<&Guest::muted>,            // whatever does not fit counts as absent
//       field<&Guest::chatToken>.secret()  // never shown in the text form
//   };
//   Guest Guest::fromJson(const kit::Json& json) { return readRecord(json, guestFields); }
//
// The writer leaves out what is none.
#pragma once

#include <algorithm>
#include <span>

#include "core/utils/server_time.h"
#include "data/wire_value.h"

namespace data {

enum class Written { whenSet, orNull, never };

template <typename Record>
struct Field {
  std::string_view key;
  // The value is null when the key is absent or holds null.
  void (*read)(std::string_view key, const kit::Json* value, Record& record);
  kit::Json (*write)(const Record& record) = nullptr;
  QString (*text)(const Record& record) = nullptr;
  Written written = Written::whenSet;
  bool isSecret = false;
};

// A line of the table; becomes a Field of the record it stands in.
template <auto Member, typename Rule>
struct Entry {
  Written written = Written::whenSet;
  bool isSecret = false;

  constexpr Entry secret() const { return {written, true}; }
  constexpr Entry orNull() const { return {Written::orNull, isSecret}; }
  constexpr Entry notWritten() const { return {Written::never, isSecret}; }

  template <typename Record>
  constexpr operator Field<Record>() const {
    Field<Record> result{.key = memberName<Member>(),
                         .read = [](std::string_view key, const kit::Json* value,
                                    Record& record) { Rule::read(key, value, record.*Member); },
                         .written = written,
                         .isSecret = isSecret};
    // Records that are only read need no writer for what they hold.
    if constexpr (requires(const Record& record) { writeValue(record.*Member); })
      result.write = [](const Record& record) { return Rule::write(record.*Member); };
    if constexpr (requires(const Record& record) { valueText(record.*Member); })
      result.text = [](const Record& record) { return valueText(record.*Member); };
    return result;
  }
};

namespace rule {

struct Strict {
  template <typename T>
  static void read(std::string_view key, const kit::Json* value, T& out) {
    if (value) readValue(key, *value, out);
  }
  template <typename T>
  static kit::Json write(const T& value) {
    return writeValue(value);
  }
};

struct Required : Strict {
  template <typename T>
  static void read(std::string_view key, const kit::Json* value, T& out) {
    if (value) return readValue(key, *value, out);
    if constexpr (WireEnum<T>)
      detail::failMissingEnum(wireNames(out));
    else
      detail::failMissing(key);
  }
};

struct Count : Strict {
  // As minutes, still a length of time that can be reckoned with.
  static constexpr std::int64_t most = 100'000'000'000;
  template <typename T>
  static void read(std::string_view key, const kit::Json* value, T& out) {
    if (!value) return;
    std::int64_t number = 0;
    readValue(key, *value, number);
    out = std::clamp<std::int64_t>(number, 0, most);
  }
};

struct Lenient : Strict {
  static void read(std::string_view, const kit::Json* value, std::int64_t& out) {
    if (const auto number = value ? wholeNumber(*value) : std::nullopt) out = *number;
  }
  static void read(std::string_view, const kit::Json* value, bool& out) {
    if (value && value->is_boolean()) out = value->get<bool>();
  }
  static void read(std::string_view, const kit::Json* value, std::optional<kit::Instant>& out) {
    if (value && value->is_string()) out = kit::Instant::parse(value->get<QString>());
  }
};

struct ServerTime {
  static void read(std::string_view, const kit::Json* value, std::optional<kit::Instant>& out) {
    if (value) out = core::parseServerTime(*value);
  }
  static void read(std::string_view, const kit::Json* value, kit::Instant& out) {
    if (const auto instant = value ? core::parseServerTime(*value) : std::nullopt) out = *instant;
  }
  static kit::Json write(kit::Instant value) { return value.toUtc().toIso8601(); }
  static kit::Json write(const std::optional<kit::Instant>& value) {
    return value ? write(*value) : kit::Json();
  }
};

template <auto Read>
struct ReadBy : Strict {
  template <typename T>
  static void read(std::string_view, const kit::Json* value, T& out) {
    out = Read(value);
  }
};

}  // namespace rule

template <auto Member>
inline constexpr Entry<Member, rule::Strict> field;
template <auto Member>
inline constexpr Entry<Member, rule::Required> required;
template <auto Member>
inline constexpr Entry<Member, rule::Count> count;
template <auto Member>
inline constexpr Entry<Member, rule::Lenient> lenient;
template <auto Member>
inline constexpr Entry<Member, rule::ServerTime> serverTime;
// Read by a function of its own, which gets null for an absent value.
template <auto Member, auto Read>
inline constexpr Entry<Member, rule::ReadBy<Read>> readBy;

// For readBy: a list whose items are records; anything else in it is skipped.
template <typename T>
QList<T> lenientList(const kit::Json* value) {
  QList<T> list;
  if (!value || !value->is_array()) return list;
  for (const auto& item : *value)
    if (item.is_object()) readValue({}, item, list.emplace_back());
  return list;
}

// A key whose type is checked and whose value nobody keeps.
template <typename Record, typename T>
constexpr Field<Record> unkept(std::string_view key) {
  return {key,
          [](std::string_view name, const kit::Json* value, Record&) {
            T ignored{};
            if (value) readValue(name, *value, ignored);
          },
          nullptr, nullptr, Written::never};
}

// Keys are checked in the table's order, so that the first one that fails names the failure.
template <typename Record, std::size_t size>
void readInto(Record& record, const kit::Json& json, const Field<Record> (&fields)[size]) {
  if (!json.is_object()) detail::failType(typeName<Record>(), "an object");
  // Keys mostly come in the table's order: each search goes on where the last one ended.
  std::array<const kit::Json*, size> values{};
  std::size_t next = 0;
  for (const auto& [key, value] : json.template get_ref<const kit::Json::object_t&>()) {
    for (std::size_t tried = 0; tried < size; ++tried) {
      const auto at = next;
      next = at + 1 == size ? 0 : at + 1;
      if (fields[at].key != key) continue;
      if (!value.is_null()) values[at] = &value;
      break;
    }
  }
  for (std::size_t i = 0; i < size; ++i) fields[i].read(fields[i].key, values[i], record);
}

template <typename Record, std::size_t size>
Record readRecord(const kit::Json& json, const Field<Record> (&fields)[size]) {
  Record record;
  readInto(record, json, fields);
  return record;
}

template <typename Record, std::size_t size>
kit::Json writeRecord(const Record& record, const Field<Record> (&fields)[size]) {
  kit::Json json = kit::Json::object();
  auto& members = json.template get_ref<kit::Json::object_t&>();
  members.reserve(size);
  for (const auto& field : fields) {
    if (field.written == Written::never) continue;
    auto value = field.write(record);
    if (value.is_null() && field.written == Written::whenSet) continue;
    members.emplace_back(std::string(field.key), std::move(value));
  }
  return json;
}

// "Guest(id: 7, name: Ana, chatToken: set)"
template <typename Record, std::size_t size>
QString recordText(const Record& record, const Field<Record> (&fields)[size]) {
  const auto latin = [](std::string_view name) {
    return QString::fromLatin1(name.data(), static_cast<qsizetype>(name.size()));
  };
  QStringList parts;
  for (const auto& field : fields) {
    if (!field.text) continue;
    const bool hide = field.isSecret && !field.write(record).is_null();
    parts += latin(field.key) + ": " + (hide ? QString("set") : field.text(record));
  }
  return latin(typeName<Record>()) + '(' + parts.join(", ") + ')';
}

}  // namespace data
