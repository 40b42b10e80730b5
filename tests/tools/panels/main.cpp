// palvora-panels: one panel of a meeting with made-up people.
//   palvora-panels --part ParticipantsPanel --people 12 --waiting 3      opens a window
//   palvora-panels --part SettingsPanel --section video panel.png        saves a picture
//   palvora-panels --part DeviceSettings --light settings.png
#include <QApplication>
#include <QCommandLineParser>
#include <QPainter>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "crowd.h"
#include "host/messenger_provider.h"
#include "host/method_channel.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/waiting_list.h"
#include "services/media/background_effect_client.h"
#include "ui/devices/camera_preview.h"
#include "ui/devices/device_settings.h"
#include "ui/devices/room_media_switches.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace {

const kit::Json meeting{{"id", 1},
                        {"scheduledStartTime", "2026-03-01T10:00:00Z"},
                        {"scheduledEndTime", "2026-03-01T11:00:00Z"},
                        {"meetingUuid", "m1"},
                        {"title", "Design review"},
                        {"hostUserId", 1},
                        {"hostUsername", "ada"},
                        {"hostFirstName", "Ada"},
                        {"hostLastName", "Quill"},
                        {"isPasswordProtected", true},
                        {"meetingPassword", "473 118"},
                        {"dialInEnabled", true},
                        {"dialInPin", "90210"},
                        {"ringAtStart", true},
                        {"invitedCount", 3},
                        {"waitingRoomEnabled", true},
                        {"meetingStatus", "STARTED"}};

const kit::Json missing = kit::Json::array(
    {{{"canonicalId", "u:7"}, {"displayName", "Nora Feld"}, {"ringable", true}},
     {{"canonicalId", "u:8"}, {"displayName", "Omar Haddad"}, {"ringable", true}},
     {{"canonicalId", "g:9"}, {"displayName", "Petra"}, {"ringable", false}, {"reason", "GUEST"}}});

kit::Json waiting(int count) {
  kit::Json list = kit::Json::array();
  for (int i = 0; i < count; ++i)
    list.push_back({{"participantKey", i == 1 ? u"p:+4930123456"_s : u"g:%1"_s.arg(i)},
                    {"participantName", i == 1 ? u"+49 30 123456"_s : u"Guest %1 Sommer"_s.arg(i)},
                    {"answeredRing", i == 0}});
  return list;
}

core::HttpResponse answer(const core::HttpRequest& call, int waitingPeople, bool host) {
  const auto ends = [&](const QString& end) { return call.path.endsWith(end); };
  if (ends(u"/livekit/token"_s))
    return FakeSender::json(200, {{"wsUrl", "ws://media"},
                                  {"roomName", "room"},
                                  {"participantId", "me"},
                                  {"accessToken", "token"},
                                  {"host", host}});
  if (ends(u"/waiting-room"_s))
    return FakeSender::json(200, {{"waitingParticipants", waiting(waitingPeople)}});
  if (ends(u"/ring/candidates"_s)) return FakeSender::json(200, {{"candidates", missing}});
  if (ends(u"/participants"_s))
    return FakeSender::json(200, {{"participants", kit::Json::array()}});
  if (call.path.contains(u"config"_s))
    return FakeSender::json(200, {{"dialInNumbers", {"+49 30 555 010", "+1 415 555 0100"}}});
  return FakeSender::json(200, meeting);
}

// What the user's own camera sees.
void film(const kit::Container& container) {
  QImage picture(640, 400, QImage::Format_RGB32);
  picture.fill(QColor(0x6B, 0x8F, 0x9C));
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(QColor(0x2F, 0x4A, 0x5C));
  painter.drawRoundedRect(180, 260, 280, 220, 80, 80);
  painter.setBrush(QColor(0xE8, 0xC0, 0xA0));
  painter.drawEllipse(250, 90, 140, 180);
  const auto track = container.read(ui::cameraPreviewProvider).track;
  if (track) track->pictures().send(media::VideoFrame::fromImage(picture));
}

