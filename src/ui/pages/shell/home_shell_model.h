// The home shell: its places, the signed-in user and his way out.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/user.h"
#include "ui/model/page_model.h"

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

class HomeShellModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // In the rail of a wide window, and in the bar of a narrow one.
  Q_PROPERTY(QList<ui::ShellPlace> railPlaces READ railPlaces NOTIFY changed)
  Q_PROPERTY(QList<ui::ShellPlace> barPlaces READ barPlaces NOTIFY changed)
  Q_PROPERTY(QString fullName READ fullName NOTIFY changed)
  Q_PROPERTY(QString initials READ initials NOTIFY changed)
  Q_PROPERTY(QString email READ email NOTIFY changed)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed)
  Q_PROPERTY(bool hasPassword READ hasPassword NOTIFY changed)
  Q_PROPERTY(QString version READ version NOTIFY changed)

 public:
  QList<ShellPlace> railPlaces() const;
  QList<ShellPlace> barPlaces() const;
  // Which place of the bar stands for a branch; Home for those without a place of their own.
  Q_INVOKABLE int barBranch(int branch) const;

  QString fullName() const { return user_ ? user_->fullName() : QString(); }
  QString initials() const { return user_ ? user_->initials() : QString(); }
  QString email() const { return user_ ? user_->email : QString(); }
  QString pictureUrl() const {
    return user_ ? user_->profilePictureUrl.value_or(QString()) : QString();
  }
  bool hasPassword() const { return !user_ || user_->passwordLoginEnabled; }
  QString version() const { return version_; }

  // Signs out and leads to the sign-in page.
  Q_INVOKABLE void logout();

 protected:
  void start() override;

 private:
  // Again whenever the program comes to the front, and on the way to a page that lists them.
  void keepMeetingsFresh();

  std::optional<data::UserModel> user_;
  QString version_;
};

}  // namespace ui
