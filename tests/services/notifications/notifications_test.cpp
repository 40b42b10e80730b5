#include "services/notifications/notifications.h"

#include "storage/storage_service.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace services;
using testing_kit::await;

namespace {

struct FakeNotifications final : LocalNotifications {
  QMap<int, QString> shown;
  void show(int id, const QString& payload, const QString&, const QString& body) override {
    shown[id] = payload + u' ' + body;
  }
  void cancel(int id) override { shown.remove(id); }
};

TEST(WaitingNotificationTest, OneNotificationAMeetingWhichLeadsToIt) {
  const auto desktop = std::make_shared<FakeNotifications>();
  WaitingNotificationService service(desktop);
  for (const auto& meeting : {u"a"_s, u"b"_s, u"a"_s}) service.show(meeting, {}, u"Ann"_s);
  EXPECT_EQ(desktop->shown.size(), 2);
  service.cancel(u"a"_s);
  EXPECT_EQ(desktop->shown.values(), QStringList{u"waiting:b Ann"_s});

  kit::Container container;
  openNotification(container, u"waiting:b"_s);
  EXPECT_EQ(container.read(waitingNotificationTapProvider).what, u"b"_s);
}

TEST(NotificationPromptTest, DismissingIsRemembered) {
  const auto storage = StorageService::inMemory();
  kit::Container container(
      {kit::overrideWith(storageServiceProvider, [&](kit::Ref) { return storage; })});
  storage->setBool(u"browser_notification_prompt_dismissed"_s, false);
  container.holder(browserNotificationPromptProvider)->dismiss();
  EXPECT_TRUE(storage->getBool(u"browser_notification_prompt_dismissed"_s));
}

}  // namespace
