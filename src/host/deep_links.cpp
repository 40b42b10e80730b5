#include "host/deep_links.h"

#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace host {
namespace {
const QString channel = u"velk_conference/deep_link"_s;
}

DeepLinks::DeepLinks(Messenger& messenger) : messenger_(messenger) {
  messenger_.answer(channel, [this](QString method, QVariant) { return answer(method); });
}

DeepLinks::~DeepLinks() { messenger_.answer(channel, nullptr); }

void DeepLinks::deliver(const QString& link) {
  if (link.isEmpty()) return;
  waiting_ += link;
  flush();
}

kit::Task<QVariant> DeepLinks::answer(QString method) {
  if (method != "fendraReady"_L1) throw MethodMissing(channel, method);
  ready_ = true;
  flush();
  co_return QVariant();
}

void DeepLinks::flush() {
  if (!ready_) return;
  for (const QString& link : std::exchange(waiting_, {})) {
    kit::spawn(
        [](const Messenger& messenger, QString link) -> kit::Task<> {
          co_await messenger.invoke(channel, u"onLink"_s, link);
        }(messenger_, link),
        u"[host] delivering a link"_s);
  }
}

}  // namespace host
