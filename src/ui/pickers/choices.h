// What can be chosen from a list that is searched by typing.
#pragma once

#include <QAbstractListModel>
#include <QQmlEngine>

namespace ui {

// The rows that fit what was typed. Who derives from it says which those are.
class Choices : public QAbstractListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("SearchedChoices and ClockChoices are some")
  Q_PROPERTY(QString query READ query WRITE setQuery NOTIFY changed FINAL)
  // What is chosen now, and how it is written in the closed box.
  Q_PROPERTY(QVariant value READ value WRITE setValue NOTIFY changed FINAL)
  Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
  Q_PROPERTY(int row READ row NOTIFY changed FINAL)  // of the value, -1 while it is not in the list
 public:
  struct Choice {
    QString text;
    QVariant value;
    friend bool operator==(const Choice&, const Choice&) = default;
  };

  explicit Choices(QObject* parent = nullptr);

  const QString& query() const { return query_; }
  void setQuery(const QString& query);

  const QVariant& value() const { return value_; }
  void setValue(const QVariant& value);
  QString text() const { return textOf(value_); }
  int row() const;
  Q_INVOKABLE QVariant valueAt(int row) const;

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 Q_SIGNALS:
  void changed();

 protected:
  virtual QList<Choice> found(const QString& query) const = 0;
  virtual QString textOf(const QVariant& value) const = 0;
  void refresh();

 private:
  QString query_;
  QVariant value_;
  QList<Choice> rows_;
};

// A fixed list: plain texts, or objects with `text` and `value`. Every word that is typed must
// occur in a row, whatever its case and accents.
class SearchedChoices : public Choices {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariantList options READ options WRITE setOptions NOTIFY changed FINAL)
 public:
  using Choices::Choices;

  const QVariantList& options() const { return options_; }
  void setOptions(const QVariantList& options);

 protected:
  QString textOf(const QVariant& value) const override;
  QList<Choice> found(const QString& query) const override;

 private:
  QVariantList options_;
  QList<Choice> all_;
  QStringList searched_;  // the same texts, as they are compared
};

}  // namespace ui
