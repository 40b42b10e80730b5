#include "core/utils/deep_link_utils.h"

#include <QRegularExpression>
#include <QStringDecoder>

#include "config/env_config.h"
#include "kit/text.h"
#include "kit/uri.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

using Text = std::optional<QString>;

constexpr int deepestLink = 3;  // links within links

const QStringList ownSchemes{u"mondara"_s, u"mondara-dev"_s, u"mondara-qa"_s};
const QStringList passcodeKeys{u"pwd"_s, u"password"_s, u"p"_s};
// A link within the link first, then the meeting itself.
const QStringList meetingKeys{
    u"url"_s,          u"u"_s,         u"target"_s,   u"link"_s,      u"redirect"_s,
    u"redirect_url"_s, u"deep_link"_s, u"deeplink"_s, u"meetingId"_s, u"meeting_id"_s,
    u"token"_s,        u"id"_s,        u"meeting"_s};

Text firstValue(const kit::Uri& uri, const QStringList& keys) {
  for (const auto& key : keys)
    if (const auto value = uri.queryValue(key); value && !value->trimmed().isEmpty()) return value;
  return std::nullopt;
}

// Without blanks, and without the punctuation that texts put around a link.
QString cleaned(QString text) {
  text.removeIf([](QChar c) { return c.isSpace(); });
  const auto isEdge = [](QChar c) { return QStringView(u"!\"',.;<>?`").contains(c); };
  while (!text.isEmpty() && isEdge(text.front())) text.remove(0, 1);
  while (!text.isEmpty() && isEdge(text.back())) text.chop(1);
  return text;
}

// The last segment that says something: "room/ABC/" names ABC.
QString lastName(const QStringList& segments) {
  for (auto segment = segments.crbegin(); segment != segments.crend(); ++segment)
    if (const QString name = cleaned(*segment); !name.isEmpty()) return name;
  return {};
}

Text behindJoin(const kit::Uri& uri) {
  const auto join = uri.pathSegments.indexOf(u"join"_s);
  if (join < 0 || join + 1 == uri.pathSegments.size()) return std::nullopt;
  return cleaned(uri.pathSegments[join + 1]);
}

bool leadsToMeeting(const QString& word) {
  const auto uri = word.contains(u"://"_s) ? kit::Uri::parse(word) : std::nullopt;
  return uri && (ownSchemes.contains(uri->scheme) || behindJoin(*uri));
}

// Whole invitations are pasted, too: the link in them counts. Mail and web pages put marks around
// it that nobody sees.
QString linkOf(QString text) {
  text.removeIf([](QChar c) { return c.category() == QChar::Other_Format; });
  const QStringList words = text.simplified().split(u' ');
  const auto link = std::ranges::find_if(words, leadsToMeeting);
  return link == words.end() ? text.trimmed() : *link;
}

// A meeting's number as people copy and type it: behind its label, in groups, in the digits of
// their language. Dates and telephone numbers stand around it.
Text numberIn(const QString& text) {
  static const QRegularExpression telephoneOrGroups(
      uR"(\+[\d\s\p{Pd}().]++(*SKIP)(*FAIL)|)"
      uR"((?<![^\s:(])(\d{9,}+|\d{3,}+([\s\p{Pd}().]++\d{3,}+)*+)(*SKIP)(?![.\p{Pd}]?\w))"_s,
      QRegularExpression::UseUnicodePropertiesOption);
  for (auto found = telephoneOrGroups.globalMatch(text); found.hasNext();) {
    QString digits;
    for (const QChar c : kit::usualDigits(found.next().captured()))
      if (c.isDigit()) digits += c;
    if (digits.size() >= 9 && digits.size() <= 16) return digits;
  }
  return std::nullopt;
}

Text meetingIn(const QString& given, int depth) {
  const QString text = linkOf(given);
  if (text.isEmpty()) return std::nullopt;
  if (const auto number = numberIn(text)) return number;
  const auto uri = depth > deepestLink ? std::nullopt : kit::Uri::parse(text);
  if (!uri) return cleaned(text);
  if (uri->scheme.isEmpty()) return behindJoin(*uri).value_or(cleaned(text));

  const bool own = ownSchemes.contains(uri->scheme);
  if (const QString name = own ? lastName(uri->pathSegments) : QString(); !name.isEmpty())
    return name;
  if (own && !uri->host.isEmpty() && uri->host != u"join") return cleaned(uri->host);
  const bool web = uri->scheme == u"https" || uri->scheme == u"http";
  if (!own && !web) return std::nullopt;
  if (const auto id = web ? behindJoin(*uri) : std::nullopt) return id;
  if (const auto value = firstValue(*uri, meetingKeys)) return meetingIn(*value, depth + 1);
  if (web && uri->fragment.contains(u"join")) return meetingIn(uri->fragment, depth + 1);
  return std::nullopt;
}

Text passcodeIn(const QString& given, int depth) {
  const QString text = linkOf(given);
  const auto uri = text.isEmpty() || depth > deepestLink ? std::nullopt : kit::Uri::parse(text);
  if (!uri) return std::nullopt;
  if (const auto value = firstValue(*uri, passcodeKeys))
    return DeepLinkUtils::decodePasscode(*value);
  if (const auto link = firstValue(*uri, meetingKeys))
    if (const auto passcode = passcodeIn(*link, depth + 1)) return passcode;
  return passcodeIn(uri->fragment, depth + 1);
}

}  // namespace

bool DeepLinkUtils::isInvitation(const QString& text) {
  const QString link = linkOf(text);
  return !text.trimmed().endsWith(link) && leadsToMeeting(link);
}

Text DeepLinkUtils::extractMeetingId(const QString& text) { return meetingIn(text, 0); }
Text DeepLinkUtils::extractMeetingPassword(const QString& text) { return passcodeIn(text, 0); }

QString DeepLinkUtils::buildWebJoinLink(const QString& meetingId, const QString& passcode) {
  const QString link =
      config::EnvConfig::current().webAppBaseUrl + u"/join/"_s + kit::encodeSegment(meetingId);
  return passcode.isEmpty() ? link : link + u"?pwd="_s + encodePasscode(passcode);
}

QString DeepLinkUtils::encodePasscode(const QString& passcode) {
  return QString::fromLatin1(
      passcode.toUtf8().toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
}

Text DeepLinkUtils::decodePasscode(const QString& encoded) {
  QByteArray text = encoded.trimmed().toUtf8().replace('+', '-').replace('/', '_');
  while (text.endsWith('=')) text.chop(1);
  if (text.isEmpty() || text.size() % 4 == 1) return std::nullopt;
  const auto bytes = QByteArray::fromBase64Encoding(
      text, QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  if (!bytes) return std::nullopt;
  QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
  const QString passcode = decoder(*bytes);
  return decoder.hasError() ? std::nullopt : Text(passcode);
}

}  // namespace core
