// The address book as a list, and what is done with its entries.
#pragma once

#include "data/models/contact.h"
#include "ui/model/list_page_model.h"

namespace ui {

class ContactsModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString countText READ countText NOTIFY changed FINAL)

 public:
  ContactsModel();

  QAbstractListModel* rows() override { return &contacts_; }
  QString countText() const;

  Q_INVOKABLE void remove(qint64 contactId);

 protected:
  void start() override;
  void formAnswered() override {}  // the contacts' holder knows already

 private:
  kit::Task<> askAndRemove(data::ContactModel contact);

  KeyedListModel<data::ContactModel> contacts_;
};

}  // namespace ui
