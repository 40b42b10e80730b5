#include "dashboard_model.h"

#include <QLocale>

#include "l10n/dates.h"
#include "providers/admin/admin.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using kit::Json;

const QString unknown = u"–"_s;

QString numberText(const Json& figures, const char* member) {
  const auto* value = kit::member(figures, member);
  if (!value || !value->is_number()) return unknown;
  return value->is_number_integer() ? QString::number(value->get<std::int64_t>())
                                    : QString::number(value->get<double>(), 'f', 1);
}

QString sizeText(std::optional<std::int64_t> bytes) {
  return bytes ? QLocale::c().formattedDataSize(*bytes, 1, QLocale::DataSizeTraditionalFormat)
               : unknown;
}

QString plainText(const Json& figures, const char* member) {
  const QString text = kit::textMember(figures, member).value_or(QString());
  return text.isEmpty() ? unknown : text;
}

std::int64_t countOf(const Json& step, const char* member) {
  return std::max<std::int64_t>(0, kit::integerMember(step, member).value_or(0));
}

QString stepDate(const ActivityStep& step) {
  const QDate day = QDate::fromString(step.date.left(10), Qt::ISODate);
  return day.isValid() ? l10n::dateText(day, u"MMMd"_s) : step.date;
}

QList<ActivityStep> stepsOf(const Json& analytics) {
  QList<ActivityStep> steps;
  const auto* points = kit::member(analytics, "points");
  if (!points || !points->is_array()) return steps;
  std::int64_t highest = 1;
  for (const auto& point : *points) {
    const ActivityStep step{kit::textMember(point, "date").value_or(QString()),
                            countOf(point, "created"), countOf(point, "ran")};
    highest = std::max({highest, step.created, step.ran});
    steps += step;
  }
  for (auto& step : steps) step.highest = highest;
  return steps;
}

QVariantMap line(const QString& label, const QString& value) {
  return {{u"label"_s, label}, {u"value"_s, value}};
}

}  // namespace

AdminDashboardModel::AdminDashboardModel()
    : steps_(
          &ActivityStep::date,
          {{"date", stepDate},
           {"created", &ActivityStep::created},
           {"ran", &ActivityStep::ran},
           {"createdHeight",
            [](const ActivityStep& step) { return double(step.created) / double(step.highest); }},
           {"ranHeight",
            [](const ActivityStep& step) { return double(step.ran) / double(step.highest); }}}) {}

void AdminDashboardModel::start() {
  const auto keepIn = [this](Json& place) {
    return [this, &place](const kit::AsyncValue<Json>& value) {
      if (value.hasData()) place = *value.data();
      Q_EMIT changed();
    };
  };
  follow(providers::storageStatsProvider, keepIn(storage_));
  follow(providers::serviceHealthProvider, keepIn(health_));
  setRange(range_);
}

void AdminDashboardModel::setRange(const QString& range) {
  range_ = range;
  showList<Json>(providers::analyticsProvider(range), [this](const Json& analytics) {
    analytics_ = analytics;
    steps_.setRows(stepsOf(analytics));
  });
  Q_EMIT changed();
}

void AdminDashboardModel::reload() {
  container().invalidate(providers::storageStatsProvider);
  container().invalidate(providers::serviceHealthProvider);
  ListPageModel::reload();
}

QVariantList AdminDashboardModel::figures() const {
  const auto texts = l10n::texts();
  const QString ran = numberText(analytics_, "meetingsRan");
  return {line(texts.adminActiveUsers(), numberText(analytics_, "activeUsers")),
          line(texts.adminMeetingsCreated(), numberText(analytics_, "meetingsCreated")),
          line(texts.adminMeetingsRan(),
               ran == unknown ? ran : ran + u' ' + texts.adminSessionsSuffix()),
          line(texts.adminAvgParticipants(), numberText(analytics_, "averageParticipants")),
          line(texts.adminUsersCreating(), numberText(analytics_, "usersCreating")),
          line(texts.adminUsersJoining(), numberText(analytics_, "usersJoining")),
          line(texts.adminStorageUsed(), storageTotal())};
}

QVariantList AdminDashboardModel::storage() const {
  const auto texts = l10n::texts();
  const double total = std::max(1.0, double(kit::integerMember(storage_, "usedBytes").value_or(0)));
  const auto part = [&](const QString& label, const char* member) {
    const auto bytes = kit::integerMember(storage_, member);
    QVariantMap shown = line(label, sizeText(bytes));
    shown[u"share"_s] = std::clamp(double(bytes.value_or(0)) / total, 0.0, 1.0);
    return shown;
  };
  return {part(texts.adminStorageRecordings(), "recordingBytes"),
          part(texts.adminStorageChat(), "chatBytes"),
          part(texts.adminStorageOther(), "otherBytes")};
}

QString AdminDashboardModel::storageTotal() const {
  return sizeText(kit::integerMember(storage_, "usedBytes"));
}

QVariantList AdminDashboardModel::health() const {
  const auto texts = l10n::texts();
  const auto uptime = kit::integerMember(health_, "uptimeSeconds");
  return {line(texts.adminHealthVersion(), plainText(health_, "version")),
          line(texts.adminHealthJava(), plainText(health_, "javaVersion")),
          line(texts.adminHealthUptime(),
               uptime ? l10n::durationInShort(std::chrono::minutes(*uptime / 60)) : unknown)};
}

QString AdminDashboardModel::healthText() const {
  if (health_.is_null()) return unknown;
  return isHealthy() ? l10n::texts().adminHealthUp() : l10n::texts().adminHealthDegraded();
}

bool AdminDashboardModel::isHealthy() const {
  return kit::textMember(health_, "status") == u"UP"_s;
}

}  // namespace ui
