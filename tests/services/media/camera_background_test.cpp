// The camera's picture: its background, and what happens when none comes.
#include <QImage>

#include "providers/devices/camera_background.h"
#include "services/media/background_effect_client.h"
#include "services/media/meeting.h"
#include "services/media/own_background.h"

using namespace devices_test;
using data::BackgroundEffect;
using data::BackgroundEffectType;

namespace {

// --- A camera that shows nothing ---

TEST_F(Meeting, OpensASilentCameraInASmallerSizeOnce) {
  client->camerasAreBroken = true;
  join(true, false);
  LogLines log;
  pass(2900ms);
  EXPECT_EQ(called(u"openCamera"_s), 0);
  pass(100ms);
  EXPECT_EQ(called(u"openCamera"_s), 1);
  EXPECT_TRUE(log.contain(u"dropping to VGA"_s));
  EXPECT_TRUE(state().isCameraEnabled());
  client->camerasAreBroken = false;
  pass(1min);
  EXPECT_EQ(called(u"openCamera"_s), 1);

  client->camerasAreBroken = true;
  await(switching->switchCameraDevice(u"cam"_s));  // the next one gets its chance
  pass(3s);
  EXPECT_EQ(called(u"openCamera"_s), 3);
  pass(10s);
  EXPECT_FALSE(isShownOn(Source::camera)) << "nobody sees anything";
  EXPECT_EQ(container.read(cameraLostProvider).number, 1);
}

TEST_F(Meeting, OpensAFrozenCameraAnew) {
  join(true, false);
  pass(1min);
  const auto frozen = track(Source::camera);
  client->camerasAreBroken = true;
  pass(6s);
  EXPECT_NE(track(Source::camera), frozen);
  client->camerasAreBroken = false;
  pass(1min);
  EXPECT_TRUE(state().isCameraEnabled());
  EXPECT_EQ(called(u"openCamera"_s), 1);
}

TEST_F(Meeting, LeavesACameraAloneThatIsOff) {
  join(true, false);
  client->camerasAreBroken = true;
  pass(2s);
  await(control->setCameraEnabled(false));
  pass(10s);
  EXPECT_EQ(called(u"openCamera"_s), 0);
  EXPECT_FALSE(state().isCameraEnabled());
}

// --- Its background ---

class Background : public Meeting {
 protected:
  Background() {
    container.set(host::messengerProvider, &channels.application);
    container.set(services::trackDirectoryProvider, tracks);
    channels.host.answer(u"mondara/background_effects"_s,
                         [this](QString method, QVariant arguments) -> kit::Task<QVariant> {
                           calls += method;
                           last = arguments.toMap();
                           if (refuses) throw host::ChannelError(u"model_unavailable"_s, u"gone"_s);
                           co_return QVariant();
                         });
  }
  QVariantMap effect() const { return last[u"effect"_s].toMap(); }

