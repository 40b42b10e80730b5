#include "chat_panel_model.h"

#include <algorithm>

#include <QClipboard>
#include <QGuiApplication>

#include "core/utils/avatar_utils.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/today.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "message_text.h"
#include "providers/chat/mentions.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/room_view.h"
#include "providers/signals/co_hosts.h"
#include "transcript.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using providers::ChatState;
using Texts = l10n::AppLocalizations;
using Text = QString (Texts::*)() const;

constexpr int longestLabel = 15;

struct Permission {
  QString value;
  Text label;
};
const Permission permissions[] = {
    {u"NO_ONE"_s, &Texts::chat_permissionNoOne},
    {u"HOSTS_ONLY"_s, &Texts::chat_permissionHostsOnly},
    {u"GROUP_ONLY"_s, &Texts::chat_permissionGroupOnly},
    {u"EVERYONE"_s, &Texts::chat_permissionEveryone},
};

QVariantMap entry(const QString& value, const QString& text, const QString& icon = {}) {
  return {{u"value"_s, value}, {u"text"_s, text}, {u"icon"_s, icon}};
}

QVariantMap ticked(const QString& value, const QString& text, bool on) {
  return {{u"value"_s, value}, {u"text"_s, text}, {u"checked"_s, on}};
}

void separate(QVariantList& entries) {
  if (!entries.isEmpty()) entries += QVariantMap{{u"separator"_s, true}};
}

}  // namespace

ChatPanelModel::ChatPanelModel()
    : conversations_(
          [](const Conversation& one) { return one.chatId; },
          {{"chatId", [](const Conversation& one) { return QVariant(one.chatId); }},
           {"name", [](const Conversation& one) { return QVariant(one.name); }},
           {"label",
            [](const Conversation& one) {
              return QVariant(kit::shortened(one.name, longestLabel));
            }},
           {"initials",
            [](const Conversation& one) { return QVariant(core::initialsOf(one.name)); }},
           {"unread", [](const Conversation& one) { return QVariant(one.unread); }}}) {
  composer_.people = [this] { return everybody(); };
}

ChatPanelModel::~ChatPanelModel() {
  if (chat_) chat_->setPanelOpen(false);
}

void ChatPanelModel::start() {
  follow(kit::todayProvider, [this](const auto& today) { messages_.setToday(today.day); });
  const auto provider = providers::chatNotifierProvider(meetingId_);
  keep(container().keep(provider));
  chat_ = container().holder(provider);
  composer_.start(container(), meetingId_, openPeer());
  followMeeting();
  keep(container().subscribe(
      provider, [this](const ChatState* before, const ChatState& now) { takeChat(before, now); }));
  refresh();
  showTab(peer_);
  tellReadable();
}

void ChatPanelModel::followMeeting() {
  const auto takeRules = [this](const auto&) {
    rules_ = providers::chatRules(container(), meetingId_);
    Q_EMIT changed();
  };
  follow(providers::meetingDetailsNotifierProvider(meetingId_), takeRules);
  follow(providers::effectiveHostProvider, takeRules);
  follow(providers::roomNotifierProvider, [this](const auto& room) { takeRoom(room); });
  follow(providers::coHostProvider,
         [this](const auto&) { takeRoom(container().read(providers::roomNotifierProvider)); });
  follow(providers::webSocketNotifierProvider, [this](const auto& line) {
    if (std::exchange(offline_, !line.isConnected()) != offline_) Q_EMIT changed();
  });
  follow(providers::attendingProvider, [this](bool) { tellReadable(); });
  follow(providers::chatShowBookmarksOnlyProvider, [this](bool on) {
    filter_.bookmarksOnly = on;
    showMessages();
    tellReadable();
  });
  follow(providers::chatShowJoinLeaveEventsProvider, [this](bool on) {
    filter_.events = on;
    showMessages();
  });
}

