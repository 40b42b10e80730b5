// What has become of a payment: asks the service until it is settled.
#pragma once

#include "data/models/billing.h"
#include "kit/clock.h"
#include "ui/model/form_field.h"
#include "ui/model/page_model.h"

namespace ui {

class PaymentModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString order MEMBER orderRef_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
  // The order's number and amount, once it is known.
  Q_PROPERTY(QString reference READ reference NOTIFY changed FINAL)
  Q_PROPERTY(QString icon READ icon NOTIFY changed FINAL)
  Q_PROPERTY(QString tone READ tone NOTIFY changed FINAL)  // "success", "warning", "danger" or none
  Q_PROPERTY(bool waiting READ waiting NOTIFY changed FINAL)
  Q_PROPERTY(bool repeatable READ repeatable NOTIFY changed FINAL)

 public:
  QString title() const { return shown(look().title); }
  QString text() const;
  QString reference() const;
  QString icon() const { return QString::fromLatin1(look().icon); }
  QString tone() const { return QString::fromLatin1(look().tone); }
  bool waiting() const { return !missing_ && !isSettled(); }
  bool repeatable() const { return look().repeatable; }

  // The same purchase once more.
  Q_INVOKABLE QString linkToRepeat() const;

 protected:
  void start() override;

 private:
  struct Look {
    const char* status;
    Message title, text;
    const char* icon;
    const char* tone;
    bool repeatable = false;
  };
  static const Look looks[], checking, slow, notFound;
  const Look& look() const;
  bool isSettled() const;
  kit::Task<> watch();

  QString orderRef_;
  std::optional<data::PaymentOrderStatus> order_;
  bool missing_ = false;
  bool late_ = false;
  kit::Timer lateness_;
};

}  // namespace ui
