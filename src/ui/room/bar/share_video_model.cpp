#include "share_video_model.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "providers/rights/rights.h"
#include "providers/shared_media/embed_check.h"
#include "providers/shared_media/film_upload.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/shared_media/stage_taken.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void ShareVideoModel::ask(const QString& meetingId) {
  Modals::instance().show(
      QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/RoomBar/ShareVideoDialog.qml"_s),
      {{u"meetingId"_s, meetingId}});
}

QString ShareVideoModel::fileName() const { return kit::plainLine(file_.fileName()); }

void ShareVideoModel::choose(const QUrl& file) {
  file_ = file;
  show(false);
}

void ShareVideoModel::submit(const QString& text) {
  if (busy_) return;
  if (!file_.isEmpty()) return send();
  const auto id = providers::SharedMediaSession::parseYoutubeId(text);
  if (!id) return show(false, l10n::texts().room_sharedMediaInvalidUrl());
  show(true);
  kit::spawn(play(*id), u"[room] sharing a video"_s);
}

void ShareVideoModel::send() {
  if (!container().read(providers::mayProvider(providers::Act::lead)))
    return show(false, whyNot(providers::Act::lead));
  container().holder(providers::filmUploadProvider(meetingId_))->play(file_.toLocalFile());
  Q_EMIT started();
}

kit::Task<> ShareVideoModel::play(QString videoId) {
  using enum providers::YoutubeEmbedStatus;
  const auto open = life();
  const auto status = co_await providers::checkYoutubeEmbeddable(
      container().read(config::videoSiteProvider), videoId);
  if (!open) co_return;
  const auto texts = l10n::texts();
  if (status == blocked) co_return show(false, texts.room_sharedMediaEmbedBlockedHost());
  if (status == unavailable) co_return show(false, texts.room_sharedMediaVideoUnavailable());
  const auto media = container().holder(providers::sharedMediaNotifierProvider(meetingId_));
  const auto now = core::serverNow(*container().read(kit::clockProvider)).millis();
  try {
    if (!media->startYoutube(videoId, now)) co_return show(false, texts.room_connectingRealtime());
  } catch (const providers::NotAllowed& refusal) {
    co_return show(false, refusal.text());
  }
  tellIfVideoWaits(container(), meetingId_);
  Q_EMIT started();
}

void ShareVideoModel::show(bool busy, const QString& errorText) {
  busy_ = busy;
  errorText_ = errorText;
  Q_EMIT changed();
}

void tellIfVideoWaits(const kit::Container& values, const QString& meetingId) {
  if (values.read(providers::stageIsTakenProvider(meetingId)))
    showAppToast(l10n::texts().room_sharedMediaLater(), 8000);
}

}  // namespace ui
