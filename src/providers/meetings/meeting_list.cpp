#include "providers/meetings/meeting_list.h"

#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "providers/meetings/meetings_changed.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::NotifierProvider<MeetingListNotifier> meetingListNotifierProvider{"meetingList",
                                                                             kit::Keep::whileUsed};
const kit::Cell<int> meetingListReadsProvider{"meetingListReads", 0, kit::Keep::always};

MeetingListNotifier::Value MeetingListNotifier::build() {
  const bool isFirst = !gate_;
  if (isFirst) gate_.emplace(ref().read(kit::clockProvider));
  ref().listen(meetingsChangedProvider, [this](const int*, int) {
    kit::spawn(loadAgain(), u"[meetings] loading the list again"_s);
  });
  // Whoever made it with a sync of his own has asked already.
  kit::spawn(load(!isFirst), u"[meetings] loading the list"_s);
  return isFirst ? Value() : state().reloading();
}

kit::Task<> MeetingListNotifier::load(bool force) {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await sync(force);
}

// A list that is on its way may still be without the change.
kit::Task<> MeetingListNotifier::loadAgain() {
  const auto kept = self();
  outdated_ = fetching_;
  co_await sync(true);
  if (alive() && std::exchange(outdated_, false)) co_await sync(true);
}

kit::Task<> MeetingListNotifier::sync(bool force) {
  const auto kept = self();
  co_await gate_->run([this] { return fetch(); }, force);
}

kit::Task<> MeetingListNotifier::fetch() {
  const auto kept = self();
  setState(state().reloading());
  const auto repository = ref().read(data::meetingRepositoryProvider);
  std::exception_ptr failure;
  fetching_ = true;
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
    failure = std::current_exception();
    if (alive()) setState(Value::ofError(failure, state()));
  }
  fetching_ = false;
  if (failure && alive()) std::rethrow_exception(failure);
}

}  // namespace providers
