#include "providers/chat/merger.h"

#include <algorithm>

namespace providers {
namespace {

using Message = data::ChatMessageModel;

ChatState::Message shared(Message message) {
  return std::make_shared<const Message>(std::move(message));
}

void noteSpeaker(ChatState& state, const Message& message) {
  if (message.localEcho || message.isSystem()) return;
  const auto id = message.id.value_or(0);
  const auto known = state.speakers.constFind(message.senderChatId);
  if (known == state.speakers.cend() || known->messageId <= id)
    state.speakers[message.senderChatId] = {message.senderName, id};
}

void listPeers(ChatState& state) {
  state.directPeers.clear();
  state.messages.findLast([&](const Message& message) {
    const auto peer = state.peerOf(message);
    if (peer && !state.directPeers.contains(*peer)) state.directPeers += *peer;
    return false;
  });
}

void notePeer(ChatState& state, const Message& message, qsizetype at) {
  const auto peer = state.peerOf(message);
  if (!peer || state.directPeers.value(0) == *peer) return;
  if (at == 0 && state.directPeers.contains(*peer)) return;
  if (at < state.messages.size() - 1) return listPeers(state);
  state.directPeers.removeOne(*peer);
  state.directPeers.prepend(*peer);
}

void notePin(ChatState& state, const ChatState::Message& message) {
  const bool pinned = message->pinnedAt && !message->deleted;
  const auto isSame = [&](const auto& other) { return other->id == message->id; };
  if (!pinned && std::ranges::none_of(state.pinned, isSame)) return;
  state.pinned.removeIf(isSame);
  if (pinned) state.pinned += message;
  std::ranges::stable_sort(state.pinned, [](const auto& a, const auto& b) {
    return a->pinnedAt->isAfter(*b->pinnedAt);
  });
}

// Behind the last message that the service stored before; echoes keep to the end.
qsizetype placeFor(const ChatState& state, const Message& message) {
  if (!message.id) return state.messages.size();
  if (!state.messages.isEmpty() && state.messages.at(0)->id > message.id) return 0;
  return state.messages.findLast([&](const Message& other) {
    return other.id && *other.id <= *message.id;
  }) + 1;
}

// Echoes stand at the end, apart from a few stored messages of others.
qsizetype findEcho(const ChatState& state, const QString& clientMessageId) {
  return state.messages.findLast([&](const Message& message) {
    return message.localEcho && message.clientMessageId == clientMessageId;
  });
}

}  // namespace

// A message that was sent twice is stored twice by a forgetful service.
QString Merger::originOf(const Message& message) {
  return message.clientMessageId ? message.senderChatId + u'\n' + *message.clientMessageId
                                 : QString();
}

bool Merger::replaceEcho(ChatState& state, const Message& message) const {
  if (!message.id || !message.clientMessageId) return false;
  if (state.myChatId && message.senderChatId != *state.myChatId) return false;
  const auto at = findEcho(state, *message.clientMessageId);
  if (at < 0) return false;
  state.messages.replace(at, shared(message));
  return true;
}

bool Merger::merge(ChatState& state, Message message) {
  if (message.id) {
    state.newestId = std::max(state.newestId, *message.id);
    const QString origin = originOf(message);
    if (ids_.contains(*message.id) || (!origin.isEmpty() && origins_.contains(origin)))
      return false;
    ids_ += *message.id;
    if (!origin.isEmpty()) origins_ += origin;
    if (message.deleted) noteDeleted(state, *message.id);
  }
  hideDeleted(message);
  if (const auto& quoted = message.replyTo; quoted && quoted->id > 0 && !quoted->deleted)
    quoted_ += *quoted->id;
  noteSpeaker(state, message);
  if (replaceEcho(state, message)) return false;
  const auto at = placeFor(state, message);
  const auto kept = shared(std::move(message));
  state.messages.insert(at, kept);
  notePeer(state, *kept, at);
  notePin(state, kept);
  return true;
}

bool Merger::update(ChatState& state, std::int64_t id, const std::function<void(Message&)>& apply) {
  if (!ids_.contains(id)) return false;
  const auto at = state.messages.findLast([&](const Message& message) { return message.id == id; });
  if (at < 0) return false;
  Message next = *state.messages.at(at);
  apply(next);
  hideDeleted(next);
  if (next == *state.messages.at(at)) return true;
  const auto kept = shared(std::move(next));
  state.messages.replace(at, kept);
  notePin(state, kept);
  return true;
}

void Merger::noteDeleted(ChatState& state, std::int64_t id) {
  deleted_ += id;
  if (!quoted_.remove(id)) return;
  for (qsizetype at = 0; at < state.messages.size(); ++at) {
    const auto& answer = state.messages.at(at);
    if (!answer->replyTo || answer->replyTo->id != id) continue;
    Message next = *answer;
    hideDeleted(next);
    const auto kept = shared(std::move(next));
    state.messages.replace(at, kept);
    notePin(state, kept);
  }
}

QList<std::int64_t> Merger::quotedElsewhere() const {
  auto ids = (quoted_ - ids_).values();
  std::ranges::sort(ids);
  return ids;
}

// Whatever comes late says what it said before.
void Merger::hideDeleted(Message& message) const {
  if (message.id && deleted_.contains(*message.id)) {
    message.deleted = true;
    message.content.clear();
    message.attachments.clear();
  }
  if (auto& quoted = message.replyTo; quoted && quoted->id && deleted_.contains(*quoted->id)) {
    quoted->deleted = true;
    quoted->content.reset();
  }
}

void Merger::updateEcho(ChatState& state, const QString& clientMessageId,
                        const std::function<void(Message&)>& apply) {
  const auto at = findEcho(state, clientMessageId);
  if (at < 0) return;
  Message next = *state.messages.at(at);
  apply(next);
  state.messages.replace(at, shared(std::move(next)));
}

void Merger::removeEcho(ChatState& state, const QString& clientMessageId) {
  const auto at = findEcho(state, clientMessageId);
  if (at >= 0) state.messages.remove(at);
}

void Merger::startAnew(ChatState& state) {
  MessageLog echoes;
  state.messages.forEach([&](const ChatState::Message& message) {
    if (message->localEcho) echoes.append(message);
  });
  state.messages = echoes;
  state.readers.clear();
  state.pinned.clear();
  state.newestId = 0;
  state.hasOlder = false;
  listPeers(state);
  ids_.clear();
  deleted_.clear();
  quoted_.clear();
  origins_.clear();
}

void Merger::applyReader(ChatState& state, const data::ChatReader& reader) {
  if (reader.chatId.isEmpty()) return;
  const auto known = state.readers.constFind(reader.chatId);
  if (known == state.readers.cend()) {
    state.readers.insert(reader.chatId, reader);
  } else if (known->lastReadMessageId < reader.lastReadMessageId) {
    auto next = reader;
    if (!next.name) next.name = known->name;
    state.readers.insert(reader.chatId, next);
  }
}

void Merger::setIdentity(ChatState& state, const QString& chatId) {
  state.myChatId = chatId;
  listPeers(state);
}

}  // namespace providers
