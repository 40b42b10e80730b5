#include "services/media/background_effect_client.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

#include "kit/log.h"
#include "platform/folders.h"
#include "platform/replace_file.h"
#include "services/media/own_background.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

using Effect = data::BackgroundEffect;
using Type = data::BackgroundEffectType;

const QString channel = u"mondara/background_effects"_s;
const QString storageKey = u"background_effect"_s;
const QString presetFolder = u"assets/images/backgrounds/"_s;

// The built-in picture of this name, as the program carries it.
QString presetFile(const QString& assetPath) {
  const QString name = assetPath.section(u'/', -1);
  const bool known = assetPath == presetFolder + name &&
                     QDir(u":/"_s + presetFolder).entryList(QDir::Files).contains(name);
  return known ? u":/"_s + assetPath : QString();
}

// The engine reads pictures from files. Another window of this user may be copying too, so a copy
// appears whole or not at all.
QString materializePresetAsset(const QString& assetPath) {
  QFile picture(presetFile(assetPath));
  const QDir folder(platform::cacheFolder() + u"/backgrounds"_s);
  const QString path = folder.filePath(assetPath.section(u'/', -1));
  if (!picture.open(QIODevice::ReadOnly)) return {};
  if (QFileInfo(path).size() == picture.size()) return path;
  return platform::replaceFile(path, picture.readAll()).isEmpty() ? path : QString();
}

Effect forProcessing(Effect effect) {
  if (effect.type != Type::presetImage || !effect.assetPath) return effect;
  const QString path = materializePresetAsset(*effect.assetPath);
  if (path.isEmpty()) return effect;  // the engine draws something of its own
  return {.type = Type::customImage, .displayName = effect.displayName, .filePath = path};
}

QVariantMap describe(const Effect& effect) {
  return {{u"type"_s, QString::fromLatin1(data::wireName(effect.type))},
          {u"blurRadius"_s, static_cast<int>(effect.blurRadius)},
          {u"assetPath"_s, effect.assetPath.value_or(QString())},
          {u"displayName"_s, effect.displayName.value_or(QString())},
          {u"filePath"_s, effect.filePath.value_or(QString())}};
}

}  // namespace

// --- One camera ---

// The camera's pictures go into a track of their own. The engine listens there while an effect is
// chosen, and answers on a second track before the call that brought the picture has returned.
class NativeBackgroundTrackProcessor {
 public:
  explicit NativeBackgroundTrackProcessor(media::TrackDirectory& directory) {
    static int number = 0;
    const QString name = QString::number(++number);
    trackId = u"camera-"_s + name;
    processedTrackId = u"vb-processed-"_s + name;
    directory.add(trackId, camera_);
  }

  // On the camera's thread.
  media::VideoFrame process(const media::VideoFrame& picture) {
    result_ = picture;
    camera_->show(picture);
    return std::exchange(result_, {}).with(picture.rotation(), picture.timestampUs());
  }

  void adopt(const std::shared_ptr<media::Track>& processed) {
    if (processed)
      answer_ = processed->pictures().listen(
          [this](const media::VideoFrame& picture) { result_ = picture; });
  }

  QString trackId;
  QString processedTrackId;

 private:
  const std::shared_ptr<media::PictureTrack> camera_ = std::make_shared<media::PictureTrack>();
  media::VideoFrame result_;
  media::Tap answer_;
};

// --- All cameras ---

