// The small rules of the chat's texts, keys and file names.
#include "providers/chat/chat_people.h"
#include "providers/chat/composer_keys.h"
#include "providers/chat/mentions.h"
#include "providers/chat/transcript_names.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "testing/testing.h"

using namespace providers;
using namespace Qt::StringLiterals;

namespace {

TEST(Mentions, AreShownAsNames) {
  const std::pair<QString, QString> cases[] = {
      {u"Hi @[Ana](u:17), @[Bo](g:x-1)!"_s, u"Hi @Ana, @Bo!"_s},
      {u"@[](u:1)"_s, u"@"_s},
      {u"@[Ana](x:17) @[Ana](17)"_s, u"@[Ana](x:17) @[Ana](17)"_s},
      {u"plain \\1"_s, u"plain \\1"_s},
  };
  for (const auto& [text, shown] : cases) EXPECT_EQ(mentionsToDisplay(text), shown);
  EXPECT_EQ(mentionedChatIds(u"@[B](g:2) @[A](u:1) @[C](g:2)"_s),
            (QStringList{u"g:2"_s, u"u:1"_s}));
}

struct Writer {
  // Replaces a part of the text, as typing, pasting and deleting do.
  void edit(qsizetype at, qsizetype removed, const QString& added) {
    text.replace(at, removed, added);
    targets.follow(text, at + added.size());
  }
  void mention(const QString& name, const QString& chatId) {
    const auto at = text.size();
    edit(at, 0, u'@' + name + u' ');
    targets.add(at, name, chatId);
  }
  QString text;
  MentionTargets targets;
};

TEST(Mentions, RememberWhomTheyMean) {
  Writer two;
  two.mention(u"Ana"_s, u"u:1"_s);
  two.mention(u"Ana"_s, u"u:2"_s);
  EXPECT_EQ(two.targets.toMarkup(), u"@[Ana](u:1) @[Ana](u:2) "_s);
  two.edit(0, 0, u"Hello "_s);
  EXPECT_EQ(two.targets.toMarkup(), u"Hello @[Ana](u:1) @[Ana](u:2) "_s);
  two.edit(6, 5, {});  // the first one goes
  EXPECT_EQ(two.text, u"Hello @Ana "_s);
  EXPECT_EQ(two.targets.toMarkup(), u"Hello @[Ana](u:2) "_s);

  Writer longer;
  longer.mention(u"Ana Lima"_s, u"u:3"_s);
  longer.mention(u"Ana"_s, u"u:4"_s);
  longer.edit(longer.text.size(), 0, u"and @Ana Lima, a@b"_s);
  EXPECT_EQ(longer.targets.toMarkup(), u"@[Ana Lima](u:3) @[Ana](u:4) and @[Ana Lima](u:3), a@b"_s);
}

TEST(Mentions, SurviveAnEdit) {
  MentionTargets targets;
  const QString content = u"@[Ana](u:1) or @[Ana](u:2)?"_s;
  EXPECT_EQ(targets.fromMarkup(content), u"@Ana or @Ana?"_s);
  EXPECT_EQ(targets.toMarkup(), content);
  targets.follow(u"@Ana or @Ana!"_s, 13);
  EXPECT_EQ(targets.toMarkup(), u"@[Ana](u:1) or @[Ana](u:2)!"_s);
}

TEST(ComposerKeys, EnterSendsUnlessAModifierIsHeld) {
  using enum ComposerKeyAction;
  EXPECT_EQ(decideComposerKey(false, Qt::Key_Return), sendMessage);
  EXPECT_EQ(decideComposerKey(false, Qt::Key_Enter), sendMessage);
  EXPECT_EQ(decideComposerKey(true, Qt::Key_Return), insertNewline);
  EXPECT_EQ(decideComposerKey(true, Qt::Key_A), passThrough);

  EXPECT_EQ(insertNewlineAt({u"ab"_s, 1, 1}), (EditingValue{u"a\nb"_s, 2, 2}));
  EXPECT_EQ(insertNewlineAt({u"one two"_s, 4, 7}), (EditingValue{u"one \n"_s, 5, 5}));
  EXPECT_EQ(insertNewlineAt({u"ab"_s}), (EditingValue{u"ab\n"_s, 3, 3}));
}

TEST(ChatRules, SayWhoMayWriteToWhom) {
  const std::optional<QString> all, host = u"u:1"_s, guest = u"g:2"_s;
  const struct {
    QString permission;
    bool toAll, toHost, toGuest, starts, offersGuest;
  } cases[] = {
      {u"EVERYONE"_s, true, true, true, true, true},
      {u"GROUP_ONLY"_s, true, false, false, false, true},
      {u"HOSTS_ONLY"_s, false, true, false, true, false},
      {u"NO_ONE"_s, false, false, false, false, true},
      {u"SOMETHING_NEW"_s, true, true, true, false, true},
  };
  for (const auto& c : cases) {
    ChatRules rules{.permission = c.permission, .moderators = {*host}};
    const auto text = c.permission.toStdString();
    EXPECT_EQ(rules.maySendTo(all), c.toAll) << text;
    EXPECT_EQ(rules.maySendTo(host), c.toHost) << text;
    EXPECT_EQ(rules.maySendTo(guest), c.toGuest) << text;
    EXPECT_EQ(rules.mayStartConversation(), c.starts) << text;
    EXPECT_EQ(rules.offers(*guest), c.offersGuest) << text;
    rules.leads = true;
    EXPECT_TRUE(rules.maySendTo(all) && rules.maySendTo(guest) && rules.mayStartConversation());
  }
}

TEST(ChatPeople, AreFoundByWhatIsTypedOfTheirNames) {
  const struct {
    QString typed;
    QStringList names, found;
  } cases[] = {
      {u"eve"_s, {u"Steven"_s, u"Bo"_s, u"Ana Evers"_s}, {u"Ana Evers"_s, u"Steven"_s}},
      {u"eve"_s,
       {u"Steven"_s, u"Evelyn Hall"_s, u"Dr.Eve"_s, u"EVE"_s},
       {u"EVE"_s, u"Dr.Eve"_s, u"Evelyn Hall"_s, u"Steven"_s}},
      {u"maria"_s, {u"Mariana"_s, u"María Gil"_s}, {u"María Gil"_s, u"Mariana"_s}},
      {u"rené"_s, {u"Rene"_s, u"René"_s}, {u"René"_s}},
      {u"maria"_s, {u"María"_s, u"Maria"_s}, {u"Maria"_s, u"María"_s}},
      {u"viêt"_s, {u"Việt"_s}, {u"Việt"_s}},
      {u"محمد"_s, {u"محمّد"_s}, {u"محمّد"_s}},
      {{}, {u"Steven"_s, u"Bo"_s}, {u"Steven"_s, u"Bo"_s}},
      {u"ㅊ"_s, {u"김민수"_s, u"박철민"_s}, {u"박철민"_s}},
      {u"처"_s, {u"김민수"_s, u"박철민"_s}, {u"박철민"_s}},
      {u"र्"_s, {u"सीता"_s, u"राम"_s}, {u"राम"_s}},
      // A name that ends with half a consonant is not mistaken for a longer one.
      {u"ராம்"_s, {u"ராமன்"_s, u"ராம்"_s}, {u"ராம்"_s}},
  };
  for (const auto& c : cases) {
    QList<ChatPerson> people;
    for (const auto& name : c.names) people += {u"u:"_s + name, name};
    QStringList found;
    for (const auto& person : peopleNamed(people, c.typed)) found += person.name;
    EXPECT_EQ(found, c.found) << c.typed.toStdString();
  }
  EXPECT_EQ(fitOf(u"बलराम"_s, u"राम"_s), NameFit::inside) << "somebody else is meant";
  EXPECT_EQ(fitOf(u"김민수"_s, u"민수"_s), NameFit::beginning);
}

TEST(ChatPeople, WhoIsBackWithAnotherDeviceIsMeantBeforeWhoHasLeft) {
  ChatState chat;
  chat.myChatId = u"u:1"_s;
  chat.directPeers = {u"g:old"_s, u"u:2"_s};
  const QList<ChatPerson> inRoom{{u"g:new"_s, u"Eve"_s}, {u"u:2"_s, u"Bo"_s}, {u"u:1"_s, {}}};
  EXPECT_EQ(chatPeople(chat, inRoom), (QStringList{u"u:2"_s, u"g:new"_s, u"g:old"_s}));
}

TEST(PersonFacts, AreFoundWhereverTheyStand) {
  const struct {
    QString metadata, chatId;
    bool leads;
    QString identity = u"p"_s;
  } cases[] = {
      {uR"({"role":"host","chatId":"u:1"})"_s, u"u:1"_s, true},
      {uR"({"person":{"chatId" : "u:2", "role" : "cohost"}, "chatId":""})"_s, u"u:2"_s, true},
      {uR"(v2 {"role":"participant","chatId":"g:3"})"_s, u"g:3"_s, false},
      {uR"({"note":"\"role\":\"host\"","role":"COHOST"})"_s, {}, false},
      {{}, {}, false},
      {{}, u"u:42"_s, false, u"42-abc"_s},
      {uR"({"chatId":""})"_s, u"g:7f3a"_s, false, u"guest-7f3a"_s},
      {{}, {}, false, u"abc-42"_s},
      {{}, {}, false, u"-42"_s},
  };
  for (const auto& c : cases) {
    const media::Participant person{.identity = c.identity, .metadata = c.metadata};
    EXPECT_EQ(chatIdOf(person), c.chatId) << c.metadata.toStdString();
    EXPECT_EQ(leadsMeeting(person, {}), c.leads) << c.metadata.toStdString();
  }
}

TEST(TranscriptNames, AreSafe) {
  EXPECT_EQ(meetingChatTranscriptFilename(u"m1"_s, u"   "_s), u"chat-m1-chat.txt"_s);
  EXPECT_EQ(meetingChatTranscriptFilename(u"m1"_s, u" Q&A: 🎉 "_s), u"Q_A_ __-chat.txt"_s);
  EXPECT_EQ(chatTranscriptFilename(42), u"chat-session-42.txt"_s);
  EXPECT_EQ(chatTranscriptFilename(42, u"../réunion"_s), u".._réunion.txt"_s);
}

}  // namespace
