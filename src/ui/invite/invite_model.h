// The people that a form invites, with the box they are found and typed in. It belongs to the
// form's model, so it survives every rearrangement of the page.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/contact.h"
#include "ui/invite/invitee.h"
#include "ui/model/form_field.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

// What the box offers: the typed address, then the contacts that fit. Made anew with every letter.
class InviteOffers : public QAbstractListModel {
  Q_OBJECT
 public:
  struct Offer {
    Invitee who;
    std::optional<data::ContactModel> contact;  // none: the address as it was typed
  };

  const QList<Offer>& offers() const { return offers_; }
  void setOffers(const QList<Offer>& offers);

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 private:
  QList<Offer> offers_;
};

class InviteModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString text READ text WRITE setText NOTIFY changed FINAL)
  // What the offers fit: the text as one sees it, with a word that is still put together.
  Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  Q_PROPERTY(bool hasOffers READ hasOffers NOTIFY changed FINAL)
  Q_PROPERTY(QAbstractListModel* offers READ offers CONSTANT FINAL)
  Q_PROPERTY(QAbstractListModel* people READ people CONSTANT FINAL)

 public:
  explicit InviteModel(QObject* parent = nullptr);

  const QList<Invitee>& invitees() const { return people_.rows(); }
  void setInvitees(const QList<Invitee>& invitees);

  const QString& text() const { return text_; }
  // Addresses with a comma or semicolon behind them go over to the people.
  void setText(const QString& text);
  const QString& search() const { return search_; }
  void setSearch(const QString& text);
  QString error() const { return shown(error_); }
  bool hasOffers() const { return !offers_.offers().isEmpty(); }
  QAbstractListModel* offers() { return &offers_; }
  QAbstractListModel* people() { return &people_; }

  // Takes who is meant by the text.
  Q_INVOKABLE void submit();
  // Only a whole address, and nobody whom the text finds.
  Q_INVOKABLE void takeAddress();
  Q_INVOKABLE void take(int offer);
  Q_INVOKABLE void remove(const QString& email);

 Q_SIGNALS:
  void inviteesChanged();

 protected:
  void start() override;

 private:
  bool isInvited(const QString& email) const;
  void add(const Invitee& invitee);
  // What stays in the text when the finished addresses are gone.
  QString takeFinished(const QString& text);
  void clearText();
  void findOffers();

  QString text_;
  QString search_;
  Message error_ = nullptr;
  QList<data::ContactModel> contacts_;
  InviteOffers offers_;
  KeyedListModel<Invitee> people_;
};

}  // namespace ui