// The room tells of every word that is spoken; who is in it changes seldom.
void ChatPanelModel::takeRoom(const providers::RoomState& room) {
  QStringList facts(container().read(providers::coHostProvider).values());
  facts << (room.isConnected() ? u"here"_s : QString());
  for (const auto& participant : room.participants())
    facts << participant.identity << participant.name << participant.metadata;
  if (std::exchange(roomFacts_, facts) == facts) return;
  rules_ = providers::chatRules(container(), meetingId_);
  inRoom_ = providers::peopleInRoom(room);
  const auto known = providers::chatNamesProvider(meetingId_);
  auto names = container().read(known);
  for (const auto& person : std::as_const(inRoom_))
    if (!person.name.isEmpty()) names[person.chatId] = person.name;
  container().set(known, names);
  refresh();
  Q_EMIT composer_.changed();  // it names whom one writes to
}

QList<providers::ChatPerson> ChatPanelModel::everybody() const {
  QList<providers::ChatPerson> people;
  for (const auto& chatId : providers::chatPeople(chat_->state(), inRoom_))
    people += {chatId, nameOf(chatId)};
  return people;
}

QString ChatPanelModel::nameOf(const QString& chatId) const {
  return providers::chatNameOf(container(), meetingId_, chatId);
}

std::optional<QString> ChatPanelModel::openPeer() const {
  return peer_.isEmpty() ? std::nullopt : std::optional(peer_);
}

// What the chat tells

void ChatPanelModel::takeChat(const ChatState* before, const ChatState& now) {
  const auto count = messages_.count();
  const auto last = messages_.newest();
  refresh();
  if (const auto newest = messages_.newest(); messages_.count() > count) {
    // What was not sent stays last.
    const bool own =
        newest->localEcho && (!last || last->clientMessageId != newest->clientMessageId);
    if (own) showTab(peer_);  // it stands before the others now
    if (own || atEnd_)
      Q_EMIT endWanted();
    else if (now.newestId > (before ? before->newestId : 0) && before &&
             !before->messages.isEmpty())
      hasNewBelow_ = true;
    int row = 0;
    while (row + 1 < messages_.count() &&
           !messages_.index(row).data(MessageListModel::Stored).toBool())
      ++row;
    const auto told = [&](int role) { return messages_.index(row).data(role); };
    const bool isFirstLoad = !before || (before->loading && before->messages.isEmpty());
    if (!isFirstLoad && now.newestId > before->newestId && isReadable() &&
        !told(MessageListModel::Own).toBool())
      Q_EMIT messageCame(told(MessageListModel::SenderName).toString() + u": "_s +
                         told(MessageListModel::Line).toString());
  }
  if (atEnd_) reportRead();
  Q_EMIT changed();
  const auto calling = providers::peerWithNewUnread(
      before ? before->unreadByPeer : QMap<QString, int>(), now.unreadByPeer);
  if (calling) showTab(*calling);
}

void ChatPanelModel::refresh() {
  composer_.followChat();
  listConversations();
  showMessages();
}

void ChatPanelModel::languageChanged() {
  if (chat_) refresh();
}

void ChatPanelModel::showMessages() {
  filter_.peer = openPeer();
  messages_.show(chat_->state(), filter_);
  Q_EMIT changed();
}

void ChatPanelModel::listConversations() {
  const auto& chat = chat_->state();
  QStringList peers = chat.directPeers;
  const auto add = [&](const QString& peer) {
    if (!peer.isEmpty() && !peers.contains(peer)) peers.prepend(peer);
  };
  // What was begun for somebody must be found again.
  for (const auto& begun : container().read(providers::chatDrafts(container(), meetingId_)).keys())
    add(begun);
  add(peer_);
  QList<Conversation> list{
      {QString(), l10n::texts().settings_waitingRoomEveryone(), chat.groupUnread}};
  for (const auto& peer : std::as_const(peers)) list += {peer, nameOf(peer), chat.unreadFor(peer)};
  conversations_.setRows(list);
}

