// Puts company into a media room: people with a moving picture and a tone.
//
//   company --url ws://127.0.0.1:7880 --token <token> [--token <token> ...] [--size 1280x720]
//   company --server http://127.0.0.1:7880 --room r1 --people 8     with the server for tests
#include <QCommandLineParser>
#include <QCoreApplication>
#include <QGuiApplication>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QTextStream>
#include <QUrlQuery>

#include "kit/tasks.h"
#include "media/media_client.h"

using namespace Qt::StringLiterals;
using namespace media;

namespace {

struct Settings {
  QString url;
  QStringList tokens;
  QSize size;
  bool silent = false;
  bool blind = false;
};

void say(const QString& line) { QTextStream(stdout) << line << Qt::endl; }

// Asks the test server's control for tokens: one a person.
kit::Task<QString> fetchToken(QNetworkAccessManager& network, QUrl server, QString room,
                              QString identity) {
  server.setPath(u"/test/token"_s);
  server.setQuery(QUrlQuery{{u"room"_s, room}, {u"identity"_s, identity}});
  const kit::Completer<> done;
  auto* const reply = network.get(QNetworkRequest(server));
  QObject::connect(reply, &QNetworkReply::finished, [done] { done.complete(); });
  co_await done;
  reply->deleteLater();
  if (reply->error() != QNetworkReply::NoError) throw MediaError(reply->errorString());
  co_return QString::fromUtf8(reply->readAll()).remove(u'"');
}

kit::Task<std::shared_ptr<MediaRoom>> join(std::shared_ptr<MediaClient> client, Settings settings,
                                           QString token) {
  const auto room = co_await client->connect(settings.url, token, {});
  const QString name = room->localParticipant().name;
  say(name + u" is in the room"_s);
  if (!settings.blind) {
    CameraOptions camera;
    camera.size = settings.size;
    const auto track = co_await client->openCamera(camera);
    co_await room->publish(track, {.source = TrackSource::camera});
  }
  if (!settings.silent) {
    const auto track = co_await client->openMicrophone({});
    co_await room->publish(track, {.source = TrackSource::microphone});
  }
  co_return room;
}

kit::Task<> gather(Settings settings, QUrl server, QString roomName, int people,
                   std::vector<std::shared_ptr<MediaRoom>>& rooms, std::vector<Tap>& taps) {
  try {
    QNetworkAccessManager network;
    for (int i = 1; i <= people; ++i)
      settings.tokens << co_await fetchToken(network, server, roomName, u"guest-%1"_s.arg(i));
    const auto client = createMediaClient(DeviceSet::synthetic);
    for (const QString& token : settings.tokens) {
      const auto room = co_await join(client, settings, token);
      rooms.push_back(room);
      taps.push_back(room->events().listen([](const RoomEvent& event) {
        if (std::holds_alternative<event::Disconnected>(event)) QCoreApplication::quit();
      }));
    }
  } catch (const MediaError& error) {
    say(QString::fromUtf8(error.what()));
    QCoreApplication::exit(1);
  }
}

}  // namespace

int main(int argc, char** argv) {
  // It shows nothing, so it needs no display.
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QGuiApplication application(argc, argv);
  QCommandLineParser options;
  options.addHelpOption();
  options.addOptions({{u"url"_s, u"Address of the media server"_s, u"url"_s},
                      {u"token"_s, u"Access token, once for each person"_s, u"token"_s},
                      {u"server"_s, u"Address of a test server that gives out tokens"_s, u"url"_s},
                      {u"room"_s, u"Room on the test server"_s, u"name"_s, u"room"_s},
                      {u"people"_s, u"How many come from the test server"_s, u"number"_s, u"1"_s},
                      {u"size"_s, u"Size of the pictures"_s, u"WxH"_s, u"1280x720"_s},
                      {u"silent"_s, u"Without a tone"_s},
                      {u"blind"_s, u"Without pictures"_s}});
  options.process(application);
  const QStringList size = options.value(u"size"_s).split(u'x');
  Settings settings{options.value(u"url"_s), options.values(u"token"_s),
                    QSize(size.value(0).toInt(), size.value(1).toInt()), options.isSet(u"silent"_s),
                    options.isSet(u"blind"_s)};
  const QUrl server(options.value(u"server"_s));
  if (settings.url.isEmpty()) settings.url = server.toString().replace(u"http"_s, u"ws"_s);
  if (settings.size.isEmpty() || (settings.tokens.isEmpty() && server.isEmpty()))
    options.showHelp(2);

  std::vector<std::shared_ptr<MediaRoom>> rooms;
  std::vector<Tap> taps;
  gather(settings, server, options.value(u"room"_s),
         server.isEmpty() ? 0 : options.value(u"people"_s).toInt(), rooms, taps)
      .detach();
  return QGuiApplication::exec();
}
