// A field of a form without anything to type: one of several values, or yes and no.
//
//   FormChoice repeat_{u"WEEK"_s};
//   FormChoice waitingRoom_{true};
//   send(repeat_.as<QString>(), waitingRoom_.as<bool>());
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <QVariant>

namespace ui {

class FormChoice : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("a model has its fields")
  Q_PROPERTY(QVariant value READ value WRITE setValue NOTIFY valueChanged FINAL)

 public:
  explicit FormChoice(const QVariant& value) : value_(value) {}

  const QVariant& value() const { return value_; }
  template <typename T>
  T as() const {
    return value_.value<T>();
  }
  // It keeps the type it began with, whatever numbers a screen counts in.
  void setValue(QVariant value);

 Q_SIGNALS:
  void valueChanged();

 private:
  QVariant value_;
};

}  // namespace ui
