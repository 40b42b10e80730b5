#include "crowd.h"

#include <QPainter>

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace {

const QStringList plainNames{u"Ada Quill"_s,       u"Ben Okafor"_s,  u"Chiara Neri"_s,
                             u"Dmitri"_s,          u"Elif Kaya"_s,   u"Farid N."_s,
                             u"Grace Lindqvist"_s, u"Hana Sato"_s,   u"Ivo"_s,
                             u"Jun Park"_s,        u"Kofi Mensah"_s, u"Lea Brandt"_s};
const QStringList lengthyNames{
    u"Maximiliane von Hohenberg-Ostertag (Quality Assurance, Building 4)"_s,
    u"Wolfeschlegelsteinhausenbergerdorff"_s, u"Ana María del Carmen Rodríguez Fernández"_s};
const QStringList arabicNames{u"ليلى حداد"_s, u"يوسف المنصوري"_s, u"نورة بنت عبدالله آل سعيد"_s,
                              u"سامي"_s};

// Somebody before a wall: enough to see what a tile cuts off.
QImage drawPerson(int person, QSize size, int step) {
  QImage image(size, QImage::Format_RGB32);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  const int hue = person * 47 % 360;
  QLinearGradient wall(0, 0, size.width(), size.height());
  wall.setColorAt(0, QColor::fromHsv(hue, 60, 215));
  wall.setColorAt(1, QColor::fromHsv(hue, 90, 140));
  painter.fillRect(image.rect(), wall);
  painter.setPen(Qt::NoPen);
  painter.setBrush(QColor::fromHsv((hue + 160) % 360, 110, 110));
  const qreal unit = std::min(size.width(), size.height());
  const QPointF middle(size.width() / 2.0 + step * 2, size.height() * 0.42);
  painter.drawRoundedRect(
      QRectF(middle.x() - 0.32 * unit, middle.y() + 0.2 * unit, 0.64 * unit, unit), 0.2 * unit,
      0.2 * unit);
  painter.setBrush(QColor::fromHsv(25, 70 + person * 29 % 90, 235 - person * 37 % 120));
  painter.drawEllipse(middle, 0.16 * unit, 0.21 * unit);
  return image;
}

QImage drawScreen(QSize size) {
  QImage image(size, QImage::Format_RGB32);
  image.fill(Qt::white);
  QPainter painter(&image);
  painter.fillRect(0, 0, size.width(), 60, QColor(0x1E, 0x29, 0x3B));
  QFont font = painter.font();
  font.setPixelSize(34);
  painter.setFont(font);
  for (int line = 0; line < 18; ++line)
    painter.drawText(80, 140 + line * 50,
                     u"%1  Quarterly figures and what follows from them"_s.arg(line + 1));
  return image;
}

media::VideoFrame toI420(const QImage& image) {
  return media::VideoFrame::makeI420(image.size(), [&](auto planes) {
    for (int y = 0; y < image.height(); ++y) {
      const auto* line = reinterpret_cast<const QRgb*>(image.constScanLine(y));
      for (int x = 0; x < image.width(); ++x) {
        const int r = qRed(line[x]), g = qGreen(line[x]), b = qBlue(line[x]);
        planes[0].data[y * planes[0].stride + x] =
            static_cast<uint8_t>(16 + (66 * r + 129 * g + 25 * b) / 256);
        if (x % 2 || y % 2) continue;
        const int half = y / 2 * planes[1].stride + x / 2;
        planes[1].data[half] = static_cast<uint8_t>(128 + (-38 * r - 74 * g + 112 * b) / 256);
        planes[2].data[half] = static_cast<uint8_t>(128 + (112 * r - 94 * g - 18 * b) / 256);
      }
    }
  });
}

}  // namespace

