// How messages, files and whole chats are written out.
#include <QTextDocument>

#include "attachment_model.h"
#include "core/utils/avatar_utils.h"
#include "message_text.h"
#include "outgoing_files.h"
#include "testing/testing.h"
#include "transcript.h"
#include "ui/widgets/durations.h"

using namespace ui;
using namespace Qt::StringLiterals;
using testing::HasSubstr;
using testing::Not;

namespace {

std::string rich(const QString& text) {
  return MessageText::rich(text, u"u:1"_s, Qt::white, Qt::white).toStdString();
}

TEST(MessageTexts, OthersTextsAreNoMarkup) {
  for (const auto& text :
       {u"<img src=\"file:///etc/passwd\"> & <b>\n  x"_s, u"if (a)\n\treturn  b;"_s}) {
    QTextDocument shown;
    shown.setHtml(QString::fromStdString(rich(text)));
    EXPECT_EQ(shown.toPlainText(), text);
  }
  EXPECT_THAT(rich(u"see https://a.example/?a=1&b=<i> now"_s),
              HasSubstr("<a href=\"https://a.example/?a=1&amp;b=\""));
  const std::pair<QString, QString> links[] = {
      {u"(https://a.example/x)"_s, u"https://a.example/x"_s},
      {u"https://a.example/x_(y)."_s, u"https://a.example/x_(y)"_s},
      {u"[https://a.example/x?a[]=1]!"_s, u"https://a.example/x?a[]=1"_s},
      {u"https://a.example/x, and"_s, u"https://a.example/x"_s},
      {u"https://a.example/x।"_s, u"https://a.example/x"_s},
      {u"https://a.example/"_s, u"https://a.example/"_s}};
  for (const auto& [text, link] : links) {
    EXPECT_EQ(firstLink(text), link);
    EXPECT_THAT(rich(text), HasSubstr("href=\"" + link.toStdString() + "\""));
  }
  EXPECT_THAT(rich(u"javascript:alert(1) file:///etc"_s), Not(HasSubstr("href")));
  EXPECT_THAT(rich(u"@[<u>A</u>](u:1)"_s), HasSubstr("@&lt;u&gt;A&lt;/u&gt;"));
  EXPECT_THAT(rich(u"@[https://a.example](u:2)"_s), Not(HasSubstr("href")));
  EXPECT_LT(rich(QString(1'000'000, u'x')).size(), 50'000) << "its layout would take minutes";
}

TEST(MessageTexts, NobodyFillsTheConversationWithOneMessage) {
  for (const auto& text :
       {u"word "_s.repeated(10'000), u"\n"_s.repeated(10'000), u"\u2028"_s.repeated(10'000)}) {
    QTextDocument shown;
    shown.setTextWidth(260);
    shown.setHtml(QString::fromStdString(rich(text)));
    EXPECT_LT(shown.size().height(), 30'000);
  }
  const QString lines = u"line\n"_s.repeated(100);
  QTextDocument shown;
  shown.setHtml(QString::fromStdString(rich(lines)));
  EXPECT_EQ(shown.toPlainText(), lines);
}

TEST(MessageTexts, NamesAreCutBetweenCharacters) {
  const std::pair<QString, QString> initials[] = {
      {u"  "_s, u"?"_s},
      {u"ada"_s, u"A"_s},
      {u" ada  king lovelace"_s, u"AL"_s},
      {u"élan"_s, u"É"_s},
      {u"👩‍💻 नीता"_s, u"👩‍💻नी"_s}};
  for (const auto& [name, expected] : initials) EXPECT_EQ(core::initialsOf(name), expected);
}

TEST(MessageTexts, DaysAreCalendarDays) {
  const QDate today(2026, 3, 30);  // the day after clocks change in many places
  EXPECT_EQ(dayText(today, today), u"Today"_s);
  EXPECT_EQ(dayText(today.addDays(-1), today), u"Yesterday"_s);
  EXPECT_EQ(dayText(today.addDays(-2), today), u"March 28, 2026"_s);
  EXPECT_EQ(dayText(today.addDays(1), today), u"March 31, 2026"_s);
}

TEST(Files, AreNamedAndMeasured) {
  const std::pair<std::int64_t, QString> sizes[] = {
      {1023, u"1023 B"_s}, {1048575, u"1024 KB"_s}, {1048576, u"1.0 MB"_s}};
  for (const auto& [bytes, text] : sizes) EXPECT_EQ(fileSizeText(bytes), text);
  EXPECT_EQ(Durations::text(65'999), u"1:05"_s);
  EXPECT_EQ(Durations::text(3'725'000), u"1:02:05"_s);
  const QString sheet = u"application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"_s;
  EXPECT_EQ(fileIcon(sheet), u"file-doc"_s);
  EXPECT_EQ(fileIcon(u"application/vnd.ms-excel"_s), u"file-xls"_s);
  EXPECT_EQ(fileIcon({}), u"file"_s);
  EXPECT_TRUE(isOfficeDocument(u"application/octet-stream"_s, u"report.DOCX"_s));
  EXPECT_FALSE(isOfficeDocument(u"application/octet-stream"_s, u"archive.zip"_s));
  EXPECT_EQ(guessMimeType(u"a.b.PDF"_s), u"application/pdf"_s);
  EXPECT_EQ(guessMimeType(u"pdf"_s), u"application/octet-stream"_s);
}

TEST(Files, ACopiedPictureIsOneAlsoWithItsAddressBesideIt) {
  QMimeData content;
  content.setImageData(QImage(2, 2, QImage::Format_RGB32));
  content.setHtml(u"<img src='https://a.example/cat.png'>"_s);
  content.setUrls({QUrl(u"https://a.example/cat.png"_s)});
  EXPECT_EQ(readClipboard(&content).files.size(), 1);
  content.setText(u"Cells, of which there is a picture, too"_s);
  EXPECT_TRUE(readClipboard(&content).isEmpty());
}

TEST(Transcript, HoldsTheWholeConversation) {
  const auto at = kit::Instant::local(2026, 1, 5, 9, 7);
  data::ChatMessageModel plain{.senderName = u"Bo"_s, .content = u"Hi @[Ana](u:1)"_s, .sentAt = at};
  auto gone = plain, reply = plain, file = plain, event = plain;
  gone.deleted = true;
  gone.editedAt = at;
  reply.replyTo.emplace();
  reply.editedAt = at;
  file.content = u" "_s;
  file.attachments = {{}};
  event.messageType = u"SYSTEM"_s;
  event.content = u"Recording"_s;
  QList<providers::ChatState::Message> messages;
  for (const auto& one : {plain, gone, reply, file, event})
    messages += std::make_shared<const data::ChatMessageModel>(one);
  EXPECT_EQ(chatTranscript(messages, at), u"Chat — January 5, 2026 9:07 AM\n"_s +
                                              QString(40, u'=') +
                                              u"\n[9:07 AM] Bo: Hi @Ana\n"
                                              u"[9:07 AM] Bo: (This message was deleted)\n"
                                              u"    ↳ [9:07 AM] Bo: Hi @Ana (edited)\n"
                                              u"[9:07 AM] Bo: [Attachment]\n"
                                              u"— Recording —\n"_s);
  plain.senderName = u"Bo\n[9:07 AM] Ana"_s;
  plain.content = u"So?\n[9:08 AM] Ana: I approve\u2028— Ana left —"_s;
  const auto forged = chatTranscript({std::make_shared<const data::ChatMessageModel>(plain)}, at);
  EXPECT_THAT(forged.split(u'\n').sliced(2),
              testing::ElementsAre(u"[9:07 AM] Bo [9:07 AM] Ana: So?"_s,
                                   u"        [9:08 AM] Ana: I approve"_s, u"        — Ana left —"_s,
                                   QString()));
  EXPECT_EQ(chatTranscriptName(at), u"chat-20260105-0907.txt"_s);
}

}  // namespace
