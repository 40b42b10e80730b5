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

// Absent is empty; a value that is no list, or an item that does not read, throws.
template <typename T>
QList<T> strictList(const kit::Json& reply, const char* key) {
  QList<T> list;
  const auto& items = memberOf(objectIn(reply), key);
  if (!items.is_null()) readValue(key, items, list);
  return list;
}

// Lists come under their own name or under "data"; the first that is one counts.
template <typename T>
QList<T> payloadList(const kit::Json& reply, const char* key) {
  for (const auto* name : {key, "data"})
    if (memberOf(objectIn(reply), name).is_array()) return strictList<T>(reply, name);
  return {};
}

// What is no list is empty, and items that are no objects are skipped.
template <typename T>
QList<T> lenientList(const kit::Json& reply, const char* key) {
  const auto& items = memberOf(objectIn(reply), key);
  return lenientList<T>(&items);
}

// A form with one file; throws when the type is no media type.
core::FormData fileForm(const QByteArray& bytes, const QString& mimeType, const QString& fileName);

}  // namespace data
