#include "edit_profile_model.h"

#include <QStandardPaths>

#include "core/utils/avatar_utils.h"
#include "kit/tasks.h"
#include "square_picture.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

// Names that arrive later do not overwrite what was typed meanwhile.
void refresh(FormField& field, const std::optional<QString>& before,
             const std::optional<QString>& now) {
  if (field.text() == before.value_or(QString())) field.setText(now.value_or(QString()));
}

}  // namespace

EditProfileModel::EditProfileModel()
    : firstName_(required(&Texts::profileFirstNameRequired)),
      lastName_(required(&Texts::profileLastNameRequired)) {}

QUrl EditProfileModel::picturesFolder() const {
  return QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
}

void EditProfileModel::start() {
  follow(providers::authNotifierProvider, [this](const auto& account) {
    if (account.user()) show(*account.user());
  });
}

void EditProfileModel::show(const data::UserModel& user) {
  const auto before = std::exchange(user_, user);
  refresh(firstName_, before.firstName, user.firstName);
  refresh(lastName_, before.lastName, user.lastName);
  Q_EMIT changed();
}

void EditProfileModel::save() {
  if (busy() || !checkAll({&firstName_, &lastName_})) return;
  submit(account()->updateUserProfile(firstName_.trimmed(), lastName_.trimmed()),
         [] { showAppToast(l10n::texts().profileUpdatedSuccess()); });
}

void EditProfileModel::changePicture(const QUrl& file) {
  if (!uploading_ && file.isLocalFile())
    kit::spawn(upload(file.toLocalFile()), u"[profile] changing the picture"_s);
}

kit::Task<> EditProfileModel::upload(QString path) {
  const auto open = life();
  const auto account = this->account();
  const auto session = account->session();
  uploading_ = true;
  Q_EMIT changed();
  const auto picture = (co_await kit::arrival(squarePicture(path))).value_or(QByteArray());
  // Whoever is signed in by now did not choose it.
  if (!session.current()) co_return;
  Failure failure = l10n::texts().profileCropFailed();
  if (!picture.isEmpty()) {
    const QString type = core::detectImageContentType(picture);
    failure = co_await account->uploadAvatar(picture, type, u"avatar."_s + type.section(u'/', 1));
  }
  showAppToast(failure.value_or(l10n::texts().profileUpdatedSuccess()));
  if (!open) co_return;
  uploading_ = false;
  Q_EMIT changed();
}

}  // namespace ui
