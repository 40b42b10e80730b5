// Adds somebody to the address book, or changes an entry. People with an account are found by name.
#pragma once

#include "data/models/user.h"
#include "ui/model/form_model.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

class ContactFormModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  // Set for an entry that is there already.
  Q_PROPERTY(qint64 contactId READ contactId WRITE setContactId NOTIFY changed FINAL)
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)

  Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed FINAL)
  Q_PROPERTY(QAbstractListModel* found READ found CONSTANT FINAL)
  Q_PROPERTY(bool searching READ searching NOTIFY changed FINAL)
  // What stands in the place of results.
  Q_PROPERTY(QString searchNote READ searchNote NOTIFY changed FINAL)

 public:
  ContactFormModel();

  qint64 contactId() const { return contactId_; }
  void setContactId(qint64 id);
  FormField* name() { return &name_; }
  FormField* email() { return &email_; }

  const QString& search() const { return search_; }
  void setSearch(const QString& text);
  QAbstractListModel* found() { return &found_; }
  bool searching() const { return searching_; }
  QString searchNote() const;

  Q_INVOKABLE void save();
  // Adds somebody who was found.
  Q_INVOKABLE void add(qint64 userId);
  // An empty form for the next one.
  Q_INVOKABLE void clear();

 protected:
  void start() override;

 private:
  kit::Task<> lookFor(QString text);

  qint64 contactId_ = 0;
  FormField name_;
  FormField email_;

  QString search_;
  KeyedListModel<data::UserResponse> found_;
  kit::Generation searches_;
  std::optional<kit::Debounce> pause_;
  bool searching_ = false;
  bool searched_ = false;
  QString searchFailure_;
};

}  // namespace ui
