#include "create_meeting_model.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPointer>

#include "core/errors/error_texts.h"
#include "core/utils/server_time.h"
#include "core/utils/time_zones.h"
#include "kit/random.h"
#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/dates.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/plan_limits.h"
#include "providers/account/user_settings.h"
#include "providers/app/app_router.h"
#include "providers/app/server_config_provider.h"
#include "router/redirect.h"
#include "ui/invite/inviting.h"
#include "ui/meeting_share/invitation.h"
#include "ui/navigation/open_page.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

constexpr int longestTitle = 255;
constexpr int longestAgenda = 5000;
constexpr int shortestPasscode = 4;

Message wrongInTitle(const QString& text) {
  const auto length = text.trimmed().size();
  if (length == 0) return &Texts::meeting_titleRequired;
  return length > longestTitle ? &Texts::meeting_titleTooLong : nullptr;
}

Message wrongInAgenda(const QString& text) {
  return text.size() > longestAgenda ? &Texts::meeting_agendaTooLong : nullptr;
}

Message wrongInPasscode(const QString& text) {
  const auto length = text.trimmed().size();
  return length > 0 && length < shortestPasscode ? &Texts::meeting_passwordMinChars : nullptr;
}

Message nothingWrong(const QString&) { return nullptr; }

// A named zone by its name, any other by its minutes from Greenwich.
QVariant valueOf(const core::ClockZone& zone) {
  return zone.id() ? QVariant(*zone.id()) : QVariant(zone.offsetMinutesAt({}));
}

// Six digits, each as likely as the others.
QString newPasscode(kit::Random& random) {
  QString digits;
  while (digits.size() < 6)
    for (const char byte : random.bytes(8))
      if (const int value = static_cast<unsigned char>(byte); value < 250 && digits.size() < 6)
        digits += QString::number(value % 10);
  return digits;
}

std::int64_t limitOf(kit::Container& values, const QString& metric) {
  const auto limits = values.read(providers::planLimitsProvider).data();
  return limits ? data::valueOf(limits->limits, metric).value_or(-1) : -1;
}

MeetingPlan mergedPlan(const MeetingPlan& changed, const MeetingPlan& before,
                       const MeetingPlan& now) {
  return changed.keepingChanges({before}, now);
}

QList<Invitee> mergedPeople(const QList<Invitee>& changed, const QList<Invitee>& before,
                            const QList<Invitee>& now) {
  QList<Invitee> people;
  for (const auto& one : now)
    if (changed.contains(one) || !before.contains(one)) people += one;
  for (const auto& one : changed)
    if (!before.contains(one) && !now.contains(one)) people += one;
  return people;
}

// The open form of a meeting.
const kit::Family<kit::Cell<QPointer<QObject>>, QString> formProvider{"meetingForm",
                                                                      QPointer<QObject>()};

// With a button that leads to those who could not be invited, if there are any.
void showOutcome(kit::Container& values, const QString& text, const QString& meetingUuid) {
  const auto isLeft = [&values, meetingUuid] {
    return !values.read(uninvited(values, meetingUuid)).isEmpty();
  };
  if (!isLeft()) return showAppToast(text);
  // The form would cover it.
  const auto isInMeeting = [&values] {
    return router::isMeetingFlowLocation(values.read(providers::appRouterProvider)->location());
  };
  if (isInMeeting()) return Toasts::instance().showInTurn(text, 15000);
  // By then they may be invited, somebody else be signed in, or the form be open.
  values.set(formProvider(meetingUuid), nullptr);
  const auto edit = [&values, meetingUuid, isLeft, isInMeeting] {
    if (isLeft() && !isInMeeting() && !values.read(formProvider(meetingUuid)))
      openPage(values, u"/meetings/create"_s, meetingUuid).detach();
  };
  Toasts::instance().show(text, 15000, {l10n::texts().chat_edit(), edit});
}

// Also when the form was left while it was sent.
void tell(kit::Container& values, const SavedMeeting& saved, const QString& meetingId) {
  const auto texts = l10n::texts();
  if (!saved.created) {
    const QStringList parts{texts.meeting_updatedSuccess()};
    return showOutcome(values, (parts + saved.notes).join(u" · "_s), meetingId);
  }
  const auto times = static_cast<int>(saved.created->recurrenceOccurrences.value_or(0));
  QStringList parts{times > 1 ? texts.meeting_recurringScheduled(times)
                              : texts.meeting_scheduledSuccess()};
  parts += saved.notes;
  const auto settings = values.read(providers::userSettingsProvider).data();
  if (settings && settings->autoCopyInvitation) {
    QGuiApplication::clipboard()->setText(
        meetingShareText(texts, *saved.created, values.read(providers::dialInNumbersProvider)));
    parts += texts.meeting_inviteCopied();
  }
  showOutcome(values, parts.join(u" • "_s), saved.created->meetingUuid);
}

}  // namespace

