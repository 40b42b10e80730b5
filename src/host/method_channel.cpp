#include "host/method_channel.h"

using namespace Qt::StringLiterals;

namespace host {

ChannelError::ChannelError(QString code, QString message)
    : std::runtime_error((code + u": "_s + message).toStdString()),
      code(std::move(code)),
      message(std::move(message)) {}

MethodMissing::MethodMissing(const QString& channel, const QString& method)
    : std::runtime_error((u"nobody answers to "_s + channel + u' ' + method).toStdString()) {}

void Messenger::answer(const QString& channel, Handler handler) {
  if (handler) {
    handlers_[channel] = std::make_shared<const Handler>(std::move(handler));
  } else {
    handlers_.erase(channel);
  }
}

kit::Task<QVariant> Messenger::invoke(QString channel, QString method, QVariant arguments) const {
  const auto found = other_->handlers_.find(channel);
  if (found == other_->handlers_.end()) throw MethodMissing(channel, method);
  const auto handler = found->second;
  co_return co_await (*handler)(std::move(method), std::move(arguments));
}

}  // namespace host
