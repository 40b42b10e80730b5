// From the service's replies to results: what all repositories share.
//
//   return reading(client_->get(path), [](const kit::Json& reply) {
//     return strictList<Recording>(reply, "recordings");
//   });
#pragma once

#include "core/constants/api_endpoints.h"
#include "core/errors/unworded.h"
#include "core/network/api_client.h"
#include "data/record.h"

namespace data {

using Reply = core::Response<kit::Json>;

// A guest's proof of who he is; without one, or with an empty one, the signed-in user speaks.
using ChatToken = std::optional<QString>;
core::Headers chatTokenHeader(const ChatToken& token);

// A reply that is not what it should be.
class UnreadableReply : public RecordError, public core::Unworded {
 public:
  using RecordError::RecordError;
};

// The call's result is what `read` makes of the reply, for a long one on another thread.
template <typename Read>
kit::Task<std::invoke_result_t<Read, kit::Json>> reading(kit::Task<Reply> call, Read read) {
  auto reply = co_await call;
  co_return co_await core::workingOn(reply.length, [json = std::move(reply.data), read]() mutable {
    try {
      return read(std::move(json));
    } catch (const RecordError& error) {
      throw UnreadableReply(error.what());
    }
  });
}

// For calls whose success is all there is to know.
kit::Task<> finishing(kit::Task<core::Response<QString>> call);

// An empty reply is an empty object; anything else that is none throws RecordError.
const kit::Json& objectIn(const kit::Json& reply);
// A member of a reply, null when it is absent.
const kit::Json& memberOf(const kit::Json& reply, const char* key);

template <typename T>
using Reader = T (*)(const kit::Json& json);
template <typename T>
T readAs(const kit::Json& json) {
  T value;
  readValue({}, json, value);
  return value;
}

// What cannot be read is left out, and the log says why: one item must not hide the others.
void logLeftOut(const char* key, qsizetype count, const QString& why);
template <typename T>
QList<T> readItems(const char* key, const kit::Json& items, Reader<T> read = readAs<T>) {
  QList<T> list;
  list.reserve(static_cast<qsizetype>(items.size()));
  QString why;
  for (const auto& item : items) {
    try {
      list += read(item);
    } catch (const RecordError& error) {
      why = QString::fromUtf8(error.what());
    }
  }
  const auto leftOut = static_cast<qsizetype>(items.size()) - list.size();
  if (leftOut > 0) logLeftOut(key, leftOut, why);
  return list;
}

// Absent is empty; a value that is no list throws.
template <typename T>
QList<T> strictList(const kit::Json& reply, const char* key, Reader<T> read = readAs<T>) {
  const auto& items = memberOf(objectIn(reply), key);
  if (!items.is_null() && !items.is_array()) detail::failType(key, "a list");
  return readItems(key, items, read);
}

// Lists come under their own name or under "data"; the first that is one counts.
template <typename T>
QList<T> payloadList(const kit::Json& reply, const char* key, Reader<T> read = readAs<T>) {
  for (const auto* name : {key, "data"})
    if (const auto& items = memberOf(objectIn(reply), name); items.is_array())
      return readItems(key, items, read);
  return {};
}

// What is no list is empty.
template <typename T>
QList<T> lenientList(const kit::Json& reply, const char* key) {
  const auto& items = memberOf(objectIn(reply), key);
  return items.is_array() ? readItems<T>(key, items) : QList<T>();
}

// A record with a list of its own, which is then read without the items that cannot be.
template <typename T, typename Item>
T readSparing(const kit::Json& json, const char* key) {
  try {
    return T::fromJson(json);
  } catch (const RecordError&) {
    const auto& items = memberOf(json, key);
    if (!items.is_array()) throw;
    const Reader<kit::Json> checked = [](const kit::Json& item) {
      readAs<Item>(item);
      return item;
    };
    kit::Json rest = json;
    rest[key] = writeValue(readItems(key, items, checked));
    return T::fromJson(rest);
  }
}

// A form with one file; throws when the type is no media type.
core::FormData fileForm(core::FormData::File file);

}  // namespace data
