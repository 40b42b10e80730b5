#include "ui/model/form_model.h"

#include <QMetaProperty>

#include "core/errors/error_texts.h"
#include "providers/account/auth_notifier.h"
#include "ui/model/form_choice.h"

namespace ui {
namespace {

const kit::Cell<QHash<QString, FormDraft>> draftsProvider{"formDrafts", {}, kit::Keep::always};

}  // namespace

FormModel::FormModel() { connect(this, &FormModel::edited, this, &FormModel::takeNote); }

FormModel::~FormModel() {
  if (draftName_.isEmpty() || container().read(providers::accountIdProvider) != account_) return;
  // Whoever is still here has left it himself.
  auto drafts = container().read(draftsProvider);
  if (drafts.remove(draftName_)) container().set(draftsProvider, drafts);
}

QString FormModel::error() const {
  return error_ ? core::apiErrorText(l10n::texts(), error_) : refusals_.join(u'\n');
}

template <typename Field>
QList<Field*> FormModel::fields() const {
  QList<Field*> found;
  for (int i = 0; i < metaObject()->propertyCount(); ++i) {
    const auto property = metaObject()->property(i);
    if (property.metaType() == QMetaType::fromType<Field*>())
      found += property.read(this).template value<Field*>();
  }
  return found + findChildren<Field*>(Qt::FindDirectChildrenOnly);
}

void FormModel::componentComplete() {
  for (auto* field : fields<FormField>())
    connect(field, &FormField::textChanged, this, &FormModel::edited);
  for (auto* choice : fields<FormChoice>())
    connect(choice, &FormChoice::valueChanged, this, &FormModel::edited);
  PageModel::componentComplete();
}

bool FormModel::unsaved() const {
  return std::ranges::any_of(fields<FormField>(), &FormField::edited) ||
         std::ranges::any_of(fields<FormChoice>(), &FormChoice::edited);
}

// --- What would be lost ---

void FormModel::takeNote() {
  reported_.setThere(unsaved());
  if (draftName_.isEmpty()) return;
  auto drafts = container().read(draftsProvider);
  if (reported_.isThere())
    drafts[draftName_] = draft();
  else
    drafts.remove(draftName_);
  container().set(draftsProvider, drafts);
}

void FormModel::keepDraft(const QString& about) {
  account_ = container().read(providers::accountIdProvider);
  const QString name =
      QStringList{account_, QString::fromLatin1(metaObject()->className()), about}.join(u'/');
  const auto drafts = container().read(draftsProvider);
  if (const auto draft = drafts.constFind(name); draft != drafts.constEnd()) restore(*draft);
  draftName_ = name;
}

FormDraft FormModel::draft() const {
  FormDraft draft;
  for (const auto* field : fields<FormField>())
    draft.texts += field->edited() ? field->text() : QVariant();
  for (const auto* choice : fields<FormChoice>()) {
    draft.choices += choice->edited() ? choice->value() : QVariant();
    draft.given += choice->given();
  }
  return draft;
}

void FormModel::restore(const FormDraft& draft) {
  const auto fill = [](const auto& fields, const QVariantList& values, auto take) {
    for (qsizetype i = 0; i < std::min(fields.size(), values.size()); ++i)
      if (values[i].isValid()) take(*fields[i], i);
  };
  fill(fields<FormField>(), draft.texts,
       [&](auto& field, auto i) { field.type(draft.texts[i].toString()); });
  fill(fields<FormChoice>(), draft.choices,
       [&](auto& choice, auto i) { choice.restore(draft.choices[i], draft.given[i]); });
}

// --- Sending ---

bool FormModel::begin(std::initializer_list<Part> parts) {
  if (busy_ || done_) return false;
  QList<FormField*> fields;
  for (const auto& part : parts) fields += part.field;
  if (!checkAll(fields)) return false;
  parts_ = parts;
  setBusy(true);
  error_ = nullptr;
  refusals_.clear();
  Q_EMIT edited();
  Q_EMIT changed();
  return true;
}

// What somebody changed meanwhile would look as if it were sent, too.
void FormModel::setBusy(bool busy) {
  busy_ = busy;
  for (auto* field : fields<FormField>()) field->hold(busy);
  for (auto* choice : fields<FormChoice>()) choice->hold(busy);
}

void FormModel::end(const std::exception_ptr& error) {
  setBusy(false);
  done_ = !error;
  if (error) {
    refuse(error);
  } else {
    // What is changed from here on is not sent yet.
    for (auto* field : fields<FormField>()) field->setText(field->text());
    for (auto* choice : fields<FormChoice>()) choice->setValue(choice->value());
  }
  Q_EMIT edited();
  Q_EMIT changed();
  if (done_) Q_EMIT finished();
}

void FormModel::refuse(const std::exception_ptr& error) {
  auto refusals = core::fieldErrors(error);
  if (refusals.isEmpty()) error_ = error;
  FormField* first = nullptr;
  for (const auto& part : parts_) {
    const QString refusal = refusals.take(QString::fromLatin1(part.name));
    if (refusal.isEmpty()) continue;
    part.field->refuse(refusal);
    if (!first) first = part.field;
  }
  refusals_ = refusals.values();
  if (first) Q_EMIT first->focusWanted();
}

}  // namespace ui
