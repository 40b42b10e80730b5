#include "core/errors/api_exception.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace core {
namespace {

QString textOf(const kit::Json& value) {
  return value.is_string() ? value.get<QString>() : kit::toJsonText(value);
}

QString messageOf(const kit::Json& body) {
  if (const auto* errors = kit::member(body, "errors"); errors && errors->is_object()) {
    QStringList lines;
    for (const auto& error : *errors) lines += textOf(error);
    if (!lines.isEmpty()) return lines.join(u'\n');
  }
  for (const auto key : {"message", "error"})
    if (const auto* text = kit::member(body, key); text && !text->is_null()) return textOf(*text);
  return u"An error occurred"_s;
}

}  // namespace

ApiException ApiException::fromAnswer(int status, const kit::Json& body) {
  return ApiException(messageOf(body), status, body);
}

std::optional<QString> ApiException::code() const {
  return data ? kit::textMember(*data, "code") : std::nullopt;
}
bool ApiException::isSessionRevoked() const {
  return statusCode == 401 && code() == u"SESSION_REVOKED"_s;
}
bool ApiException::isEmailNotVerified() const {
  return statusCode == 401 && code() == u"EMAIL_NOT_VERIFIED"_s;
}

}  // namespace core
