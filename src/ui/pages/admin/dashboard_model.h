// How much the service is used: figures, the activity over time, storage and the service's health.
// What the service does not tell is a dash.
#pragma once

#include "ui/model/list_page_model.h"

namespace ui {

// What happened within one step of the range.
struct ActivityStep {
  QString date;
  std::int64_t created = 0;
  std::int64_t ran = 0;
  std::int64_t highest = 1;  // of all steps, for the height of the bars
  friend bool operator==(const ActivityStep&, const ActivityStep&) = default;
};

// Its rows are the steps; roles: date, created and ran, and how high their bars are, from 0 to 1.
class AdminDashboardModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString range READ range WRITE setRange NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList figures READ figures NOTIFY changed FINAL)  // {label, value}
  Q_PROPERTY(QVariantList storage READ storage NOTIFY changed FINAL)  // {label, value, share}
  Q_PROPERTY(QString storageTotal READ storageTotal NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList health READ health NOTIFY changed FINAL)  // {label, value}
  Q_PROPERTY(QString healthText READ healthText NOTIFY changed FINAL)
  Q_PROPERTY(bool healthy READ isHealthy NOTIFY changed FINAL)

 public:
  AdminDashboardModel();

  QAbstractListModel* rows() override { return &steps_; }
  void reload() override;

  const QString& range() const { return range_; }
  void setRange(const QString& range);
  QVariantList figures() const;
  QVariantList storage() const;
  QString storageTotal() const;
  QVariantList health() const;
  QString healthText() const;
  bool isHealthy() const;

 protected:
  void start() override;

 private:
  QString range_ = QStringLiteral("daily");
  KeyedListModel<ActivityStep> steps_;
  kit::Json analytics_;
  kit::Json storage_;
  kit::Json health_;
};

}  // namespace ui
