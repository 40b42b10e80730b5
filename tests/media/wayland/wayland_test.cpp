// Sharing the screen of a real Wayland session, whose portal answers as PORTAL says.
#include <csignal>

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVirtualObject>
#include <QPainter>
#include <QRasterWindow>

#include "media/capture/desktop_chooser.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

// Shows itself on construction. A later paint() only stores the colour and asks for a repaint, so
// the new colour appears once the event loop has run.
class Sheet : public QRasterWindow {
 public:
  explicit Sheet(QColor colour) : colour_(colour) { show(); }
  void paint(QColor colour) {
    colour_ = colour;
    update();
  }

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter(this).fillRect(QRect(QPoint(), size()), colour_);
  }

 private:
  QColor colour_;
};

// Answers one question after the other with these codes.
class ScriptedPortal : public QDBusVirtualObject {
 public:
  explicit ScriptedPortal(QList<uint> codes) : codes_(std::move(codes)) {
    // A connection of its own, apart from the one Qt shares within the program. Closing it in the
    // destructor also gives up the service name, so the next ScriptedPortal can take it.
    auto bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, name);
    // The object comes before the name: whoever finds the service on the bus then finds an object
    // that answers.
    bus.registerVirtualObject(path, this);
    bus.registerService(u"org.freedesktop.portal.Desktop"_s);
  }
  ~ScriptedPortal() override { QDBusConnection::disconnectFromBus(name); }

  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection& bus) override {
    // Reading the properties uses up no code and is not noted in questions.
    if (call.member() == u"GetAll")
      return bus.send(call.createReply(QVariantMap{{u"AvailableSourceTypes"_s, 3U}}));
    questions += call.member();
    const auto options = qdbus_cast<QVariantMap>(call.arguments().constLast());
    // The path is made of the caller's bus name and its token: ":1.42" with the token "t" gives
    // "/org/freedesktop/portal/desktop/request/1_42/t". The caller can work out the same path
    // before it asks.
    const QString request = path + u"/request/"_s + call.service().mid(1).replace(u'.', u'_') +
                            u'/' + options[u"handle_token"_s].toString();
    auto response =
        QDBusMessage::createSignal(request, u"org.freedesktop.portal.Request"_s, u"Response"_s);
    // Each question takes one code from the front, so a test must give at least as many codes as
    // there will be questions. The session handle goes with every response, whichever question it
    // answers.
    response << codes_.takeFirst() << QVariantMap{{u"session_handle"_s, path + u"/session"_s}};
    // The reply with the request's path goes out first, and the response follows only if that
    // could be sent.
    return bus.send(call.createReply(QVariant::fromValue(QDBusObjectPath(request)))) &&
           bus.send(response);
  }

  QStringList questions;

 private:
  inline static const QString name = u"portal"_s;
  inline static const QString path = u"/org/freedesktop/portal/desktop"_s;
  QList<uint> codes_;
};

class WaylandTest : public testing::Test {
 protected:
  // GTEST_SKIP returns from this function alone, so a test has to look at IsSkipped() itself and
  // return.
  void needPortalThat(const QString& answers) {
    if (qEnvironmentVariable("PORTAL") != answers) GTEST_SKIP() << "another session";
  }
  // Waits for an exact match, as these frames come straight from the capture without a video codec
  // between. The point lies inside the expected 1280 x 720, and last is read under the mutex that
  // guards its writing.
  bool sees(QColor colour) {
    return waitUntil([&] {
      const std::lock_guard lock(mutex);
      return !last.isNull() && last.toImage().pixelColor(640, 400) == colour;
    });
  }

  std::shared_ptr<DesktopChooser> chooser = std::make_shared<DesktopChooser>();
  std::mutex mutex;
  VideoFrame last;
  int frames = 0;
  bool ended = false;
};

