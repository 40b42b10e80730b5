// A meeting as somebody plans it: what the form begins with, and what the service is sent in the
// end.
#pragma once

#include "core/utils/zoned_time.h"
#include "data/models/user_settings.h"
#include "recurrence.h"

namespace ui {

struct MeetingOptions {
  Q_GADGET
  QML_VALUE_TYPE(meetingOptions)
  Q_PROPERTY(bool waitingRoom MEMBER waitingRoom)
  Q_PROPERTY(bool dialIn MEMBER dialIn)
  Q_PROPERTY(bool autoRecord MEMBER autoRecord)
  Q_PROPERTY(QString recordingLocation MEMBER recordingLocation)
  Q_PROPERTY(bool ringAtStart MEMBER ringAtStart)
  Q_PROPERTY(bool participantAudio MEMBER participantAudio)
  Q_PROPERTY(bool hostVideo MEMBER hostVideo)
  Q_PROPERTY(bool participantScreenShare MEMBER participantScreenShare)
  Q_PROPERTY(bool participantChat READ participantChat WRITE setParticipantChat)
  Q_PROPERTY(bool secretPasscode MEMBER secretPasscode)

 public:
  bool waitingRoom = false;
  bool dialIn = false;
  bool autoRecord = false;
  QString recordingLocation = QStringLiteral("CLOUD");  // or "LOCAL"
  bool ringAtStart = false;
  bool participantAudio = true;
  bool hostVideo = true;
  bool participantVideo = true;
  bool participantScreenShare = true;
  QString chatPermission = QStringLiteral("EVERYONE");  // or "HOSTS_ONLY", "NO_ONE"
  // It keeps the passcode that it has and that the service does not tell.
  bool secretPasscode = false;

  bool participantChat() const { return chatPermission != u"NO_ONE"; }
  void setParticipantChat(bool on);

  friend bool operator==(const MeetingOptions&, const MeetingOptions&) = default;
};

// What the user's plan allows of a meeting.
struct PlanAllowance {
  std::int64_t participants = -1;  // below 1: any number
  bool cloudRecording = true;
  bool localRecording = true;
  bool dialIn = true;
};

struct MeetingPlan {
  QString title;
  QString agenda;
  QString passcode;
  core::ZonedTime start;
  kit::Duration length = std::chrono::minutes(30);
  MeetingOptions options;
  Recurrence recurrence;

  // A new one, at the next full hour on the clocks of a zone.
  explicit MeetingPlan(kit::Instant now = {}, const core::ClockZone& zone = {});
  explicit MeetingPlan(const data::MeetingDetails& meeting);

  // What the user wants of all his meetings, where this one is still as it `began`.
  void applyDefaults(const data::UserSettings& settings, const MeetingPlan& began,
                     kit::Instant now);

  // This one, where what is as in all that was `told` of it before is as it is `now`.
  MeetingPlan keepingChanges(const QList<MeetingPlan>& told, const MeetingPlan& now) const;

  void moveTo(QDate day);

  data::MeetingCreateRequest createRequest(const PlanAllowance& allowed) const;
  // For a meeting that the form was `filled` with: what nobody has touched stays as it is there.
  data::MeetingUpdateRequest updateRequest(const MeetingPlan& filled,
                                           const PlanAllowance& allowed) const;

  friend bool operator==(const MeetingPlan&, const MeetingPlan&) = default;

 private:
  // What both requests have in common, under the same names.
  template <typename Request>
  void writeTo(Request& request, const PlanAllowance& allowed) const;
};

// A series that takes place at set times can be changed; other meetings have nothing to repeat.
bool hasChangeableSeries(const data::MeetingDetails& meeting);

}  // namespace ui
