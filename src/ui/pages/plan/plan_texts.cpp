/*
 * Puts plans, limits, money and refusals into words for the plan pages. The tables figures,
 * reasons and comparedRows pair the key of a limit with its label and the function that writes it;
 * the public functions walk them from top to bottom, so the order in a table is the order on the
 * page. A further table maps the codes of refused billing calls to texts. Nothing is kept between
 * calls, and the texts are fetched at each call.
 */
#include "plan_texts.h"

#include "kit/log.h"
#include "kit/text.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "ui/model/form_field.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::FeatureGrant;
using Texts = l10n::AppLocalizations;

// --- Limits; below zero there is none ---

QString countText(std::int64_t count) {
  return count < 0 ? l10n::texts().plan_unlimited() : QString::number(count);
}

QString lengthText(std::int64_t minutes) {
  if (minutes < 0) return l10n::texts().plan_unlimited();
  // Whole hours are put in words, the rest stays in minutes: 120 goes to durationInWords(), 90 to
  // the short minutes. Zero also divides by 60, so it is kept out by the first test.
  return minutes > 0 && minutes % 60 == 0 ? l10n::durationInWords(std::chrono::minutes(minutes))
                                          : l10n::texts().home_minutesShort(int(minutes));
}

QString storageText(std::int64_t gigabytes) {
  if (gigabytes < 0) return l10n::texts().plan_unlimited();
  // Only full multiples change the unit: 2048 gives "2 TB", 1536 stays "1536 GB". Zero is tested
  // apart, or it would read "0 TB".
  const bool whole = gigabytes > 0 && gigabytes % 1024 == 0;
  return whole ? QString::number(gigabytes / 1024) + u" TB"_s
               : QString::number(gigabytes) + u" GB"_s;
}

struct Figure {
  QLatin1StringView key;
  const char* icon;
  Message label;
  QString (*write)(std::int64_t limit);
};
const Figure figures[] = {
    {"tenant.hosts.max"_L1, "user-gear", &Texts::plan_licensedHosts, countText},
    {"meeting.participants.max"_L1, "users", &Texts::meeting_participantsSection, countText},
    {"tenant.meetings.concurrent.max"_L1, "video-camera", &Texts::plan_concurrentMeetings,
     countText},
    {"recording.storage.gb"_L1, "cloud", &Texts::plan_cloudStorage, storageText},
};

const struct {
  QLatin1StringView key;
  const char* icon;
  // The title contains the written amount, so it points to a text with one argument, unlike the
  // plain Message below it.
  QString (Texts::*title)(const QString& amount) const;
  Message text;
  QString (*write)(std::int64_t limit);
} reasons[] = {
    {"meeting.participants.max"_L1, "users", &Texts::plan_whyParticipantsTitle,
     &Texts::plan_whyParticipants, countText},
    {"meeting.duration.minutes.max"_L1, "clock", &Texts::plan_whyDurationTitle,
     &Texts::plan_whyDuration, lengthText},
    {"tenant.meetings.concurrent.max"_L1, "video-camera", &Texts::plan_whyConcurrentTitle,
     &Texts::plan_whyConcurrent, countText},
    {"recording.storage.gb"_L1, "cloud", &Texts::plan_whyStorageTitle, &Texts::plan_whyStorage,
     storageText},
};

// A negative limit means none, so the numbers can't simply be compared. From 100, both 300 and -1
// are more, and 100 is not; from -1 nothing is more. Where the present plan lacks the limit, any
// value counts as more.
bool isMore(std::int64_t limit, const std::optional<std::int64_t>& present) {
  return !present || (*present >= 0 && (limit < 0 || limit > *present));
}

// --- The comparison ---

