#include "film_model.h"

#include "data/repositories/shared_media_repository.h"
#include "kit/log.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {

kit::Task<> FilmModel::fetch(QString key) {
  const auto open = life();
  const auto opening = openings_.next();
  openedAtMs_ = expectedMs();
  show({});
  QString address, error = u"no link"_s;
  try {
    const auto service = container().read(data::sharedMediaRepositoryProvider);
    const auto token = container().read(providers::roomNotifierProvider).chatToken();
    const auto link = co_await service->playbackUrl(meetingId(), key, token);
    // Never a file of this computer.
    if (link && kit::isWebAddress(*link)) address = link->trimmed();
  } catch (const std::exception&) {
    error = kit::currentErrorText();
  }
  if (!open || !opening.current()) co_return;
  if (address.isEmpty())
    breakOff(error);
  else
    show(QUrl(address));
}

void FilmModel::show(const QUrl& source) {
  source_ = source;
  isReady_ = false;
  Q_EMIT sourceChanged();
  Q_EMIT changed();
}

void FilmModel::ready() {
  if (isReady_ || source_.isEmpty()) return;
  isReady_ = true;
  findPlace();
  if (session().isPlaying())
    play();
  else
    pause();  // which shows the picture at this place
  Q_EMIT changed();
}

// Nobody misses the beginning while it loads.
void FilmModel::findPlace() {
  constexpr std::int64_t beginningMs = 1000;
  if (!session().isPlaying() || openedAtMs_ >= beginningMs) seek(expectedMs());
}

void FilmModel::report(int state, double positionMs) {
  if (isReady_) heard(state, positionMs);
}

void FilmModel::breakOff(const QString& error) {
  kit::logWarning(u"Shared media file playback failed: "_s + error);
  if (!failed()) fail();
}

void FilmModel::play() {
  if (isReady_) Q_EMIT playWanted();
}

void FilmModel::seek(std::int64_t positionMs) {
  if (isReady_) Q_EMIT seekWanted(static_cast<double>(positionMs));
}

}  // namespace ui
