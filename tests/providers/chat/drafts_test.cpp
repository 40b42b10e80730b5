// What waits in a chat until it is sent, and for whom.
#include "providers/account/auth_notifier.h"
#include "providers/chat/chat_drafts.h"
#include "testing/testing.h"

using namespace providers;
using namespace Qt::StringLiterals;

namespace {

const kit::Cell<QString> accountProvider{"account", QString(), kit::Keep::always};

TEST(ChatDrafts, WaitForTheirAccountAndForNobodyElse) {
  kit::Container container({kit::overrideWith(
      accountIdProvider, [](kit::Ref ref) { return ref.watch(accountProvider); })});
  const auto become = [&](const QString& account) {
    container.endSession();
    container.set(accountProvider, account);
  };
  const auto text = [&] { return chatDraft(container, u"m1"_s, {}).text; };
  for (const auto& [writer, isBack] : {std::pair(u"7"_s, true), std::pair(QString(), false)}) {
    become(writer);
    keepChatDraft(container, u"m1"_s, {}, {.text = u"half a"_s});
    EXPECT_EQ(text(), u"half a"_s);
    become(u"8"_s);
    EXPECT_EQ(text(), QString());
    become(writer);
    EXPECT_EQ(text(), isBack ? u"half a"_s : QString()) << writer.toStdString();
  }
}

TEST(ChatDrafts, TheEndOfTheProgramLosesWhatIsNotSent) {
  const auto chatWith = [](data::ChatMessageModel message) {
    ChatState chat;
    chat.messages.append(std::make_shared<const data::ChatMessageModel>(std::move(message)));
    return chat;
  };
  ChatState uploading;
  uploading.uploads += ChatUploads{};
  const struct {
    const char* name;
    ChatDrafts drafts;
    ChatState chat;
    bool isOnline, isLost;
  } cases[] = {
      {"nothing", {}, {}, true, false},
      {"a text", {{u"u:2"_s, {.text = u"half"_s}}}, {}, true, true},
      {"spaces", {{QString(), {.text = u" "_s}}}, {}, true, false},
      {"a file on its way", {}, uploading, true, true},
      {"a message on its way", {}, chatWith({.localEcho = true}), true, false},
      {"a message that waits for the line", {}, chatWith({.localEcho = true}), false, true},
      {"a correction on its way", {}, chatWith({.id = 1, .changing = true}), true, false},
      {"a correction that waits for the line",
       {},
       chatWith({.id = 1, .changing = true}),
       false,
       true},
      {"a message that was not taken",
       {},
       chatWith({.localEcho = true, .notSent = true}),
       true,
       true},
      {"a message that is there", {}, chatWith({.id = 1}), false, false},
  };
  for (const auto& [name, drafts, chat, isOnline, isLost] : cases)
    EXPECT_EQ(hasUnsent(drafts, chat, isOnline), isLost) << name;
}

}  // namespace