  host::MethodChannels channels;
  std::shared_ptr<media::TrackDirectory> tracks = std::make_shared<media::TrackDirectory>();
  QStringList calls;
  QVariantMap last;
  bool refuses = false;
  std::shared_ptr<CameraBackground> background = container.read(cameraBackgroundProvider);
  std::shared_ptr<services::BackgroundEffectService> effects =
      container.read(services::backgroundEffectServiceProvider);
  const BackgroundEffect lake{.type = BackgroundEffectType::presetImage,
                              .assetPath = u"assets/images/backgrounds/mountain_lake.jpg"_s,
                              .displayName = u"Mountain Lake"_s};
};

TEST_F(Background, IsKeptAndFollowsTheChoiceWhileTheCameraRuns) {
  auto picture = await(background->processor());
  EXPECT_EQ(calls, QStringList()) << "without an effect the engine has nothing to do";
  await(background->setBackgroundEffect(lake));
  EXPECT_EQ(calls, QStringList{u"applyEffect"_s});
  EXPECT_EQ(effect()[u"type"_s], u"customImage"_s);
  const QImage copy(effect()[u"filePath"_s].toString());
  EXPECT_EQ(copy.width(), 1280);
  EXPECT_EQ(effects->loadSavedEffect(), lake);

  await(background->setBackgroundEffect({}));
  EXPECT_EQ(calls.back(), u"clearEffect"_s);
  picture = nullptr;
  calls.clear();
  await(background->setBackgroundEffect(lake));
  EXPECT_EQ(calls, QStringList()) << "no camera is open";
}

TEST_F(Background, ThatIsRefusedLeavesTheCamerasOwnPicture) {
  refuses = true;
  await(background->setBackgroundEffect({.type = BackgroundEffectType::blur}));
  const auto picture = await(background->processor());
  EXPECT_EQ(container.read(data::backgroundEffectFailuresProvider).number, 1);
  const auto shown = media::VideoFrame::fromImage(QImage(4, 4, QImage::Format_RGB32));
  EXPECT_EQ(picture(shown).plane(0), shown.plane(0));
}

TEST_F(Background, OfAnEarlierRunIsBlurredWithoutItsPicture) {
  for (const auto& [type, path] :
       {std::pair(BackgroundEffectType::presetImage, u"assets/images/backgrounds/gone.jpg"_s),
        std::pair(BackgroundEffectType::presetImage, u"assets/images/backgrounds/../x.jpg"_s),
        std::pair(BackgroundEffectType::customImage, QString())}) {
    effects->saveEffect({.type = type, .assetPath = path});
    EXPECT_EQ(effects->loadSavedEffect(), BackgroundEffect::blurred()) << path.toStdString();
  }
}

TEST_F(Background, BelongsToWhoeverChoseIt) {
  const auto storage = container.read(services::storageServiceProvider);
  const auto comes = [&](const QString& account) {
    if (storage->becomeAccount(account)) container.endSession();
    background->restore();
    return container.read(preMeetingPreferencesProvider).backgroundEffect;
  };
  const QTemporaryDir folder;
  const QString source = folder.filePath(u"picture.png"_s);
  const auto own = [&](QColor color) {
    QImage picture(16, 9, QImage::Format_RGB32);
    picture.fill(color);
    picture.save(source);
    return *await(kit::arrival(services::keepOwnBackground(source))).value();
  };
  comes(u"1"_s);
  const auto first = own(Qt::red);
  await(background->setBackgroundEffect(first));
  const auto hidden = BackgroundEffect::blurred();
  EXPECT_EQ(comes(u"2"_s), hidden) << "it may be the same one";
  await(background->setBackgroundEffect(own(Qt::blue)));
  EXPECT_EQ(comes({}), hidden);
  const auto guests = own(Qt::green);
  await(background->setBackgroundEffect(guests));
  EXPECT_EQ(comes(u"1"_s), first);
  EXPECT_TRUE(QFile::exists(first.filePath.value()));
  EXPECT_FALSE(QFile::exists(guests.filePath.value())) << "nobody can find it again";
  await(background->setBackgroundEffect({}));
  EXPECT_EQ(comes({}), BackgroundEffect()) << "nobody hides it any more";
}

// The engine itself reads only a few formats, and reads them again with every camera.
TEST_F(Background, OfOnesOwnOutlivesItsFileInEveryFormat) {
  const QTemporaryDir folder;
  const QString source = folder.filePath(u"picture"_s);
  const QByteArray drawing =
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="16" height="9"><rect width="16" height="9" fill="#20c040"/></svg>)";
  // One green pixel each.
  const QByteArray animation = QByteArray::fromHex(
      "47494638396101000100f0000020c04000000021f90400000000002c00000000010001000002024401003b");
  const QByteArray web = QByteArray::fromBase64(
      "UklGRjgAAABXRUJQVlA4ICwAAADwAQCdASoBAAEAAgA0JaACdLoB+AAEyAAAm//"
      "CrcMQzVf/U4/Jx+Tj+soAAA==");
  QString kept;
  for (const auto& bytes : {drawing, animation, web}) {
    QFile file(source);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size());
    file.close();
    const auto chosen = await(kit::arrival(services::keepOwnBackground(source)));
    ASSERT_TRUE(chosen && *chosen) << bytes.left(8).toStdString();
    file.remove();
    await(background->setBackgroundEffect(**chosen));
    EXPECT_EQ(effects->loadSavedEffect(), **chosen);
    EXPECT_FALSE(QImage((*chosen)->filePath.value()).isNull());
    EXPECT_TRUE(kept.isEmpty() || kept == (*chosen)->filePath || !QFile::exists(kept));
    kept = (*chosen)->filePath.value();
  }
  EXPECT_FALSE(await(kit::arrival(services::keepOwnBackground(u"/etc/hostname"_s))).value());
}

}  // namespace
