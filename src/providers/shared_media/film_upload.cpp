#include "providers/shared_media/film_upload.h"

#include <QFileInfo>

#include "core/errors/cause.h"
#include "core/errors/error_texts.h"
#include "core/network/transfer.h"
#include "core/utils/server_time.h"
#include "data/repositories/shared_media_repository.h"
#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/leaders.h"
#include "providers/room_session/room_notifier.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/shared_media/stage_taken.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using enum FilmUploadState::Step;

class Progress final : public core::Transfer {
 public:
  explicit Progress(std::function<void(int)> show) : show_(std::move(show)) {}
  void sent(qint64 bytes, qint64 whole) override { show_(static_cast<int>(100 * bytes / whole)); }

 private:
  const std::function<void(int)> show_;
};

QString whyNotUploaded(const std::exception_ptr& error) {
  const auto texts = l10n::texts();
  const auto* const refusal = core::causeOf<core::ApiException>(error);
  const int status = refusal ? refusal->statusCode.value_or(0) : 0;
  if (status == 413) return texts.chat_uploadTooLarge();
  return status >= 400 && status < 500 ? core::apiErrorText(texts, error)
                                       : texts.room_sharedMediaUploadFailed();
}

}  // namespace

FilmUploadState FilmUpload::build() {
  ref().onDispose([this] { cancel(); });
  ref().listen(leadsProvider, [this](const auto*, const std::optional<bool>& leads) {
    if (leads == false) end();
  });
  ref().listen(sharedMediaNotifierProvider(meetingId_),
               [this](const auto*, const SharedMediaState& watched) {
                 if (!key_.isEmpty() && watched.session && watched.session->sourceId == key_) end();
               });
  ref().listen(webSocketNotifierProvider, [this](const auto*, const WebSocketState& line) {
    if (!key_.isEmpty() && !line.isConnected()) offer();
  });
  return {};
}

void FilmUpload::play(QString path) {
  end();
  path_ = std::move(path);
  send().detach();
}

kit::Task<> FilmUpload::send() {
  const auto kept = self();
  const auto transfer = std::make_shared<Progress>(
      [this](int percent) { setState({.step = sending, .percent = percent}); });
  transfer_ = transfer;
  setState({.step = sending});
  QString key, problem;
  try {
    key = co_await store(transfer);
  } catch (const std::exception&) {
    problem = whyNotUploaded(std::current_exception());
    if (!transfer->isCancelled())
      kit::logWarning(u"[room] a video file was not uploaded: "_s + kit::currentErrorText());
  }
  if (transfer->isCancelled()) co_return;
  transfer_.reset();
  if (key.isEmpty()) co_return setState({.step = failed, .text = problem});
  key_ = key;
  const auto watched = ref().read(sharedMediaNotifierProvider(meetingId_));
  const bool isFree = !ref().read(stageIsTakenProvider(meetingId_)) &&
                      (!watched.isActive() || watched.session->state == u"ended"_s);
  if (!isFree || !begin()) offer();
}

void FilmUpload::offer() {
  setState({.step = there, .text = kit::plainLine(QFileInfo(path_).fileName())});
}

kit::Task<QString> FilmUpload::store(std::shared_ptr<core::Transfer> transfer) {
  const QFileInfo file(path_);
  // Devices and pipes have no end.
  if (!file.isFile() || file.size() == 0) throw std::runtime_error("there is nothing to send");
  const core::FormData::File form{.fileName = file.fileName(),
                                  .contentType = u"video/"_s + file.suffix().toLower(),
                                  .path = path_};
  const auto service = ref().read(data::sharedMediaRepositoryProvider);
  const auto token = ref().read(roomNotifierProvider).chatToken();
  const auto reply = co_await service->uploadVideo(meetingId_, form, token, transfer);
  const auto key = kit::textMember(reply, "objectKey");
  if (!key || key->isEmpty()) throw std::runtime_error("the service gave no key");
  co_return *key;
}

bool FilmUpload::begin() {
  const auto media = ref().holder(sharedMediaNotifierProvider(meetingId_));
  const auto now = core::serverNow(*ref().read(kit::clockProvider)).millis();
  return ref().read(leadsProvider) == true &&
         media->startFile(key_, now, QFileInfo(path_).fileName());
}

void FilmUpload::end() {
  cancel();
  key_.clear();
  setState({});
}

void FilmUpload::cancel() {
  if (const auto transfer = std::exchange(transfer_, nullptr)) transfer->cancel();
}

const kit::Family<kit::NotifierProvider<FilmUpload>, QString> filmUploadProvider{
    "filmUpload", kit::Keep::whileUsed};

}  // namespace providers