kit::Task<> open(Crowd& crowd) {
  co_await crowd.gather();
  crowd.container.set(providers::raisedHandsProvider, {Crowd::identity(2)});
  crowd.speak({1, 3});
  crowd.shareScreen(4);
  co_await crowd.container.holder(providers::waitingRoomParticipantsNotifierProvider)
      ->start(u"m1"_s);
}

}  // namespace

int main(int argc, char** argv) {
  QApplication app(argc, argv);
  ui::applyTheme(app);
  QCommandLineParser parser;
  parser.addOptions({{u"part"_s, u"Such as ParticipantsPanel."_s, u"name"_s},
                     {u"section"_s, u"Of the settings."_s, u"name"_s},
                     {u"people"_s, u"How many are there."_s, u"number"_s, u"9"_s},
                     {u"waiting"_s, u"How many wait."_s, u"number"_s, u"0"_s},
                     {u"guest"_s, u"The user is no host."_s},
                     {u"names"_s, u"plain, long or arabic."_s, u"kind"_s},
                     {u"alone"_s, u"No meeting is open."_s},
                     {u"light"_s, u"As before a meeting."_s},
                     {u"language"_s, u"Language of the texts."_s, u"code"_s, u"en"_s},
                     {u"width"_s, u"Width of the window."_s, u"pixels"_s, u"400"_s},
                     {u"height"_s, u"Height of the window."_s, u"pixels"_s, u"800"_s}});
  parser.addPositionalArgument(u"file"_s, u"Where the picture goes; none opens a window."_s);
  parser.addHelpOption();
  parser.process(app);
  l10n::Localization::instance().setChosenLanguage(parser.value(u"language"_s));

  const QString names = parser.value(u"names"_s);
  Crowd crowd({.people = parser.value(u"people"_s).toInt(),
               .names = names == u"long"     ? Crowd::Names::lengthy
                        : names == u"arabic" ? Crowd::Names::arabic
                                             : Crowd::Names::plain});
  crowd.service->answer = [&](const core::HttpRequest& call) {
    return answer(call, parser.value(u"waiting"_s).toInt(), !parser.isSet(u"guest"_s));
  };
  host::MethodChannels channels;
  channels.host.answer(u"mondara/background_effects"_s,
                       [](QString, QVariant) -> kit::Task<QVariant> { co_return QVariant(); });
  crowd.container.set(host::messengerProvider, &channels.application);
  crowd.container.set(services::trackDirectoryProvider, std::make_shared<media::TrackDirectory>());
  crowd.client->changeDevices(
      {{u"c1"_s, {}, media::DeviceKind::videoInput, u"Integrated Webcam (0c45:6730)"_s},
       {u"c2"_s, {}, media::DeviceKind::videoInput, u"Desk camera"_s},
       {u"m1"_s, {}, media::DeviceKind::audioInput, u"Built-in microphone"_s},
       {u"o1"_s, {}, media::DeviceKind::audioOutput, u"USB headset"_s}});

  QQmlApplicationEngine engine;
  ui::provideContainer(engine, crowd.container);
  engine.setInitialProperties({{u"width"_s, parser.value(u"width"_s).toInt()},
                               {u"height"_s, parser.value(u"height"_s).toInt()},
                               {u"part"_s, parser.value(u"part"_s)},
                               {u"section"_s, parser.value(u"section"_s)},
                               {u"dark"_s, !parser.isSet(u"light"_s)}});
  engine.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/Panels/PanelsWindow.qml"_s));
  if (engine.rootObjects().isEmpty()) return 1;
  if (!parser.isSet(u"alone"_s)) kit::spawn(open(crowd), u"opening the meeting"_s);
  ui::RoomMediaSwitches switches;
  switches.startWith(crowd.container);
  if (parser.value(u"part"_s) == u"DeviceSettings") ui::showDeviceSettings(&switches);

  QTimer camera;
  QObject::connect(&camera, &QTimer::timeout, [&] { film(crowd.container); });
  camera.start(200);

  if (!parser.positionalArguments().isEmpty())
    QTimer::singleShot(2500, &app, [&] {
      auto* const window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
      app.exit(window->grabWindow().save(parser.positionalArguments().first()) ? 0 : 1);
    });
  return app.exec();
}
