// What the example page shows: people, by name.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "kit/state/async_provider.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

struct Person {
  QString id;
  QString name;
  QString email;

  friend bool operator==(const Person&, const Person&) = default;
};

// Data have their place in src/providers, and come from the service.
extern const kit::AsyncProvider<QList<Person>> peopleProvider;

class PeopleModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QAbstractListModel* people READ people CONSTANT FINAL)
  // Nothing has come yet.
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)

 public:
  PeopleModel();

  QAbstractListModel* people() { return &people_; }
  bool loading() const { return loading_; }
  bool failed() const { return failed_; }

  Q_INVOKABLE void loadAgain();

 protected:
  void start() override;

 private:
  KeyedListModel<Person> people_;
  bool loading_ = true;
  bool failed_ = false;
};

}  // namespace ui