// A row without a way to write a limit is a feature.
struct Compared {
  Message category;
  QLatin1StringView key;
  Message label;
  QString (*write)(std::int64_t limit) = nullptr;
};
const Compared comparedRows[] = {
    {&Texts::plan_catMeetingCapacity, "meeting.participants.max"_L1,
     &Texts::meeting_participantsSection, countText},
    {&Texts::plan_catMeetingCapacity, "meeting.duration.minutes.max"_L1, &Texts::meeting_duration,
     lengthText},
    {&Texts::plan_catMeetingCapacity, "tenant.meetings.concurrent.max"_L1,
     &Texts::plan_concurrentMeetings, countText},
    {&Texts::plan_catMeetingCapacity, "tenant.hosts.max"_L1, &Texts::plan_licensedHosts, countText},
    {&Texts::plan_catRecordingAi, "recording.storage.gb"_L1, &Texts::plan_cloudStorage,
     storageText},
    {&Texts::plan_catRecordingAi, "feature.cloud_recording"_L1, &Texts::room_recordingToCloud},
    {&Texts::plan_catRecordingAi, "feature.local_recording"_L1, &Texts::room_recordingToDevice},
    {&Texts::plan_catCollaboration, "feature.whiteboard"_L1, &Texts::room_whiteboardBanner},
    {&Texts::plan_catCollaboration, "feature.virtual_background"_L1, &Texts::settings_backgrounds},
    {&Texts::plan_catCollaboration, "feature.waiting_room"_L1, &Texts::meeting_waitingRoom},
    {&Texts::plan_catCollaboration, "feature.dial_in"_L1, &Texts::meeting_dialIn},
};

// Gives false both for a limit the plan lacks and for a feature it does not grant, and
// planComparison() counts on that to drop rows. A limit of 0 is still written out as text.
QVariant cellOf(const data::Plan& plan, const Compared& row) {
  if (row.write) {
    const auto limit = plan.limit(row.key);
    return limit ? QVariant(row.write(*limit)) : QVariant(false);
  }
  const auto grant = plan.grant(row.key);
  return grant == FeatureGrant::limited ? QVariant(l10n::texts().plan_limited())
                                        : QVariant(grant == FeatureGrant::allowed);
}

const struct {
  QLatin1StringView code;
  Message text;
} refusals[] = {
    {"seats_below_hosts"_L1, &Texts::purchase_refusedSeatsBelowHosts},
    {"seats_above_tier"_L1, &Texts::purchase_refusedSeatsAboveTier},
    {"amount_above_gateway_limit"_L1, &Texts::purchase_refusedAboveLimit},
    {"downgrade_not_online"_L1, &Texts::purchase_refusedDowngrade},
    {"amount_below_gateway_minimum"_L1, &Texts::purchase_refusedBelowMinimum},
    {"package_not_purchasable"_L1, &Texts::purchase_refusedNotPurchasable},
    {"too_many_open_orders"_L1, &Texts::purchase_refusedTooManyOpen},
    {"payment_already_made"_L1, &Texts::purchase_refusedAlreadyPaid},
    {"payments_unavailable"_L1, &Texts::purchase_refusedUnavailable},
    {"gateway_unavailable"_L1, &Texts::purchase_refusedGateway},
    {"billing_profile_required"_L1, &Texts::purchase_refusedProfile},
    {"invalid_billing_profile"_L1, &Texts::purchase_refusedProfile},
    {"seats_not_fewer"_L1, &Texts::manage_refusedNotFewer},
    {"no_paid_period"_L1, &Texts::manage_refusedNoPaidPeriod},
    {"nothing_scheduled"_L1, &Texts::manage_refusedNothingScheduled},
};

}  // namespace

QString moneyText(std::int64_t cents, const QString& currency) {
  // Negated as an unsigned number, because the smallest 64-bit value has no positive counterpart
  // in the signed type.
  const auto size = cents < 0 ? -static_cast<std::uint64_t>(cents) : std::uint64_t(cents);
  QString digits = QString::number(size / 100);
  // Commas go in from the right, which leaves the positions further left unmoved: 1234567 becomes
  // "1234,567" and then "1,234,567". Stopping at 0 keeps "100" from getting a comma in front.
  for (auto at = digits.size() - 3; at > 0; at -= 3) digits.insert(at, u',');
  // Whole amounts show no fraction. The padding keeps the place of small ones: 120005 cents give
  // "1,200.05", not "1,200.5".
  if (size % 100 != 0) digits += u'.' + QString::number(size % 100).rightJustified(2, u'0');
  return currency + (cents < 0 ? u" -"_s : u" "_s) + digits;
}
QString moneyText(std::int64_t cents, const std::optional<QString>& currency) {
  return moneyText(cents, currency.value_or(u"BDT"_s));
}

