#include "film_upload_model.h"

#include "l10n/localization.h"
#include "ui/room/bar/share_video_model.h"
#include "ui/widgets/toasts.h"

namespace ui {

void FilmUploadModel::start() {
  follow(providers::filmUploadProvider(meetingId_), [this](const auto& film) {
    film_ = film;
    Q_EMIT changed();
  });
}

QString FilmUploadModel::text() const {
  return isSending() ? l10n::texts().room_sharedMediaUploading() : film_.text;
}

QString FilmUploadModel::action() const {
  const auto texts = l10n::texts();
  return isSending()                  ? texts.commonCancel()
         : film_.step == Step::failed ? texts.commonRetry()
                                      : texts.room_sharedMediaStart();
}

void FilmUploadModel::act() {
  const auto film = container().holder(providers::filmUploadProvider(meetingId_));
  if (isSending()) return film->end();
  if (film_.step == Step::failed) return film->sendAgain();
  if (film->begin())
    tellIfVideoWaits(container(), meetingId_);
  else
    showAppToast(l10n::texts().room_connectingRealtime());
}

void FilmUploadModel::end() {
  container().holder(providers::filmUploadProvider(meetingId_))->end();
}

}  // namespace ui
