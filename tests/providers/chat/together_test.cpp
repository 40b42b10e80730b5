// Two people write to each other while the service dies again and again.
#include <random>

#include "data/repositories/meeting_repository.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/chat/chat_notifier.h"
#include "providers/realtime/websocket_provider.h"
#include "storage/storage_service.h"
#include "testing/standin.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

struct Person {
  explicit Person(const QString& name) {
    container.read(appRouterProvider);  // follows the account, and opens the channel with it
    await(container.holder(authNotifierProvider)->login(name + u"@example.com"_s, u"palvora1"_s));
    const QString meeting = runningMeeting();
    opened = container.keep(chatNotifierProvider(meeting));
    chat = container.holder(chatNotifierProvider(meeting));
    EXPECT_TRUE(waitUntil([&] { return container.read(webSocketNotifierProvider).isConnected(); }));
  }
  QString runningMeeting() const {
    for (const auto& one : await(container.read(data::meetingRepositoryProvider)->getMeetings()))
      if (one.title == u"Product sync"_s) return one.meetingUuid;
    throw std::runtime_error("the meeting is missing");
  }
  QStringList texts() const {
    QStringList list;
    chat->state().messages.forEach([&](const auto& one) {
      if (one->content.startsWith(u"#")) list += one->content;
    });
    return list;
  }
  bool isSettled() const {
    return chat->state().messages.findLast([](const auto& one) { return one.localEcho; }) < 0;
  }
  // Looks at the window: that asks for the line, and what was given up is sent again.
  void look() const {
    container.holder(webSocketNotifierProvider)->connect().detach();
    QStringList given;
    chat->state().messages.forEach([&](const auto& one) {
      if (one->notSent) given += one->clientMessageId.value();
    });
    for (const auto& id : given) chat->sendAgain(id);
  }

  kit::Container container{{kit::overrideWith(services::storageServiceProvider, [](kit::Ref) {
    return services::StorageService::inMemory();
  })}};
  kit::Subscription opened;
  std::shared_ptr<ChatNotifier> chat;
};

TEST(ChatTogether, NothingIsLostOrDoubledWhenTheServiceDies) {
  Standin service;
  Person ann(u"demo"_s), bo(u"ines"_s);
  std::mt19937 random(3);
  QStringList written;
  const auto write = [&](Person& person) {
    written += u"#"_s + QString::number(written.size());
    person.chat->send({.text = written.constLast()});
  };
  for (int death = 0; death < 20; ++death) {
    for (int i = 0; i < 4; ++i) {
      write(i % 2 ? ann : bo);
      // Somewhere between "just written" and "everybody has it".
      waitUntil([] { return false; }, std::chrono::milliseconds(random() % 6));
    }
    service.post(u"/down"_s, {{"ms", 50 + random() % 200}});
    write(ann);
    write(bo);
    waitUntil([] { return false; }, std::chrono::milliseconds(300 + random() % 400));
    ann.look();
    bo.look();
    waitUntil([] { return false; }, std::chrono::milliseconds(random() % 300));
  }
  written.sort();
  const auto complete = [&](const Person& person) {
    auto texts = person.texts();
    texts.sort();
    return person.isSettled() && texts == written;
  };
  EXPECT_TRUE(waitUntil([&] {
    ann.look();
    bo.look();
    return complete(ann) && complete(bo);
  }));
  EXPECT_EQ(ann.texts().size(), written.size());
  EXPECT_EQ(bo.texts().size(), written.size());
}

}  // namespace
