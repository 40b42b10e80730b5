// A field of a form without anything to type: one of several values, yes and no, or whatever else a
// control of its own makes, as long as it can be compared.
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
  Q_PROPERTY(QVariant value READ value WRITE choose NOTIFY valueChanged FINAL)

 public:
  explicit FormChoice(const QVariant& value) : value_(value), given_(value) {}

  const QVariant& value() const { return value_; }
  template <typename T>
  T as() const {
    return value_.value<T>();
  }
  // By the user. It keeps the type it began with, whatever numbers a screen counts in.
  void choose(QVariant value);
  // What the form begins with.
  Q_INVOKABLE void setValue(const QVariant& value);
  const QVariant& given() const { return given_; }
  bool edited() const { return value_ != given_; }
  // What is being sent takes nothing from the user.
  void hold(bool held) { held_ = held; }

 Q_SIGNALS:
  void valueChanged();

 private:
  void take(QVariant value);

  QVariant value_;
  QVariant given_;
  bool held_ = false;
};

}  // namespace ui
