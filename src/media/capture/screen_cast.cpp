#include "media/capture/screen_cast.h"

#include <QDBusArgument>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusPendingCallWatcher>

#include "kit/log.h"
#include "media/media_types.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace media {
namespace {

const QString service = u"org.freedesktop.portal.Desktop"_s;
const QString desktop = u"/org/freedesktop/portal/desktop"_s;
const QString screenCast = u"org.freedesktop.portal.ScreenCast"_s;
const QString request = u"org.freedesktop.portal.Request"_s;
const QString session = u"org.freedesktop.portal.Session"_s;

constexpr std::chrono::milliseconds programLimit = 10s;
constexpr auto personLimit = 3min;  // to choose; a portal can also fall silent
constexpr int mostAttempts = 10;

enum SourceType : uint { monitor = 1, window = 2 };
constexpr uint pointerInPicture = 2;

class Cancelled {};

class Refused : public MediaError {
 public:
  using MediaError::MediaError;
};

QString freshToken() {
  static int count = 0;
  return u"palvora%1"_s.arg(++count);
}

std::optional<uint> firstNode(const QVariant& streams) {
  std::optional<uint> first;
  const auto list = streams.value<QDBusArgument>();
  if (list.currentType() != QDBusArgument::ArrayType) return first;
  list.beginArray();
  while (!list.atEnd()) {
    uint node = 0;
    QVariantMap properties;
    list.beginStructure();
    list >> node >> properties;
    list.endStructure();
    if (!first) first = node;
  }
  list.endArray();
  return first;
}

}  // namespace

ScreenCast::ScreenCast() : portal_(service, bus_, QDBusServiceWatcher::WatchForUnregistration) {
  connect(&portal_, &QDBusServiceWatcher::serviceUnregistered, this, &ScreenCast::onClosed);
}

ScreenCast::~ScreenCast() { end(); }

void ScreenCast::end() {
  ended_ = true;
  if (!request_.isEmpty()) closeRemote(std::exchange(request_, {}), request);
  if (!session_.isEmpty()) closeRemote(std::exchange(session_, {}), session);
  response_.complete(Response{1, {}});
}

void ScreenCast::closeRemote(const QString& path, const QString& interface) {
  bus_.call(QDBusMessage::createMethodCall(service, path, interface, u"Close"_s), QDBus::NoBlock);
}

void ScreenCast::onClosed() {
  if (ended_) return;
  session_.clear();
  request_.clear();
  response_.fail(MediaError("the portal went away", MediaProblem::noAnswer));
  Q_EMIT closed();
}

kit::Task<std::optional<ScreenCast::Source>> ScreenCast::ask() {
  const auto kept = shared_from_this();
  try {
    co_return co_await converse();
  } catch (const Cancelled&) {
  } catch (const MediaError&) {
    if (!ended_) throw;
  }
  co_return std::nullopt;
}

kit::Task<std::optional<ScreenCast::Source>> ScreenCast::converse() {
  const auto offered = co_await properties();
  const uint types = offered[u"AvailableSourceTypes"_s].toUInt() & (monitor | window);
  if (!types) throw MediaError("the portal offers no screens", MediaProblem::notOffered);

  session_ = co_await freshSession();
  bus_.connect(service, session_, session, u"Closed"_s, this, SLOT(onClosed()));

  QVariantMap wishes{{u"types"_s, types}, {u"multiple"_s, false}};
  if (offered[u"AvailableCursorModes"_s].toUInt() & pointerInPicture)
    wishes[u"cursor_mode"_s] = pointerInPicture;
  const QVariantList handle{QVariant::fromValue(QDBusObjectPath(session_))};
  co_await question(u"SelectSources"_s, handle, wishes, personLimit);
  const QVariantList noParent = handle + QVariantList{QString()};
  const auto started = co_await question(u"Start"_s, noParent, QVariantMap(), personLimit);
  const auto node = firstNode(started[u"streams"_s]);
  if (!node) throw MediaError("the portal gave no pictures");
  const auto pictures = co_await openPictures();
  co_return Source{pictures, *node};
}

