// The signed-in user as his own pages show him, and his way out.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "data/models/user.h"
#include "ui/model/page_model.h"

namespace ui {

class ProfileModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString fullName READ fullName NOTIFY changed)
  Q_PROPERTY(QString initials READ initials NOTIFY changed)
  Q_PROPERTY(QString email READ email NOTIFY changed)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed)
  Q_PROPERTY(bool hasPassword READ hasPassword NOTIFY changed)
  Q_PROPERTY(QString version READ version NOTIFY changed)

 public:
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
  Q_INVOKABLE void openPrivacyPolicy() const;

 protected:
  void start() override;
  const std::optional<data::UserModel>& user() const { return user_; }

 private:
  std::optional<data::UserModel> user_;
  QString version_;
};

}  // namespace ui
