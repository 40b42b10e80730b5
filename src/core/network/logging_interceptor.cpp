#include "core/network/logging_interceptor.h"

#include <algorithm>

#include "config/env_config.h"
#include "kit/log.h"
#include "kit/redact.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

constexpr qsizetype longestText = 2000;
const QString redacted = u"<redacted>"_s;

constexpr QStringView secretHeaders[] = {u"authorization", u"cookie",       u"set-cookie",
                                         u"x-api-key",     u"x-auth-token", u"x-chat-token"};
// What a sign-in sends in place of a password.
constexpr QStringView signInCodes[] = {u"ticket", u"code", u"codeVerifier"};

bool isOneOf(std::span<const QStringView> names, const QString& name) {
  return std::any_of(names.begin(), names.end(),
                     [&](QStringView one) { return one.compare(name, Qt::CaseInsensitive) == 0; });
}

bool isSecretInput(const QString& name) {
  return kit::isSecretField(name) || isOneOf(signInCodes, name);
}

QString truncated(const QString& text) {
  const auto cut = text.size() - longestText;
  return cut <= 0
             ? text
             : text.first(longestText) + u"...<truncated "_s + QString::number(cut) + u" chars>"_s;
}

QString textOf(const QList<std::pair<QString, QString>>& items, bool (*isSecret)(const QString&)) {
  QStringList lines;
  for (const auto& [name, value] : items)
    lines += name + u": "_s + (isSecret(name) ? redacted : value);
  return truncated(u'{' + lines.join(u", "_s) + u'}');
}

QString textOf(const Headers& headers) {
  return textOf(headers, [](const QString& name) { return isOneOf(secretHeaders, name); });
}

kit::Json withoutCodes(kit::Json value) {
  if (value.is_structured())
    for (auto& [key, item] : value.items())
      item = value.is_object() && isSecretInput(QString::fromStdString(key))
                 ? kit::Json("<redacted>")
                 : withoutCodes(item);
  return value;
}

QString textOf(const Body& body) {
  if (const auto* json = std::get_if<kit::Json>(&body))
    return truncated(kit::toJsonText(withoutCodes(*json)));
  const auto* form = std::get_if<FormData>(&body);
  if (!form) return u"null"_s;
  auto fields = form->fields;
  for (const auto& file : form->files)
    fields.emplace_back(
        file.field, file.path.isEmpty() ? u"<%1 bytes>"_s.arg(file.bytes.size()) : u"<a file>"_s);
  return textOf(fields, isSecretInput);
}

QString textOf(const HttpResponse& response, bool isFile) {
  if (isFile) return u"<%1 bytes>"_s.arg(response.body.size());
  const auto json = response.json();
  if (!json || json->is_string())
    return truncated(kit::redactSecrets(QString::fromUtf8(response.body)));
  return truncated(kit::toJsonText(kit::redactSecrets(*json)));
}

// The request's lines, the secrets of its address taken out.
struct RequestText {
  explicit RequestText(const HttpRequest& request)
      : endpoint(u"Endpoint: "_s + request.path),
        url(u"URL: "_s + config::EnvConfig::current().apiBaseUrl + request.path),
        query(u"Query: "_s + textOf(request.query, isSecretInput)),
        headers(u"Headers: "_s + textOf(request.headers)),
        body(u"Body: "_s + textOf(request.body)) {
    kit::QueryItems open = request.query;
    for (auto& [name, value] : open)
      if (isSecretInput(name)) value = redacted;
    if (!open.isEmpty()) url += u'?' + kit::encodeQuery(open);
  }
  QString endpoint, url, query, headers, body;
};

void write(kit::LogLevel level, const QStringList& lines) { kit::log(level, lines.join(u'\n')); }

}  // namespace

kit::Task<HttpResponse> LoggingInterceptor::send(HttpRequest request) {
  const auto next = next_;
  if (!config::EnvConfig::current().enableNetworkLogs)
    co_return co_await next->send(std::move(request));

  const RequestText text(request);
  const bool isFile = request.expectsFile;
  write(kit::LogLevel::debug, {u"➡️ REQUEST["_s + QString::fromLatin1(request.method) + u']',
                               text.endpoint, text.url, text.query, text.headers, text.body});
  const auto writeError = [&](const QString& status, const QString& headers, const QString& message,
                              const QString& data) {
    write(kit::LogLevel::error,
          {u"❌ ERROR["_s + status + u']', text.endpoint, text.url, text.query,
           u"Request "_s + text.headers, u"Request "_s + text.body,
           u"Response Headers: "_s + headers, u"Message: "_s + message, u"Data: "_s + data});
  };
  try {
    HttpResponse response = co_await next->send(std::move(request));
    const QString status = QString::number(response.status);
    const QString data = textOf(response, isFile);
    if (response.status >= 200 && response.status < 300)
      write(kit::LogLevel::debug, {u"⬅️ RESPONSE["_s + status + u']', text.endpoint, text.url,
                                   u"Headers: "_s + textOf(response.headers), u"Data: "_s + data});
    else
      writeError(status, textOf(response.headers), u"status "_s + status, data);
    co_return response;
  } catch (const HttpFailure& failure) {
    writeError(u"NO_STATUS"_s, u"null"_s, QString::fromUtf8(failure.what()), u"null"_s);
    throw;
  }
}

}  // namespace core
