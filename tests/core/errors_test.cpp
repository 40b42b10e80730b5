#include "core/errors/api_exception.h"
#include "core/errors/error_texts.h"
#include "testing/testing.h"

using namespace core;
using kit::Json;
using namespace Qt::StringLiterals;

namespace {

TEST(ApiException, TakesItsTextFromTheAnswer) {
  const std::pair<Json, QString> cases[] = {
      {Json::parse(R"({"message": "Invalid", "errors": {"email": "taken", "name": "too short"}})"),
       u"taken\ntoo short"_s},
      {Json::parse(R"({"errors": {"email": ["taken", "odd"]}})"), u"taken\nodd"_s},
      {Json::parse(R"({"message": "Invalid", "errors": {}})"), u"Invalid"_s},
      {Json::parse(R"({"message": null, "error": "Bad"})"), u"Bad"_s},
      {Json::parse(R"({"message": " ", "errors": {"name": ""}, "error": "Bad"})"), u"Bad"_s},
      {Json::parse(R"({"message": "", "error": ""})"), u"An error occurred"_s},
      {Json::object(), u"An error occurred"_s},
      {"<html>", u"An error occurred"_s},
      {Json::parse(R"(["a"])"), u"An error occurred"_s},
  };
  for (const auto& [body, text] : cases)
    EXPECT_EQ(ApiException::fromAnswer(400, body).message(), text);
  EXPECT_EQ(ApiException::fromAnswer(400, {{"code", 7}}).code(), std::nullopt);
  EXPECT_TRUE(ApiException::fromAnswer(401, {{"code", "SESSION_REVOKED"}}).isSessionRevoked());
  EXPECT_FALSE(ApiException::fromAnswer(403, {{"code", "SESSION_REVOKED"}}).isSessionRevoked());
}

TEST(PlanLimitRefusal, TravelsAsOneLine) {
  const auto read = PlanLimitRefusal::fromResponse(
      {{"metricKey", "tenant.hosts.max"}, {"limit", 5.9}, {"message", "a|b"}});
  ASSERT_TRUE(read);
  EXPECT_EQ(read->encode(), u"plan_limit|tenant.hosts.max|5|-1|a|b"_s);
  EXPECT_EQ(PlanLimitRefusal::tryParse(read->encode()), read);
  for (const auto& text : {u"plan_limit|x|3|4"_s, u"plan_limit|x|three|4|m"_s, u"other|x|3|4|m"_s})
    EXPECT_FALSE(PlanLimitRefusal::tryParse(text)) << text.toStdString();
  EXPECT_FALSE(PlanLimitRefusal::fromResponse({{"metricKey", ""}}));
}

TEST(ErrorTexts, SpeakThePersonsLanguageWhereTheyCan) {
  const auto english = l10n::lookupAppLocalizations(u"en"_s);
  const auto refused = [](const char* metric, int limit) {
    return ApiException::fromAnswer(402, {{"metricKey", metric},
                                          {"limit", limit},
                                          {"requested", 11},
                                          {"message", "Plan limit reached"}});
  };
  EXPECT_EQ(apiErrorText(english, refused("tenant.hosts.max", 1)), english.planLimit_hosts(1));
  EXPECT_EQ(apiErrorText(english, refused("recording.storage.gb", 10)),
            english.planLimit_storage(10, 10));
  EXPECT_EQ(apiErrorText(english, refused("tenant.hosts.max", -1)), u"Plan limit reached"_s);
  EXPECT_EQ(apiErrorText(english, refused("something.new", 3)), u"Plan limit reached"_s);
  EXPECT_EQ(apiErrorText(english, ApiException(u"Meeting not found."_s, 404)),
            u"Meeting not found."_s);
  EXPECT_EQ(apiErrorText(english, std::runtime_error("plan_limit|tenant.hosts.max|1|2|m")),
            english.planLimit_hosts(1));
  EXPECT_EQ(apiErrorText(english, std::runtime_error("Exception: Meeting not found.")),
            u"Meeting not found."_s);
  // What the program says itself has words in every language; the service speaks for itself.
  const auto russian = l10n::lookupAppLocalizations(u"ru"_s);
  for (const auto trouble : {Trouble::offline, Trouble::notSecure, Trouble::proxySilent,
                             Trouble::server, Trouble::changedMeanwhile, Trouble::notAllowed}) {
    const ApiException failure(textOf(trouble));
    EXPECT_EQ(apiErrorText(english, failure), textOf(trouble));
    EXPECT_EQ(apiErrorText(russian, failure), translated(russian, textOf(trouble)));
    EXPECT_NE(apiErrorText(russian, failure), textOf(trouble));
  }
  EXPECT_EQ(apiErrorText(russian, std::runtime_error("Failed to start meeting")),
            russian.home_actionFailed());
  EXPECT_EQ(apiErrorText(russian, std::runtime_error("Room 5 is closed")), u"Room 5 is closed"_s);
  EXPECT_EQ(apiErrorText(russian, u"No internet connection"_s),
            russian.meeting_serviceUnreachable());
}

}  // namespace
