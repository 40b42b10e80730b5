#include <QBuffer>

#include "fake_service/http_server.h"
#include "ui/widgets/avatars.h"
#include "widgets_window.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace {

QByteArray photo(const char* format, const QColor& color = Qt::red) {
  QImage image(60, 30, QImage::Format_RGB32);
  image.fill(color);
  QBuffer buffer;
  buffer.open(QIODevice::WriteOnly);
  image.save(&buffer, format);
  return buffer.data();
}

// A drawing that says it is a photo could show files of this computer.
TEST_F(Widgets, PicturesFromTheWebAreShownOnlyWhenTheyArePhotos) {
  const QByteArray drawing =
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="60" height="30"><rect width="60" height="30"/></svg>)";
  fake_service::HttpServer server;
  server.answer = [&](const fake_service::ServerCall& call) {
    const QByteArray name = call.target.mid(1);
    return fake_service::ServerAnswer{.body = name == "drawing" ? drawing : photo(name),
                                      .contentType = "image/png"};
  };
  const auto statusOf = [&](const QString& source) {
    show("Image { objectName: 'picture'; source: " + source.toUtf8() + " }");
    const auto* const image = window->findChild<QQuickItem*>(u"picture"_s);
    const auto status = [&] { return image->property("status").toInt(); };
    constexpr int loading = 2;
    waitUntil([&] { return status() != loading; });
    return status();
  };
  enum { nothing, ready, error = 3 };
  for (const auto& [name, status] :
       {std::pair(u"PNG"_s, ready), {u"JPG"_s, ready}, {u"BMP"_s, ready}, {u"drawing"_s, error}})
    for (const auto& kind : {u"WebPictures"_s, u"Avatars"_s})
      EXPECT_EQ(statusOf(kind + u".source('"_s + server.address() + u'/' + name + u"')"_s), status)
          << name.toStdString();
  EXPECT_EQ(statusOf(u"WebPictures.source('file:///usr/share/pixmaps/x.png')"_s), nothing);
}

TEST_F(Widgets, APhotoThatWasReplacedUnderItsAddressIsShown) {
  QColor color = Qt::red;
  fake_service::HttpServer server;
  server.answer = [&](const fake_service::ServerCall&) {
    return fake_service::ServerAnswer{.body = photo("PNG", color),
                                      .contentType = "image/png",
                                      .headers = {"Cache-Control: max-age=3600"}};
  };
  const QString address = server.address() + u"/ana"_s;
  show("UserAvatar { radius: 40; initials: 'A'; pictureUrl: '" + address.toUtf8() + "' }");
  const auto shows = [&](const QColor& wanted) {
    return waitUntil([&] { return window->grabWindow().pixelColor(40, 40) == wanted; });
  };
  ASSERT_TRUE(shows(Qt::red));
  color = Qt::blue;
  ui::Avatars::instance().renew(address);
  EXPECT_TRUE(shows(Qt::blue));
}

}  // namespace
