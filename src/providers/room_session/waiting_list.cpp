#include "providers/room_session/waiting_list.h"

#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "providers/realtime/websocket_provider.h"
#include "services/realtime/ws_destinations.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

template <typename Entries>
QList<WaitingParticipant> readEntries(const Entries& list) {
  QList<WaitingParticipant> entries;
  for (const kit::Json& entry : list)
    if (entry.is_object()) entries += WaitingParticipant::fromJson(entry);
  return entries;
}

}  // namespace

WaitingParticipant WaitingParticipant::fromJson(const kit::Json& json) {
  return {kit::textMember(json, "participantKey").value_or(QString()),
          kit::textMember(json, "participantName").value_or(u"Guest"_s),
          kit::boolMember(json, "answeredRing").value_or(false)};
}

QString WaitingParticipant::knocks() const {
  const auto texts = l10n::texts();
  return hasName() ? texts.room_waitingToastEntered(participantName) : texts.room_someoneWaiting();
}

WaitingRoomParticipantsState WaitingRoomParticipantsNotifier::build() {
  ref().onDispose([this] {
    topic_.cancel();
    secondLook_.cancel();
  });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { load().detach(); }));
  return {};
}

kit::Task<> WaitingRoomParticipantsNotifier::start(QString meetingId) {
  if (state().meetingUuid != meetingId) {
    setState({meetingId, {}});
    take({}, asked_);
    topic_ = ref()
                 .holder(webSocketNotifierProvider)
                 ->subscribe(services::WsDestinations::meetingHosts(meetingId),
                             [this](const services::StompFrame& frame) { onFrame(frame); });
  }
  co_await load();
}

void WaitingRoomParticipantsNotifier::stop() {
  topic_.cancel();
  setState({});
  take({}, asked_);
}

kit::Task<> WaitingRoomParticipantsNotifier::load() {
  const auto kept = self();
  const QString meetingId = state().meetingUuid;
  if (meetingId.isEmpty()) co_return;
  const int mine = ++asked_;
  const auto repository = ref().read(data::meetingRepositoryProvider);
  const auto token = chatToken();
  try {
    const auto list = co_await repository->getWaitingRoomList(meetingId, token);
    if (alive() && mine > answered_) take(readEntries(list), mine);
  } catch (const std::exception&) {
    kit::logInfo(u"[wr-diag] HOST load FAILED err="_s + kit::currentErrorText());
  }
}

void WaitingRoomParticipantsNotifier::onFrame(const services::StompFrame& frame) {
  if (frame.body.isEmpty()) return;
  const auto message = kit::parseJson(frame.body);
  const auto event = message ? kit::textMember(*message, "eventType") : std::nullopt;
  if (message && event != u"WAITING_LIST_UPDATED" && event != u"PARTICIPANT_WAITING") return;
  if (message && message->contains("waitingParticipants") &&
      (*message)["waitingParticipants"].is_array())
    return take(readEntries((*message)["waitingParticipants"]), asked_);
  load().detach();
  // Some services tell of somebody a moment before he is on their list.
  secondLook_ = ref().read(kit::clockProvider)->after(2s, [this] { load().detach(); });
}

void WaitingRoomParticipantsNotifier::take(Entries list, int question) {
  lists_.next();
  answered_ = question;
  waiting_ = std::move(list);
  show();
}

// The last list may be older than what this host has decided.
void WaitingRoomParticipantsNotifier::show() {
  auto entries = waiting_;
  entries.removeIf([&](const auto& one) { return decided_.value(one.participantKey) > answered_; });
  setState({state().meetingUuid, std::move(entries)});
}

kit::Task<> WaitingRoomParticipantsNotifier::admit(QString participantKey) {
  return decide(std::move(participantKey), true);
}

kit::Task<> WaitingRoomParticipantsNotifier::deny(QString participantKey) {
  return decide(std::move(participantKey), false);
}

kit::Task<> WaitingRoomParticipantsNotifier::decide(QString participantKey, bool admitted) {
  const auto kept = self();
  const QString meetingId = state().meetingUuid;
  if (meetingId.isEmpty()) co_return;
  const auto list = lists_.current();
  const auto isMeant = [&](const auto& one) { return one.participantKey == participantKey; };
  decided_[participantKey] = std::numeric_limits<int>::max();
  show();
  const auto repository = ref().read(data::meetingRepositoryProvider);
  const auto token = chatToken();
  const QString call = admitted ? u"[wr-diag] HOST admit"_s : u"[wr-diag] HOST deny"_s;
  kit::logInfo(u"%1 → key=%2 uuid=%3 chatToken=%4"_s.arg(call, participantKey, meetingId,
                                                         token ? u"true"_s : u"false"_s));
  std::exception_ptr failure;
  try {
    if (admitted)
      co_await repository->admitWaitingParticipant(meetingId, participantKey, token);
    else
      co_await repository->denyWaitingParticipant(meetingId, participantKey, token);
    kit::logInfo(u"%1 OK key=%2"_s.arg(call, participantKey));
  } catch (const std::exception&) {
    kit::logWarning(
        u"%1 FAILED key=%2 err=%3"_s.arg(call, participantKey, kit::currentErrorText()));
    failure = std::current_exception();
  }
  if (failure) {
    decided_.remove(participantKey);
    if (alive()) {
      show();
      co_await load();
    }
    // Another host was faster, or the person has gone.
    if (admitted && std::ranges::none_of(waiting_, isMeant)) co_return;
    std::rethrow_exception(failure);
  }
  decided_[participantKey] = ++asked_;
  // Whoever is on a list that has come meanwhile may have asked again.
  if (waiting_.removeIf(isMeant) > 0 && !list.current() && alive()) load().detach();
}

std::optional<QString> WaitingRoomParticipantsNotifier::chatToken() const {
  const QString token = ref().read(sessionChatTokenProvider);
  return token.isEmpty() ? std::nullopt : std::optional(token);
}

const kit::NotifierProvider<WaitingRoomParticipantsNotifier>
    waitingRoomParticipantsNotifierProvider{"waitingList", kit::Keep::whileUsed};

}  // namespace providers
