#include "config/env_config.h"
#include "core/utils/avatar_utils.h"
#include "core/utils/csv.h"
#include "core/utils/date_utils.h"
#include "core/utils/deep_link_utils.h"
#include "core/utils/email_validation.h"
#include "core/utils/repeat_tap_guard.h"
#include "core/utils/sync_gate.h"
#include "core/utils/version_compare.h"
#include "testing/testing.h"

using namespace core;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace {

TEST(Csv, WhatOthersTypedIsNoFormula) {
  const std::pair<QString, QString> cases[] = {
      {u"\uFEFFName,Min\r\nAda,5\r\n"_s, u"\uFEFFName,Min\r\nAda,5\r\n"_s},
      {uR"x("=HYPERLINK(""http://x"",""y"")",1)x"_s, uR"x("'=HYPERLINK(""http://x"",""y"")",1)x"_s},
      {u"=1+1,a=b,\n@x,+49 30 1,-2+3"_s, u"'=1+1,a=b,\n'@x,'+49 30 1,'-2+3"_s},
      {u"-5,+1.5,-,\"-7\""_s, u"-5,+1.5,-,\"-7\""_s},
      {u"\"a,=b\",\"\t=1\",\"\",=2"_s, u"\"a,=b\",\"'\t'=1\",\"\",'=2"_s},
      {u"a;=1,\"b;=1\""_s, u"a;'=1,\"b;'=1\""_s},
  };
  for (const auto& [csv, safe] : cases)
    EXPECT_EQ(forSpreadsheets(csv).remove(QChar::ByteOrderMark),
              QString(safe).remove(QChar::ByteOrderMark));
  EXPECT_EQ(forSpreadsheets(u"é"_s), u"\uFEFFé"_s);
  EXPECT_EQ(forSpreadsheets(u"\uFEFFé"_s), u"\uFEFFé"_s);
}

TEST(DeepLinkUtils, FindsTheMeetingInWhateverWasPasted) {
  const std::pair<QString, std::optional<QString>> cases[] = {
      {u"  123 456 789 "_s, u"123456789"_s},
      {u"join/ABC"_s, u"ABC"_s},
      {u"'ABC'."_s, u"ABC"_s},
      {u"https://h.test/x/join/ABC?id=7"_s, u"ABC"_s},
      {u"https://h.test/#/join/ABC"_s, u"ABC"_s},
      {u"https://h.test/r?url=https%3A%2F%2Fh.test%2Fjoin%2FABC"_s, u"ABC"_s},
      {u"https://h.test/about"_s, std::nullopt},
      {u"mondara://join/ABC"_s, u"ABC"_s},
      {u"mondara://AbC"_s, u"abc"_s},
      {u"mondara://123456789"_s, u"123456789"_s},
      {u"mondara-qa://join?meetingId=42"_s, u"42"_s},
      {u"mondara://join/ABC/"_s, u"ABC"_s},
      {u"mondara://room/ABC/%20/"_s, u"ABC"_s},
      {u"mondara://join/"_s, std::nullopt},
      {u"ftp://h.test/join/ABC"_s, std::nullopt},
      // As it comes out of a field of one line.
      {u"See http://h.test Weekly https://h.test/join/ABC?pwd=MTIz Meeting ID: ABC"_s, u"ABC"_s},
      // As people copy and type a number.
      {u"840-019\u20130056"_s, u"8400190056"_s},
      {u"(840) 019 0056"_s, u"8400190056"_s},
      {u"Meeting ID: 840\u00A0019 0056"_s, u"8400190056"_s},
      {u"ID:8400190056"_s, u"8400190056"_s},
      {u"Meeting ID: 8400190056 Password: 482913"_s, u"8400190056"_s},
      {u"8400190056 482913"_s, u"8400190056"_s},
      {u"\u200E8400190056\u200F\u200B"_s, u"8400190056"_s},
      {u"\u200Bhttps://h.test/join/ABC\u200B"_s, u"ABC"_s},
      {u"８４００１９００５６"_s, u"8400190056"_s},
      {u"۸۴۰۰ ۱۹۰۰۵۶"_s, u"8400190056"_s},
      {u"11111111-2222-3333-4444-555555555555"_s, u"11111111-2222-3333-4444-555555555555"_s},
      {u"a1111111-2222-3333-4444-555555555555"_s, u"a1111111-2222-3333-4444-555555555555"_s},
      {u"1a-0123456789"_s, u"1a-0123456789"_s},
      {u"a.0123456789"_s, u"a.0123456789"_s},
      {u"0123456789.a"_s, u"0123456789.a"_s},
      {u"30.12.2026 10:00 ID: 8400190056"_s, u"8400190056"_s},
      {u"ID:8400190056,PW:482913"_s, u"8400190056"_s},
      {u"30.12.2026 10 Uhr ID: 8400190056"_s, u"8400190056"_s},
      {u"2026-12-30 10 h ID: 8400190056 10:00"_s, u"8400190056"_s},
      {u"12/30/2026 ID: 840.019.0056"_s, u"8400190056"_s},
      {u"+1 646 558 8656 ID: 8400190056"_s, u"8400190056"_s},
      {u"1234 5678 9012 3456 7890"_s, u"12345678901234567890"_s},
      {u" "_s, std::nullopt},
  };
  for (const auto& [text, id] : cases)
    EXPECT_EQ(DeepLinkUtils::extractMeetingId(text), id) << text.toStdString();
}

TEST(DeepLinkUtils, APasscodeSurvivesTheLink) {
  for (const auto& passcode : {u"a"_s, u"ab"_s, u"pass é?>>?"_s}) {
    const QString link = DeepLinkUtils::buildWebJoinLink(u"ABC"_s, passcode);
    EXPECT_FALSE(link.contains(u"%") || link.endsWith(u'='));
    EXPECT_EQ(DeepLinkUtils::extractMeetingId(link), u"ABC"_s);
    EXPECT_EQ(DeepLinkUtils::extractMeetingPassword(link), passcode);
  }
  EXPECT_EQ(
      DeepLinkUtils::extractMeetingPassword(u"Weekly\nhttps://h.test/join/ABC?pwd=MTIz\nID: 1"_s),
      u"123"_s);
  EXPECT_TRUE(DeepLinkUtils::buildWebJoinLink(u"a/b"_s).endsWith(u"/join/a%2Fb"));
  for (const auto& plain : {u"12345"_s, u"!?"_s, u"____"_s, u""_s})
    EXPECT_EQ(DeepLinkUtils::decodePasscode(plain), std::nullopt) << plain.toStdString();
}

TEST(Versions, AreComparedByNumber) {
  EXPECT_EQ(versionCompare(u"1.2"_s, u"1.2.0"_s), 0);
  EXPECT_EQ(versionCompare(u"1.10"_s, u"1.9"_s), 1);
  EXPECT_EQ(versionCompare(u"1.2.3+45"_s, u"1.2.3"_s), 0);
  EXPECT_EQ(versionCompare(u"1.2.3-beta"_s, u"1.2.4"_s), -1);
  EXPECT_TRUE(isOlderThan(u"abc"_s, u"1.0"_s));
  EXPECT_FALSE(isOlderThan(u"1.0.0"_s, u" "_s));
}

TEST(SyncGate, FetchesOnceForAllAndNotAgainSoon) {
  const auto clock = std::make_shared<kit::ManualClock>();
  SyncGate gate(clock);
  int fetches = 0;
  kit::Completer<> answer;
  const auto fetch = [&] {
    return [](int* fetches, kit::Completer<> answer) -> kit::Task<> {
      ++*fetches;
      co_await answer;
    }(&fetches, answer);
  };
  auto first = gate.run(fetch);
  auto second = gate.run(fetch, true);
  answer.complete();
  await(std::move(first));
  await(std::move(second));
  EXPECT_EQ(fetches, 1);
  clock->advance(5s);
  await(gate.run(fetch));
  EXPECT_EQ(fetches, 1);
  await(gate.run(fetch, true));
  EXPECT_EQ(fetches, 2);
  clock->advance(31s);
  answer = {};
  answer.fail(std::runtime_error("offline"));
  EXPECT_THROW(await(gate.run(fetch)), std::runtime_error);
  EXPECT_FALSE(gate.isStale());
}

TEST(RepeatTapGuard, OnlyTheLastActionIsHeldBack) {
  const auto clock = std::make_shared<kit::ManualClock>();
  RepeatTapGuard guard(clock);
  EXPECT_TRUE(guard.allow(u"a"_s));
  clock->advance(1s);
  EXPECT_FALSE(guard.allow(u"a"_s));
  clock->advance(500ms);
  EXPECT_TRUE(guard.allow(u"a"_s));
  EXPECT_TRUE(guard.allow(u"b"_s));
  EXPECT_TRUE(guard.allow(u"a"_s));
}

TEST(DateTimeUtils, TomorrowIsTheNextDayOfTheCalendar) {
  const auto now = kit::Instant::local(2026, 3, 28, 23, 30);
  EXPECT_TRUE(DateTimeUtils::isToday(kit::Instant::local(2026, 3, 28), now));
  EXPECT_TRUE(DateTimeUtils::isTomorrow(kit::Instant::local(2026, 3, 29), now));
  EXPECT_FALSE(DateTimeUtils::isTomorrow(kit::Instant::local(2026, 3, 30), now));
}

TEST(Avatars, AreFoundWhereTheServiceIs) {
  const auto before = config::EnvConfig::current();
  config::EnvConfig::replaceCurrent(
      config::EnvConfig::fromDefines({{u"API_BASE_URL"_s, u"https://h.test:8443/api"_s}}));
  EXPECT_EQ(resolveAvatarUrl(u" uploads/a.png "_s), u"https://h.test:8443/uploads/a.png"_s);
  EXPECT_EQ(resolveAvatarUrl(u"http://other.test/a"_s), u"http://other.test/a"_s);
  EXPECT_EQ(resolveAvatarUrl(u" "_s), std::nullopt);
  config::EnvConfig::replaceCurrent(before);
  EXPECT_EQ(detectImageContentType("\x89PNG"), u"image/png"_s);
  EXPECT_EQ(detectImageContentType("RIFF123456"), u"image/jpeg"_s);
  EXPECT_EQ(detectImageContentType("RIFF1234WEBP"), u"image/webp"_s);
}

TEST(Email, NeedsADomainWithADot) {
  for (const auto& good : {u" ada@example.org "_s, u"a.b+c@x-y.co"_s})
    EXPECT_TRUE(isValidEmail(good)) << good.toStdString();
  for (const auto& bad : {u"ada@example"_s, u"ada@example.c"_s, u"a..b@example.org"_s,
                          u"ada@-x.org"_s, QString(250, u'a') + u"@x.org"_s, u""_s})
    EXPECT_FALSE(isValidEmail(bad)) << bad.toStdString();
}

}  // namespace
