// What the contact picker knows: the address book, and who is ticked.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/contact.h"
#include "ui/invite/invitee.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

struct ContactToPick {
  Invitee who;
  std::optional<data::ContactModel> contact;  // none: only typed here
  bool ticked = false;

  QString key() const;
  friend bool operator==(const ContactToPick&, const ContactToPick&) = default;
};

class ContactPickerModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Who is ticked at first.
  Q_PROPERTY(QStringList addresses MEMBER addresses_ NOTIFY changed FINAL)
  // Whether others are ticked now.
  Q_PROPERTY(bool unsaved READ unsaved NOTIFY changed FINAL)
  Q_PROPERTY(int count READ count NOTIFY changed FINAL)
  Q_PROPERTY(QAbstractListModel* rows READ rows CONSTANT FINAL)

 public:
  explicit ContactPickerModel(QObject* parent = nullptr);

  bool unsaved() const { return selected_ != given(); }
  int count() const { return static_cast<int>(selected_.size()); }
  QAbstractListModel* rows() { return &rows_; }
  const QList<Invitee>& selected() const { return selected_; }

  Q_INVOKABLE void toggle(int row);
  // Ticks a typed address and remembers it in the address book. False, with a notice, for what is
  // none.
  Q_INVOKABLE bool addAddress(const QString& text);
  // The answer of the dialog.
  Q_INVOKABLE QVariant answer() const;

 protected:
  void start() override;

 private:
  QList<Invitee> given() const;
  QSet<Invitee> addressBook() const;
  void fill();

  QStringList addresses_;
  QList<data::ContactModel> contacts_;
  QList<Invitee> selected_;
  KeyedListModel<ContactToPick> rows_;
};

}  // namespace ui