QString planNameText(const QList<data::Plan>& catalogue, const QString& code) {
  const auto plan = std::ranges::find(catalogue, code, &data::Plan::code);
  const bool isNamed = plan != catalogue.end() && !plan->name.isEmpty();
  return kit::plainLine(isNamed ? plan->name : code);
}

QString planDayText(const std::optional<kit::Instant>& time) {
  return time ? l10n::dateText(*time, u"d MMMM y"_s) : QString();
}

QString cycleText(data::BillingCycle cycle) {
  const auto texts = l10n::texts();
  return cycle == data::BillingCycle::annual ? texts.purchase_yearly() : texts.plan_monthly();
}

int annualSaving(const data::Plan& plan) {
  // Without a monthly price above zero there is nothing to compare with, and the division below
  // would fail.
  if (plan.priceCents.value_or(0) <= 0 || !plan.priceCentsAnnual) return 0;
  // The year's price as a share of twelve months: 1000 a month and 10000 a year give 10000 /
  // 12000, about 0.833, so 17 percent is saved. A year that costs more than twelve months gives 0,
  // not a negative saving.
  const double share = double(*plan.priceCentsAnnual) / (12.0 * double(*plan.priceCents));
  return std::max(0, int(std::lround(100 * (1 - share))));
}

QVariantList planFigures(const PlanAmounts& limits) {
  QVariantList shownFigures;
  // A limit the plan does not state gets no line, so the list can be shorter than the table.
  for (const auto& figure : figures)
    if (const auto limit = data::valueOf(limits, figure.key))
      shownFigures += QVariantMap{{u"icon"_s, figure.icon},
                                  {u"label"_s, shown(figure.label)},
                                  {u"value"_s, figure.write(*limit)}};
  return shownFigures;
}

QVariantList upgradeReasons(const PlanAmounts& present, const PlanAmounts& better) {
  QVariantList list;
  for (const auto& reason : reasons) {
    const auto limit = data::valueOf(better, reason.key);
    if (limit && isMore(*limit, data::valueOf(present, reason.key)))
      list += QVariantMap{{u"icon"_s, reason.icon},
                          {u"title"_s, (l10n::texts().*reason.title)(reason.write(*limit))},
                          {u"text"_s, shown(reason.text)}};
  }
  return list;
}

QVariantList planComparison(const QList<data::Plan>& plans) {
  QVariantList lines;
  QString group;
  for (const auto& row : comparedRows) {
    // One cell for each plan, in the order of plans. With no plans at all, no false cells out of
    // no cells also counts as equal, so the result is empty.
    QVariantList cells;
    for (const auto& plan : plans) cells += cellOf(plan, row);
    // What no plan has is no difference.
    if (cells.count(false) == cells.size()) continue;
    // group takes this row's category and before gets that of the last row shown. Dropped rows
    // never come here, so the heading moves to the first row of its group that remains. Rows of
    // one category must stand together in comparedRows, or their heading would appear twice.
    const QString before = std::exchange(group, shown(row.category));
    lines += QVariantMap{{u"heading"_s, group == before ? QString() : group},
                         {u"label"_s, shown(row.label)},
                         {u"cells"_s, cells}};
  }
  return lines;
}

// Needs a pointer that holds an exception, since rethrowing is how its type is found out. A
// billing refusal with a code not in the table gets the general text without a log line; other
// exceptions are logged, and people read that same general text.
QString purchaseRefusal(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const data::BillingException& refused) {
    for (const auto& refusal : refusals)
      if (refused.code == refusal.code) return shown(refusal.text);
  } catch (...) {
    kit::logWarning(u"[plans] "_s + kit::currentErrorText());
  }
  return l10n::texts().purchase_refusedGeneric();
}

}  // namespace ui
