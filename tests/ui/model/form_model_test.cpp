#include "ui/model/form_model.h"

#include <QSignalSpy>

#include "core/errors/api_exception.h"
#include "testing/testing.h"
#include "ui/model/form_choice.h"
#include "ui/widgets/toasts.h"

using namespace ui;
using namespace Qt::StringLiterals;

namespace {

struct Calls {
  QList<kit::Completer<int>> sent;
  QList<int> results;
  static kit::Task<int> answered(kit::Completer<int> answer) { co_return co_await answer; }
};

class PersonModel : public FormModel {
 public:
  explicit PersonModel(Calls& calls) : calls_(calls) {}
  void save() {
    submit(
        {{&name, "name"}, &note}, [this] { return Calls::answered(calls_.sent.emplaceBack()); },
        [&calls = calls_](int result) { calls.results += result; });
  }
  FormField name{required(&l10n::AppLocalizations::contactNameRequired)};
  FormField note{[](const QString&) -> Message { return nullptr; }};

 private:
  Calls& calls_;
};

TEST(FormModel, SendsOnceAndSaysWhatWasRefusedWhereItBelongs) {
  Calls calls;
  kit::Container container;
  PersonModel form(calls);
  form.startWith(container);
  QSignalSpy finished(&form, &FormModel::finished);
  form.save();
  EXPECT_FALSE(form.name.error().isEmpty());
  EXPECT_TRUE(calls.sent.isEmpty());

  const struct {
    kit::Json answer;
    QString atField, atForm;
  } refusals[] = {{{{"message", "Invalid"}, {"errors", {{"name", "taken"}}}}, u"taken"_s, {}},
                  {{{"message", "Invalid"}, {"errors", {{"name", "taken"}, {"plan", "full"}}}},
                   u"taken"_s,
                   u"full"_s},
                  {{{"errors", {{"name", {"too short", "odd"}}}}}, u"too short\nodd"_s, {}},
                  {{{"message", "Not today"}}, {}, u"Not today"_s}};
  for (const auto& [answer, atField, atForm] : refusals) {
    form.name.setText(form.name.text() + u'a');
    form.save();
    EXPECT_EQ(form.error(), QString()) << "the old refusal is no answer to the new text";
    form.save();
    EXPECT_TRUE(form.busy());
    calls.sent.last().fail(core::ApiException::fromAnswer(422, answer));
    EXPECT_EQ(form.name.error(), atField);
    EXPECT_EQ(form.error(), atForm);
  }
  EXPECT_EQ(calls.sent.size(), std::ssize(refusals));

  form.save();
  calls.sent.last().complete(7);
  form.save();
  EXPECT_TRUE(form.done());
  EXPECT_EQ(finished.size(), 1);
  EXPECT_EQ(calls.results, QList{7}) << "a key held down sends nothing twice";
}

TEST(FormModel, TakesNothingWhileItIsBeingSent) {
  Calls calls;
  kit::Container container;
  PersonModel form(calls);
  FormChoice colour(u"red"_s);
  for (QObject* part : std::initializer_list<QObject*>{&form.name, &form.note, &colour})
    part->setParent(&form);
  form.startWith(container);
  form.name.type(u"Ada"_s);
  form.save();
  QSignalSpy shownAgain(&form.name, &FormField::textChanged);
  form.name.type(u"Ada L"_s);
  colour.choose(u"blue"_s);
  EXPECT_EQ(form.name.text(), u"Ada"_s);
  EXPECT_EQ(shownAgain.size(), 1);
  EXPECT_EQ(colour.value(), u"red"_s);

  calls.sent[0].fail(core::ApiException::fromAnswer(422, {{"message", "Not today"}}));
  form.name.type(u"Ada L"_s);
  EXPECT_EQ(form.name.text(), u"Ada L"_s);
}

TEST(FormModel, WhatWasSentCountsAlsoWhenThePageHasGone) {
  Calls calls;
  kit::Container container;
  auto form = std::make_unique<PersonModel>(calls);
  form->startWith(container);
  form->name.setText(u"Ada"_s);
  form->save();
  form.reset();
  calls.sent[0].complete(7);
  EXPECT_EQ(calls.results, QList{7});

  form = std::make_unique<PersonModel>(calls);
  form->startWith(container);
  form->name.setText(u"Ada"_s);
  form->save();
  form.reset();
  calls.sent[1].fail(core::ApiException::fromAnswer(422, {{"message", "Not today"}}));
  EXPECT_EQ(ui::Toasts::instance().message(), u"Not today"_s);

  form = std::make_unique<PersonModel>(calls);
  form->startWith(container);
  form->name.setText(u"Ada"_s);
  form->save();
  form.reset();
  container.endSession();
  calls.sent[2].fail(core::ApiException::fromAnswer(422, {{"message", "No such account"}}));
  EXPECT_EQ(ui::Toasts::instance().message(), u"Not today"_s) << "somebody else is there by then";
}

}  // namespace
