#include "waiting_people_model.h"

#include "core/utils/avatar_utils.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "ui/widgets/toasts.h"

namespace ui {
namespace {

using Person = providers::WaitingParticipant;

kit::Task<> report(kit::Task<> decision) {
  try {
    co_await std::move(decision);
    co_return;
  } catch (const std::exception&) {
    // The list has written it to the log.
  }
  showAppToast(l10n::texts().home_actionFailed());
}

}  // namespace

WaitingPeopleModel::WaitingPeopleModel()
    : people_([](const Person& one) { return QVariant(one.participantKey); },
              {{"key", [](const Person& one) { return QVariant(one.participantKey); }},
               {"name", [](const Person& one) { return QVariant(one.participantName); }},
               {"initials",
                [](const Person& one) { return QVariant(core::initialsOf(one.participantName)); }},
               {"isPhone", [](const Person& one) { return QVariant(one.isPhone()); }},
               {"answeredRing", [](const Person& one) { return QVariant(one.answeredRing); }}}) {}

void WaitingPeopleModel::start() {
  follow(providers::waitingRoomParticipantsNotifierProvider,
         [this](const auto& list) { people_.setRows(list.participants); });
}

void WaitingPeopleModel::admit(const QString& key) {
  report(container().holder(providers::waitingRoomParticipantsNotifierProvider)->admit(key))
      .detach();
}

void WaitingPeopleModel::deny(const QString& key) {
  report(container().holder(providers::waitingRoomParticipantsNotifierProvider)->deny(key))
      .detach();
}

}  // namespace ui
