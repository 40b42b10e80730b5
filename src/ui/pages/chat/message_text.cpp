#include "message_text.h"

#include <algorithm>

#include <QRegularExpression>
#include <QTextBoundaryFinder>

#include "l10n/dates.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/chat/mentions.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// A text of a million letters would stop the window while it is laid out, and one of thousands of
// lines would bury the conversation.
constexpr qsizetype longestShown = 20'000;
constexpr int mostLines = 500;

bool breaksLine(QChar c) { return c == u'\n' || c == u'\u2028' || c == u'\u2029'; }

QString beginningOf(const QString& text) {
  const auto most = std::min(text.size(), longestShown);
  qsizetype end = 1;
  for (int lines = 0; end < most; ++end)
    if (breaksLine(text[end]) && ++lines == mostLines) break;
  if (text.size() <= end) return text;
  return text.first(end - (text[end - 1].isHighSurrogate() ? 1 : 0)) + u'…';
}

struct Link {
  qsizetype start;
  QString address;
};

// The sentence around a link ends it: its full stop, and a bracket that was opened before.
void cutSentence(QString& address) {
  const auto belongs = [&](QChar last) {
    const QStringView pairs = u"()[]{}";
    const auto at = pairs.indexOf(last);
    if (at % 2 == 1) return address.count(pairs[at - 1]) >= address.count(last);
    return !u".,;:!?…'»”’،؛؟।"_s.contains(last);
  };
  while (!address.isEmpty() && !belongs(address.back())) address.chop(1);
}

QList<Link> linksIn(const QString& text) {
  static const QRegularExpression pattern(uR"(https?://[^\s<>"]+)"_s,
                                          QRegularExpression::CaseInsensitiveOption);
  QList<Link> links;
  for (const auto& match : pattern.globalMatch(text)) {
    QString address = match.captured();
    cutSentence(address);
    links += {match.capturedStart(), address};
  }
  return links;
}

QString escaped(QStringView text) {
  const auto plain = [](QStringView part) {
    return part.toString().toHtmlEscaped().replace(u'\n', u"<br>"_s);
  };
  QString html;
  qsizetype done = 0;
  for (const auto& [start, length] : emojiRuns(text.toString())) {
    // In their own font all are emoji, and what asks for it would break them apart.
    constexpr QChar asEmoji = u'\uFE0F';
    QString emoji = text.sliced(start, length).toString();
    html += plain(text.sliced(done, start - done)) + u"<span style=\"font-family:'"_s + emojiFont +
            u"'\">"_s + emoji.remove(asEmoji) + u"</span>"_s;
    done = start + length;
  }
  return html + plain(text.sliced(done));
}

bool isEmoji(QStringView character) {
  for (const auto code : character.toUcs4())
    if ((code >= 0x1F000 && code < 0x1FB00) || code == 0xFE0F || code == 0x20E3) return true;
  // Those of the older symbols that are coloured without being asked.
  return character.size() == 1 &&
         u"⌚⌛⏩⏪⏫⏬⏰⏳⚡⚽⚾⛄⛅⛔⛪⛳⛵⛺⛽✅✊✋✨❌❎❓❔❕❗➕➖➗⭐⭕"_s.contains(
             character[0]);
}

QString attachmentText(const QString& contentType) {
  const auto texts = l10n::texts();
  if (contentType == u"IMAGE") return texts.chat_photo();
  if (contentType == u"VIDEO") return texts.chat_typeVideo();
  if (contentType == u"AUDIO") return texts.chat_typeAudio();
  if (contentType == u"FILE") return texts.chat_file();
  return {};
}

struct Span {
  qsizetype start;
  qsizetype end;
  QString html;
};

}  // namespace

QString clockTime(const std::optional<kit::Instant>& time) {
  return time ? l10n::dateText(*time, u"h:mm a"_s) : QString();
}

