#include <QImage>
#include <QPainter>
#include <QTemporaryDir>

#include "l10n/localization.h"
#include "media/testing/fake_media.h"
#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "services/media/media_client_provider.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/devices/camera_preview.h"
#include "ui/widgets/modals.h"

using namespace testing_kit;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class ProfilePages : public account_test::Account {
 protected:
  using Json = kit::Json;

  ProfilePages()
      : Account({kit::overrideWith(
            services::mediaClientProvider,
            [this](kit::Ref) -> std::shared_ptr<media::MediaClient> { return devices; })}) {}

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (refusal) return *refusal;
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"].update(user);
      return FakeSender::json(200, session);
    }
    if (call.path == u"/users/profile" && std::holds_alternative<Json>(call.body))
      user.update(std::get<Json>(call.body));
    if (call.path.startsWith(u"/users/profile")) {
      Json reply = account_test::userJson(u"ana"_s);
      reply.update(user);
      return FakeSender::json(200, {{"user", reply}});
    }
    return Account::answerTo(call);
  }
  void open(const QString& location) {
    start();
    signIn(u"ana"_s);
    router = container.read(providers::appRouterProvider);
    router->go(u"/home"_s);
    router->push(location).detach();
  }
  Json lastBody(const QString& path) const {
    for (auto call = service->calls.crbegin(); call != service->calls.crend(); ++call)
      if (call->path == path) return std::get<Json>(call->body);
    return {};
  }
  QImage sentPicture() const {
    for (auto call = service->calls.crbegin(); call != service->calls.crend(); ++call)
      if (const auto* form = std::get_if<core::FormData>(&call->body))
        return QImage::fromData(form->files.first().bytes);
    return {};
  }
  bool arrivesAt(const QString& place) {
    return waitUntil([&] { return router->location() == place; });
  }

  std::shared_ptr<media::FakeMediaClient> devices = std::make_shared<media::FakeMediaClient>();
  Json user = {{"firstName", "Ana"}, {"lastName", "Lima"}};
  std::shared_ptr<router::Router> router;
};

TEST_F(ProfilePages, TheNameIsChanged) {
  open(u"/profile/edit"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Lima"_s));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"Ana"_s; }));
  QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
  page.press(Qt::Key_Delete);
  page.click(u"Save Changes"_s);
  EXPECT_TRUE(page.shows(u"First name is required"_s));
  page.type(u" Bea "_s);

  refusal = FakeSender::json(500, {{"message", "Not today"}});
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return service->count(u"/users/profile"_s) > 0; }));
  EXPECT_TRUE(page.shows(u"Not today"_s));
  EXPECT_EQ(router->location(), u"/profile/edit"_s);

  refusal.reset();
  page.click(u"Save Changes"_s);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_EQ(state().user()->fullName(), u"Bea Lima"_s);
}

TEST_F(ProfilePages, ThePasswordIsChangedAndNeverLogged) {
  const LogLines log;
  open(u"/profile/change-password"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"Current Password"_s));
  EXPECT_FALSE(page.find(u"Username"_s));
  const auto fill = [&](const QString& repeated) {
    for (const QString& text : {u"old-Secret"_s, u"new-Secret"_s, repeated}) {
      QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
      page.type(text);
      page.press(Qt::Key_Return);
    }
  };
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  fill(u"other"_s);
  EXPECT_TRUE(page.shows(u"Passwords do not match"_s));
  EXPECT_EQ(service->count(u"/users/password"_s), 0);

  page.type(u"x"_s);
  QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
  page.type(u"new-Secret"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_EQ(lastBody(u"/users/password"_s),
            Json({{"currentPassword", "old-Secret"}, {"newPassword", "new-Secret"}}));
  EXPECT_FALSE(log.contain(u"new-Secret"_s));
}

TEST_F(ProfilePages, AnAccountFromAPortalSetsItsPasswordFirst) {
  user.update({{"passwordLoginEnabled", false}, {"provisionedVia", "PORTAL_SSO"}});
  open(u"/home"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Set Password"_s));
  EXPECT_FALSE(page.find(u"Current Password"_s));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"ana"_s; }));
  page.press(Qt::Key_Escape);
  page.press(Qt::Key_Return);
  page.type(u"new-Secret"_s);
  page.press(Qt::Key_Return);
  page.type(u"new-Secret"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/home"_s)) << router->location().toStdString();
  EXPECT_EQ(lastBody(u"/users/password"_s),
            Json({{"newPassword", "new-Secret"}, {"username", "ana"}}));
}

