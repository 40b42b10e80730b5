// What the generated QML singleton `Texts` has besides its texts.
#pragma once

#include <memory>
#include <QJSValue>
#include <QObject>
#include <QQmlEngine>

#include "l10n/localization.h"

namespace ui {

class TextsBase : public QObject {
  Q_OBJECT
  QML_ANONYMOUS
  Q_PROPERTY(QString language READ language NOTIFY changed FINAL)
  Q_PROPERTY(bool rightToLeft READ rightToLeft NOTIFY changed FINAL)
 public:
  explicit TextsBase(QObject* templates);

  QString language() const;
  bool rightToLeft() const;

 Q_SIGNALS:
  void changed();

 protected:
  // A template as a function value. Reading it is what ties a binding to the language.
  QJSValue function(const QString& name) const;

 private:
  std::unique_ptr<QObject> templates_;
};

}  // namespace ui
