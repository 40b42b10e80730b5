// Short ways to write JSON in tests, and readable records in their failures.
#pragma once

#include "data/wire_value.h"
#include "testing/testing.h"

// Quotes are written as apostrophes: json("{'id': 7}").
inline kit::Json json(std::string text) {
  std::ranges::replace(text, '\'', '"');
  return kit::Json::parse(text);
}

// The failure of reading a record; empty when it reads.
template <typename Record>
std::string failure(const std::string& text) {
  try {
    Record::fromJson(json(text));
  } catch (const data::RecordError& error) {
    return error.what();
  }
  return {};
}

namespace data {
template <typename T>
requires requires(const T& record) { record.toText(); }
void PrintTo(const T& record, std::ostream* out) { *out << record.toText().toStdString(); }
}  // namespace data
