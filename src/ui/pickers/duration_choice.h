// A length of time as it is written, and what is allowed of it.
#pragma once

#include <QObject>
#include <QQmlEngine>

namespace ui {

class DurationChoice : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int minutes MEMBER minutes_ NOTIFY changed FINAL)
  Q_PROPERTY(QString words READ words NOTIFY changed FINAL)  // "2 hours"
  Q_PROPERTY(QString brief READ brief NOTIFY changed FINAL)  // "2h"
 public:
  explicit DurationChoice(QObject* parent = nullptr);

  QString words() const;
  QString brief() const;

  // Between five minutes and the longest, which counts when it is shorter than that.
  Q_INVOKABLE static int allowed(int minutes, int longest);

 Q_SIGNALS:
  void changed();

 private:
  int minutes_ = 0;
};

}  // namespace ui
