// What screen readers say although the keyboard is elsewhere. Attached to an item:
//
//   Spoken.news: text      a notice: said when it comes into sight, and when it changes there
//   Spoken.counts: true    its numbers run: for them alone it is not said again
//   Spoken.remark: text    on the control that the item is a part of: said when it changes while
//                          the keyboard is there; who comes later hears it with the control
//   Spoken.tell(text)      something that happened in it
//   Spoken.current: text   what the keys move through in a control that has no item for each:
//                          said when it changes while the control has the keyboard
#pragma once

#include <QAccessible>
#include <QQuickItem>

#include "ui/widgets/later.h"

namespace ui {

class Spoken : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("It is attached to items")
  QML_ATTACHED(Spoken)
  Q_PROPERTY(QString news READ news WRITE setNews NOTIFY changed FINAL)
  Q_PROPERTY(bool counts MEMBER counts_ FINAL)
  Q_PROPERTY(QString remark READ remark WRITE setRemark NOTIFY changed FINAL)
  Q_PROPERTY(QString current READ current WRITE setCurrent NOTIFY changed FINAL)

 public:
  explicit Spoken(QObject* owner);
  static Spoken* qmlAttachedProperties(QObject* owner) { return new Spoken(owner); }

  QString news() const { return news_; }
  void setNews(const QString& news);
  QString remark() const { return remark_; }
  void setRemark(const QString& remark);
  QString current() const { return current_; }
  void setCurrent(const QString& current);

  Q_INVOKABLE void tell(const QString& text);

 Q_SIGNALS:
  void changed();

 private:
  bool hasKeyboardBeside() const;
  void look();
  void say(const QString& text, QAccessible::Role role, QAccessible::Event event);

  QQuickItem* item_;
  QString news_;
  bool counts_ = false;
  QString remark_;
  bool isRemarkNew_ = false;
  QString current_;
  QString heardNews_;
  QString heardCurrent_;
  // When the present change is over: what comes into sight may get its text afterwards, and what
  // has a text may just be going.
  Later looking_;
};

}  // namespace ui
