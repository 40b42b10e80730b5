// Who the invoices go to.
#pragma once

#include "data/models/billing.h"
#include "ui/model/form_model.h"

namespace ui {

class CompanyInfoModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  // {field, label}, in their order
  Q_PROPERTY(QVariantList fields READ fields NOTIFY changed FINAL)

 public:
  CompanyInfoModel();

  QVariantList fields();
  Q_INVOKABLE void save();

 protected:
  void start() override;

 private:
  struct Entry {
    QString data::BillingProfile::*member;
    Message label;
    qsizetype longest;
    FormField field;
  };
  kit::Task<> load();
  bool check();

  std::vector<std::unique_ptr<Entry>> entries_;
};

}  // namespace ui