class NativeBackgroundEffectBackend
    : public std::enable_shared_from_this<NativeBackgroundEffectBackend> {
 public:
  using Processor = std::shared_ptr<NativeBackgroundTrackProcessor>;

  explicit NativeBackgroundEffectBackend(kit::Ref ref) : ref_(std::move(ref)) {}

  bool isSupported() const { return ref_.read(host::messengerProvider) && directory(); }

  kit::Task<media::VideoProcessor> createProcessor(Effect effect) {
    if (!isSupported()) co_return nullptr;
    const auto kept = shared_from_this();
    const Processor processor(new NativeBackgroundTrackProcessor(*directory()),
                              [weak = weak_from_this()](auto* gone) { retire(weak, gone); });
    processors_.push_back(processor);
    if (effect.type != Type::none) co_await apply(processor, effect);
    co_return [processor](const media::VideoFrame& picture) { return processor->process(picture); };
  }

  kit::Task<bool> update(Effect effect) {
    const auto kept = shared_from_this();
    std::erase_if(processors_, [](const auto& one) { return one.expired(); });
    const auto present = processors_;
    bool done = !present.empty();
    for (const auto& one : present)
      if (const Processor processor = one.lock()) done = co_await apply(processor, effect) && done;
    co_return done;
  }

 private:
  std::shared_ptr<media::TrackDirectory> directory() const {
    return ref_.read(trackDirectoryProvider);
  }

  kit::Task<bool> apply(Processor processor, Effect effect) {
    const auto kept = shared_from_this();
    const bool ends = effect.type == Type::none;
    QVariantMap arguments{{u"trackId"_s, processor->trackId},
                          {u"processedTrackId"_s, processor->processedTrackId}};
    if (!ends) arguments[u"effect"_s] = describe(effect);
    try {
      const auto* messenger = ref_.read(host::messengerProvider);
      const QString method = ends ? u"clearEffect"_s : u"applyEffect"_s;
      const QVariant reply = co_await messenger->invoke(channel, method, arguments);
      if (!ends) processor->adopt(directory()->find(reply.toMap().value(u"trackId"_s).toString()));
      co_return true;
    } catch (const std::exception&) {
      kit::logWarning(u"[background] the effect was refused: "_s + kit::currentErrorText());
    }
    if (ref_.alive()) kit::happened(ref_, data::backgroundEffectFailuresProvider);
    co_return false;
  }

  // The last to let go of a camera may be its own thread.
  static void retire(const std::weak_ptr<NativeBackgroundEffectBackend>& weak,
                     NativeBackgroundTrackProcessor* gone) {
    const Processor processor(gone);
    QMetaObject::invokeMethod(QCoreApplication::instance(), [weak, processor] {
      const auto self = weak.lock();
      if (!self || !self->ref_.alive()) return;
      self->apply(processor, {}).detach();
      self->directory()->remove(processor->trackId);
    });
  }

  kit::Ref ref_;
  std::vector<std::weak_ptr<NativeBackgroundTrackProcessor>> processors_;
};

// --- The service ---

BackgroundEffectService::BackgroundEffectService(kit::Ref ref)
    : storage_(ref.read(storageServiceProvider)),
      backend_(std::make_shared<NativeBackgroundEffectBackend>(std::move(ref))) {}

bool BackgroundEffectService::isSupported() const { return backend_->isSupported(); }

Effect BackgroundEffectService::loadSavedEffect() const {
  forgetUnused();  // such as a guest's who has gone
  const Effect saved = Effect::fromEncoded(storage_->getString(storageKey));
  const bool gone = (saved.type == Type::customImage &&
                     !QFileInfo(saved.filePath.value_or(QString())).isFile()) ||
                    (saved.type == Type::presetImage &&
                     presetFile(saved.assetPath.value_or(QString())).isEmpty());
  return gone ? Effect::blurred() : saved;
}

void BackgroundEffectService::saveEffect(const Effect& effect) const {
  storage_->setString(storageKey, effect.encode());
  forgetUnused();
}

void BackgroundEffectService::forgetUnused() const {
  forgetBackgrounds([this](const QString& fileName) { return storage_->isMentioned(fileName); });
}

kit::Task<media::VideoProcessor> BackgroundEffectService::createProcessor(Effect effect) const {
  return backend_->createProcessor(forProcessing(std::move(effect)));
}

kit::Task<bool> BackgroundEffectService::updateActiveEffect(Effect effect) const {
  return backend_->update(forProcessing(std::move(effect)));
}

const kit::Cell<std::shared_ptr<media::TrackDirectory>> trackDirectoryProvider{
    "trackDirectory", nullptr, kit::Keep::always};
const kit::Provider<std::shared_ptr<BackgroundEffectService>> backgroundEffectServiceProvider{
    "backgroundEffectService",
    [](kit::Ref ref) { return std::make_shared<BackgroundEffectService>(std::move(ref)); }};

}  // namespace services
