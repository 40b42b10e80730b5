// A value that fades in and out beside moving pictures: it changes when they do, so that it costs
// no redraw of its own.
#pragma once

#include <QElapsedTimer>
#include <QQmlEngine>

namespace ui {

class PictureFade : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool shown MEMBER shown_ WRITE setShown FINAL)
  Q_PROPERTY(int duration MEMBER duration_ FINAL)
  Q_PROPERTY(qreal value READ value NOTIFY valueChanged FINAL)

 public:
  explicit PictureFade(QObject* parent = nullptr);

  void setShown(bool shown);
  qreal value() const { return value_; }

 Q_SIGNALS:
  void valueChanged();

 private:
  void step();

  bool shown_ = false;
  int duration_ = 0;
  qreal value_ = 0;
  QElapsedTimer sinceStep_;  // valid while it fades
};

}  // namespace ui
