#include "crop_model.h"

#include <QBuffer>
#include <QFile>

#include "core/utils/avatar_utils.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "square_picture.h"
#include "ui/widgets/avatars.h"
#include "ui/widgets/picture_provider.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

QUrl CropModel::picture() const {
  const auto whole = PictureProvider::Shape::whole;
  return photo_.isEmpty() ? PictureProvider::ofFile(file_.toLocalFile(), whole)
                          : PictureProvider::of(photo_, whole);
}

void CropModel::use(const QRectF& part) {
  if (!busy_) kit::spawn(send(part), u"[profile] changing the picture"_s);
}

kit::Task<> CropModel::send(QRectF part) {
  const auto open = life();
  const auto account = container().holder(providers::authNotifierProvider);
  const auto session = account->session();
  busy_ = true;
  error_.clear();
  Q_EMIT changed();
  std::shared_ptr<QIODevice> photo = std::make_shared<QFile>(file_.toLocalFile());
  if (!photo_.isEmpty()) {
    const auto held = std::make_shared<QBuffer>();
    held->setData(photo_);
    photo = held;
  }
  const auto picture = (co_await kit::arrival(squarePicture(photo, part))).value_or(QByteArray());
  // Whoever is signed in by now did not choose it.
  if (!session.current()) co_return;
  std::optional<QString> failure = l10n::texts().profileCropFailed();
  if (!picture.isEmpty()) {
    const QString type = core::detectImageContentType(picture);
    failure = co_await account->uploadAvatar(picture, type, u"avatar."_s + type.section(u'/', 1));
    if (const auto user = account->state().user(); !failure && user && user->profilePictureUrl)
      Avatars::instance().renew(*user->profilePictureUrl);
  }
  // Whoever has closed the dialog meanwhile wants to know it, too.
  if (!failure || !open) showAppToast(failure.value_or(l10n::texts().profileUpdatedSuccess()));
  if (!open) co_return;
  busy_ = false;
  error_ = failure.value_or(QString());
  Q_EMIT changed();
  if (!failure) Q_EMIT finished();
}

}  // namespace ui
