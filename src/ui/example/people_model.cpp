#include "people_model.h"

namespace ui {

const kit::AsyncProvider<QList<Person>> peopleProvider{
    "people", [](kit::Ref) -> kit::Task<QList<Person>> { co_return {}; }};

PeopleModel::PeopleModel()
    : people_([](const Person& person) { return QVariant(person.id); },
              {{"name", [](const Person& person) { return QVariant(person.name); }},
               {"email", [](const Person& person) { return QVariant(person.email); }}}) {}

void PeopleModel::start() {
  follow(peopleProvider, [this](const auto& people) {
    // What is there stays readable while it is loaded anew, and when that fails.
    loading_ = people.isLoading() && !people.hasData();
    failed_ = people.hasError() && !people.isLoading() && !people.hasData();
    people_.setRows(people.data().value_or(QList<Person>()));
    Q_EMIT changed();
  });
}

void PeopleModel::loadAgain() { container().invalidate(peopleProvider); }

}  // namespace ui
