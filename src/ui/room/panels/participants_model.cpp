#include "participants_model.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/room_media_values.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/rights.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/view_prefs.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/participant_requests.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

ParticipantsModel::ParticipantsModel()
    : people_([](const PanelPerson& row) { return QVariant(row.sid); }, panelPersonColumns()) {}

void ParticipantsModel::start() {
  const auto again = [this](const auto&) { look(); };
  follow(providers::roomNotifierProvider, again);
  follow(providers::effectiveHostProvider, again);
  follow(providers::coHostProvider, again);
  follow(providers::raisedHandsProvider, again);
  follow(providers::localHandRaisedProvider, again);
  follow(providers::screenShareOrderProvider, again);
  follow(providers::deviceButtonProvider(media::TrackSource::microphone), again);
  follow(providers::deviceButtonProvider(media::TrackSource::camera), again);
}

// Only who has changed is described anew: rooms change several times a second.
void ParticipantsModel::look() {
  const auto room = container().read(providers::roomNotifierProvider);
  const auto device = [this](media::TrackSource source) {
    return container().read(providers::deviceButtonProvider(source));
  };
  const PanelContext context{.actsAsHost = container().read(providers::effectiveHostProvider),
                             .handRaised = container().read(providers::localHandRaisedProvider),
                             .microphone = device(media::TrackSource::microphone),
                             .camera = device(media::TrackSource::camera),
                             .raisedHands = container().read(providers::raisedHandsProvider),
                             .coHosts = container().read(providers::coHostProvider),
                             .sharers = container().read(providers::screenShareOrderProvider),
                             .language = l10n::Localization::instance().language()};
  const bool sameContext = std::exchange(context_, context) == context;
  const auto& people = room.participants();
  QList<PanelPerson> rows;
  rows.reserve(static_cast<int>(people.size()));
  for (size_t i = 0; i < people.size(); ++i) {
    const bool same = sameContext && i < shown_.size() && shown_[i] == people[i];
    rows += same ? people_.rows()[static_cast<int>(i)] : describePerson(people[i], context);
  }
  shown_ = people;
  people_.setRows(rows);
  Q_EMIT changed();
}

const media::Participant* ParticipantsModel::find(const QString& identity) const {
  const auto found = std::ranges::find(shown_, identity, &media::Participant::identity);
  return found == shown_.end() ? nullptr : &*found;
}

// --- One person ---

void ParticipantsModel::pressMicrophone(const QString& identity) {
  const auto* const person = find(identity);
  if (person)
    container()
        .read(participantActionsProvider)
        ->microphone(describePerson(*person, context_).microphoneAction, {meetingId_, *person})
        .detach();
}

void ParticipantsModel::pressCamera(const QString& identity) {
  const auto* const person = find(identity);
  if (person)
    container()
        .read(participantActionsProvider)
        ->camera(describePerson(*person, context_).cameraAction, {meetingId_, *person})
        .detach();
}

// --- Everybody ---

void ParticipantsModel::muteAll() {
  const auto texts = l10n::texts();
  const auto mute = [service = container().read(data::meetingRepositoryProvider),
                     chatToken = container().read(providers::roomNotifierProvider).chatToken(),
                     meetingId = meetingId_] {
    return service->muteAllParticipants(meetingId, chatToken);
  };
  forAll(mute, texts.room_allParticipantsMuted(), texts.room_failedToMuteAll()).detach();
}

void ParticipantsModel::askForVideo() {
  const auto texts = l10n::texts();
  const auto requests = container().holder(providers::participantRequestsProvider);
  forAll([requests] { return requests->askAllToStartVideo(); }, texts.room_askedAllToStartVideo(),
         texts.home_actionFailed())
      .detach();
}

kit::Task<> ParticipantsModel::forAll(std::function<kit::Task<>()> work, QString done,
                                      QString failed) {
  const auto open = life();
  QString result = failed;
  try {
    providers::demand(container(), providers::Act::lead);
    co_await work();
    result = done;
  } catch (const providers::NotAllowed& refusal) {
    result = refusal.text();
  } catch (const std::exception&) {
    kit::logWarning(u"[room] an action on everybody failed: "_s + kit::currentErrorText());
  }
  if (open) showAppToast(result);
}

void ParticipantsModel::invite() { showShareMeetingDialog(meetingId_); }

QVariantList ParticipantsModel::menu() const {
  const auto texts = l10n::texts();
  const auto view = container().read(providers::roomViewPrefsProvider);
  const auto entry = [](Entry value, const QString& text, bool enabled = true) {
    return QVariantMap{{u"value"_s, int(value)}, {u"text"_s, text}, {u"enabled"_s, enabled}};
  };
  QVariantList entries;
  if (context_.actsAsHost)
    entries += {entry(AskToMuteAll, texts.room_askToMuteAll()),
                entry(AskToStartVideoAll, texts.room_askToStartVideoAll())};
  entries += entry(ToggleHideNonVideo, view.hideNonVideo ? texts.room_tileShowNonVideo()
                                                         : texts.room_tileHideNonVideo());
  entries += entry(RemoveMultiPin, texts.room_removeMultiPin(), !view.pinnedIdentities.isEmpty());
  return entries;
}

void ParticipantsModel::choose(int entry) {
  const auto view = container().holder(providers::roomViewPrefsProvider);
  switch (static_cast<Entry>(entry)) {
    case AskToMuteAll:
      return muteAll();
    case AskToStartVideoAll:
      return askForVideo();
    case ToggleHideNonVideo:
      return view->toggleHideNonVideo();
    case RemoveMultiPin:
      view->clearPin();
      return showAppToast(l10n::texts().room_pinsCleared());
  }
}

}  // namespace ui
