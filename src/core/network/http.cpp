#include "core/network/http.h"

namespace core {

void HttpRequest::setHeader(const QString& name, const QString& value) {
  headers.removeIf(
      [&](const auto& header) { return header.first.compare(name, Qt::CaseInsensitive) == 0; });
  headers.emplace_back(name, value);
}

QString HttpResponse::header(QStringView name) const {
  for (const auto& [key, value] : headers)
    if (name.compare(key, Qt::CaseInsensitive) == 0) return value;
  return {};
}

std::optional<kit::Json> HttpResponse::json() const {
  if (body.isEmpty()) return kit::Json();
  const QString type = header(u"content-type").section(u';', 0, 0).trimmed().toLower();
  if (auto value = kit::parseJson(body)) return value;
  if (type.endsWith(u"json")) return std::nullopt;
  return kit::Json(QString::fromUtf8(body));
}

bool HttpResponse::isPage() const {
  return header(u"content-type").startsWith(u"text/html", Qt::CaseInsensitive);
}

bool HttpResponse::isDone() const {
  if (status < 200 || status >= 300) return false;
  constexpr qsizetype longestRefusal = 16 * 1024;
  if (body.size() > longestRefusal || !body.contains("success")) return true;
  const auto said = json();
  return !said || kit::boolMember(*said, "success") != false;
}

}  // namespace core