// Tabs take their places when the present event is over.
void ChatPanelModel::showTab(const QString& chatId) {
  const auto show = [this, chatId] {
    for (int i = 0; i < conversations_.count(); ++i)
      if (conversations_.rows()[i].chatId == chatId) Q_EMIT tabWanted(i);
  };
  QMetaObject::invokeMethod(this, show, Qt::QueuedConnection);
}

QString ChatPanelModel::conversationName() const {
  for (const auto& conversation : conversations_.rows())
    if (conversation.chatId == peer_) return conversation.name;
  return {};
}

QString ChatPanelModel::myChatId() const {
  return chat_ ? chat_->state().myChatId.value_or(QString()) : QString();
}

bool ChatPanelModel::loadFailed() const { return chat_ && chat_->state().loadFailed; }

QString ChatPanelModel::emptyText() const {
  const auto texts = l10n::texts();
  if (!chat_ || messages_.count() > 0) return {};
  if (loadFailed()) return texts.home_actionFailed();
  if (chat_->state().loading || chat_->state().hasOlder) return texts.commonLoading();
  return bookmarksOnly() ? texts.chat_bookmarksEmpty() : texts.chat_noMessages();
}

QString ChatPanelModel::blockedNote() const { return rules_.whyNotTo(openPeer()); }

QString ChatPanelModel::absentNote() const {
  if (!chat_) return {};  // the panel is being made, and knows neither the meeting nor who is in it
  const bool isHere =
      std::ranges::find(inRoom_, peer_, &providers::ChatPerson::chatId) != inRoom_.end();
  // While the user himself is away nobody is known to be here.
  const bool isKnown = container().read(providers::roomNotifierProvider).isConnected();
  return peer_.isEmpty() || isHere || !isKnown ? QString()
                                               : l10n::texts().chat_eventLeft(nameOf(peer_));
}

// Conversations

void ChatPanelModel::select(const QString& chatId) {
  peer_ = chatId;
  if (!chat_) return;
  chat_->setActiveConversation(openPeer());
  composer_.setConversation(openPeer());
  hasNewBelow_ = false;
  refresh();
  showTab(peer_);
  Q_EMIT endWanted();
  container().holder(providers::roomViewProvider)->keepChatWith(peer_);
}

QVariantList ChatPanelModel::people(const QString& search) const {
  const QString wanted = search.trimmed();
  const providers::ChatPerson all{{}, l10n::texts().settings_waitingRoomEveryone()};
  auto people = providers::peopleNamed(everybody(), wanted);
  people.removeIf([&](const auto& person) { return !rules_.offers(person.chatId); });
  if (wanted.isEmpty())
    people.prepend(all);
  else if (all.name.contains(wanted, Qt::CaseInsensitive))
    people.append(all);
  // What is meant for Eve, who has just left, must not go to everyone, nor to Steven.
  const auto isMeant = [&](const auto& person) {
    if (wanted.isEmpty()) return person.chatId == peer_;
    return person == people.constFirst() &&
           (person == all ? wanted.compare(all.name, Qt::CaseInsensitive) == 0
                          : providers::fitOf(person.name, wanted) < providers::NameFit::inside);
  };
  QVariantList list;
  for (const auto& person : std::as_const(people))
    list += QVariantMap{{u"chatId"_s, person.chatId},
                        {u"name"_s, person.name},
                        {u"initials"_s, core::initialsOf(person.name)},
                        {u"meant"_s, isMeant(person)}};
  return list;
}

// Reading

void ChatPanelModel::setAtEnd(bool atEnd) {
  const bool before = std::exchange(atEnd_, atEnd);
  if (!atEnd) return;
  reportRead();
  const bool had = std::exchange(hasNewBelow_, false);
  if (had || !before) Q_EMIT changed();
}

bool ChatPanelModel::isReadable() const {
  return inSight_ && !filter_.bookmarksOnly && container().read(providers::attendingProvider);
}

void ChatPanelModel::reportRead() {
  if (chat_ && isReadable()) chat_->markSeen();
}

void ChatPanelModel::setInSight(bool inSight) {
  if (std::exchange(inSight_, inSight) == inSight) return;
  if (chat_) tellReadable();
  Q_EMIT changed();
}

