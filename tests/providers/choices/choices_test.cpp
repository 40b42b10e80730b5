#include "providers/choices/gallery_page_size.h"
#include "providers/choices/language.h"
#include "providers/choices/switches.h"

#include "storage/storage_service.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class Display : public testing::Test {
 protected:
  void store(const QString& key, const QString& text) { storage->setString(key, text); }
  QString stored(const QString& key) { return storage->getString(key).value_or(QString()); }

  std::shared_ptr<services::StorageService> storage = services::StorageService::inMemory();
  kit::Container container{
      {kit::overrideWith(services::storageServiceProvider, [this](kit::Ref) { return storage; })}};
};

TEST_F(Display, StoredSwitchesAreReadWithCare) {
  store(u"display_prefs"_s, uR"({"showReactions": false, "animateEmojis": "no"})"_s);
  store(u"screen_share_prefs"_s, u"[1, 2"_s);
  EXPECT_EQ(container.read(displayPrefsProvider), (DisplayPrefs{.showReactions = false}));
  EXPECT_EQ(container.read(screenSharePrefsProvider), ScreenSharePrefs());

  container.holder(screenSharePrefsProvider)->set(&ScreenSharePrefs::sideBySide, true);
  EXPECT_EQ(stored(u"screen_share_prefs"_s),
            uR"({"enterFullscreenOnView":false,"scaleToFit":true,"sideBySide":true,)"
            uR"("preferWindowShare":false})"_s);
}

TEST_F(Display, WhatIsSwitchedLeavesTheOthersAsTheyWereStored) {
  store(u"display_prefs"_s, uR"({"showReactions": false, "handRaiseChime": false})"_s);
  const auto prefs = container.holder(displayPrefsProvider);
  prefs->set(&DisplayPrefs::handRaiseChime, true);
  EXPECT_FALSE(prefs->state().showReactions);
  EXPECT_TRUE(prefs->state().handRaiseChime);
  const auto kept = kit::parseJson(stored(u"display_prefs"_s));
  EXPECT_EQ(kit::boolMember(*kept, "handRaiseChime"), true);
  EXPECT_EQ(kit::boolMember(*kept, "showReactions"), false);

  store(u"gallery_page_size"_s, u"30"_s);
  store(u"gallery_page_size_narrow"_s, u"9"_s);
  container.holder(galleryPageSizeProvider)->set(16, true);
  EXPECT_EQ(container.read(galleryPageSizeProvider), (GalleryPageSizes{9, 16}));
}

TEST_F(Display, PagesHaveOneOfTheOfferedSizes) {
  store(u"gallery_page_size"_s, u"25"_s);
  store(u"gallery_page_size_narrow"_s, u"16"_s);
  EXPECT_EQ(container.read(galleryPageSizeProvider), (GalleryPageSizes{4, 9}));
  container.holder(galleryPageSizeProvider)->set(30, false);
  EXPECT_EQ(stored(u"gallery_page_size_narrow"_s), u"4"_s);
  container.holder(galleryPageSizeProvider)->set(42, true);
  EXPECT_EQ(container.read(galleryPageSizeProvider), (GalleryPageSizes{4, 42}));
}

// A newer version, which speaks more languages, may have stored one.
TEST_F(Display, ALanguageThatIsNotSpokenHereIsTheSystems) {
  store(u"locale_code"_s, u"ja"_s);
  EXPECT_EQ(container.read(localeProvider), QString());
  container.holder(localeProvider)->setLocale(u"ar"_s);
  EXPECT_EQ(container.read(localeProvider), u"ar"_s);
}

}  // namespace
