#include "ui/pickers/choices.h"

#include <algorithm>

#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// "São Paulo" and "sao paulo" are the same to whoever types.
QString comparable(const QString& text) {
  QString plain;
  for (const QChar c : text.normalized(QString::NormalizationForm_KD))
    if (!c.isMark()) plain += c;
  return plain.toCaseFolded();
}

}  // namespace

Choices::Choices(QObject* parent) : QAbstractListModel(parent) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this, &Choices::refresh);
}

void Choices::setQuery(const QString& query) {
  query_ = query;
  refresh();
}

void Choices::setValue(const QVariant& value) {
  if (value == value_) return;
  value_ = value;
  refresh();
}

void Choices::refresh() {
  beginResetModel();
  rows_ = found(query_.trimmed());
  endResetModel();
  Q_EMIT changed();
}

int Choices::row() const {
  const auto row = std::ranges::find(rows_, value_, &Choice::value);
  return row == rows_.end() ? -1 : static_cast<int>(row - rows_.begin());
}

QVariant Choices::valueAt(int row) const {
  return row >= 0 && row < rows_.size() ? rows_[row].value : QVariant();
}

int Choices::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : static_cast<int>(rows_.size());
}

QVariant Choices::data(const QModelIndex& index, int role) const {
  const auto& choice = rows_[index.row()];
  return role == Qt::DisplayRole ? choice.text : choice.value;
}

QHash<int, QByteArray> Choices::roleNames() const {
  return {{Qt::DisplayRole, "text"}, {Qt::UserRole, "value"}};
}

void SearchedChoices::setOptions(const QVariantList& options) {
  if (options == options_) return;
  options_ = options;
  all_.clear();
  searched_.clear();
  for (const auto& option : options) {
    const auto parts = option.toMap();
    all_ += parts.isEmpty() ? Choice{option.toString(), option}
                            : Choice{parts[u"text"_s].toString(), parts[u"value"_s]};
    searched_ += comparable(all_.last().text);
  }
  refresh();
}

QString SearchedChoices::textOf(const QVariant& value) const {
  const auto choice = std::ranges::find(all_, value, &Choice::value);
  return choice == all_.end() ? QString() : choice->text;
}

QList<Choices::Choice> SearchedChoices::found(const QString& query) const {
  const auto words = comparable(query).split(u' ', Qt::SkipEmptyParts);
  QList<Choice> rows;
  for (qsizetype i = 0; i < all_.size(); ++i) {
    const bool fits =
        std::ranges::all_of(words, [&](const auto& word) { return searched_[i].contains(word); });
    if (fits) rows += all_[i];
  }
  return rows;
}

}  // namespace ui
