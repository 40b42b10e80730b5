#include "services/recording/native_recording_backend.h"

#include <cmath>

#include "config/brand_config.h"
#include "kit/log.h"
#include "services/recording/text_picture.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

const QString channel = u"mondara/local_recording"_s;
constexpr int labelMargins = 36;  // of the tile around the plate, and of the plate around the text

QVariantMap tileMap(const PlacedTile& placed, const QString& label) {
  const auto pixels = [](double value) { return static_cast<int>(std::lround(value)); };
  return {{u"source"_s, QString::fromStdString(placed.tile.videoTrack)},
          {u"x"_s, pixels(placed.x)},
          {u"y"_s, pixels(placed.y)},
          {u"w"_s, pixels(placed.width)},
          {u"h"_s, pixels(placed.height)},
          {u"share"_s, placed.tile.share},
          {u"speaking"_s, placed.tile.speaking},
          {u"label"_s, label}};
}

}  // namespace

kit::Task<QVariant> LocalRecordingBackendNative::call(QString method, QVariantMap arguments) const {
  if (!messenger_) throw host::MethodMissing(channel, method);
  return messenger_->invoke(channel, method, arguments);
}

kit::Task<QString> LocalRecordingBackendNative::prepare(QString fileName) {
  const auto kept = shared_from_this();
  prepared_ = true;
  const QVariantMap file{{u"fileName"_s, fileName + u".mp4"_s},
                         {u"appName"_s, config::BrandConfig::current().appName}};
  const auto path = co_await call(u"prepare"_s, file);
  path_ = path.toString();
  if (path_.isEmpty()) throw std::runtime_error("prepare returned no path");
  co_return path_;
}

kit::Task<> LocalRecordingBackendNative::start(SceneProvider scenes,
                                               LocalRecordingSettings settings) {
  const auto kept = shared_from_this();
  scenes_ = std::move(scenes);
  const QVariantMap format{{u"width"_s, settings.width},
                           {u"height"_s, settings.height},
                           {u"fps"_s, settings.fps},
                           {u"videoBitrate"_s, settings.videoBitrate},
                           {u"meetingId"_s, settings.meetingId}};
  co_await call(u"start"_s, format);
  co_await push();
  if (ended_) co_return;
  const auto period = std::chrono::milliseconds(std::lround(1000.0 / settings.fps));
  pushes_ = clock_->every(period, [this] { push().detach(); });
  kit::logInfo(u"[localrec] native recording → "_s + path_);
}

kit::Task<> LocalRecordingBackendNative::pause() { co_await call(u"pause"_s); }
kit::Task<> LocalRecordingBackendNative::resume() { co_await call(u"resume"_s); }

kit::Task<LocalRecordingBackendNative::File> LocalRecordingBackendNative::stop() {
  const auto kept = shared_from_this();
  end();
  try {
    const auto result = (co_await call(u"stop"_s)).toMap();
    co_return File{result.value(u"path"_s, path_).toString(), result.value(u"partial"_s).toBool(),
                   result.value(u"diskFull"_s).toBool()};
  } catch (const host::ChannelError& refusal) {
    if (refusal.code != u"disk_full") throw;
    co_return File{.isPartial = true, .isDiskFull = true};
  }
}

kit::Task<> LocalRecordingBackendNative::abort() {
  const auto kept = shared_from_this();
  end();
  // The host may still be busy with the recording before this one.
  if (!prepared_) co_return;
  try {
    co_await call(u"abort"_s);
  } catch (const std::exception&) {
    kit::logDebug(u"[localrec] abort: "_s + kit::currentErrorText());
  }
}

void LocalRecordingBackendNative::end() {
  ended_ = true;
  pushes_.cancel();
}

// --- Scenes ---

// One at a time: while uploads are slow, the scenes between are left out.
kit::Task<> LocalRecordingBackendNative::push() {
  const auto kept = shared_from_this();
  if (pushing_ || ended_) co_return;
  pushing_ = true;
  bool endedEarly = false;
  try {
    co_await pushScene(scenes_());
  } catch (const host::ChannelError& refusal) {
    kit::logWarning(u"[localrec] scene push failed: "_s + kit::currentErrorText());
    endedEarly = refusal.code == u"ended";
  } catch (const std::exception&) {
    kit::logWarning(u"[localrec] scene push failed: "_s + kit::currentErrorText());
  }
  pushing_ = false;
  if (endedEarly && onEndedEarly && !ended_) onEndedEarly();
}

kit::Task<> LocalRecordingBackendNative::pushScene(RecordingScene scene) {
  QVariantList tiles;
  for (const auto& placed : layoutRecordingScene(scene)) {
    QString label;
    if (!placed.tile.share) label = co_await labelFor(placed.tile, static_cast<int>(placed.width));
    tiles += tileMap(placed, label);
  }
  QVariantList audio;
  for (const auto& track : scene.audioTracks) audio += QString::fromStdString(track);
  co_await showTime();
  if (ended_) co_return;
  const QVariantMap picture{{u"tiles"_s, tiles}, {u"audio"_s, audio}, {u"clock"_s, clockId_}};
  co_await call(u"updateScene"_s, picture);
}

kit::Task<QString> LocalRecordingBackendNative::labelFor(RecordingTile tile, int width) {
  const QString text = (tile.muted ? u"🔇 "_s : QString()) + QString::fromStdString(tile.label);
  const int room = std::min(width - labelMargins, 400);
  const QString id = u"label:"_s + QString::number(qHash(text)) + u':' + QString::number(room);
  if (!sentLabels_.contains(id)) {
    co_await upload(id, textPicture(text, room));
    sentLabels_.insert(id);
  }
  co_return id;
}

// Two pictures in turn: the scene shows the old one until the new one is there.
kit::Task<> LocalRecordingBackendNative::showTime() {
  const QString text = clock_->now().toLocal().toDateTime().toString(u"yyyy-MM-dd HH:mm:ss"_s);
  if (text == clockText_) co_return;
  const QString id = clockId_ == u"clock:a" ? u"clock:b"_s : u"clock:a"_s;
  co_await upload(id, textPicture(text));
  clockId_ = id;
  clockText_ = text;
}

kit::Task<> LocalRecordingBackendNative::upload(QString id, QImage picture) const {
  const QByteArray pixels(reinterpret_cast<const char*>(picture.constBits()),
                          picture.sizeInBytes());
  const QVariantMap bitmap{{u"id"_s, id},
                           {u"width"_s, picture.width()},
                           {u"height"_s, picture.height()},
                           {u"rgba"_s, pixels}};
  co_await call(u"setBitmap"_s, bitmap);
}

const kit::Provider<CreateRecordingBackend> createLocalRecordingBackendProvider{
    "createLocalRecordingBackend", [](kit::Ref ref) -> CreateRecordingBackend {
      return [ref] {
        return std::make_shared<LocalRecordingBackendNative>(ref.read(host::messengerProvider),
                                                             ref.read(kit::clockProvider));
      };
    }};

}  // namespace services
