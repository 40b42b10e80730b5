#include "shared_media_model.h"

#include "kit/text.h"
#include "l10n/localization.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/room_notifier.h"

namespace ui {
namespace {

// The open views of a meeting's video, the newest last.
const kit::Family<kit::Cell<QList<const void*>>, QString> openViewsProvider{
    "sharedMediaViews", QList<const void*>(), kit::Keep::always};

}  // namespace

SharedMediaModel::~SharedMediaModel() {
  views_.cancel();
  const auto views = openViewsProvider(meetingId_);
  auto open = container().read(views);
  open.removeAll(this);
  container().set(views, open);
}

void SharedMediaModel::start() {
  const auto views = openViewsProvider(meetingId_);
  container().set(views, container().read(views) << this);
  views_ = container().subscribe(views, [this](const auto*, const QList<const void*>& open) {
    isInFront_ = open.isEmpty() || open.last() == this;
    Q_EMIT changed();
  });
  follow(providers::sharedMediaNotifierProvider(meetingId_),
         [this](const providers::SharedMediaState& state) {
           const QString provider = state.isActive() ? state.session->provider : QString();
           kind_ = provider == u"youtube" ? Video : provider == u"file" ? File : Nothing;
           isController_ = state.isLocalController();
           muted_ = state.isMuted;
           Q_EMIT changed();
         });
  follow(providers::effectiveHostProvider, [this](bool) { Q_EMIT changed(); });
}

// Whoever leads the meeting himself is told which of the others it is.
QString SharedMediaModel::driver() const {
  if (isController_) return {};
  const auto texts = l10n::texts();
  if (!container().read(providers::effectiveHostProvider))
    return texts.room_sharedMediaHostControls();
  const auto session = container().read(providers::sharedMediaNotifierProvider(meetingId_)).session;
  const auto room = container().read(providers::roomNotifierProvider);
  QString name = texts.room_participant();
  for (const auto& person : room.participants())
    if (session && providers::chatIdOf(person) == session->controllerChatId)
      name = kit::plainLine(person.name);
  return texts.room_sharedMediaPersonControls(name);
}

void SharedMediaModel::toggleMuted() {
  container().holder(providers::sharedMediaNotifierProvider(meetingId_))->setMuted(!muted_);
}

}  // namespace ui
