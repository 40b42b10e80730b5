#include "meeting_plan.h"

#include <algorithm>

#include <QTextDocument>

using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr std::int64_t most = 1000;  // people in a meeting

core::ZonedTime nextFullHour(kit::Instant now, const core::ClockZone& zone) {
  const core::ZonedTime today(now, zone);
  const int hour = today.clock().hour() + 1;
  return {today.day().addDays(hour / 24), QTime(hour % 24, 0), zone};
}

// The service keeps the name of a zone that a meeting has left for a mere distance from Greenwich.
// Other programs may tell no name, and the distance of the day on which they planned: the hour is
// then that of the named zone, or of this device's, also in another season.
core::ClockZone zoneOf(const data::MeetingDetails& meeting) {
  const auto usual = core::ClockZone::of(meeting.hostTimeZone, std::nullopt);
  const auto distant = core::ClockZone::of(std::nullopt, meeting.hostTzOffsetMinutes);
  const auto start = meeting.scheduledStartTime;
  const auto isSameAt = [&](kit::Instant time) {
    return distant.offsetMinutesAt(time) == usual.offsetMinutesAt(time);
  };
  const bool isOfUsual = isSameAt(start) || isSameAt(meeting.createdAt.value_or(start));
  return distant.id() || isOfUsual ? usual : distant;
}

// As its field gives it back untouched: that knows one line end and one space only.
QString asTyped(const QString& text) { return QTextDocument(text).toPlainText(); }

QString knownLocation(const QString& word) {
  return word.toUpper() == u"LOCAL" ? u"LOCAL"_s : u"CLOUD"_s;
}

// The wanted place, or the other one where the plan has only that.
QString allowedLocation(const QString& wanted, const PlanAllowance& allowed) {
  if (allowed.cloudRecording == allowed.localRecording) return wanted;
  return allowed.cloudRecording ? u"CLOUD"_s : u"LOCAL"_s;
}

template <typename Request>
void writeTimes(const MeetingPlan& plan, Request& request) {
  request.scheduledStartTime = plan.start.instant();
  request.scheduledEndTime = plan.start.instant() + plan.length;
  request.hostTzOffsetMinutes = plan.start.offsetMinutes();
  request.hostTimeZone = plan.start.zone().id();
}

}  // namespace

void MeetingOptions::setParticipantChat(bool on) {
  if (on != participantChat()) chatPermission = on ? u"EVERYONE"_s : u"NO_ONE"_s;
}

MeetingPlan::MeetingPlan(kit::Instant now, const core::ClockZone& zone)
    : start(nextFullHour(now, zone)), recurrence(Recurrence::from(start.day())) {}

MeetingPlan::MeetingPlan(const data::MeetingDetails& meeting)
    : title(meeting.title),
      agenda(asTyped(meeting.description.value_or(QString()))),
      // One that is switched off may still stand there.
      passcode(meeting.isPasswordProtected ? meeting.meetingPassword.value_or(QString())
                                           : QString()),
      start(meeting.scheduledStartTime, zoneOf(meeting)),
      length(meeting.scheduledEndTime - meeting.scheduledStartTime),
      options{.waitingRoom = meeting.waitingRoomEnabled,
              .dialIn = meeting.dialInEnabled,
              .autoRecord = meeting.autoRecord,
              .recordingLocation = knownLocation(meeting.recordingLocation),
              .ringAtStart = meeting.ringAtStart,
              .participantAudio = meeting.participantAudioOn,
              .hostVideo = meeting.hostVideoOn,
              .participantVideo = meeting.participantVideoOn,
              .participantScreenShare = meeting.participantScreenShareOn,
              .chatPermission = meeting.chatPermission,
              .secretPasscode = meeting.isPasswordProtected && !meeting.meetingPassword},
      recurrence(Recurrence::from(start.day())) {
  if (hasChangeableSeries(meeting)) recurrence.read(meeting);
}

void MeetingPlan::applyDefaults(const data::UserSettings& settings, const MeetingPlan& began,
                                kit::Instant now) {
  const auto set = [](auto& value, const auto& first, const auto& wanted) {
    if (value == first) value = wanted;
  };
  if (start == began.start) {
    start = nextFullHour(now, core::ClockZone::of(settings.timeZone, std::nullopt));
    const bool on = std::exchange(recurrence.on, began.recurrence.on);
    set(recurrence, began.recurrence, Recurrence::from(start.day()));
    recurrence.on = on;
  }
  const std::chrono::minutes usual(
      std::max<std::int64_t>(1, settings.defaultMeetingDurationMinutes));
  set(length, began.length, kit::Duration(usual));
  set(options.waitingRoom, began.options.waitingRoom, settings.defaultWaitingRoom);
  set(options.dialIn, began.options.dialIn, settings.defaultDialInEnabled);
  set(options.autoRecord, began.options.autoRecord, settings.autoRecord);
  set(options.recordingLocation, began.options.recordingLocation,
      knownLocation(settings.recordingLocation));
}

