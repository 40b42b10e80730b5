#include "people_model.h"

namespace ui {

using Texts = l10n::AppLocalizations;

const kit::AsyncProvider<QList<Person>> peopleProvider{
    "people", [](kit::Ref) -> kit::Task<QList<Person>> { co_return {}; }};
const kit::Provider<std::function<kit::Task<>(Person)>> addPersonProvider{
    "addPerson", [](kit::Ref) { return [](const Person&) -> kit::Task<> { co_return; }; }};

void PeopleModel::start() {
  showList(peopleProvider, people_, [this](const Person& person) {
    return finds({person.name, person.email});
  });
}

PersonFormModel::PersonFormModel()
    : name_(required(&Texts::contactNameRequired)),
      email_(required(&Texts::contactEmailRequired)) {}

void PersonFormModel::save() {
  submit(
      {{&name_, "name"}, {&email_, "email"}},
      [this] {
        return container().read(addPersonProvider)({{}, name_.trimmed(), email_.trimmed()});
      },
      [people = &container()] { people->invalidate(peopleProvider); });
}

}  // namespace ui