TEST_F(ProfilePages, DeletingTheAccountAsksFirstAndSignsOut) {
  open(u"/profile/delete-account"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Delete My Account"_s));
  QStringList order;
  for (int i = 0; i < 3; ++i) {
    page.press(Qt::Key_Tab);
    order += page.focusedText();
  }
  EXPECT_EQ(order, QStringList({u"Back"_s, u"Cancel"_s, u"Delete My Account"_s}));
  page.press(Qt::Key_Return);
  ASSERT_TRUE(page.shows(u"Delete your account?"_s));
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Delete your account?"_s); }));
  EXPECT_TRUE(state().isAuthenticated());

  page.click(u"Delete My Account"_s);
  // The safe answer has the keyboard; the other one is next to it.
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"Cancel"_s; }));
  page.press(Qt::Key_Tab);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Your account has been deleted"_s));
  EXPECT_TRUE(arrivesAt(u"/login"_s));
}

TEST_F(ProfilePages, APartOfAPhotoBecomesTheUsersPicture) {
  const QTemporaryDir folder;
  const auto path = [&](const QString& name) { return folder.filePath(name); };
  QImage photo(3000, 1200, QImage::Format_RGB32);
  photo.fill(Qt::red);
  QPainter(&photo).fillRect(0, 0, 100, 1200, Qt::blue);
  ASSERT_TRUE(photo.save(path(u"photo.png"_s)));
  QFile text(path(u"text.png"_s));
  ASSERT_TRUE(text.open(QIODevice::WriteOnly) && text.write("hello") == 5);
  text.close();

  open(u"/home"_s);
  PageDriver page(container, {1280, 800});
  const auto cut = [&](const QString& name) {
    ui::Modals::instance().show(
        QUrl(u"qrc:/qt-project.org/imports/Palvora/ProfilePicture/CropDialog.qml"_s),
        {{u"file"_s, QUrl::fromLocalFile(path(name))}});
  };
  cut(u"text.png"_s);
  EXPECT_TRUE(page.shows(u"Could not crop the image. Please try another."_s));
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Use photo"_s); }));

  cut(u"photo.png"_s);
  ASSERT_TRUE(page.shows(u"Use photo"_s));
  const auto* const button = page.find(u"Use photo"_s);
  ASSERT_TRUE(waitUntil([&] { return button->isEnabled(); }));
  for (int i = 0; i < 60; ++i) page.press(Qt::Key_Left);
  refusal = FakeSender::json(413, {{"message", "Too large"}});
  page.click(u"Use photo"_s);
  EXPECT_TRUE(page.shows(u"Too large"_s));
  refusal.reset();
  page.click(u"Use photo"_s);
  EXPECT_TRUE(page.shows(u"Profile updated successfully"_s));

  const QImage sent = sentPicture();
  EXPECT_EQ(sent.size(), QSize(512, 512));
  EXPECT_EQ(QColor(sent.pixel(10, 250)).hue(), QColor(Qt::blue).hue());
  EXPECT_EQ(QColor(sent.pixel(500, 250)).hue(), QColor(Qt::red).hue());
}

TEST_F(ProfilePages, APhotoIsTakenWithTheCamera) {
  devices->deviceList = {
      {.id = u"front"_s, .kind = media::DeviceKind::videoInput, .label = u"Webcam"_s}};
  open(u"/profile/edit"_s);
  PageDriver page(container, {420, 800});
  const auto openCamera = [&] {
    page.click(u"Edit profile picture"_s);
    page.click(u"Take selfie"_s);
  };
  devices->failNext(u"openCamera"_s, u"busy"_s);
  openCamera();
  EXPECT_TRUE(page.shows(l10n::texts().settings_cameraPreviewUnavailable()));
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Capture"_s); }));

  openCamera();
  ASSERT_TRUE(page.shows(u"Capture"_s));
  const auto track = [&] { return container.read(ui::cameraPreviewProvider).track; };
  ASSERT_TRUE(waitUntil([&] { return track() != nullptr; }));
  QImage green(640, 480, QImage::Format_RGB32);
  green.fill(Qt::green);
  const auto look = [&] { track()->pictures().send(media::VideoFrame::fromImage(green)); };
  look();
  ASSERT_TRUE(waitUntil([&] { return page.find(u"Capture"_s)->isEnabled(); }));
  page.click(u"Capture"_s);
  look();
  look();
  ASSERT_TRUE(page.shows(u"Use photo"_s));
  EXPECT_TRUE(waitUntil([&] { return devices->capturing(media::TrackKind::video) == 0; }));
  ASSERT_TRUE(waitUntil([&] { return page.find(u"Use photo"_s)->isEnabled(); }));
  page.click(u"Use photo"_s);
  ASSERT_TRUE(waitUntil([&] { return !sentPicture().isNull(); }));
  const QImage sent = sentPicture();
  EXPECT_EQ(sent.width(), sent.height());
  const QColor middle = sent.pixelColor(sent.rect().center());
  EXPECT_GT(middle.green(), 240);
  EXPECT_LT(middle.red() + middle.blue(), 20);
}

}  // namespace
