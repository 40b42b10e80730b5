// Addresses taken apart and put together as RFC 3986 says, without a browser's corrections.
#pragma once

#include <optional>
#include <utility>

#include <QList>
#include <QString>
#include <QStringList>

namespace kit {

// Form data in the order it was written; a key may stand more than once.
using QueryItems = QList<std::pair<QString, QString>>;

struct Uri {
  QString scheme;  // lower case
  QString userInfo;
  QString host;  // lower case
  std::optional<int> port;
  QString path;              // as written
  QStringList pathSegments;  // decoded; "/a/" has the segments "a" and ""
  QueryItems query;          // decoded as form data: "+" is a blank
  QString fragment;          // decoded

  // None when the text is no URI (a stray "%", a bad port, a scheme that is none).
  static std::optional<Uri> parse(const QString& text);

  // The last value of a key, none when the key is missing.
  std::optional<QString> queryValue(QStringView key) const;

  friend bool operator==(const Uri&, const Uri&) = default;
};

// One segment of a path: everything but letters, digits and "-._~" is escaped, "/" and ".." too.
QString encodeSegment(const QString& value);

// "a=1&b=x%20y", empty for no items.
QString encodeQuery(const QueryItems& items);

// Whether an address may be opened in the browser or fetched: http or https with a host.
bool isWebAddress(const QString& address);

}  // namespace kit
