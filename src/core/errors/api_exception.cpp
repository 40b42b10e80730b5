#include "core/errors/api_exception.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace core {

QString textOf(const kit::Json& value) {
  if (value.is_null()) return {};
  if (value.is_string()) return value.get<QString>();
  if (!value.is_array()) return kit::toJsonText(value);
  QStringList lines;
  for (const auto& line : value) lines += textOf(line);
  return lines.join(u'\n');
}

namespace {

bool isBlank(const QString& text) { return text.trimmed().isEmpty(); }

QString messageOf(const kit::Json& body) {
  if (const auto* errors = kit::member(body, "errors"); errors && errors->is_object()) {
    QStringList lines;
    for (const auto& error : *errors) lines += textOf(error);
    lines.removeIf(isBlank);
    if (!lines.isEmpty()) return lines.join(u'\n');
  }
  for (const auto key : {"message", "error"})
    if (const auto* text = kit::member(body, key); text && !isBlank(textOf(*text)))
      return textOf(*text);
  return u"An error occurred"_s;
}

}  // namespace

std::optional<QString> wordsUnder(const kit::Json& body, std::string_view name) {
  const auto text = kit::textMember(body, name);
  return text && isBlank(*text) ? std::nullopt : text;
}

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