MeetingPlan MeetingPlan::keepingChanges(const QList<MeetingPlan>& told,
                                        const MeetingPlan& now) const {
  MeetingPlan plan = *this;
  const auto keep = [&](auto part) {
    const auto isSame = [&](const MeetingPlan& one) { return part(one) == part(*this); };
    if (std::ranges::all_of(told, isSame)) part(plan) = part(now);
  };
  const auto keepValues = [&](auto... values) {
    (keep([values](auto& plan) -> auto& { return plan.*values; }), ...);
  };
  const auto keepOptions = [&](auto... options) {
    (keep([options](auto& plan) -> auto& { return plan.options.*options; }), ...);
  };
  keepValues(&MeetingPlan::title, &MeetingPlan::agenda, &MeetingPlan::start, &MeetingPlan::length,
             &MeetingPlan::recurrence);
  using Options = MeetingOptions;
  keepOptions(&Options::waitingRoom, &Options::dialIn, &Options::autoRecord,
              &Options::recordingLocation, &Options::ringAtStart, &Options::participantAudio,
              &Options::hostVideo, &Options::participantVideo, &Options::participantScreenShare,
              &Options::chatPermission);
  // One that the service does not tell is a passcode, too.
  keep([](auto& plan) { return std::tie(plan.passcode, plan.options.secretPasscode); });
  return plan;
}

void MeetingPlan::moveTo(QDate day) {
  const QDate before = start.day();
  if (day == before) return;
  start = start.onDay(day);
  recurrence.move(before, day);
}

template <typename Request>
void MeetingPlan::writeTo(Request& request, const PlanAllowance& allowed) const {
  request.title = title.trimmed();
  const QString secret = passcode.trimmed();
  request.isPasswordProtected = !secret.isEmpty() || options.secretPasscode;
  if (!secret.isEmpty()) request.meetingPassword = secret;
  request.waitingRoomEnabled = options.waitingRoom;
  request.dialInEnabled = options.dialIn && allowed.dialIn;
  request.hostVideoOn = options.hostVideo;
  request.participantVideoOn = options.participantVideo;
  request.participantScreenShareOn = options.participantScreenShare;
}

data::MeetingCreateRequest MeetingPlan::createRequest(const PlanAllowance& allowed) const {
  data::MeetingCreateRequest request;
  writeTo(request, allowed);
  writeTimes(*this, request);
  if (const QString text = agenda.trimmed(); !text.isEmpty()) request.description = text;
  request.maxParticipants = allowed.participants > 0 ? std::min(most, allowed.participants) : most;
  request.ringAtStart = options.ringAtStart;
  request.autoRecord = options.autoRecord;
  request.recordingLocation = allowedLocation(options.recordingLocation, allowed);
  request.participantAudioOn = options.participantAudio;
  recurrence.write(request);
  return request;
}

data::MeetingUpdateRequest MeetingPlan::updateRequest(const MeetingPlan& filled,
                                                      const PlanAllowance& allowed) const {
  data::MeetingUpdateRequest request;
  writeTo(request, allowed);
  // A meeting that has it already keeps it.
  request.dialInEnabled = options.dialIn && (allowed.dialIn || filled.options.dialIn);
  if (start != filled.start || length != filled.length) writeTimes(*this, request);
  // An empty one takes the old one away.
  if (agenda != filled.agenda) request.description = agenda.trimmed();
  const auto tell = [&](auto& told, auto option) {
    if (options.*option != filled.options.*option) told = options.*option;
  };
  tell(request.ringAtStart, &MeetingOptions::ringAtStart);
  tell(request.autoRecord, &MeetingOptions::autoRecord);
  tell(request.recordingLocation, &MeetingOptions::recordingLocation);
  tell(request.participantAudioOn, &MeetingOptions::participantAudio);
  tell(request.chatPermission, &MeetingOptions::chatPermission);
  if (filled.recurrence.on && recurrence != filled.recurrence) recurrence.write(request);
  return request;
}

bool hasChangeableSeries(const data::MeetingDetails& meeting) {
  return meeting.isRecurringRoom && !meeting.noFixedTime;
}

}  // namespace ui
