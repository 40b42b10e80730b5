// The signed-in user's name and picture.
#pragma once

#include <QUrl>

#include "account_change_model.h"
#include "data/models/user.h"
#include "ui/model/form_field.h"

namespace ui {

class EditProfileModel : public AccountChangeModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* firstName READ firstName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* lastName READ lastName CONSTANT FINAL)
  Q_PROPERTY(QString initials READ initials NOTIFY changed FINAL)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed FINAL)
  Q_PROPERTY(bool uploading READ uploading NOTIFY changed FINAL)
  // Where the user's pictures are.
  Q_PROPERTY(QUrl picturesFolder READ picturesFolder CONSTANT FINAL)

 public:
  EditProfileModel();

  FormField* firstName() { return &firstName_; }
  FormField* lastName() { return &lastName_; }
  QString initials() const { return user_.initials(); }
  QString pictureUrl() const { return user_.profilePictureUrl.value_or(QString()); }
  bool uploading() const { return uploading_; }
  QUrl picturesFolder() const;

  Q_INVOKABLE void save();
  // Takes effect at once, without save().
  Q_INVOKABLE void changePicture(const QUrl& file);

 protected:
  void start() override;

 private:
  void show(const data::UserModel& user);
  kit::Task<> upload(QString path);

  FormField firstName_;
  FormField lastName_;
  data::UserModel user_;
  bool uploading_ = false;
};

}  // namespace ui