QString dayText(QDate day, QDate today) {
  const auto texts = l10n::texts();
  if (day == today) return texts.chat_today();
  if (day.addDays(1) == today) return texts.chat_yesterday();
  return l10n::dateText(day, u"yMMMMd"_s);
}

QString eventText(const data::ChatMessageModel& message) {
  const auto texts = l10n::texts();
  const QString event = message.eventType.value_or(QString());
  if (event == u"MEETING_STARTED") return texts.chat_eventMeetingStarted();
  if (event == u"MEETING_ENDED") return texts.chat_eventMeetingEnded();
  if (event == u"PARTICIPANT_JOINED") return texts.chat_eventJoined(message.senderName);
  if (event == u"PARTICIPANT_LEFT") return texts.chat_eventLeft(message.senderName);
  return message.content;
}

QString lineOf(const data::ChatMessageModel& message) {
  if (message.deleted) return l10n::texts().chat_deleted();
  const QString text = providers::mentionsToDisplay(message.content).simplified();
  return text.isEmpty() && !message.attachments.isEmpty() ? l10n::texts().chat_attachment() : text;
}

QString quotedLine(const data::ChatReplyPreview& quote) {
  if (quote.deleted) return l10n::texts().chat_deleted();
  const QString attachment = attachmentText(quote.contentType);
  return attachment.isEmpty()
             ? providers::mentionsToDisplay(quote.content.value_or(QString())).simplified()
             : attachment;
}

QList<std::pair<qsizetype, qsizetype>> emojiRuns(const QString& text) {
  QList<std::pair<qsizetype, qsizetype>> runs;
  // Most texts have none, and letters need no second look.
  if (std::ranges::all_of(text, [](QChar c) { return c.unicode() < 0x2000; })) return runs;
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
  for (qsizetype start = 0; start < text.size();) {
    const auto end = std::max(start + 1, finder.toNextBoundary());
    if (isEmoji(QStringView(text).sliced(start, end - start))) {
      if (!runs.isEmpty() && runs.last().first + runs.last().second == start)
        runs.last().second += end - start;
      else
        runs.append({start, end - start});
    }
    start = end;
  }
  return runs;
}

QString firstLink(const QString& text) { return linksIn(text).value(0).address; }

QString MessageText::rich(const QString& whole, const QString& myChatId, const QColor& accent,
                          const QColor& ink) {
  const QString text = beginningOf(whole);
  const auto style = [&](double strength) {
    QColor fill = accent;
    fill.setAlphaF(static_cast<float>(strength));
    return u"color:%1;background-color:%2"_s.arg(ink.name(), fill.name(QColor::HexArgb));
  };
  QList<Span> spans;
  for (const auto& match : providers::mentionMarkup().globalMatch(text)) {
    const bool me = match.captured(2) == myChatId;
    spans += Span{match.capturedStart(), match.capturedEnd(),
                  u"<span style=\"font-weight:500;"_s + style(me ? 0.32 : 0.16) + u"\">@"_s +
                      escaped(match.captured(1)) + u"</span>"_s};
  }
  for (const auto& [start, address] : linksIn(text)) {
    const QString link = address.toHtmlEscaped();
    spans += Span{
        start, start + address.size(),
        u"<a href=\""_s + link + u"\" style=\"color:"_s + ink.name() + u"\">"_s + link + u"</a>"_s};
  }
  std::ranges::stable_sort(spans, {}, &Span::start);

  // Blanks and tabs stay as they were written.
  QString html = u"<span style=\"white-space:pre-wrap\">"_s;
  qsizetype done = 0;
  for (const auto& span : std::as_const(spans)) {
    if (span.start < done) continue;
    html += escaped(QStringView(text).sliced(done, span.start - done)) + span.html;
    done = span.end;
  }
  return html + escaped(QStringView(text).sliced(done)) + u"</span>"_s;
}

void MessageText::openLink(const QString& link) { platform::openWebAddress(link); }

}  // namespace ui