// This also starts a portal that is not running yet.
kit::Task<QVariantMap> ScreenCast::properties() {
  if (!bus_.isConnected()) throw MediaError("there is no session bus", MediaProblem::notOffered);
  QVariantList reply;
  try {
    reply = co_await call(u"org.freedesktop.DBus.Properties"_s, u"GetAll"_s,
                          QVariantList(1, screenCast));
  } catch (const MediaError& error) {
    if (error.problem() == MediaProblem::noAnswer) throw;
    throw MediaError(error.what(), MediaProblem::notOffered);
  }
  co_return qdbus_cast<QVariantMap>(reply.value(0));
}

// GNOME 43's portal crashes when its question is taken back. The next session starts it anew, and
// is refused until it is ready.
kit::Task<QString> ScreenCast::freshSession() {
  for (int attempt = 1;; ++attempt) {
    const QVariantMap name{{u"session_handle_token"_s, freshToken()}};
    try {
      const auto created =
          co_await question(u"CreateSession"_s, QVariantList(), name, programLimit);
      co_return created[u"session_handle"_s].toString();
    } catch (const Refused&) {
      if (attempt == mostAttempts) throw;
    }
  }
}

kit::Task<QDBusUnixFileDescriptor> ScreenCast::openPictures() {
  const QVariantList arguments{QVariant::fromValue(QDBusObjectPath(session_)), QVariantMap()};
  const auto reply = co_await call(screenCast, u"OpenPipeWireRemote"_s, arguments);
  const auto pictures = reply.value(0).value<QDBusUnixFileDescriptor>();
  if (!pictures.isValid()) throw MediaError("the portal gave no connection to the pictures");
  co_return pictures;
}

// The answer comes as a signal, perhaps before the call has returned.
kit::Task<QVariantMap> ScreenCast::question(QString method, QVariantList arguments,
                                            QVariantMap options, kit::Duration limit) {
  const QString token = freshToken();
  const QString sender = bus_.baseService().mid(1).replace(u'.', u'_');
  const auto response = response_ = {};
  listen(desktop + u"/request/"_s + sender + u'/' + token);
  options[u"handle_token"_s] = token;
  arguments += options;
  const auto reply = co_await call(screenCast, method, arguments);
  const QString path = reply.value(0).value<QDBusObjectPath>().path();
  if (!response.done() && path != request_) listen(path);  // old portals choose it themselves

  const auto timer = clock_.after(limit, [response] {
    response.fail(MediaError("the portal is silent", MediaProblem::noAnswer));
  });
  const Response answer = co_await response;
  if (ended_ || answer.code == 1) throw Cancelled();
  if (answer.code != 0) throw Refused(u"the portal refused "_s + method);
  co_return answer.results;
}

void ScreenCast::listen(const QString& path) {
  request_ = path;
  bus_.connect(service, path, request, u"Response"_s, this, SLOT(onResponse(uint, QVariantMap)));
}

void ScreenCast::onResponse(uint response, const QVariantMap& results) {
  const QString path = std::exchange(request_, {});
  bus_.disconnect(service, path, request, u"Response"_s, this, SLOT(onResponse(uint, QVariantMap)));
  const auto waiting = response_;
  waiting.complete(Response{response, results});
}

kit::Task<QVariantList> ScreenCast::call(QString interface, QString method,
                                         QVariantList arguments) {
  QDBusMessage message = QDBusMessage::createMethodCall(service, desktop, interface, method);
  message.setArguments(arguments);
  const kit::Completer<QDBusMessage> reply;
  QDBusPendingCallWatcher watcher(bus_.asyncCall(message, int(programLimit.count())));
  connect(&watcher, &QDBusPendingCallWatcher::finished, &watcher,
          [reply](QDBusPendingCallWatcher* done) { reply.complete(done->reply()); });
  const QDBusMessage answer = co_await reply;
  if (ended_) throw Cancelled();
  if (answer.type() != QDBusMessage::ErrorMessage) co_return answer.arguments();
  const bool isSilent = answer.errorName() == u"org.freedesktop.DBus.Error.NoReply";
  throw MediaError(method + u": "_s + answer.errorName() + u' ' + answer.errorMessage(),
                   isSilent ? MediaProblem::noAnswer : MediaProblem::other);
}

}  // namespace media
