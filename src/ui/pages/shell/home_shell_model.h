// The signed-in user as the home shell shows him, and his way out.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/user.h"
#include "ui/model/page_model.h"

namespace ui {

class HomeShellModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool isAdmin READ isAdmin NOTIFY changed)
  Q_PROPERTY(QString fullName READ fullName NOTIFY changed)
  Q_PROPERTY(QString initials READ initials NOTIFY changed)
  Q_PROPERTY(QString email READ email NOTIFY changed)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed)
  Q_PROPERTY(bool hasPassword READ hasPassword NOTIFY changed)
  Q_PROPERTY(QString version READ version NOTIFY changed)

 public:
  bool isAdmin() const { return user_ && user_->isAdmin(); }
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
  std::optional<data::UserModel> user_;
  QString version_;
};

}  // namespace ui
