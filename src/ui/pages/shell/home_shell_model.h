// The home shell: its places, the signed-in user and his way out.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "kit/clock.h"
#include "ui/pages/profile/profile_model.h"

namespace ui {

// A branch of the shell that people can go to.
struct ShellPlace {
  Q_GADGET
  QML_VALUE_TYPE(shellPlace)
  Q_PROPERTY(int branch MEMBER branch)
  Q_PROPERTY(QString icon MEMBER icon)
  Q_PROPERTY(QString iconHere MEMBER iconHere)
  Q_PROPERTY(QString text MEMBER text)
 public:
  int branch = 0;
  QString icon;
  QString iconHere;  // while it is the one on show
  QString text;
};

class HomeShellModel : public ProfileModel {
  Q_OBJECT
  QML_ELEMENT
  // In the rail of a wide window, and in the bar of a narrow one.
  Q_PROPERTY(QList<ui::ShellPlace> railPlaces READ railPlaces NOTIFY changed)
  Q_PROPERTY(QList<ui::ShellPlace> barPlaces READ barPlaces NOTIFY changed)

 public:
  QList<ShellPlace> railPlaces() const;
  QList<ShellPlace> barPlaces() const;
  // Which place of the bar stands for a branch; Home for those without a place of their own.
  Q_INVOKABLE int barBranch(int branch) const;

 protected:
  void start() override;

 private:
  // Again whenever the program comes to the front, on the way to a page that lists them, and now
  // and then while such a page is in sight.
  void keepMeetingsFresh();

  kit::Timer minutes_;
};

}  // namespace ui
