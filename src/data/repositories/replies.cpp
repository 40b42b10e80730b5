#include "data/repositories/replies.h"

#include <QRegularExpression>

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace data {

core::Headers chatTokenHeader(const ChatToken& token) {
  if (!token || token->isEmpty()) return {};
  return {{u"X-Chat-Token"_s, *token}};
}

kit::Task<> finishing(kit::Task<core::Response<QString>> call) { co_await call; }

const kit::Json& objectIn(const kit::Json& reply) {
  static const kit::Json empty = kit::Json::object();
  if (reply.is_null()) return empty;
  if (!reply.is_object()) throw RecordError("The reply is not an object");
  return reply;
}

const kit::Json& memberOf(const kit::Json& reply, const char* key) {
  static const kit::Json absent;
  const auto* value = kit::member(reply, key);
  return value ? *value : absent;
}

void logLeftOut(const char* key, qsizetype count, const QString& why) {
  kit::logWarning(
      u"%1 of \"%2\" left out: %3"_s.arg(QString::number(count), QString::fromLatin1(key), why));
}

core::FormData fileForm(core::FormData::File file) {
  static const QRegularExpression mediaType(uR"(^[\w!#$&^.+-]+/[\w!#$&^.+-]+$)"_s);
  if (!mediaType.match(file.contentType).hasMatch())
    throw std::invalid_argument("Not a media type: " + file.contentType.toStdString());
  file.field = u"file"_s;
  return {.files = {std::move(file)}};
}

}  // namespace data
