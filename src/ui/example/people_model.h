// What the example page shows: people, by name, and a form for one more.
#pragma once

#include "kit/state/async_provider.h"
#include "ui/model/form_model.h"
#include "ui/model/list_page_model.h"

namespace ui {

struct Person {
  QString id;
  QString name;
  QString email;

  friend bool operator==(const Person&, const Person&) = default;
};

// Data and calls have their place in src/providers and src/data.
extern const kit::AsyncProvider<QList<Person>> peopleProvider;
extern const kit::Provider<std::function<kit::Task<>(Person)>> addPersonProvider;

class PeopleModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT

 public:
  QAbstractListModel* rows() override { return &people_; }

 protected:
  void start() override;

 private:
  KeyedListModel<Person> people_{&Person::id, {{"name", &Person::name}, {"email", &Person::email}}};
};

class PersonFormModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* name READ name CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* email READ email CONSTANT FINAL)

 public:
  PersonFormModel();

  FormField* name() { return &name_; }
  FormField* email() { return &email_; }

  Q_INVOKABLE void save();

 private:
  FormField name_;
  FormField email_;
};

}  // namespace ui
