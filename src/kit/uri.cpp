#include "kit/uri.h"

#include <algorithm>

#include <QUrl>

namespace kit {
namespace {

bool isAsciiLetter(QChar c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); }
bool isAsciiDigit(QChar c) { return c >= u'0' && c <= u'9'; }
bool isHexDigit(QChar c) {
  return isAsciiDigit(c) || (c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F');
}

std::optional<QString> decode(QStringView text, bool formData = false) {
  for (qsizetype i = 0; i < text.size(); ++i) {
    if (text[i] != u'%') continue;
    if (i + 2 >= text.size() || !isHexDigit(text[i + 1]) || !isHexDigit(text[i + 2]))
      return std::nullopt;
  }
  QByteArray utf8 = text.toUtf8();
  if (formData) utf8.replace('+', ' ');
  return QString::fromUtf8(QByteArray::fromPercentEncoding(utf8));
}

bool isScheme(QStringView text) {
  return !text.isEmpty() && isAsciiLetter(text.front()) &&
         std::all_of(text.begin(), text.end(), [](QChar c) {
           return isAsciiLetter(c) || isAsciiDigit(c) || c == u'+' || c == u'-' || c == u'.';
         });
}

// Takes everything behind the first `mark` off the text and returns it.
QStringView cutBehind(QStringView& text, char16_t mark) {
  const auto at = text.indexOf(QChar(mark));
  if (at < 0) return {};
  const auto rest = text.sliced(at + 1);
  text = text.first(at);
  return rest;
}

bool readAuthority(QStringView authority, Uri& uri) {
  if (const auto at = authority.lastIndexOf(u'@'); at >= 0) {
    const auto user = decode(authority.first(at));
    if (!user) return false;
    uri.userInfo = *user;
    authority = authority.sliced(at + 1);
  }
  const auto bracket = authority.lastIndexOf(u']');
  if (authority.startsWith(u'[') && bracket < 0) return false;
  if (const auto colon = authority.lastIndexOf(u':'); colon > bracket) {
    const auto digits = authority.sliced(colon + 1);
    if (!digits.isEmpty()) {
      bool ok = false;
      const int port = digits.toInt(&ok);
      if (!ok || port < 0 || port > 65535 || !isAsciiDigit(digits.front())) return false;
      uri.port = port;
    }
    authority = authority.first(colon);
  }
  const auto host = decode(authority);
  if (!host) return false;
  uri.host = host->toLower();
  return true;
}

bool readPath(QStringView path, Uri& uri) {
  uri.path = path.toString();
  if (path.startsWith(u'/')) path = path.sliced(1);
  if (path.isEmpty()) return true;
  for (const auto part : path.split(u'/')) {
    const auto segment = decode(part);
    if (!segment) return false;
    uri.pathSegments += *segment;
  }
  return true;
}

bool readQuery(QStringView query, Uri& uri) {
  if (query.isEmpty()) return true;
  for (QStringView item : query.split(u'&')) {
    if (item.isEmpty()) continue;
    const auto valueText = cutBehind(item, u'=');
    const auto key = decode(item, true);
    const auto value = decode(valueText, true);
    if (!key || !value) return false;
    uri.query.emplace_back(*key, *value);
  }
  return true;
}

}  // namespace

std::optional<Uri> Uri::parse(const QString& text) {
  Uri uri;
  QStringView rest(text);
  const auto fragment = decode(cutBehind(rest, u'#'));
  const auto query = cutBehind(rest, u'?');
  if (!fragment) return std::nullopt;
  uri.fragment = *fragment;

  const auto colon = rest.indexOf(u':');
  const auto slash = rest.indexOf(u'/');
  if (colon >= 0 && (slash < 0 || colon < slash)) {
    if (!isScheme(rest.first(colon))) return std::nullopt;
    uri.scheme = rest.first(colon).toString().toLower();
    rest = rest.sliced(colon + 1);
  }
  if (rest.startsWith(u"//")) {
    rest = rest.sliced(2);
    const auto end = rest.indexOf(u'/');
    if (!readAuthority(end < 0 ? rest : rest.first(end), uri)) return std::nullopt;
    rest = end < 0 ? QStringView() : rest.sliced(end);
  }
  if (!readPath(rest, uri) || !readQuery(query, uri)) return std::nullopt;
  return uri;
}

std::optional<QString> Uri::queryValue(QStringView key) const {
  for (auto item = query.crbegin(); item != query.crend(); ++item)
    if (item->first == key) return item->second;
  return std::nullopt;
}

QString encodeSegment(const QString& value) {
  // "." and ".." mean a folder even when they are escaped, so they cannot name anything.
  if (value == u"." || value == u"..")
    return QString(value).replace(QChar(u'.'), QStringLiteral("%252E"));
  return QString::fromLatin1(QUrl::toPercentEncoding(value));
}

QString encodeQuery(const QueryItems& items) {
  QStringList parts;
  for (const auto& [key, value] : items)
    parts += encodeSegment(key) + u'=' + QString::fromLatin1(QUrl::toPercentEncoding(value));
  return parts.join(u'&');
}

bool isWebAddress(const QString& address) {
  const auto uri = Uri::parse(address.trimmed());
  return uri && (uri->scheme == u"http" || uri->scheme == u"https") && !uri->host.isEmpty();
}

}  // namespace kit
