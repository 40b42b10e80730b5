#include "providers/meetings/meeting_list.h"

#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "providers/meetings/meetings_changed.h"
#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::NotifierProvider<MeetingListNotifier> meetingListNotifierProvider{"meetingList",
                                                                             kit::Keep::whileUsed};
const kit::Cell<int> meetingListReadsProvider{"meetingListReads", 0, kit::Keep::always};

MeetingListNotifier::Value MeetingListNotifier::build() {
  const bool isFirst = !gate_;
  if (isFirst) gate_.emplace(ref().read(kit::clockProvider));
  const auto again = [this](bool force) {
    kit::spawn(loadAgain(force), u"[meetings] loading the list again"_s);
  };
  ref().listen(meetingsChangedProvider, [again](const int*, int) { again(true); });
  ref().listen(webSocketNotifierProvider, withEachConnection([again] { again(false); }));
  // Whoever made it with a sync of his own has asked already.
  kit::spawn(load(!isFirst), u"[meetings] loading the list"_s);
  return isFirst ? Value() : state().reloading();
}

kit::Task<> MeetingListNotifier::load(bool force) {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await sync(force);
}

// A list that is on its way may be without the news, or fail as there was no line yet.
kit::Task<> MeetingListNotifier::loadAgain(bool force) {
  const auto kept = self();
  try {
    if (state().isLoading()) co_await sync();
  } catch (const std::exception&) {
    // Whoever has asked for it is told.
  }
  if (alive()) co_await sync(force || state().hasError());
}

kit::Task<> MeetingListNotifier::sync(bool force) {
  const auto kept = self();
  co_await gate_->run([this] { return fetch(); }, force);
}

kit::Task<> MeetingListNotifier::fetch() {
  const auto kept = self();
  setState(state().reloading());
  const auto repository = ref().read(data::meetingRepositoryProvider);
  try {
    const auto responses = co_await repository->getMeetings();
    QList<data::MeetingModel> meetings;
    meetings.reserve(responses.size());
    for (const auto& response : responses) meetings += data::MeetingModel::fromResponse(response);
    if (alive()) {
      setState(Value::ofData(std::move(meetings)));
      ref().set(meetingListReadsProvider, ref().read(meetingListReadsProvider) + 1);
    }
  } catch (...) {
    if (!alive()) co_return;
    setState(Value::ofError(std::current_exception(), state()));
    throw;
  }
}

}  // namespace providers