CreateMeetingModel::CreateMeetingModel()
    : title_(wrongInTitle),
      agenda_(wrongInAgenda),
      passcode_(wrongInPasscode),
      when_([this](const QString&) { return wrongInStart(); }),
      length_(nothingWrong),
      series_([this](const QString&) { return wrongInSeries(); }),
      people_([this](const QString&) { return wrongInPeople(); }),
      // The page reads it before the model has started.
      plan_(MeetingPlan(kit::SystemClock().now()), mergedPlan),
      invited_(QList<Invitee>(), mergedPeople) {
  for (auto* choice : {&plan_, &invited_}) choice->setParent(this);
  connect(&plan_, &FormChoice::valueChanged, this, &CreateMeetingModel::changed);
}

void CreateMeetingModel::start() {
  invite_.startWith(container());
  connect(&invite_, &InviteModel::changed, this, [this] {
    people_.forgetError();
    people_.type(invite_.text());
  });
  connect(&people_, &FormField::textChanged, this, [this] { invite_.setText(people_.text()); });
  connect(&invite_, &InviteModel::inviteesChanged, this,
          [this] { invited_.choose(QVariant::fromValue(invite_.invitees())); });
  connect(&invited_, &FormChoice::valueChanged, this,
          [this] { invite_.setInvitees(invited_.as<QList<Invitee>>()); });

  plan_.setValue(
      QVariant::fromValue(MeetingPlan(core::serverNow(*container().read(kit::clockProvider)))));
  rememberZone();
  if (editing()) {
    const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
    // What another page has loaded may be old.
    if (container().read(details).hasData()) reload();
    follow(details, [this](const Details& details) { takeMeeting(details); });
  }
  // A load that failed is tried again, and what is known may have been changed elsewhere.
  if (!container().read(providers::userSettingsProvider).isLoading())
    container().invalidate(providers::userSettingsProvider);
  follow(providers::userSettingsProvider, [this](const auto& settings) {
    if (settings.hasData()) takeDefaults(*settings.data(), !settings.isLoading());
    if (settings.isLoading() || !std::exchange(isSaveDue_, false)) return;
    // Whoever is signed out meanwhile finds it as a draft.
    if (!container().read(providers::accountIdProvider).isEmpty()) save();
    Q_EMIT changed();
  });
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::planLimitsProvider, again);
  follow(providers::dialInNumbersProvider, again);
  if (!editing()) keepDraft();
}

// --- What it begins with ---

void CreateMeetingModel::takeDefaults(const data::UserSettings& settings, bool areLatest) {
  if (editing() || FormModel::busy() || defaultsTaken_) return;
  defaultsTaken_ = areLatest;
  const auto now = core::serverNow(*container().read(kit::clockProvider));
  const auto began = filled();
  const auto usual = [&](const MeetingPlan& plan) {
    MeetingPlan next = plan;
    next.applyDefaults(settings, began, now);
    // He has pressed Save for the time that he saw.
    if (isSaveDue_)
      std::tie(next.start, next.length, next.recurrence) =
          std::tie(plan.start, plan.length, plan.recurrence);
    return QVariant::fromValue(next);
  };
  // Where nothing is new, what is chosen already stays untouched on screen.
  if (const auto given = usual(began); given != plan_.given()) {
    const auto mine = usual(plan());
    plan_.setValue(given);
    rememberZone();
    plan_.choose(mine);
  }
  if (settings.defaultRequirePasscode && passcode_.text().isEmpty() && !passcode_.edited())
    passcode_.setText(newPasscode(*container().read(kit::randomProvider)));
}

