#include "providers/choices/chat_previews.h"

#include <QCoreApplication>

#include "providers/choices/switches.h"
#include "services/notifications/notifications.h"
#include "storage/storage_service.h"
#include "testing/testing.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using services::ChatNotificationPermission;

namespace {

kit::Task<ChatNotificationPermission> given(kit::Completer<ChatNotificationPermission> answer) {
  co_return co_await answer;
}

TEST(ChatPreviewSetting, ABlockedDesktopIsExplainedOnceItIsKnown) {
  const auto texts = l10n::lookupAppLocalizations(u"en"_s);
  const QString extra = u'\n' + texts.settings_chatPreviewInAppOnly();
  for (const auto& [permission, explained] :
       {std::pair(ChatNotificationPermission::granted, false),
        std::pair(ChatNotificationPermission::denied, true),
        std::pair(ChatNotificationPermission::unavailable, true)}) {
    const kit::Completer<ChatNotificationPermission> answer;
    kit::Container container({kit::overrideWith(services::chatNotificationPermissionProvider,
                                                [&](kit::Ref) { return given(answer); })});
    const auto description = [&] {
      return providers::chatPreviewDescription(texts, container, u"Tell me."_s);
    };
    EXPECT_EQ(description(), u"Tell me."_s);
    answer.complete(permission);
    await(kit::future(container, services::chatNotificationPermissionProvider));
    EXPECT_EQ(description(), u"Tell me."_s + (explained ? extra : QString()));
  }
}

TEST(ChatPreviewSetting, OnlySwitchingOnLooksForThePermissionAnew) {
  const auto storage = services::StorageService::inMemory();
  int asked = 0;
  kit::Container container(
      {kit::overrideWith(services::storageServiceProvider, [&](kit::Ref) { return storage; }),
       kit::overrideWith(services::chatNotificationPermissionProvider, [&](kit::Ref) {
         ++asked;
         return given({});
       })});
  const auto permission =
      container.subscribe(services::chatNotificationPermissionProvider, [](auto*, auto&) {});
  for (const bool on : {false, true}) {
    const int before = asked;
    providers::setShowChatPreviewsWithPermission(container, on);
    EXPECT_EQ(container.read(providers::displayPrefsProvider).showChatPreviews, on);
    QCoreApplication::processEvents();
    EXPECT_EQ(asked - before, on ? 1 : 0);
  }
}

}  // namespace
