// Does what menus and buttons offer for the people of the meeting, and says how it went. What ends
// after the meeting was left says nothing any more.
#pragma once

#include <functional>

#include "kit/state/container.h"
#include "kit/task.h"
#include "media/media_types.h"
#include "providers/rights/rights.h"

namespace ui {

enum class ParticipantMediaAction {
  none,
  toggleSelf,  // the user's own device
  turnOff,     // somebody else's, as a host
  requestOn    // asks somebody to turn it on; a telephone is turned on at once
};

class ParticipantActions : public std::enable_shared_from_this<ParticipantActions> {
 public:
  struct Target {
    Target(QString meeting, const media::Participant& person);
    QString meetingId;
    QString identity;
    QString canonicalId;
    QString name;
    bool isPhone = false;
  };

  explicit ParticipantActions(kit::Ref ref) : ref_(std::move(ref)) {}

  // These never fail.
  kit::Task<> microphone(ParticipantMediaAction action, Target target);
  kit::Task<> camera(ParticipantMediaAction action, Target target);
  kit::Task<> setCoHost(Target target, bool isCoHost);
  kit::Task<> allowRecording(Target target, bool allowed);
  // Both ask the user first.
  kit::Task<> remove(Target target);
  kit::Task<> rename(QString currentName);

 private:
  using Work = std::function<kit::Task<>()>;

  std::optional<QString> chatToken() const;
  void say(const QString& text) const;
  kit::Task<> report(kit::Task<> work, QString done, QString failed);
  // Fails with NotAllowed unless the user may.
  kit::Task<> as(providers::Act act, Work work);
  kit::Task<> mute(Target target, bool muted, QString kind);

  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<ParticipantActions>> participantActionsProvider;

}  // namespace ui