Crowd::Crowd(Options options)
    : container([&] {
        auto all = FakeSender::overrides(service);
        all.push_back(kit::overrideWith(
            services::mediaClientProvider,
            [client = client](kit::Ref) -> std::shared_ptr<media::MediaClient> { return client; }));
        return all;
      }()),
      options_(options),
      open_(container.keep(providers::roomNotifierProvider)) {
  const auto opened = QDateTime::currentDateTimeUtc().toString(Qt::ISODate).toStdString();
  service->answer = [host = options.host, opened](const core::HttpRequest& call) {
    if (call.path.endsWith(u"/meetings/m1"))
      return FakeSender::json(200, {{"id", 1},
                                    {"meetingUuid", "m1"},
                                    {"title", "Design review"},
                                    {"hostUserId", 1},
                                    {"hostUsername", "ada"},
                                    {"actualStartTime", opened},
                                    {"meetingStatus", "STARTED"}});
    return FakeSender::json(200, {{"wsUrl", "ws://media"},
                                  {"roomName", "room"},
                                  {"participantId", "me"},
                                  {"accessToken", "token"},
                                  {"host", host}});
  };
  camera_.setTimerType(Qt::PreciseTimer);
  QObject::connect(&camera_, &QTimer::timeout, &camera_, [this] { sendPictures(); });
}

kit::Task<> Crowd::gather() {
  // The whole page joins by itself.
  const auto room = [&] { return container.read(providers::roomNotifierProvider); };
  if (options_.joins)
    co_await container.holder(providers::roomNotifierProvider)
        ->connect(u"m1"_s, u"Ada"_s, std::nullopt);
  while (!room().isLive()) co_await kit::nextTurn();
  for (int person = 1; person < options_.people; ++person) join(person);
  camera_.start(1000 / options_.pace);
}

void Crowd::join(int person) {
  const auto& names = options_.names == Names::plain     ? plainNames
                      : options_.names == Names::lengthy ? lengthyNames
                                                         : arabicNames;
  client->room->join({.sid = u"PA_%1"_s.arg(person),
                      .identity = identity(person),
                      .name = names[person % names.size()]});
  client->room->offer(identity(person), {.sid = u"mic-%1"_s.arg(person),
                                         .kind = media::TrackKind::audio,
                                         .source = media::TrackSource::microphone,
                                         .muted = person % 3 == 0});
  if (person > options_.cameras) return;
  const bool upright = options_.someUpright && person % 3 == 1;
  const QSize size = upright ? options_.camera.transposed() : options_.camera;
  const QString sid = u"camera-%1"_s.arg(person);
  for (int step = 0; step < 8; ++step)
    films_[sid].push_back(toI420(drawPerson(person, size, step)));
  client->room->offer(identity(person), {.sid = sid,
                                         .kind = media::TrackKind::video,
                                         .source = media::TrackSource::camera,
                                         .size = size});
}

void Crowd::shareScreen(int person) {
  const QString sid = u"screen-%1"_s.arg(person);
  films_[sid] = {media::VideoFrame::fromImage(drawScreen({1920, 1080}))};
  client->room->offer(identity(person), {.sid = sid,
                                         .kind = media::TrackKind::video,
                                         .source = media::TrackSource::screenShare,
                                         .size = {1920, 1080}});
}

void Crowd::speak(const QList<int>& people) {
  QStringList identities;
  for (const int one : people) identities += one == 0 ? u"me"_s : identity(one);
  client->room->speak(identities);
}

void Crowd::leave(int person) { client->room->leave(identity(person)); }

void Crowd::sendPictures() {
  ++picture_;
  QStringList received;
  for (const auto& person : client->room->remoteParticipants())
    for (const auto& one : person.publications)
      if (one.track && one.kind == media::TrackKind::video) {
        const auto& film = films_[one.sid];
        one.track->pictures().send(film[picture_ % film.size()]);
        received += one.sid;
      }
  // The fake room gives tracks without telling.
  if (std::exchange(received_, received) != received)
    container.holder(providers::roomNotifierProvider)->refreshTrackState();
}
