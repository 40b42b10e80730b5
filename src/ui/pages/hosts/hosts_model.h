// The list of hosts: a page of it, what it is narrowed to, and what is done with each.
#pragma once

#include "providers/hosts/hosts.h"
#include "ui/model/list_page_model.h"
#include "ui/pickers/date_range.h"

namespace ui {

class HostsModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariantList counts READ counts NOTIFY changed FINAL)  // {label, value}
  Q_PROPERTY(QString status READ status WRITE setStatus NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList statuses READ statuses NOTIFY changed FINAL)  // {value, text}
  Q_PROPERTY(ui::DateRange range READ range NOTIFY changed FINAL)
  Q_PROPERTY(QString rangeText READ rangeText NOTIFY changed FINAL)
  Q_PROPERTY(bool filtered READ narrowed NOTIFY changed FINAL)
  Q_PROPERTY(int page READ page WRITE setPage NOTIFY changed FINAL)
  Q_PROPERTY(int pageSize READ pageSize WRITE setPageSize NOTIFY changed FINAL)
  Q_PROPERTY(int total READ total NOTIFY changed FINAL)

 public:
  HostsModel();

  QAbstractListModel* rows() override { return &hosts_; }
  void reload() override;

  QVariantList counts() const;
  const QString& status() const { return query_.status; }
  void setStatus(const QString& status);
  static QVariantList statuses();
  DateRange range() const;
  QString rangeText() const;
  Q_INVOKABLE void setRange(const ui::DateRange& range);
  Q_INVOKABLE void find(const QString& email);
  Q_INVOKABLE void clearFilters();

  int page() const { return int(query_.page); }
  void setPage(int page);
  int pageSize() const { return int(query_.size); }
  void setPageSize(int size);
  int total() const { return total_; }

  Q_INVOKABLE void remove(const QString& key);
  Q_INVOKABLE void resend(const QString& key);
  Q_INVOKABLE void revoke(const QString& key);

 protected:
  void start() override;
  bool narrowed() const override;

 private:
  // Something that is done once and then told; the list is read again.
  using Call = kit::Task<> (*)(const kit::Container& container, providers::Host host);
  struct Deed {
    QString title, body, confirm;  // no question without a title
    Call call;
    QString (l10n::AppLocalizations::*done)(const QString& email) const;
  };
  kit::Task<> run(providers::Host host, Deed deed);
  void ask(data::HostQuery query);
  const providers::Host* at(const QString& key) const;

  KeyedListModel<providers::Host> hosts_;
  data::HostQuery query_;
  int total_ = 0;
  int graceDays_ = 30;
  bool busy_ = false;
};

}  // namespace ui
