// Settings that are texts, as the service has them: shown as fields and saved together. Passwords
// and the like are never shown, and stay as they are while nothing is entered.
#pragma once

#include <QMap>

#include "data/repositories/admin_repository.h"
#include "kit/state/async_value.h"
#include "ui/forms/acting_list_model.h"
#include "ui/widgets/unsaved.h"

namespace ui {

class AdminTextsModel : public ActingListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every kind of settings has its own model")
  // Something is entered that is not saved.
  Q_PROPERTY(bool edited READ edited NOTIFY changed FINAL)

 public:
  // Roles: heading (of the first field of a group), label, note, text, secret.
  QAbstractListModel* rows() override { return &fields_; }
  bool edited() const { return !edits_.isEmpty(); }
  Q_INVOKABLE void edit(int field, const QString& text);
  Q_INVOKABLE void save();

 protected:
  struct Field {
    QString group;  // of the service, as is the name
    QString name;
    QString text = {};
    QString heading = {};
    Message label = nullptr;  // without one, the name says it
    Message note = nullptr;
    bool secret = false;
    friend bool operator==(const Field&, const Field&) = default;
  };
  using Values = data::PlatformMap;

  AdminTextsModel();
  void start() override { ask(); }
  void showTexts(const kit::Readable<kit::AsyncValue<Values>>& provider);
  virtual QList<Field> fieldsFor(const Values& values) const = 0;
  virtual kit::Task<Values> send(const Values& values, const Values& edits) = 0;
  virtual Message saved() const = 0;

 private:
  kit::Task<> sendEdits();
  void fill();

  KeyedListModel<Field> fields_;
  Values loaded_;
  Values values_;
  QMap<std::pair<QString, QString>, QString> edits_;
  Unsaved unsaved_;
};

class SystemSettingsModel : public AdminTextsModel {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void ask() override;
  QList<Field> fieldsFor(const Values& values) const override;
  kit::Task<Values> send(const Values& values, const Values& edits) override;
  Message saved() const override;
};

class AppUpdatesModel : public AdminTextsModel {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void ask() override;
  QList<Field> fieldsFor(const Values& values) const override;
  kit::Task<Values> send(const Values& values, const Values& edits) override;
  Message saved() const override;
};

}  // namespace ui
