// The signed-in user's name and picture.
#pragma once

#include "data/models/user.h"
#include "ui/model/form_model.h"

namespace ui {

// Holds the two editable name fields beside the user they were filled from. The fields are members
// handed out by pointer, so they live exactly as long as the model, and the page binds to them
// directly.
class EditProfileModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::FormField* firstName READ firstName CONSTANT FINAL)
  Q_PROPERTY(ui::FormField* lastName READ lastName CONSTANT FINAL)
  Q_PROPERTY(QString initials READ initials NOTIFY changed FINAL)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed FINAL)

 public:
  EditProfileModel();

  FormField* firstName() { return &firstName_; }
  FormField* lastName() { return &lastName_; }
  // Taken from the stored user, so typing in the fields does not change it.
  QString initials() const { return user_.initials(); }
  QString pictureUrl() const { return user_.profilePictureUrl.value_or(QString()); }

  Q_INVOKABLE void save();

 protected:
  void start() override;

 private:
  void show(const data::UserModel& user);

  FormField firstName_;
  FormField lastName_;
  // Also what show() compares the fields with to find edits.
  data::UserModel user_;
};

}  // namespace ui
