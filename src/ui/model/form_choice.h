// A field of a form without anything to type: one of several values, yes and no, or whatever else a
// control of its own makes, as long as it can be compared.
//
//   FormChoice repeat_{u"WEEK"_s};
//   FormChoice waitingRoom_{true};
//   send(repeat_.as<QString>(), waitingRoom_.as<bool>());
#pragma once

#include <functional>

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
  // One that holds many values: `merge` brings what somebody has changed `before` into what the
  // form begins with `now`.
  template <typename T>
  FormChoice(const T& value, T (*merge)(const T& changed, const T& before, const T& now))
      : FormChoice(QVariant::fromValue(value)) {
    merge_ = [merge](const QVariant& changed, const QVariant& before, const QVariant& now) {
      return QVariant::fromValue(merge(changed.value<T>(), before.value<T>(), now.value<T>()));
    };
  }

  const QVariant& value() const { return value_; }
  template <typename T>
  T as() const {
    return value_.value<T>();
  }
  // By the user. It keeps the type it began with, whatever numbers a screen counts in.
  void choose(QVariant value);
  // By the user, in an earlier form that began with `before`.
  void restore(const QVariant& value, const QVariant& before) {
    choose(merge_ ? merge_(value, before, given_) : value);
  }
  // What the form begins with.
  Q_INVOKABLE void setValue(const QVariant& value);
  const QVariant& given() const { return given_; }
  bool edited() const { return value_ != given_; }
  // Also when it is as before again after it was sent: nobody knows what the service made of that.
  bool touched() const { return edited() || sent_; }
  // What is being sent takes nothing from the user.
  void hold(bool held) {
    held_ = held;
    sent_ = touched();
  }

 Q_SIGNALS:
  void valueChanged();

 private:
  void take(QVariant value);

  std::function<QVariant(const QVariant&, const QVariant&, const QVariant&)> merge_;
  QVariant value_;
  QVariant given_;
  bool held_ = false;
  bool sent_ = false;
};

}  // namespace ui
