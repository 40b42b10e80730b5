#include "l10n/localization.h"

#include "testing/testing.h"

using l10n::AppLocalizations;
using l10n::lookupAppLocalizations;

TEST(Catalogue, FindsALanguageWhateverItsCountry) {
  EXPECT_EQ(lookupAppLocalizations("fr_CA").localeName(), "fr");
  EXPECT_EQ(lookupAppLocalizations("ar-EG").room_leaveMeeting(), "مغادرة الاجتماع");
  EXPECT_TRUE(AppLocalizations::isSupported("en_US"));
  EXPECT_FALSE(AppLocalizations::isSupported("pt"));
  EXPECT_EQ(AppLocalizations::supportedLocales(),
            QStringList({"ar", "bn", "en", "es", "fr", "hi", "ru"}));
}

TEST(Catalogue, RefusesAnUnknownLanguage) {
  try {
    lookupAppLocalizations("zh-Hans-CN");
    FAIL();
  } catch (const l10n::UnsupportedLocale& error) {
    EXPECT_THAT(error.what(), testing::StartsWith("AppLocalizations.delegate failed to load "
                                                  "unsupported locale \"zh_Hans_CN\"."));
  }
}

TEST(Catalogue, FollowsTheSystemsLanguages) {
  const struct {
    QStringList preferred;
    const char* language;
  } cases[] = {{{"de-DE"}, "ar"}, {{"de-DE", "fr-CA"}, "fr"}, {{"pt-BR"}, "ar"},      {{}, "ar"},
               {{"C"}, "en"},     {{"POSIX"}, "en"},          {{"hi-IN", "en"}, "hi"}};
  for (const auto& [preferred, language] : cases) {
    EXPECT_EQ(l10n::resolveLanguage(preferred), language) << preferred.join(u' ').toStdString();
  }
}

TEST(Catalogue, FillsTemplates) {
  const auto english = lookupAppLocalizations("en");
  EXPECT_EQ(english.room_youLabel(""), " (You)");
  EXPECT_EQ(english.room_deviceDisconnectedUsing("{2}", "%1"), "{2} disconnected. Using %1.");
  // Bengali puts the second parameter first.
  EXPECT_EQ(lookupAppLocalizations("bn").room_alreadyJoinedBody("iPad", "10:30"),
            "আপনি 10:30 থেকে iPad-এ ইতিমধ্যে এই মিটিংয়ে আছেন। এখানে যোগ দিয়ে সেই ডিভাইসটি "
            "সংযোগ বিচ্ছিন্ন করবেন?");
  EXPECT_THAT(lookupAppLocalizations("hi").room_reconnectingBody(1234).toStdString(),
              testing::HasSubstr("1234"));
  EXPECT_EQ(english.commonLater(), english.room_toastLater());
}

TEST(Catalogue, KeepsTheOrderOfWhatStandsInAnArabicSentence) {
  const auto arabic = lookupAppLocalizations("ar");
  const std::pair<const char*, bool> values[] = {
      {"+44 20 7946 00••", true}, {"Ana", true}, {"سارة", false}, {"42", false}, {"", false}};
  for (const auto& [value, apart] : values) {
    const QString text = arabic.room_waitingToastEntered(value);
    EXPECT_EQ(text.contains(QChar(0x2068) + QString(value) + QChar(0x2069)), apart) << value;
    EXPECT_TRUE(text.contains(value));
  }
  EXPECT_EQ(arabic.appTitle("Palvora"), "Palvora") << "no sentence";
  const auto english = lookupAppLocalizations("en");
  EXPECT_FALSE(english.room_waitingToastEntered("+44 20").contains(u'\u2068'));
  EXPECT_TRUE(english.room_waitingToastEntered("سارة").contains("\u2068سارة\u2069"));
}

TEST(Catalogue, ChoosesPluralForms) {
  const struct {
    const char* language;
    int count;
    const char* text;
  } meetings[] = {{"en", 0, "This meeting ends in 0 minutes."},
                  {"en", 1, "This meeting ends in 1 minute."},
                  {"fr", 0, "Cette réunion se termine dans 0 minutes."},
                  {"ru", 1, "Встреча завершится через 1 минуту."},
                  {"ru", 2, "Встреча завершится через 2 мин."},
                  {"ru", 21, "Встреча завершится через 21 мин."},
                  {"bn", 1, "এই মিটিং ১ মিনিটের মধ্যে শেষ হবে।"}};
  for (const auto& [language, count, text] : meetings) {
    EXPECT_EQ(lookupAppLocalizations(language).room_meetingEndingSoon(count), text);
  }

  const auto arabic = lookupAppLocalizations("ar");
  const std::pair<int, const char*> waiting[] = {
      {1, "شخص واحد ينتظر السماح له بالدخول. اضغط للسماح."},
      {2, "شخصان ينتظران السماح لهما بالدخول. اضغط للسماح."},
      {3, "3 أشخاص ينتظرون السماح لهم بالدخول. اضغط للسماح."},
      {11, "11 شخصًا ينتظرون السماح لهم بالدخول. اضغط للسماح."},
      {100, "100 شخص ينتظرون السماح لهم بالدخول. اضغط للسماح."},
      {102, "102 شخص ينتظرون السماح لهم بالدخول. اضغط للسماح."}};
  for (const auto& [count, text] : waiting) {
    EXPECT_EQ(arabic.room_waitingNotifyBodyMany(count), text) << count;
  }
  EXPECT_EQ(lookupAppLocalizations("en").contactCountLabel(0), "No contacts");
}

TEST(Localization, SwitchesAtOnceAndGoesBackToTheSystem) {
  auto& localization = l10n::Localization::instance();
  localization.setSystemLanguages({"en-GB"});
  localization.setChosenLanguage("");
  int changes = 0;
  const auto connection =
      QObject::connect(&localization, &l10n::Localization::changed, [&] { ++changes; });

  localization.setChosenLanguage("ar");
  EXPECT_EQ(localization.direction(), Qt::RightToLeft);
  EXPECT_EQ(l10n::texts().localeName(), "ar");
  localization.setSystemLanguages({"fr"});  // the choice goes before the system
  EXPECT_EQ(changes, 1);
  localization.setChosenLanguage("");
  EXPECT_EQ(l10n::texts().localeName(), "fr");
  EXPECT_EQ(changes, 2);
  localization.setSystemLanguages({"de-DE"});  // which the catalogue does not have
  EXPECT_EQ(l10n::texts().localeName(), "en");
  QObject::disconnect(connection);
}