// One share goes through its whole life here, while a second permission is asked for and withdrawn
// beside it. The steps build on each other: the first capture must still run when the backend is
// killed.
TEST_F(WaylandTest, SharesWhatWasChosenUntilItVanishes) {
  needPortalThat(u"choose"_s);
  if (IsSkipped()) return;
  Sheet sheet(Qt::red);
  const auto chosen = await(chooser->ask());
  ASSERT_TRUE(chosen);
  EXPECT_THROW(await(chooser->open({.sourceId = {}})), MediaError) << "this was not chosen";
  auto opened = await(chooser->open({.sourceId = chosen->id}));
  EXPECT_EQ(opened.size, QSize(1280, 720));
  await(opened.capture->start({[&](const VideoFrame& frame) {
                                 const std::lock_guard lock(mutex);
                                 last = frame;
                                 ++frames;
                               },
                               [&] { ended = true; }}));
  EXPECT_TRUE(sees(Qt::red));
  sheet.paint(Qt::green);
  EXPECT_TRUE(sees(Qt::green));
  // The sheet is not painted again after this, so six more frames show that a still screen keeps
  // sending.
  const int before = frames;
  EXPECT_TRUE(waitUntil([&] { return frames > before + 5; })) << "also while nothing moves";
  EXPECT_FALSE(ended);

  EXPECT_THROW(await(chooser->open({.sourceId = chosen->id})), MediaError) << "allowed once";
  const auto again = await(chooser->ask());
  ASSERT_TRUE(again);
  // Withdraws the answer just given but not yet opened. The capture that is already running is not
  // touched.
  chooser->giveUp();
  EXPECT_THROW(await(chooser->open({.sourceId = again->id})), MediaError) << "taken back";
  EXPECT_FALSE(ended) << "the first share goes on";

  // Qt would end this program with its screen.
  sheet.close();
  ::kill(qEnvironmentVariableIntValue("PORTAL_BACKEND"), SIGKILL);
  EXPECT_TRUE(waitUntil([&] { return ended; }));
  opened.capture->stop();
  EXPECT_THROW(await(opened.capture->start({})), MediaError) << "nobody was asked";
}

TEST_F(WaylandTest, SharesNothingWhenTheUserCancels) {
  needPortalThat(u"cancel"_s);
  if (IsSkipped()) return;
  EXPECT_FALSE(await(chooser->ask()));
}

TEST_F(WaylandTest, ASilentPortalCanBeGivenUp) {
  needPortalThat(u"silent"_s);
  if (IsSkipped()) return;
  // The question stays open for the whole second. Giving up then completes it with an empty
  // answer, as a cancelling user would, and not with an error.
  auto answer = chooser->ask();
  EXPECT_FALSE(waitUntil([&] { return answer.done(); }, std::chrono::seconds(1)));
  chooser->giveUp();
  EXPECT_FALSE(await(std::move(answer)));
}

TEST_F(WaylandTest, SaysThatThereIsNoPortal) {
  needPortalThat(u"none"_s);
  if (IsSkipped()) return;
  // Caught by hand because the kind of problem matters here, not just that something is thrown.
  try {
    await(chooser->ask());
    FAIL() << "nobody could answer";
  } catch (const MediaError& error) {
    EXPECT_EQ(error.problem(), MediaProblem::notOffered) << error.what();
  }
}

// Runs in the session without a portal, where the service name is free for the scripted one.
TEST_F(WaylandTest, AsksAgainOnlyWhileThePortalStarts) {
  needPortalThat(u"none"_s);
  if (IsSkipped()) return;
  const QString create = u"CreateSession"_s, select = u"SelectSources"_s, start = u"Start"_s;
  constexpr uint done = 0, cancelled = 1, refused = 2;
  {
    // Two refusals of CreateSession lead to two more tries. The third is accepted, SelectSources
    // too, and code 1 for Start means an empty answer: five codes for five questions.
    const ScriptedPortal portal({refused, refused, done, done, cancelled});
    EXPECT_FALSE(await(chooser->ask()));
    EXPECT_EQ(portal.questions, QStringList({create, create, create, select, start}));
  }
  // Once a session exists a refusal is final: Start is asked once, and code 2 becomes an error
  // where code 1 gave an empty answer.
  const ScriptedPortal portal({done, done, refused});
  EXPECT_THROW(await(chooser->ask()), MediaError);
  EXPECT_EQ(portal.questions, QStringList({create, select, start}));
}

}  // namespace
