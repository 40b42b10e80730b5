#include "qr_scanner_model.h"

#include "door.h"
#include "services/codes/qr_codes.h"

using namespace testing_kit;

namespace {

media::VideoFrame seen(const QString& text, int turn = 0) {
  const auto code =
      services::drawQrCode(text).scaled(300, 300).transformed(QTransform().rotate(turn));
  QImage picture(640, 480, QImage::Format_RGB32);
  picture.fill(0xFF8090A0);
  for (int y = 0; y < code.height(); ++y)
    for (int x = 0; x < code.width(); ++x) picture.setPixel(170 + x, 90 + y, code.pixel(x, y));
  return media::VideoFrame::fromImage(picture);
}

TEST(QrCodes, AreReadAsTheyWereDrawn) {
  for (const auto& text :
       {u"8400316760"_s, u"https://meet.example/join/m1?pwd=MTIz"_s, u"اجتماع é"_s})
    for (const int turn : {0, 90, 180})
      EXPECT_EQ(services::readQrCodes(seen(text, turn)), QStringList{text});
  EXPECT_TRUE(services::readQrCodes(media::VideoFrame()).isEmpty());
  EXPECT_TRUE(services::drawQrCode(QString(8000, u'x')).isNull());
}

class Scanner : public Door {
 protected:
  void open() {
    router->go(u"/guest-join"_s);
    result = router->push(u"/join-by-code"_s);
    model.emplace();
    model->startWith(container);
    settle();
  }
  std::optional<ui::QrScannerModel> model;
  kit::Task<QVariant> result;
};

TEST_F(Scanner, HandsTheCodeBackOnceAndClosesTheCamera) {
  open();
  const auto camera = model->picture().track();
  ASSERT_TRUE(camera);
  const QString link = u"https://meet.example/join/m1"_s;
  camera->pictures().send(seen(link));
  camera->pictures().send(seen(link).with(0, 1'000'000));
  settle();
  EXPECT_EQ(await(std::move(result)).toString(), link);
  EXPECT_EQ(location(), u"/guest-join"_s);
  EXPECT_EQ(client->capturing(media::TrackKind::video), 0);
}

TEST_F(Scanner, BlamesNobodyForACameraThatDoesNotOpen) {
  client->failNext(u"openCamera"_s, u"it is unplugged"_s);
  open();
  EXPECT_TRUE(model->property("failed").toBool());
  EXPECT_EQ(model->property("reason"), QString());
}

TEST_F(Scanner, LooksThroughACameraThatIsPluggedInAgain) {
  const std::vector<media::Device> camera{
      {u"cam"_s, {}, media::DeviceKind::videoInput, u"Webcam"_s}};
  client->changeDevices(camera);
  open();
  client->failNext(u"openCamera"_s, u"there is none"_s);
  client->changeDevices({});
  pass(1s);
  EXPECT_TRUE(model->property("failed").toBool());
  client->changeDevices(camera);
  pass(1s);
  EXPECT_EQ(client->capturing(media::TrackKind::video), 1);
}

TEST_F(Scanner, ClosesACameraThatOpensTooLate) {
  const auto slow = client->holdNext(u"openCamera"_s);
  open();
  model.reset();
  slow.complete();
  settle();
  EXPECT_EQ(client->capturing(media::TrackKind::video), 0);
}

}  // namespace
