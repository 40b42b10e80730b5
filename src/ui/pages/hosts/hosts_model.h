// The list of hosts: a page of it, what it is narrowed to, and what is done with each.
#pragma once

#include "providers/hosts/hosts.h"
#include "ui/forms/acting_list_model.h"
#include "ui/pickers/date_range.h"

namespace ui {

class HostsModel : public ActingListModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariantList counts READ counts NOTIFY changed FINAL)  // {label, value}
  Q_PROPERTY(QString status READ status WRITE setStatus NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList statuses READ statuses NOTIFY changed FINAL)  // {value, text}
  Q_PROPERTY(ui::DateRange range READ range NOTIFY changed FINAL)
  Q_PROPERTY(bool filtered READ narrowed NOTIFY changed FINAL)

 public:
  HostsModel();

  QAbstractListModel* rows() override { return &hosts_; }
  void reload() override;

  QVariantList counts() const;
  const QString& status() const { return query_.status; }
  void setStatus(const QString& status);
  static QVariantList statuses();
  DateRange range() const;
  Q_INVOKABLE void setRange(const ui::DateRange& range);
  Q_INVOKABLE void find(const QString& email);
  Q_INVOKABLE void clearFilters();

  Q_INVOKABLE void remove(const QString& key);
  Q_INVOKABLE void resend(const QString& key);
  Q_INVOKABLE void revoke(const QString& key);

 protected:
  void start() override;
  void ask() override;
  bool narrowed() const override;

 private:
  const providers::Host* at(const QString& key) const;

  KeyedListModel<providers::Host> hosts_;
  data::HostQuery query_;
  int graceDays_ = 30;
};

}  // namespace ui
