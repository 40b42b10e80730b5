#include "shared_screen.h"

#include <algorithm>

#include "kit/state/basics.h"
#include "providers/choices/switches.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/room_notifier.h"
#include "ui/room/layout/person.h"
#include "ui/room/layout/stage_choice.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

QString flag(bool on) { return on ? u"true"_s : u"false"_s; }

}  // namespace

SharedScreen::SharedScreen(const media::Participant& sharer, const QSet<QString>& raisedHands)
    : identity(sharer.identity),
      name(room_layout::displayNameOf(sharer)),
      isLocal(sharer.isLocal),
      handRaised(raisedHands.contains(sharer.identity)) {
  const auto* const shared = sharer.publication(media::TrackSource::screenShare);
  if (!shared || isLocal) return;
  video = media::VideoSource(shared->track);
  encrypted = shared->encrypted;
}

SharedScreenModel::~SharedScreenModel() { logState(u"fullscreen-exit"_s); }

void SharedScreenModel::start() {
  follow(providers::screenSharePrefsProvider, [this](const auto& prefs) {
    scaleToFit_ = prefs.scaleToFit;
    Q_EMIT changed();
  });
  follow(providers::roomNotifierProvider, [this](const auto& room) { update(room); });
  logState(u"fullscreen-enter"_s);
  const auto clock = container().read(kit::clockProvider);
  for (const int delay : {500, 1500, 3000})
    looks_.push_back(clock->after(std::chrono::milliseconds(delay),
                                  [this, delay] { logState(u"fullscreen+%1ms"_s.arg(delay)); }));
}

void SharedScreenModel::update(const providers::RoomState& room) {
  // A lost connection comes back, as a rule with the screen.
  if (room.isReconnecting()) return;
  const auto* const sharer = room_layout::activeScreenSharer(room.participants(), identity_);
  if (sharer && sharer->identity == identity_) {
    screen_ = SharedScreen(*sharer, container().read(providers::raisedHandsProvider));
    Q_EMIT changed();
  } else if (!std::exchange(hasEnded_, true)) {
    Q_EMIT ended();
  }
}

// A shared screen that stays black is hard to explain afterwards without these.
void SharedScreenModel::logState(const QString& moment) const {
  const QString start = u"[sharediag] "_s + moment;
  const auto room = container().read(providers::roomNotifierProvider);
  const auto& people = room.participants();
  const auto person = std::ranges::find(people, identity_, &media::Participant::identity);
  const auto* const shared =
      person == people.end() ? nullptr : person->publication(media::TrackSource::screenShare);
  if (!shared) return kit::logInfo(start + u": NO screenShareVideo publication"_s);
  kit::logInfo(start + u": sid="_s + shared->sid + u" subscribed="_s + flag(shared->subscribed) +
               u" pubMuted="_s + flag(shared->muted) + u" track="_s +
               (shared->track ? u"present"_s : u"NULL"_s) + u" dims="_s +
               QString::number(shared->size.width()) + u'x' +
               QString::number(shared->size.height()) + u" enabled="_s +
               (shared->track ? flag(shared->track->isEnabled()) : u"null"_s));
}

}  // namespace ui