// A screen opens while others are being told of changes, and the chat tells them of this one.
void ChatPanelModel::tellReadable() {
  const auto tell = [this] {
    chat_->setActiveConversation(openPeer());
    chat_->setPanelOpen(isReadable());
    if (atEnd_) reportRead();
  };
  QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

bool ChatPanelModel::hasOlder() const {
  return chat_ && chat_->state().hasOlder && !chat_->state().loadingOlder;
}

void ChatPanelModel::loadOlder() {
  if (chat_) chat_->loadOlder().detach();
}

void ChatPanelModel::reload() { chat_->reload(); }

// The panel's menu

QVariantList ChatPanelModel::menu() const {
  const auto texts = l10n::texts();
  QVariantList entries{ticked(u"bookmarks"_s, texts.chat_bookmarks(), filter_.bookmarksOnly),
                       ticked(u"events"_s, texts.chat_showJoinLeaveEvents(), filter_.events),
                       entry(u"save"_s, texts.chat_saveChat())};
  if (!rules_.leads) return entries;
  separate(entries);
  entries += QVariantMap{{u"section"_s, texts.chat_permissionHeader()}};
  for (const auto& permission : permissions)
    entries += ticked(u"perm:"_s + permission.value, (texts.*permission.label)(),
                      permission.value == rules_.permission);
  return entries;
}

void ChatPanelModel::choose(const QString& entry) {
  if (entry == u"save") return saveChat();
  if (entry.startsWith(u"perm:")) return setPermission(entry.sliced(5));
  const auto& flag = entry == u"bookmarks" ? providers::chatShowBookmarksOnlyProvider
                                           : providers::chatShowJoinLeaveEventsProvider;
  container().set(flag, !container().read(flag));
}

void ChatPanelModel::leaveBookmarks() {
  container().set(providers::chatShowBookmarksOnlyProvider, false);
}

void ChatPanelModel::attempt(kit::Task<> task, Text failure) {
  static constexpr auto run = [](kit::Task<> running, Text text) -> kit::Task<> {
    try {
      co_await running;
    } catch (const std::exception&) {
      showAppToast((l10n::texts().*text)());
    }
  };
  run(std::move(task), failure).detach();
}

void ChatPanelModel::setPermission(const QString& permission) {
  static constexpr auto run = [](kit::Container& container, QString meeting,
                                 QString value) -> kit::Task<> {
    const auto chatToken = container.read(providers::roomNotifierProvider).chatToken();
    const auto details = container.holder(providers::meetingDetailsNotifierProvider(meeting));
    co_await container.read(data::meetingRepositoryProvider)
        ->setChatPermission(meeting, value, chatToken);
    if (details->alive()) co_await details->loadMeetingDetails();
  };
  attempt(run(container(), meetingId_, permission), &Texts::chat_permissionUpdateFailed);
}

void ChatPanelModel::saveChat() {
  showAppToast(l10n::texts().commonLoading());
  save_.run([this] { return saveChatTranscript(container(), meetingId_, filter_); },
            u"[chat] saving it"_s);
}

// One message

QVariantList ChatPanelModel::messageMenu(const QString& key) const {
  const auto message = messages_.find(key);
  if (!message || message->deleted || message->isSystem()) return {};
  const auto texts = l10n::texts();
  const bool own = message->localEcho || message->senderChatId == myChatId();
  QVariantList entries;
  if (message->id)
    entries += entry(u"bookmark"_s,
                     message->bookmarked ? texts.chat_removeBookmark() : texts.chat_bookmark(),
                     u"bookmark-simple"_s);
  separate(entries);
  if (message->notSent) entries += entry(u"again"_s, texts.commonRetry(), u"arrow-clockwise"_s);
  if (!message->content.isEmpty()) entries += entry(u"copy"_s, texts.chat_copy(), u"copy"_s);
  if (message->id) {
    const bool mayWrite = rules_.maySendTo(chat_->state().peerOf(*message));
    if (mayWrite) entries += entry(u"reply"_s, texts.chat_quote(), u"quotes"_s);
    if (mayWrite && own && message->contentType == u"TEXT")
      entries += entry(u"edit"_s, texts.chat_edit(), u"pencil-simple"_s);
    if (rules_.leads && !message->recipientChatId) {
      separate(entries);
      entries += entry(message->pinnedAt ? u"unpin"_s : u"pin"_s,
                       message->pinnedAt ? texts.chat_unpin() : texts.chat_pinForEveryone(),
                       message->pinnedAt ? u"push-pin-slash"_s : u"push-pin"_s);
    }
  }
  if (own && (message->id || message->notSent)) {
    separate(entries);
    auto remove = entry(u"delete"_s, texts.commonDelete(), u"trash"_s);
    remove[u"danger"_s] = true;
    entries += remove;
  }
  return entries;
}

void ChatPanelModel::act(const QString& key, const QString& entry) {
  const auto message = messages_.find(key);
  if (!message) return;
  const auto clientId = message->clientMessageId.value_or(QString());
  const bool writes = entry == u"again" || entry == u"edit" || entry == u"reply";
  if (const auto why = rules_.whyNotTo(chat_->state().peerOf(*message)); writes && !why.isEmpty())
    return showAppToast(why);
  if (entry == u"copy") {
    QGuiApplication::clipboard()->setText(providers::mentionsToDisplay(message->content));
    return composer_.focusWanted();
  }
  if (entry == u"again") return chat_->sendAgain(clientId);
  if (entry == u"delete" && message->notSent) return chat_->discard(clientId);
  if (!message->id) return;
  if (entry == u"delete") return confirmDelete(message);
  if (entry == u"pin" || entry == u"unpin") return pin(*message->id, entry == u"pin");
  if (entry == u"bookmark")
    return attempt(chat_->toggleBookmark(*message->id, !message->bookmarked),
                   &Texts::chat_bookmarkFailed);
  if (filter_.bookmarksOnly) leaveBookmarks();
  if (const QString peer = chat_->state().peerOf(*message).value_or(QString()); peer != peer_)
    select(peer);
  entry == u"edit" ? composer_.edit(message) : composer_.reply(message);
}

// The panel may have gone by the time of the answer: a window that grows puts it elsewhere.
void ChatPanelModel::confirmDelete(const Message& message) {
  const auto texts = l10n::texts();
  showAppConfirm(texts.commonDelete(), texts.chat_deleteConfirm(), texts.commonDelete(),
                 AppModalKind::Destructive)
      .then([chat = chat_, id = *message->id](std::optional<bool> yes) {
        if (yes == true) chat->deleteMessage(id);
      });
}

void ChatPanelModel::pin(std::int64_t id, bool pinned) {
  attempt(chat_->togglePin(id, pinned), &Texts::chat_pinFailed);
}

QVariant ChatPanelModel::pinned() const {
  if (!chat_ || !peer_.isEmpty() || filter_.bookmarksOnly || chat_->state().pinned.isEmpty())
    return {};
  const auto texts = l10n::texts();
  const auto& all = chat_->state().pinned;
  const auto& message = *all[0];
  const QString by = message.pinnedByName.value_or(QString());
  return QVariantMap{{u"id"_s, QString::number(*message.id)},
                     {u"title"_s, all.size() == 1 ? texts.chat_pinnedMessage()
                                                  : texts.chat_pinnedCount(all.size())},
                     {u"by"_s, by.isEmpty() ? QString() : texts.chat_pinnedBy(by)},
                     {u"line"_s, message.senderName + u": "_s + lineOf(message)}};
}

QStringList ChatPanelModel::readersOf(const QString& key) const {
  QStringList names;
  if (const auto message = messages_.find(key)) {
    for (const auto& reader : messages_.readersOf(*message)) {
      const QString name = kit::plainLine(reader.name.value_or(QString()));
      names += name.isEmpty() ? l10n::texts().room_participant() : name;
    }
  }
  return names;
}

}  // namespace ui