// Once: what others change later does not take away what is typed here.
void CreateMeetingModel::takeMeeting(const Details& details) {
  if (meeting_) return;
  if (details.hasData() && !details.isLoading()) {
    meeting_ = details.data()->meeting;
    const MeetingPlan planned(*meeting_);
    told_ = {planned};
    plan_.setValue(QVariant::fromValue(planned));
    rememberZone();
    title_.setText(planned.title);
    agenda_.setText(planned.agenda);
    passcode_.setText(planned.passcode);
    invitedBefore_ = details.data()->participants;
    QList<Invitee> people;
    for (const auto& person : std::as_const(invitedBefore_)) {
      const QString email = person.participantEmail.value_or(QString());
      QStringList names{person.firstName.value_or(QString()), person.lastName.value_or(QString())};
      names.removeAll(QString());
      const QString name = names.join(u' ');
      if (!email.isEmpty())
        people += Invitee{name.isEmpty() ? person.participantName.value_or(email) : name, email};
    }
    const auto left = container().read(uninvited(container(), meetingId_));
    for (const auto& email : left) people += Invitee::typed(email);
    hasUninvited_ = !left.isEmpty();
    container().set(formProvider(meetingId_), this);
    invite_.setInvitees(people);
    invited_.setValue(QVariant::fromValue(invite_.invitees()));
    keepDraft(meetingId_);
  } else {
    loadFailure_ = details.isLoading() || !details.hasError()
                       ? QString()
                       : core::apiErrorText(l10n::texts(), details.error());
  }
  Q_EMIT edited();
  Q_EMIT changed();
}

void CreateMeetingModel::reload() {
  kit::spawn(container()
                 .holder(providers::meetingDetailsNotifierProvider(meetingId_))
                 ->loadMeetingDetails(),
             u"[schedule] reading the meeting"_s);
}

// --- When ---

void CreateMeetingModel::choose(const MeetingPlan& plan) {
  // What was said against an old choice goes with it.
  if (plan != this->plan())
    for (auto* field : {&when_, &length_, &series_}) field->forgetError();
  plan_.choose(QVariant::fromValue(plan));
}

void CreateMeetingModel::setDay(QDate day) {
  if (!day.isValid()) return;
  auto next = plan();
  next.moveTo(day);
  choose(next);
}

void CreateMeetingModel::setClock(int minutes) {
  auto next = plan();
  next.start = next.start.atClock(QTime(minutes / 60 % 24, minutes % 60));
  choose(next);
}

int CreateMeetingModel::minutes() const {
  return static_cast<int>(std::chrono::duration_cast<std::chrono::minutes>(plan().length).count());
}

void CreateMeetingModel::setMinutes(int minutes) {
  auto next = plan();
  next.length = std::chrono::minutes(minutes);
  choose(next);
}

int CreateMeetingModel::longest() const {
  constexpr std::int64_t halfDay = 12 * 60;
  const auto limit = limitOf(container(), u"meeting.duration.minutes.max"_s);
  return static_cast<int>(limit >= 1 ? std::min<std::int64_t>(limit, 7 * 24 * 60) : halfDay);
}

// One can always go back to the zones that the form began with.
void CreateMeetingModel::rememberZone() {
  const auto id = plan().start.zone().id();
  if (id && !namedZones_.contains(*id)) namedZones_.prepend(*id);
}

QVariant CreateMeetingModel::zone() const { return valueOf(plan().start.zone()); }

void CreateMeetingModel::setZone(const QVariant& zone) {
  const bool named = zone.typeId() == QMetaType::QString;
  auto next = plan();
  next.start = next.start.inZone(named ? core::ClockZone::of(zone.toString(), std::nullopt)
                                       : core::ClockZone(zone.toInt()));
  choose(next);
}

QVariantList CreateMeetingModel::zones() const {
  QVariantList zones;
  for (const auto& choice : core::zoneChoices(plan().start, namedZones_))
    zones += QVariantMap{{u"text"_s, choice.label}, {u"value"_s, valueOf(choice.zone)}};
  return zones;
}

// --- How often ---

void CreateMeetingModel::setRecurrence(const Recurrence& recurrence) {
  auto next = plan();
  next.recurrence = recurrence;
  choose(next);
}

void CreateMeetingModel::toggleDay(int weekday) {
  auto next = plan();
  next.recurrence.toggleDay(weekday);
  choose(next);
}

// From Sunday on, as the calendars show them.
QVariantList CreateMeetingModel::weekdays() const {
  const QDate sunday(2023, 1, 1);
  QVariantList days;
  for (int i = 0; i < 7; ++i) {
    const QDate day = sunday.addDays(i);
    days += QVariantMap{{u"value"_s, day.dayOfWeek()},
                        {u"text"_s, l10n::dateText(day, u"EEEE"_s)},
                        {u"brief"_s, l10n::dateText(day, u"EEEEE"_s)}};
  }
  return days;
}

