// The tables of the administration. Each is a table of columns over what the service sends, and
// what can be done with a row.
#pragma once

#include "providers/admin/admin.h"
#include "ui/forms/acting_list_model.h"

namespace ui {

class AdminListModel : public ActingListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every table has its own model")
  // The service searches, not this table: it does so when the text is entered.
  Q_PROPERTY(bool searchesService MEMBER searchesService_ FINAL)

 public:
  QAbstractListModel* rows() override { return &rows_; }
  Q_INVOKABLE void find(const QString& text);

 protected:
  using Rows = KeyedListModel<kit::Json>;

  // Texts and numbers among the columns are what a search looks through.
  AdminListModel(providers::AdminList list, const QList<Rows::Column>& columns);
  void start() override { ask(); }
  // The service gives all rows at once; the pages are made here.
  void ask() override;
  bool narrowed() const override;
  std::shared_ptr<data::AdminRepository> admin() const;

 private:
  bool fits(const kit::Json& row) const;

  QList<Rows::Column> columns_;
  Rows rows_;
  providers::AdminQuery query_;
  bool searchesService_ = false;
};

class AdminUsersModel : public AdminListModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  AdminUsersModel();
  Q_INVOKABLE void setActive(qint64 user, bool active);
  Q_INVOKABLE void setAdmin(qint64 user, bool isAdmin);

 private:
  // Who could lock himself out.
  bool isOneself(const kit::Json& user) const;
};

class AdminInvitationsModel : public AdminListModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  AdminInvitationsModel();
  Q_INVOKABLE void reinvite(qint64 invitation);
  Q_INVOKABLE void revoke(qint64 invitation, const QString& email);
};

class AdminSsoClientsModel : public AdminListModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  AdminSsoClientsModel();
  Q_INVOKABLE void remove(qint64 client, const QString& name);
};

class AdminAuditModel : public AdminListModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  AdminAuditModel();
};

}  // namespace ui
