// Named method channels between the host program and the application that runs in it.
//
//   channels.host.answer(u"palvora/clock"_s, [](QString method, QVariant) -> kit::Task<QVariant>
//   {…}); const QVariant time = co_await channels.application.invoke(u"palvora/clock"_s, u"now"_s);
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>

#include <QString>
#include <QVariant>

#include "kit/task.h"

namespace host {

// The other side refused: a short code for programs, a message for people who read logs.
class ChannelError : public std::runtime_error {
 public:
  ChannelError(QString code, QString message);

  const QString code;
  const QString message;
};

// Nobody answers on the channel, or not to this method.
class MethodMissing : public std::runtime_error {
 public:
  MethodMissing(const QString& channel, const QString& method);
};

// One side's end of all channels.
class Messenger {
 public:
  // Answers with a value, or throws ChannelError or MethodMissing. It lives as long as its answers
  // are under way, so a coroutine may use what it captured.
  using Handler = std::function<kit::Task<QVariant>(QString method, QVariant arguments)>;

  // An empty handler ends the answering.
  void answer(const QString& channel, Handler handler);

  // Calls the other side, at once; its answer may come later.
  kit::Task<QVariant> invoke(QString channel, QString method, QVariant arguments = {}) const;

 private:
  friend struct MethodChannels;
  Messenger() = default;
  Messenger(const Messenger&) = delete;

  const Messenger* other_ = nullptr;
  std::map<QString, std::shared_ptr<const Handler>> handlers_;
};

struct MethodChannels {
  MethodChannels() {
    host.other_ = &application;
    application.other_ = &host;
  }

  Messenger host;
  Messenger application;
};

}  // namespace host