// A meeting that exists may keep a start that has passed, and a series goes on whenever it began.
// Within its minute a start is now.
Message CreateMeetingModel::wrongInStart() const {
  const auto start = plan().start.instant();
  const bool counts = meeting_ ? !meeting_->isRecurringRoom && meeting_->scheduledStartTime != start
                               : !recurrence().on || recurrence().hasTimes();
  const auto now = core::serverNow(*container().read(kit::clockProvider));
  return counts && now - start >= std::chrono::minutes(1) ? &Texts::meeting_startPassed : nullptr;
}

Message CreateMeetingModel::wrongInSeries() const {
  const auto recurrence = this->recurrence();
  if (!recurrence.on || !recurrence.hasTimes()) return nullptr;
  if (!editing() && recurrence.unit == u"WEEK" && recurrence.weekDays.isEmpty())
    return &Texts::meeting_selectAtLeastOneDay;
  const bool endsBefore = recurrence.end == RecurrenceEnd::ByDate && recurrence.endDate < day();
  return endsBefore ? &Texts::meeting_pickRecurrenceEndDate : nullptr;
}

// --- Options, as far as the plan has them ---

void CreateMeetingModel::setOptions(const MeetingOptions& options) {
  auto next = plan();
  next.options = options;
  plan_.choose(QVariant::fromValue(next));
}

bool CreateMeetingModel::planHasWaitingRoom() const {
  return container().read(providers::waitingRoomUiEnabledProvider);
}

bool CreateMeetingModel::offersDialIn() const {
  return !container().read(providers::dialInNumbersProvider).isEmpty() && allowance().dialIn;
}

PlanAllowance CreateMeetingModel::allowance() const {
  auto& values = container();
  return {.participants = limitOf(values, u"meeting.participants.max"_s),
          .cloudRecording = values.read(providers::canRecordProvider),
          .localRecording = values.read(providers::planAllowsLocalRecordingProvider),
          // A meeting that has it already keeps it.
          .dialIn = (meeting_ && meeting_->dialInEnabled) ||
                    values.read(providers::planAllowsDialInProvider)};
}

bool CreateMeetingModel::canRecord() const {
  const auto allowed = allowance();
  return allowed.cloudRecording || allowed.localRecording;
}

bool CreateMeetingModel::choosesRecordingPlace() const {
  const auto allowed = allowance();
  return allowed.cloudRecording && allowed.localRecording;
}

// --- Sending ---

// An address that was typed and not taken over counts, too. Who was only looked for does not.
Message CreateMeetingModel::wrongInPeople() {
  invite_.takeAddress();
  return invite_.text().trimmed().isEmpty() ? nullptr : &Texts::contactInvalidEmailAddress;
}

void CreateMeetingModel::save() {
  if (busy()) return;
  // What he wants of all his meetings is still on its way, and not on the form.
  const auto settings = container().read(providers::userSettingsProvider);
  if (!editing() && settings.isLoading() && !settings.hasData()) {
    isSaveDue_ = checkAll({&title_, &agenda_, &when_, &series_, &people_, &passcode_});
    return Q_EMIT changed();
  }
  const auto send = [this]() -> kit::Task<SavedMeeting> {
    auto plan = this->plan();
    plan.title = title_.text();
    plan.agenda = agenda_.text();
    plan.passcode = passcode_.edited() ? kit::usualDigits(passcode_.text()) : passcode_.text();
    QStringList emails;
    for (const auto& person : invite_.invitees()) emails += person.email;
    if (!editing())
      return createMeeting(container(), plan.createRequest(allowance()), tries_, emails,
                           !plan.options.participantChat());
    told_ += plan;
    const auto change = [plan, told = told_, allowed = allowance()](const auto& meeting) {
      const MeetingPlan now(meeting);
      return plan.keepingChanges(told, now).updateRequest(now, allowed);
    };
    return changeMeeting(container(), meetingId_, change, {emails, invitedBefore_, hasUninvited_});
  };
  const auto done = [&values = container(), meetingId = meetingId_](const SavedMeeting& saved) {
    tell(values, saved, meetingId);
  };
  submit({{&title_, "title"},
          {&agenda_, "description"},
          {&when_, "scheduledStartTime"},
          {&when_, "hostTimeZone"},
          {&length_, "scheduledEndTime"},
          {&series_, "recurrenceUnit"},
          {&series_, "recurrenceInterval"},
          {&series_, "recurrenceDaysOfWeek"},
          {&series_, "recurrenceDayOfMonth"},
          {&series_, "recurrenceNth"},
          {&series_, "recurrenceNthWeekday"},
          {&series_, "recurrenceOccurrences"},
          {&series_, "recurrenceEndDate"},
          &people_,
          {&passcode_, "meetingPassword"}},
         send, done);
}

}  // namespace ui
