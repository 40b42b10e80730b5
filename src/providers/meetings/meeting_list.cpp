#include "providers/meetings/meeting_list.h"

#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "providers/meetings/meetings_changed.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::NotifierProvider<MeetingListNotifier> meetingListNotifierProvider{"meetingList",
                                                                             kit::Keep::whileUsed};

MeetingListState MeetingListState::loaded(Meetings meetings, bool syncing) {
  MeetingListState state(Kind::loaded);
  state.meetings_ = std::move(meetings);
  state.syncing_ = syncing;
  return state;
}

MeetingListState MeetingListState::error(QString message) {
  MeetingListState state(Kind::error);
  state.message_ = std::move(message);
  return state;
}

MeetingListState MeetingListNotifier::build() {
  gate_.emplace(ref().read(kit::clockProvider));
  ref().listen(meetingsChangedProvider, [this](const int*, int) {
    kit::spawn(loadAgain(), u"[meetings] loading the list again"_s);
  });
  kit::spawn(loadFirst(), u"[meetings] loading the list"_s);
  return MeetingListState::initial();
}

kit::Task<> MeetingListNotifier::loadFirst() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await sync(true);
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
  const auto shown = state();
  setState(shown.isLoaded() ? MeetingListState::loaded(shown.meetings(), true)
                            : MeetingListState::loading());
  const auto repository = ref().read(data::meetingRepositoryProvider);
  std::exception_ptr failure;
  fetching_ = true;
  try {
    const auto responses = co_await repository->getMeetings();
    MeetingListState::Meetings meetings;
    for (const auto& response : responses) meetings += data::MeetingModel::fromResponse(response);
    if (alive()) setState(MeetingListState::loaded(std::move(meetings)));
  } catch (...) {
    failure = std::current_exception();
    if (alive())
      setState(shown.isLoaded() ? MeetingListState::loaded(shown.meetings())
                                : MeetingListState::error(kit::currentErrorText()));
  }
  fetching_ = false;
  if (failure && alive()) std::rethrow_exception(failure);
}

}  // namespace providers
